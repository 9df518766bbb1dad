#pragma once

#include <string>

#include "core/IconType.h"
#include "objects/Component.h"

namespace Ostra {

// Shows an icon on the image of the same object. Templates choose the icon with `IconType` and `IconName`.
class SetImageIconScript : public Component {
public:
  Ostra::IconType IconType{};
  std::string IconName;

  void onCreated() override;
};

// Sets an icon like SetImageIconScript, but before the object's first frame instead of at its creation.
class LoadIconScript : public Component {
public:
  Ostra::IconType IconType{};
  std::string IconName;

  void onStart() override;
};

}  // namespace Ostra
