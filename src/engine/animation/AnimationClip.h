#pragma once

#include <string>
#include <vector>

#include "resources/Asset.h"
#include "values/Geometry.h"
#include "values/Value.h"

namespace Ostra {

// Movement over time of an object and those below it, and methods called on the way. Model files and "*.clip.json" hold
// them:
//
//   { "length": 0.6, "loops": true,
//     "tracks": [ { "path": "Body/Arm", "property": "Rotation", "times": [0, 0.6], "values": [[0, 0, 0], [0, 90, 0]] }
//     ], "events": [ { "time": 0.6, "method": "Finish" } ] }
class AnimationClip : public Asset {
public:
  enum class Property { Position, Rotation, Scale };  // local; a rotation's value is a quaternion (x, y, z, w)

  struct Track {
    std::string path;  // below the animated object; empty: the object itself
    Property property = Property::Position;
    std::vector<float> times;  // rising
    std::vector<vec4> values;  // one for each time, linear between

    vec4 at(float time) const;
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

  static vec4 mix(Property property, vec4 a, vec4 b, float part);
};

}  // namespace Ostra
