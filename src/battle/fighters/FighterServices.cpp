#include "fighters/FighterServices.h"

#include "abilities/UnitHelper.h"
#include "fighters/Places.h"
#include "fighters/Rosters.h"
#include "fighters/SummonSkill.h"
#include "record/Recorder.h"
#include "state/BattleHandOvers.h"

namespace Ostra {

using namespace GameBattle;

void startFighterServices() {
  battleHandOvers().unitsInField = [](int32_t x, int32_t y) { return Places::Instance().unitsInField({x, y}); };
  battleHandOvers().clearField = [] { Places::Instance() = {}; };
  Recorder::Instance().isOnField = [](int64_t id) { return bool(rosters().FindBaseObject(id)); };
  UnitHelper::initHeroSummonSkill() = [](auto hero, const std::string& soldier) {
    if (const Ref<Fighter> he = Fighter::of(hero)) SummonSkill::InitHeroSummonSkill(*he, soldier);
  };
}

}  // namespace Ostra
