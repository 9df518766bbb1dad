#include "animation/Animator.h"

#include <algorithm>

#include "animation/ClipPlayback.h"
#include "animation/Pose.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

using Controller = AnimatorController;

// The run-time state of a controller.
struct Animator::StateMachine {
  StateMachine(std::shared_ptr<const Controller> from, Object& object)
      : controller(std::move(from)), pose(object, controller->clips()) {
    still->length = 1;
    for (const Controller::Parameter& parameter : controller->parameters) values.push_back(parameter.value);
    enter(0, 0, 0);
  }

  const Controller::State& state() const { return controller->states[index]; }

  void enter(size_t next, double time, double fadeTime) {
    index = next;
    playback = ClipPlayback(state().clip ? state().clip : still, time * state().length());
    stopped = false;
    faded = 0;
    fade = fadeTime;
    if (fade > 0) pose.save();
  }

  void advance(double speed) {
    const double seconds = playback.frameTime() * speed;
    const double* factor = value(state().speedParameter);
    playback.advance(seconds * state().speed * (factor ? *factor : 1));
    faded += seconds;
  }

  // Returns the value of a parameter; null if there is none.
  double* value(HashedAnimatorName name) {
    for (size_t i = 0; i < values.size(); ++i)
      if (controller->parameters[i].id == name.id) return &values[i];
    return nullptr;
  }

  bool isTrigger(const Controller::Condition& condition) const {
    return controller->parameters[condition.index].kind == Controller::Kind::Trigger;
  }

  bool holds(const Controller::Condition& condition) const {
    const double value = values[condition.index];
    switch (condition.test) {
      case Controller::Test::On: return value != 0;
      case Controller::Test::Off: return value == 0;
      case Controller::Test::Equal: return value == condition.value;
      case Controller::Test::Above: return value > condition.value;
      case Controller::Test::Below: return value < condition.value;
    }
    return false;
  }

  bool isDue(const Controller::Transition& transition) const {
    constexpr double kTolerance = 1e-5;  // allows for rounding errors; a fraction of the state's length
    if (transition.after && playback.time() / state().length() + kTolerance < *transition.after) return false;
    return std::all_of(
        transition.when.begin(), transition.when.end(), [&](const auto& condition) { return holds(condition); });
  }

  const Controller::Transition* dueTransition() const {
    for (const Controller::Transition& transition : controller->always) {
      const bool triggered = std::any_of(
          transition.when.begin(), transition.when.end(), [&](const auto& condition) { return isTrigger(condition); });
      if ((transition.index != index || triggered) && isDue(transition)) return &transition;
    }
    for (const Controller::Transition& transition : state().transitions)
      if (isDue(transition)) return &transition;
    return nullptr;
  }

  void follow(const Controller::Transition& transition) {
    for (const Controller::Condition& condition : transition.when)
      if (isTrigger(condition)) values[condition.index] = 0;
    enter(transition.index, 0, transition.fade);
  }

  void show() {
    pose.rest();
    pose.sample(*playback.clip(), playback.place());
    if (faded < fade) pose.blend(static_cast<float>(faded / fade));
    pose.write();
  }

  void showRest() {
    pose.rest();
    pose.write();
  }

  const std::shared_ptr<const Controller> controller;
  const std::shared_ptr<AnimationClip> still = std::make_shared<AnimationClip>();  // for states without a clip
  std::vector<double> values;                                                      // current value of each parameter
  Pose pose;
  size_t index = 0;  // index of the current state
  ClipPlayback playback;
  double fade = 0, faded = 0;  // duration of the transition and elapsed time, in seconds
  bool stopped = false;
};

Animator::Animator() = default;
Animator::~Animator() = default;

Animator::StateMachine* Animator::machine() const {
  if (!controller || controller->states.empty()) return nullptr;
  if (!machine_ || machine_->controller != controller) machine_ = std::make_unique<StateMachine>(controller, object());
  return machine_.get();
}

Animator::State Animator::state() const {
  const StateMachine* now = machine();
  if (!now) return {};
  const float length = now->state().length();
  return {now->state().id, length, static_cast<float>(now->playback.time() / length)};
}

void Animator::enter(HashedAnimatorName name, float time, float fade) {
  StateMachine* now = machine();
  if (!now) return unknown("state", name);
  const auto& states = controller->states;
  const auto next =
      std::find_if(states.begin(), states.end(), [&](const Controller::State& each) { return each.id == name.id; });
  if (next == states.end()) return unknown("state", name);
  now->enter(static_cast<size_t>(next - states.begin()), time, fade);
}

void Animator::play(HashedAnimatorName state, float time) { enter(state, time, 0); }

void Animator::crossFade(HashedAnimatorName next, float duration) { enter(next, 0, duration * state().length); }

void Animator::rebind() {
  if (machine_) machine_->showRest();
  machine_ = nullptr;
}

void Animator::stop() {
  if (StateMachine* now = machine()) now->stopped = true;
}

double Animator::get(HashedAnimatorName parameter) const {
  StateMachine* now = machine();
  const double* value = now ? now->value(parameter) : nullptr;
  if (!value) unknown("parameter", parameter);
  return value ? *value : 0;
}

void Animator::set(HashedAnimatorName parameter, double value) {
  StateMachine* now = machine();
  double* known = now ? now->value(parameter) : nullptr;
  if (!known) return unknown("parameter", parameter);
  *known = value;
}

void Animator::unknown(const char* kind, HashedAnimatorName name) const {
  if (!logsUnknownNames) return;
  const std::string text = name.name.empty() ? std::to_string(name.id) : std::string(name.name);
  Log::writeOnce(LogKind::Warning, fmt::format("The animator {} has no {} '{}'",
                                       controller ? controller->name : "without a controller", kind, text));
}

void Animator::onDisabled() {
  if (!object().activeInTree()) rebind();
}

void Animator::onAnimation() {
  StateMachine* now = machine();
  if (!now || now->stopped) return;
  std::vector<AnimationClip::Event> events;
  // A transition between two steps of a battle would bring later events forward by a step.
  if (World::current().clock.delta() > 0) {
    now->advance(speed);
    events = now->playback.takeEvents();
    if (const Controller::Transition* transition = now->dueTransition()) now->follow(*transition);
  }
  now->show();
  ClipPlayback::callEvents(*this, events);
}

const MemberTable<Animator> kAnimator = Members<&Animator::controller, &Animator::speed, &Animator::logsUnknownNames>{};

}  // namespace Ostra
