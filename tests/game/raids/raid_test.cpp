#include "../PlayerTest.h"
#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "field/BattleScene.h"
#include "fighters/Rosters.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "raids/PlunderScene.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {
namespace {

using GameBattle::BattleData, GameBattle::BattleManager, GameBattle::rosters;

// A player with five heroes who are lined up for attack.
class Raid : public PlayerTest {
protected:
  Raid() {
    constexpr int kTavern = 10002;
    JsonArray heroes, lineup;
    for (int64_t id = 1; const char* const name : {"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi", "Her_shizhu"}) {
      heroes.push_back({{"instanceId", id}, {"codeName", name}, {"level", 30}});
      lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
      ++id;
    }
    const JsonArray things{{{"instanceId", kTavern}, {"heros", heroes}}};
    const JsonObject attack{{"lineupHeros", lineup}, {"spells", JsonArray()}};
    local().player("ann", writeJson(JsonObject{{"instances", things}, {"attackLineup", attack}}));
  }

  static std::shared_ptr<PlunderScene> raid() { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); }

  void search() {
    tap("Panel_PlayerMainView/Button_Attack");
    waitUntil([] { return raid() && raid()->IsLoad(); }, "another city");
  }

  // All heroes come to the nearest building, and fight to the end.
  static std::string textOfAll() {
    std::string text;
    for (const auto& [frame, records] : Recorder::Instance().castle.records)
      for (const auto& record : records) record->ToJson(text);
    return text;
  }
  std::string fight() {
    BattleManager& manager = BattleManager::Instance();
    manager.StartBattle();
    waitUntil([] { return raid()->IsInBattle; }, "the fight");
    raid()->IsInitOutHot = manager.IsShowHelpHeroEffectFinish = true;
    const vec3 place = rosters().AllEnemys.front()->transform().position() + vec3(-6, 0, 0);
    for (const auto& hero : BattleData::Instance().Attacker->BattleHeroDatas) {
      raid()->CurSelectDropUnitGUID = std::to_string(hero.HeroData->GUID);
      raid()->DropUnit(place);
    }
    for (int i = 0; i < 6000 && !battleState().isBattleOver; ++i) step();
    EXPECT_TRUE(battleState().isBattleOver);
    return textOfAll();
  }
};

TEST_F(Raid, IsFoughtAndBroughtHome) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  const int32_t gold = PlayerInfo::Pd().gold();
  search();
  const auto scene = raid();
  const std::string record = fight();
  EXPECT_TRUE(scene->IsBattleWin);
  waitUntil([&] { return scene->result.HeroMasteryExp > 0 || scene->result.PlunderGoldNum > 0; }, "the result");
  printf("%d gold %d food, stars %d record %zu\n", scene->result.PlunderGoldNum, scene->result.PlunderFoodNum, battleState().BattleStar, record.size());
  const int32_t loot = scene->result.PlunderGoldNum;
  CommonMessageHandle::Instance().SendOnC2S_Return_Home();
  waitUntil([&] { return isInTheGame(); }, "the way home");
  EXPECT_EQ(PlayerInfo::Pd().gold(), gold + loot);
}

}  // namespace
}  // namespace Ostra
