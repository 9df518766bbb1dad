#pragma once

#include <memory>

#include "animation/AnimatorController.h"
#include "objects/Component.h"

namespace Ostra {

// Moves its object and those below it through the states of a controller. Switched off it stands still; when its object
// is deactivated it begins anew.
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
    float time = 0;    // in lengths; counts on through repetitions and after the end
    bool is(AnimatorName name) const { return id == name.id; }
  };
  State state() const;  // the one it goes to, from the moment on at which it begins to go there

  void play(AnimatorName state, float time = 0);       // in lengths
  void crossFade(AnimatorName state, float duration);  // in lengths of the present state
  void rebind();  // back to the first state, at rest, with all parameters as at the beginning
  void stop();    // stands still until the next of these three

  // 1 and 0 stand for yes and no. Unknown parameters are 0, and setting them does nothing.
  double get(AnimatorName parameter) const;
  void set(AnimatorName parameter, double value);
  void setTrigger(AnimatorName trigger) { set(trigger, 1); }
  void resetTrigger(AnimatorName trigger) { set(trigger, 0); }

  void onDisabled() override;
  void onAnimation() override;

private:
  struct Machine;
  Machine* machine() const;  // none without a controller
  void enter(AnimatorName state, float time, float fade);
  void unknown(const char* kind, AnimatorName name) const;

  mutable std::unique_ptr<Machine> machine_;
};

}  // namespace Ostra
