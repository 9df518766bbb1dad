#include <limits>

#include "../BattleTest.h"
#include "Finger.h"
#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "ground/Ground.h"
#include "heroes/HeroData.h"
#include "hud/MoraleBar.h"
#include "match/BattleData.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "state/EventData.h"
#include "tables/Texts.h"
#include "town/PlayerScene.h"

namespace Ostra {
namespace {

using GameBattle::BattleData, GameBattle::BattleManager, GameBattle::battleUnits;

// Tests stages, above all what helps the player or the enemies there: items, guest heroes, lent soldiers and
// reinforcements.
class StageHelpTest : public BattleTest {
protected:
  StageHelpTest()
      : BattleTest({{"stages", {{"Exp_Mission_1_Small_1", {{"star", 3}}}}},
            {"affairVO", {{{"codeName", "QuestEvent_1"}, {"passStage", JsonArray()}, {"rewarded", JsonArray()}},
                             {{"codeName", "QuestEvent_2"}, {"passStage", JsonArray()}, {"rewarded", JsonArray()}},
                             {{"codeName", "QuestEvent_3"}, {"passStage", JsonArray()}, {"rewarded", JsonArray()}}}},
            {"item", {{"goods", {{{"type", "Ite_fuhuo"}, {"num", 1}}, {{"type", "Ite_xiaohuan"}, {"num", 2}},
                                    {{"type", "Ite_dahuan"}, {"num", 1}}}}}}}) {}

  void enter(BattleModeType mode, const char* stage, const char* city = "") {
    // Lets the service accept all military affairs, not only those of this week.
    local().add({{"when", {{"message", "C2S_Affair_Init"}}}, {"answer", JsonObject()}});
    enterCity(city);
    GameData::EventData& affairs = GameData::EventData::Instance();
    for (const char* const each : {"QuestEvent_1", "QuestEvent_2", "QuestEvent_3"})
      affairs.EventList.push_back({.codeName = each, .endTime = std::numeric_limits<int64_t>::max()});
    affairs.CurIndex = 0;
    PlayerScene::ChangeToBattleScene(mode, stage);
    waitUntil([] { return battle() && battle()->IsInitOutHot && BattleManager::Instance().IsShowHelpHeroEffectFinish; },
        stage);
  }
  void attack() {
    Finger().click(freeGround());
    waitUntil([] { return battle()->IsInBattle; }, "the fight");
  }
  // Gives all enemies so much health that only the test can kill them.
  static void keepEnemies() {
    for (const Ref<GameBattle::Fighter>& each : battleUnits().AllEnemys)
      for (const char* const health : {"MaxHP", "HP"}) each->SetProperty(health, 1e6f);
  }
};

TEST_F(StageHelpTest, ItemsReviveAndHealHeroes) {
  enter(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_2");
  keepEnemies();
  attack();
  waitUntil([] { return battleUnits().Players.size() >= 5; }, "all heroes to be on the field");
  const Ref<GameBattle::Fighter> hero = battleUnits().Players.front();
  hero->SetProperty("HP", hero->MaxHP() / 10);
  tap("Item_1");
  EXPECT_GT(hero->HP(), 0.25f * hero->MaxHP());
  EXPECT_EQ(read("Item_1/Text_Num"), "×1");

  BattleManager::Instance().KillAllSelfSoldier();
  for (const Ref<GameBattle::Fighter>& each : GameBattle::BattleUnits::List(battleUnits().Players)) each->Kill();
  waitUntil([] { return BattleManager::Instance().is_die_over; }, "the death of all heroes");
  step(60);
  EXPECT_FALSE(battleState().isBattleOver);  // the player has time to revive a hero
  tap("Card_0");
  EXPECT_EQ(message(), "云雀: 用一颗还魂丹，让这位英雄重回战场？ [取消] [确定]");
  tap("确定");
  tap("Card_0");
  Finger().click(freeGround());
  waitUntil([] { return battleUnits().Players.size() == 1; }, "the revived hero");
  EXPECT_NEAR(battleUnits().Players.front()->HP() / battleUnits().Players.front()->MaxHP(), 0.5f, 0.05f);
  step(30);
  EXPECT_TRUE(battle()->IsInBattle);
}

// Two seconds pass between the death of the last enemy and the end of the battle.
TEST_F(StageHelpTest, ItemsCantBeWastedAfterTheVictory) {
  enter(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_2");
  keepEnemies();
  attack();
  waitUntil([] { return battleUnits().Players.size() >= 5; }, "all heroes to be on the field");
  battleUnits().Players.front()->Kill();
  waitUntil([this] { return sees("Card_0/Image_ReliveIcon"); }, "the offer to revive the hero");
  BattleManager::Instance().KillAllEnemy();
  waitUntil([] { return BattleManager::Instance().IsOver; }, "the victory");
  for (const char* const name : {"Item_1", "Card_0"}) {
    Finger().click(Finger::middleOf(*findObject(name)));
    step(15);  // a click blocks all buttons for a moment
  }
  EXPECT_FALSE(battleState().isBattleOver);
  ASSERT_FALSE(sees("Dialog_MessageUI"));
  waitFor("Panel_BattleResultUI");
  EXPECT_EQ(local().count("C2S_Battle_Use_Drug"), 0);
}

TEST_F(StageHelpTest, GuestHeroFightsForThePlayer) {
  enter(BattleModeType::EventStagePev, "Quest_1_1");
  EXPECT_TRUE(sees("Card_5"));
  attack();
  step(90);
  EXPECT_EQ(BattleData::Instance().Attacker->GetBattleHeroNumber(), 6);
}

TEST_F(StageHelpTest, EachTapDeploysOneLentSoldier) {
  enter(BattleModeType::EventStagePev, "Quest_3_1", R"({"attackLineup": {"lineupHeros": [], "spells": []}})");
  Finger().click(freeGround());
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  for (int i = 0; i < 5; ++i) {
    Finger().click(freeGround());
    step(10);
  }
  EXPECT_EQ(battleUnits().Players.size(), 6u);
}

// The defenders get reinforcements after 20 and after 40 seconds. The second group comes earlier if the attacker would
// otherwise have won. Then the attacker wins as soon as another enemy falls, because all buildings are destroyed.
TEST_F(StageHelpTest, DefendersGetReinforcements) {
  enter(BattleModeType::PVE, "PVE_4");
  const auto soldiers = [](const char* kind) {
    return std::ranges::count_if(
        battleUnits().AllEnemys, [&](const auto& each) { return each && each->listID == kind; });
  };
  attack();
  step(19 * BattleState::kStepsASecond);
  EXPECT_EQ(soldiers("Uni_qibing1"), 0);
  step(2 * BattleState::kStepsASecond);
  EXPECT_EQ(soldiers("Uni_qibing1"), 3);
  waitFor("敌人的援军来了！");
  BattleManager::Instance().KillAllEnemy();
  waitUntil([&] { return soldiers("Uni_gongshou1") >= 5; }, "the second group of reinforcements");
  waitUntil([] { return battleState().isBattleOver; }, "the end of the battle");
  EXPECT_TRUE(battle()->IsBattleWin);
}

// A battle between heroes. When a hero dies, an effect flies to the morale bar, and then the bar changes.
TEST_F(StageHelpTest, MoraleBarMovesWhenAHeroDies) {
  constexpr vec2 kMarkedPlace{450, 250}, kElsewhere{450, 450};
  enter(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_1");
  keepEnemies();
  Finger().click(kElsewhere);
  EXPECT_FALSE(BattleManager::Instance().IsBattleStart);
  Finger().click(kMarkedPlace);
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  // The trees on this battlefield don't occupy any cells.
  EXPECT_TRUE(std::ranges::none_of(ground().GridArray, &GridInfo::isBuild));
  const Ref<MoraleBar> bar = findObject("MoraleBar")->component<MoraleBar>();
  const auto& heroes = BattleData::Instance().Attacker->BattleHeroDatas;
  waitUntil([&] { return battleUnits().Players.size() >= heroes.size(); }, "all heroes to be on the field");
  const auto isSmall = [](const Ref<GameBattle::Fighter>& hero) {
    const auto tag = Panel_BloodControllerScript::Instance()->GetBloodUIByObj(hero->object());
    return !tag || tag->transform().localScale().x <= 1;
  };
  // The heroes stand close together, so the bars above them must be small.
  EXPECT_TRUE(std::ranges::all_of(battleUnits().Players, isSmall));
  auto &own = battleUnits().Players, &enemies = battleUnits().AllEnemys;
  for (const auto& [falls, killers, camp] : {std::tuple(&own, &enemies, -1), {&enemies, &own, 1}}) {
    const float before = bar->GetCurMoraleStep();
    const std::string name = textOf(falls->front()->HeroData->NameTextID);
    falls->front()->BeAttack(killers->front(), {.amount = 1e7f});
    if (camp > 0) waitFor("击败敌方" + name + "！");
    step(3 * BattleState::kStepsASecond);
    EXPECT_GT(static_cast<float>(camp) * (bar->GetCurMoraleStep() - before), 0.02f) << camp;
  }
}

TEST_F(StageHelpTest, DefeatWithoutHeroesSuggestsOtherTactics) {
  enter(BattleModeType::EventStagePev, "Quest_2_1");
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  EXPECT_FALSE(sees("自动技能"));
  tap("撤退");
  tap("确定");
  EXPECT_NE(read("Panel_BattleResultUI/Text_Lost").find("换个打法"), std::string::npos);
  EXPECT_FALSE(sees("Panel_BattleResultUI/Button_Soldiers"));
}

}  // namespace
}  // namespace Ostra
