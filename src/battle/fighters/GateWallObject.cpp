#include "fighters/GateWallObject.h"

#include "animation/Animation.h"
#include "core/RunTimer.h"

namespace Ostra::GameBattle {

void GateWallObject::OnDieEnter() {
  const Ref<Object> gate = object().parent();
  if (!gate) return;
  if (const Ref<Object> broken = gate->child("break_anim")) {
    broken->setActive(true);
    const Ref<Animation> animation = broken->component<Animation>();
    const auto clip = animation ? animation->clip() : nullptr;
    RunTimer::Instance().start(removeAfter(broken, (clip ? clip->length : 0) + 1));
  }
  if (const Ref<Object> whole = gate->child("Build")) whole->setActive(false);
}

Routine GateWallObject::removeAfter(Ref<Object> broken, float time) {
  co_await seconds(time);
  if (broken) destroy(broken);
}

void GateWallObject::OnDieOver() {
  if (const Ref<Object> gate = object().parent()) gate->setActive(false);
}

const MemberTable<GateWallObject> kGateWallObject = {};

}  // namespace Ostra::GameBattle
