#pragma once

namespace Ostra {

// Members that scripts can use with every object and component.
struct ObjectMembers {};
struct ComponentMembers {};

}  // namespace Ostra
