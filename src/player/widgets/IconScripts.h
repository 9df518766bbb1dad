#pragma once

#include <string>

#include "assets/IconType.h"
#include "objects/Component.h"

namespace Ostra {

// For templates, which can't name the icons of a set themselves: the image on the same object gets one.
class SetImageIconScript : public Component {
public:
  Ostra::IconType IconType{};
  std::string IconName;

  void onCreated() override;
};

// The same, when its object is first shown.
class LoadIconScript : public Component {
public:
  Ostra::IconType IconType{};
  std::string IconName;

  void onStart() override;
};

}  // namespace Ostra
