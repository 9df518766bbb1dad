#include "animation/AnimatorController.h"

#include <algorithm>

#include "reflection/Type.h"
#include "values/Error.h"
#include "values/OrderedMap.h"

namespace Ostra {

namespace {

template <class T>
size_t placeOf(const std::string& name, const std::vector<T>& all, const char* kind) {
  const auto found = std::find_if(all.begin(), all.end(), [&](const T& each) { return each.name == name; });
  if (found == all.end()) throw Error("there is no {} '{}'", kind, name);
  return static_cast<size_t>(found - all.begin());
}

void connect(AnimatorController& controller, std::vector<AnimatorController::Transition>& transitions) {
  for (AnimatorController::Transition& transition : transitions) {
    transition.index = placeOf(transition.to, controller.states, "state");
    for (AnimatorController::Condition& condition : transition.when)
      condition.index = placeOf(condition.parameter, controller.parameters, "parameter");
    if (transition.when.empty() && !transition.after) transition.after = 1;
  }
}

struct ControllerOverride {
  std::shared_ptr<AnimatorController> like;
  // Clips that replace clips of the original controller. The key is the name of the state.
  OrderedMap<std::string, std::shared_ptr<AnimationClip>> clips;
};

// Reads a controller that has the same states as another controller, but different clips for some of them.
std::shared_ptr<AnimatorController> readOverride(const std::string& source, const Json& data) {
  ReadContext reading(source);
  ControllerOverride changes;
  TypeConverter<ControllerOverride>::read(data, changes, reading);
  if (!changes.like) throw Error("The field \"like\" must be the path of another animator controller");
  auto controller = std::make_shared<AnimatorController>(*changes.like);
  controller->name = source;
  for (const auto& [state, clip] : changes.clips)
    controller->states[placeOf(state, controller->states, "state")].clip = clip;
  return controller;
}

std::shared_ptr<Asset> readController(const std::string& path, const std::string& bytes) {
  return AnimatorController::read(path, parseJson(bytes, path));
}

}  // namespace

std::shared_ptr<AnimatorController> AnimatorController::read(const std::string& source, const Json& data) {
  if (member(data, "like")) return readOverride(source, data);
  auto controller = std::make_shared<AnimatorController>();
  controller->name = source;
  ReadContext reading(source);
  TypeConverter<AnimatorController>::read(data, *controller, reading);
  if (controller->states.empty()) throw Error("the controller has no states");
  for (Parameter& parameter : controller->parameters) parameter.id = HashedAnimatorName::idOf(parameter.name);
  connect(*controller, controller->always);
  for (State& state : controller->states) {
    state.id = HashedAnimatorName::idOf(state.name);
    connect(*controller, state.transitions);
    if (!state.speedParameter.empty()) placeOf(state.speedParameter, controller->parameters, "parameter");
  }
  return controller;
}

std::vector<std::shared_ptr<AnimationClip>> AnimatorController::clips() const {
  std::vector<std::shared_ptr<AnimationClip>> clips;
  for (const State& state : states)
    if (state.clip && std::find(clips.begin(), clips.end(), state.clip) == clips.end()) clips.push_back(state.clip);
  return clips;
}

const AssetKindInfo kControllers = AssetKindInfo::of<AnimatorController>({".animator.json"}, readController);

using Controller = AnimatorController;
const EnumTable<Controller::Kind> kKind = Members<Controller::Kind::Value, Controller::Kind::Trigger>{};
const EnumTable<Controller::Test> kTest = Members<Controller::Test::On, Controller::Test::Off, Controller::Test::Equal,
    Controller::Test::Above, Controller::Test::Below>{};
const MemberTable<Controller::Parameter> kParameter =
    Members<&Controller::Parameter::name, &Controller::Parameter::kind, &Controller::Parameter::value>{};
const MemberTable<Controller::Condition> kCondition =
    Members<&Controller::Condition::parameter, &Controller::Condition::test, &Controller::Condition::value>{};
const MemberTable<Controller::Transition> kTransition = Members<&Controller::Transition::to,
    &Controller::Transition::when, &Controller::Transition::after, &Controller::Transition::fade>{};
const MemberTable<Controller::State> kState = Members<&Controller::State::name, &Controller::State::clip,
    &Controller::State::speed, &Controller::State::speedParameter, &Controller::State::transitions>{};
const MemberTable<ControllerOverride> kControllerOverride =
    Members<&ControllerOverride::like, &ControllerOverride::clips>{};
const MemberTable<Controller> kController =
    Members<&Controller::parameters, &Controller::states, &Controller::always>{};

}  // namespace Ostra
