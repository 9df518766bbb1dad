#pragma once

#include "objects/Component.h"

namespace Ostra {

// Shows the first `count` images of a row and hides the others.
void showFirst(const Ref<Object>& row, int32_t count);

// Shows the stars and breakthroughs of a hero. There are five silver stars, five golden stars over them, and a row of
// marks for breakthroughs.
class HeroStarWidget : public Component {
public:
  Ref<Object> GrayT, YellowT, RedT;  // rows of images; RedT may be missing

  void Show(int32_t starNumber, int32_t tupoLevel);
  void onCreated() override;
};

// Shows up to 34 stars in the space of five. Each further five stars have another colour and cover the previous ones.
class PartStarWidget : public Component {
public:
  Ref<Object> one, two;

  void Show(int32_t star);
};

}  // namespace Ostra
