#include "hud/WaitSelectHero.h"

#include "camera/CameraMove.h"
#include "hud/SoldierSelectBar.h"
#include "physics/Queries.h"

namespace Ostra {

using GameLib::KvUnit::Unit;

void WaitSelectHero::Init() {
  isInit = true;
  SelectHeroBaseObj = nullptr;
  if (const Ref<SoldierSelectBar> bar = SoldierSelectBar::Instance()) bar->ChangeActive(false);
}

void WaitSelectHero::UseSkill() {
  if (!std::exchange(isInit, false)) return;
  if (const Ref<SoldierSelectBar> bar = SoldierSelectBar::Instance()) bar->ChangeActive(true);
}

Ref<Unit> WaitSelectHero::CheckRay(const std::function<bool(const Unit&)>& isSuitable) {
  const CameraMove& camera = *CameraMove::Instance();
  for (const RayHit& hit : castRayThrough(camera.GetCamera()->screenRay(CameraMove::GetTouchPos())))
    if (const Ref<Unit> unit = hit.object().componentAbove<Unit>(Search::Active); unit && isSuitable(*unit))
      return SelectHeroBaseObj = unit;
  return {};
}

const MemberTable<WaitSelectHero> kWaitSelectHero =
    Members<&WaitSelectHero::SelectHeroBaseObj, &WaitSelectHero::Init, &WaitSelectHero::UseSkill>{};

}  // namespace Ostra
