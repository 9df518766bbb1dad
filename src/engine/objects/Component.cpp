#include "objects/Component.h"

#include "objects/DelayedCalls.h"
#include "objects/Objects.h"
#include "objects/Routines.h"
#include "world/World.h"

namespace Ostra {

void Component::setEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (object_ && created_) World::current().objects().updateRunning(*this);
}

RoutineHandle Component::start(Routine routine, const Scope* scope) {
  return World::current().routines().start(*this, std::move(routine), scope);
}

void Component::stopRoutines() { World::current().routines().stop(*this); }

void Component::callLater(std::string method, float seconds, float interval, const Scope* scope) {
  World::current().delayedCalls().add(*this, std::move(method), seconds, interval, scope);
}

void Component::cancelCalls(std::string_view method) { World::current().delayedCalls().cancel(*this, method); }

Value Component::callWith(std::string_view method, std::span<const Value> arguments) {
  return type().call(class_->whole(*this), method, arguments);
}

Value Component::get(std::string_view field) const { return type().get(class_->whole(*this), field); }

void Component::set(std::string_view field, const Value& value) {
  const Member* member = type().field(field);
  if (!member || member->constant) throw Error("{} has no field '{}' that can be set", path(), field);
  member->type().fromValue(value, type().find(class_->whole(*this), *member));
  onFieldSet();
}

std::string Component::path() const {
  return fmt::format("{} ({})", object_ ? object_->path() : "nowhere", class_ ? type().name() : "Component");
}

size_t detail::nextPartNumber() {
  static size_t next = 0;
  return next++;
}

}  // namespace Ostra
