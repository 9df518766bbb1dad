#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "animation/AnimationClip.h"
#include "values/Json.h"

namespace Ostra {

// A state or parameter of an animator: its name, or the number that is quicker to compare.
struct AnimatorName {
  constexpr AnimatorName(int32_t id) : id(id) {}
  constexpr AnimatorName(std::string_view name) : id(idOf(name)), name(name) {}
  constexpr AnimatorName(const char* name) : AnimatorName(std::string_view(name)) {}
  AnimatorName(const std::string& name) : AnimatorName(std::string_view(name)) {}

  static constexpr int32_t idOf(std::string_view name) {
    uint32_t id = 2166136261u;
    for (const char c : name) id = (id ^ static_cast<uint8_t>(c)) * 16777619u;
    return static_cast<int32_t>(id);
  }
  friend bool operator==(AnimatorName a, AnimatorName b) { return a.id == b.id; }

  int32_t id;
  std::string_view name;  // for messages
};

// A state machine as data, read from "*.animator.json":
//
//   { "parameters": [ { "name": "isMove" }, { "name": "Die", "kind": "Trigger" } ],
//     "states": [
//       { "name": "Idle", "clip": "Units/Idle", "transitions": [ { "to": "Run", "when": [ { "parameter": "isMove" } ] }
//       ] }, { "name": "Run", "clip": "Units/Run", "transitions": [
//           { "to": "Idle", "when": [ { "parameter": "isMove", "test": "Off" } ], "fade": 0.1 } ] },
//       { "name": "Die", "clip": "Units/Die" } ],
//     "always": [ { "to": "Die", "when": [ { "parameter": "Die" } ] } ] }
//
// It begins in the first state. One that differs from another only in some clips says that:
//
//   { "like": "Units/Person", "clips": { "Attack": "Units/Shoot" } }
class AnimatorController : public Asset {
public:
  enum class Kind { Value, Trigger };  // a trigger goes off when a transition used it
  struct Parameter {
    std::string name;
    Kind kind = Kind::Value;
    double value = 0;  // at the beginning; 1 and 0 for yes and no

    int32_t id = 0;
  };

  enum class Test { On, Off, Equal, Above, Below };
  struct Condition {
    std::string parameter;
    Test test = Test::On;
    double value = 0;

    size_t index = 0;  // of the parameter
  };
  struct Transition {
    std::string to;
    std::vector<Condition> when;  // all of them
    std::optional<float> after;   // not before so much of the state's clip was played; without conditions: all of it
    float fade = 0;               // seconds

    size_t index = 0;  // of the state
  };
  struct State {
    std::string name;
    std::shared_ptr<AnimationClip> clip;  // none: it lasts a second, at rest
    float speed = 1;
    std::string speedParameter;  // multiplies the speed
    std::vector<Transition> transitions;

    int32_t id = 0;
    float length() const { return clip && clip->length > 0 ? clip->length : 1; }
  };

  std::vector<Parameter> parameters;
  std::vector<State> states;
  std::vector<Transition> always;  // from whichever state; into the present one only by a trigger

  // Throws when a name points nowhere.
  static std::shared_ptr<AnimatorController> read(const std::string& source, const Json& data);

  std::vector<std::shared_ptr<AnimationClip>> clips() const;  // in the order of the states
};

}  // namespace Ostra
