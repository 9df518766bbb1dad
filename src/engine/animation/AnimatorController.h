#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "animation/AnimationClip.h"
#include "values/Json.h"

namespace Ostra {

// The name of an animator's state or parameter, with a hash that is faster to compare.
struct HashedAnimatorName {
  constexpr HashedAnimatorName(int32_t id) : id(id) {}
  constexpr HashedAnimatorName(std::string_view name) : id(idOf(name)), name(name) {}
  constexpr HashedAnimatorName(const char* name) : HashedAnimatorName(std::string_view(name)) {}
  HashedAnimatorName(const std::string& name) : HashedAnimatorName(std::string_view(name)) {}

  static constexpr int32_t idOf(std::string_view name) {
    uint32_t id = 2166136261u;
    for (const char c : name) id = (id ^ static_cast<uint8_t>(c)) * 16777619u;
    return static_cast<int32_t>(id);
  }
  friend bool operator==(HashedAnimatorName a, HashedAnimatorName b) { return a.id == b.id; }

  int32_t id;
  std::string_view name;  // for log messages; empty if only the id is known
};

// An animator's state machine, read from "*.animator.json":
//
//   { "parameters": [ { "name": "isMove" }, { "name": "Die", "kind": "Trigger" } ],
//     "states": [
//       { "name": "Idle", "clip": "Units/Idle",
//         "transitions": [ { "to": "Run", "when": [ { "parameter": "isMove" } ] } ] },
//       { "name": "Run", "clip": "Units/Run",
//         "transitions": [ { "to": "Idle", "when": [ { "parameter": "isMove", "test": "Off" } ], "fade": 0.1 } ] },
//       { "name": "Die", "clip": "Units/Die" } ],
//     "always": [ { "to": "Die", "when": [ { "parameter": "Die" } ] } ] }
//
// The animator starts in the first state. If a controller differs from another controller only in some clips, it can be
// written like this:
//
//   { "like": "Units/Person", "clips": { "Attack": "Units/Shoot" } }
class AnimatorController : public Asset {
public:
  enum class Kind { Value, Trigger };  // a trigger is reset as soon as a transition has used it
  struct Parameter {
    std::string name;
    Kind kind = Kind::Value;
    double value = 0;  // the initial value; 1 and 0 for booleans

    int32_t id = 0;
  };

  enum class Test { On, Off, Equal, Above, Below };
  struct Condition {
    std::string parameter;
    Test test = Test::On;
    double value = 0;

    size_t index = 0;  // the condition's parameter, as an index in the list of parameters
  };
  struct Transition {
    std::string to;
    std::vector<Condition> when;  // all must be true
    // The transition can't happen before this fraction of the state's length. None: it can happen at any time, or, if
    // it has no conditions, at the end of the state's length.
    std::optional<float> after;
    float fade = 0;  // seconds in which the old pose is blended into the new one

    size_t index = 0;  // the state to which the transition leads, as an index in the list of states
  };
  struct State {
    std::string name;
    std::shared_ptr<AnimationClip> clip;  // null: the state shows the rest pose, and its length is one second
    float speed = 1;
    std::string speedParameter;  // a parameter that multiplies the speed
    std::vector<Transition> transitions;

    int32_t id = 0;
    float length() const { return clip && clip->length > 0 ? clip->length : 1; }
  };

  std::vector<Parameter> parameters;
  std::vector<State> states;
  // Transitions that are possible from every state. A transition to the current state restarts it; this needs a trigger
  // among the conditions.
  std::vector<Transition> always;

  // Throws if the data names a state or parameter that doesn't exist.
  static std::shared_ptr<AnimatorController> read(const std::string& source, const Json& data);

  std::vector<std::shared_ptr<AnimationClip>> clips() const;  // the clips of all states, each clip once
};

}  // namespace Ostra
