#include "../fighters/SiegeTest.h"
#include "field/NeededSkillFiles.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"

namespace Ostra::GameBattle {
namespace {

TEST_F(SiegeTest, SkillFilesOfSummonedUnitsAreLoadedBeforeTheBattle) {
  const auto caller = recruit("Her_yunque");
  BattleData battle;
  battle.Attacker->AddBattleHero(0, caller);
  EXPECT_THAT(NeededSkillFiles(battle).units, testing::Not(testing::Contains("unit_kulou")));
  caller->HeroCallUnitData().InitUnitModel(Json{{{"codeName", "Uni_kulou"}, {"level", 1}}});
  EXPECT_THAT(NeededSkillFiles(battle).units, testing::Contains("unit_kulou"));
}

}  // namespace
}  // namespace Ostra::GameBattle
