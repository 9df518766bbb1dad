#pragma once

#include <memory>

#include "animation/AnimatorController.h"
#include "objects/Component.h"

namespace Ostra {

// Animates its object and the descendants by the state machine of a controller. Disabling it freezes the pose;
// deactivating its object resets the state machine.
class Animator : public Component {
public:
  Animator();
  ~Animator() override;

  std::shared_ptr<AnimatorController> controller;
  float speed = 1;
  bool logsUnknownNames = true;

  struct State {
    int32_t id = 0;
    float length = 0;  // seconds at normal speed
    // Elapsed time as a fraction of the state's length. It exceeds 1 after the end and when the clip repeats.
    float time = 0;
    bool is(HashedAnimatorName name) const { return id == name.id; }
  };
  State state() const;  // the current state; during a transition, the next state

  void play(HashedAnimatorName state, float time = 0);       // time: start position as a fraction of the state's length
  void crossFade(HashedAnimatorName state, float duration);  // duration: as a fraction of the current state's length
  void rebind();                                       // resets the state, the pose and all parameters
  void stop();  // freezes the pose until play(), crossFade() or rebind() is called

  // The controller's parameters, on which transitions depend. A boolean is 1 or 0. If the parameter is unknown, get()
  // returns 0, set() changes nothing, and both log that if `logsUnknownNames` is true.
  double get(HashedAnimatorName parameter) const;
  void set(HashedAnimatorName parameter, double value);
  void setTrigger(HashedAnimatorName trigger) { set(trigger, 1); }
  void resetTrigger(HashedAnimatorName trigger) { set(trigger, 0); }

  void onDisabled() override;
  void onAnimation() override;

private:
  struct StateMachine;
  StateMachine* machine() const;  // null: there is no controller, or it has no states
  void enter(HashedAnimatorName state, float time, float fade);
  void unknown(const char* kind, HashedAnimatorName name) const;

  mutable std::unique_ptr<StateMachine> machine_;
};

}  // namespace Ostra
