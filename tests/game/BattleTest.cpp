#include "BattleTest.h"

#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "fighters/Fighter.h"
#include "match/BattleState.h"

namespace Ostra {

BattleTest::BattleTest(const JsonObject& more, std::function<void(const std::string&)> tell)
    : PlayerTest(std::move(tell)) {
  local().player("ann", writeJson(warrior(more)));
}

BattleTest::Course BattleTest::courseOf(const std::function<void()>& fight) {
  Course course;
  const Subscription falls =
      GameBattle::battleUnits().onDying.add([&](GameBattle::Fighter& who, Ref<GameLib::KvUnit::Unit>) {
        course.push_back(fmt::format("step {}: {} {}", battleState().Frame, who.listID, who.GUID));
      });
  fight();
  EXPECT_TRUE(battleState().isBattleOver);
  size_t standing = 0;
  for (const Ref<GameLib::KvUnit::Unit>& unit : battle()->SceneUnits()) {
    if (!unit || unit->HP() <= 0) continue;
    ++standing;
    course.push_back(fmt::format("{} {} has {:.0f}", unit->listID, unit->GUID, unit->HP()));
  }
  course.push_back(
      fmt::format("{} stars, {} gold left, {} stand", battleState().BattleStar, battleState().PlunderGold, standing));
  return course;
}

}  // namespace Ostra
