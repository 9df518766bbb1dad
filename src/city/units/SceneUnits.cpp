#include "units/SceneUnits.h"

#include "world/World.h"

namespace Ostra {

void SceneUnits::onCreated() {
  SingleTon::onCreated();
  random_ = Random(service<Random>().bits());
}

void SceneUnits::Add(Unit unit) {
  if (std::ranges::find(units_, unit) == units_.end()) units_.push_back(unit);
}

void SceneUnits::onFixedStep() {
  std::erase_if(units_, [](const Unit& unit) { return !unit; });
  // Units can be added or destroyed during the loop.
  for (size_t i = 0; i < units_.size(); ++i)
    if (const Unit unit = units_[i]; unit && unit->running()) unit->onUpdate();
}

void SceneUnits::onFrame() {
  const FrameClock& clock = World::current().clock;
  const float sinceStep = static_cast<float>(clock.exactTime() - clock.fixedTime()) / clock.fixedDelta();
  for (const Unit& unit : units_)
    if (unit && unit->running()) unit->show(std::clamp(sinceStep, 0.0f, 1.0f));
}

const MemberTable<SceneUnits> kSceneUnits = {};

}  // namespace Ostra
