#pragma once

#include "objects/Component.h"

namespace Ostra {

// Of a row of stars or marks the first so many.
void showFirst(const Ref<Object>& row, int32_t count);

// A hero's stars: five of silver, then five of gold over them, and a row of marks for its breakthroughs.
class HeroStarWidget : public Component {
public:
  Ref<Object> GrayT, YellowT, RedT;  // rows of images; RedT may be missing

  void Show(int32_t starNumber, int32_t tupoLevel);
  void onCreated() override;
};

// Any number of stars in two rows, one over the other. Each five change the colour.
class PartStarWidget : public Component {
public:
  Ref<Object> one, two;

  void Show(int32_t star);
};

}  // namespace Ostra
