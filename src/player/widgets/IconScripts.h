#pragma once

#include <string>

#include "core/IconType.h"
#include "objects/Component.h"

namespace Ostra {

// Sets an icon on the image of the same object. It is for templates, which can't refer to the icons of a set.
class SetImageIconScript : public Component {
public:
  Ostra::IconType IconType{};
  std::string IconName;

  void onCreated() override;
};

// Sets an icon like SetImageIconScript, but only when the object is first shown.
class LoadIconScript : public Component {
public:
  Ostra::IconType IconType{};
  std::string IconName;

  void onStart() override;
};

}  // namespace Ostra
