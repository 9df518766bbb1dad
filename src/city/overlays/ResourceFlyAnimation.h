#pragma once

#include "canvas/Image.h"

namespace Ostra {

class BuildingInfo;

// What a building gives flies to where the player reads how much of it he has. A tap lets all of it hurry.
class ResourceFlyAnimation : public Component {
public:
  Ref<Image> Image_Gain;          // a piece that flies; the others are copies of it
  std::vector<Ref<Image>> goals;  // icons: each piece flies to its like

  void onStart() override;
  void onDestroyed() override;
  void onFrame() override;

private:
  struct Flight {
    Ref<Image> piece;  // inactive once it has arrived: then it waits for the next harvest
    vec3 from{0}, over{0}, to{0};
    float age = 0;    // seconds; below 0 it waits
    float speed = 1;  // of its time
  };
  void begin(Ref<BuildingInfo> building, const std::string& icon, int32_t amount);
  Flight& waiting();

  std::vector<Flight> flights_;
};

}  // namespace Ostra
