#include "fighters/FighterServices.h"

#include "abilities/UnitHelper.h"
#include "fighters/BattleUnits.h"
#include "fighters/SummonSkill.h"
#include "fighters/UnitPositions.h"
#include "record/Recorder.h"
#include "state/BattleHooks.h"

namespace Ostra {

using namespace GameBattle;

void startFighterServices() {
  battleHooks().unitsInField = [](int32_t x, int32_t y) { return UnitPositions::Instance().unitsInField({x, y}); };
  battleHooks().clearField = [] { UnitPositions::Instance() = {}; };
  Recorder::Instance().isOnField = [](int64_t id) { return bool(battleUnits().FindBaseObject(id)); };
  UnitHelper::initHeroSummonSkill() = [](auto hero, const std::string& soldier) {
    if (const Ref<Fighter> fighter = Fighter::of(hero)) SummonSkill::InitHeroSummonSkill(*fighter, soldier);
  };
}

}  // namespace Ostra
