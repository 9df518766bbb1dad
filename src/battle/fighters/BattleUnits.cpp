#include "fighters/BattleUnits.h"

#include "ground/CurrentScene.h"

namespace Ostra::GameBattle {

namespace {

constexpr vec3 kOutOfSight{0, -200, 0};

bool isBeforeTheCity() { return CurrentScene::CurBattleStage() == BattleStage::OutCastle; }

}  // namespace

const BattleUnits::List& BattleUnits::GetEnemys(BaseObject::Camp of, bool isAll) const {
  if (of != BaseObject::Camp::Self) return Players;
  if (isBeforeTheCity()) return OutBattleEnemeys;
  if (isAll) return AllEnemys;
  return !Enemys.empty() ? Enemys : !DefArmy.empty() ? DefArmy : AllEnemys;
}

const BattleUnits::List& BattleUnits::GetDefArmy(bool isOnlyHero) const {
  return isBeforeTheCity() ? OutBattleEnemeys : isOnlyHero ? DefArmy : DefHeroAndSoldier;
}

Ref<Fighter> BattleUnits::FindBaseObject(int64_t recordId) const {
  for (const List* list : {&Players, &AllEnemys, &OutBattleEnemeys, &Spells, &Children})
    for (const Ref<Fighter>& each : *list)
      if (each && each->GetRecordId() == recordId) return each;
  return {};
}

void BattleUnits::AddHideObject(Fighter& unit) {
  if (std::ranges::find(HideObjects, Ref(unit)) != HideObjects.end()) return;
  HideObjects.push_back(unit);
  unit.transform().setPosition(unit.transform().position() + kOutOfSight);
}

void BattleUnits::RemoveHideObject(Fighter& unit) {
  if (std::erase(HideObjects, Ref(unit)) == 0) return;
  unit.AppearTime = 0;
  unit.transform().setPosition(unit.transform().position() - kOutOfSight);
  unit.StartAI(true);
}

void BattleUnits::RemoveAllHideObject() {
  for (const Ref<Fighter>& unit : List(HideObjects))
    if (unit) RemoveHideObject(*unit);
  HideObjects.clear();
}

}  // namespace Ostra::GameBattle
