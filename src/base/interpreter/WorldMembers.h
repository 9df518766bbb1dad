#pragma once

namespace Ostra {

// What scripts can do with any object and any component, whatever its class describes.
struct ObjectMembers {};
struct ComponentMembers {};

}  // namespace Ostra
