#pragma once

#include "canvas/Image.h"

namespace Ostra {

class BuildingInfo;

// Lets collected resources fly from the building to their counter on the screen. A tap speeds up the flight.
class ResourceFlyAnimation : public Component {
public:
  Ref<Image> Image_Gain;          // template of the flying icons
  std::vector<Ref<Image>> goals;  // icons of the counters; each flying icon goes to the counter with the same sprite

  void onStart() override;
  void onDestroyed() override;
  void onFrame() override;

private:
  struct Flight {
    Ref<Image> flyingIcon;                 // inactive after the flight, and then reused
    vec3 from{0}, controlPoint{0}, to{0};  // start, control point and end of the curved path
    float age = 0;    // seconds since the start, at normal speed; below 0: the flight hasn't started yet
    float speed = 1;  // factor for the speed of the flight; a tap increases it
  };
  void startFlights(Ref<BuildingInfo> building, const std::string& icon, int32_t amount);
  Flight& freeFlight();

  std::vector<Flight> flights_;
};

}  // namespace Ostra
