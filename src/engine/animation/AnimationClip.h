#pragma once

#include <string>
#include <vector>

#include "resources/Asset.h"
#include "values/Geometry.h"
#include "values/Value.h"

namespace Ostra {

// Movement over time of an object and those below it, and methods called on the way. Model files and "*.clip.json" hold
// them.
class AnimationClip : public Asset {
public:
  enum class Property { Position, Rotation, Scale };  // local; a rotation's value is a quaternion (x, y, z, w)

  struct Track {
    std::string path;  // below the animated object; empty: the object itself
    Property property = Property::Position;
    std::vector<float> times;  // rising
    std::vector<vec4> values;  // one for each time, linear between
  };
  struct Event {
    float time = 0;
    std::string method;  // of a component on the animated object
    Value argument;      // none: called without one
  };

  float length = 0;
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Event> events;
};

}  // namespace Ostra
