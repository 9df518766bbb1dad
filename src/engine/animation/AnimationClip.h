#pragma once

#include <string>
#include <vector>

#include "resources/Asset.h"
#include "values/Geometry.h"
#include "values/Value.h"

namespace Ostra {

// An animation of an object and its descendants, with events that call methods. Read from model files and
// "*.clip.json":
//
//   { "length": 0.6, "loops": true,
//     "tracks": [ { "path": "Body/Arm", "property": "Rotation",
//                   "times": [0, 0.6], "values": [[0, 0, 0], [0, 90, 0]] } ],
//     "events": [ { "time": 0.6, "method": "Finish" } ] }
class AnimationClip : public Asset {
public:
  // The values are relative to the parent object. A rotation is a quaternion (x, y, z, w).
  enum class Property { Position, Rotation, Scale };

  struct Track {
    // Path from the animated object to the object that the track moves, e.g. "Body/Arm". Empty: the animated object.
    std::string path;
    Property property = Property::Position;
    std::vector<float> times;  // seconds since the start of the clip, in ascending order
    std::vector<vec4> values;  // the property's value at each of the times, interpolated in between

    vec4 at(float time) const;
  };
  struct Event {
    float time = 0;
    std::string method;  // a method of a component on the animated object
    Value argument;      // None: the method is called without an argument
  };

  float length = 0;
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Event> events;

  static vec4 mix(Property property, vec4 a, vec4 b, float part);
};

}  // namespace Ostra
