#include "fighters/HeroMoveBack.h"

#include "ground/GridQueries.h"

namespace Ostra::GameBattle {

void HeroMoveBack::onFrame() {
  constexpr float kInAFrame = 0.1f;
  if (!isMoveBack_) return;
  Transform& place = object().transform;
  if (!startPos_) startPos_ = place.position();
  const vec3 next = place.position() - kInAFrame * place.forward();
  const bool isFree = !GridQueries::IsFaceBuilding(next);
  if (isFree) place.setPosition(next);
  if (isFree && glm::distance(next, *startPos_) < distance) return;
  startPos_.reset();
  isMoveBack_ = false;
}

const MemberTable<HeroMoveBack> kHeroMoveBack = Members<&HeroMoveBack::distance, &HeroMoveBack::HurtMoveBack>{};

}  // namespace Ostra::GameBattle
