#include "../PlayerTest.h"
#include "Finger.h"
#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "field/BattleScene.h"
#include "guide/GuidePointer.h"
#include "heroes/LineupData.h"
#include "heroes/PlayerHeroData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "match/BattleState.h"
#include "modes/StageViewModel.h"
#include "tables/ExcelData.h"
#include "tables/StageTableItem.h"
#include "town/BuildingBuilder.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "ui/widgets/GameButton.h"
#include "world/Files.h"

namespace Ostra {
namespace {

// A new player taps where the tutorial's hand points, and reads nothing.
class GuideTest : public PlayerTest {
protected:
  static constexpr int kLessons = 10;

  GuideTest() { followGuide(); }

  auto finishedLessons() { return local().count("C2S_Guide_Receive"); }

  static bool isGuideFinished() { return HotScriptClassMapping::PlayerGuideManager->IsFinishedPlayerGuide("6"); }
  static JsonObject fiveStages() {
    JsonObject passed;
    for (int stage = 1; stage <= 5; ++stage)
      passed[fmt::format("Exp_Mission_1_Small_{}", stage)] = {{"star", 3}, {"times", 1}};
    return passed;
  }
  static double now() { return World::current().clock.time(); }
};

TEST_F(GuideTest, GuideLeadsThroughTheWholeTutorial) {
  start();
  signUp();
  waitUntil([] { return battle() && battle()->IsInBattle; }, "the first battle");
  EXPECT_LT(now(), 120);
  follow([] { return battleState().isBattleOver; }, "the end of the first battle");
  EXPECT_TRUE(battle()->IsBattleWin);
  tap("跳过");  // skips the next part of the prelude
  tap("确定");
  tap("Panel_SetName/Button_OK");
  waitFor(kLord);
  EXPECT_LT(now(), 480);
  for (int stage = 1; stage <= 5; ++stage) {
    const std::string id = fmt::format("Exp_Mission_1_Small_{}", stage);
    follow([&] { return battle() && battle()->IsInBattle; }, "the fight for " + id);
    // The player's heroes must be strong enough for this stage.
    EXPECT_LE(
        ExcelData::GetStageTableItem(id)->BattleValue, StageViewModel::ownStrength(BattleModeType::WorldMapStagePve))
        << id;
    beatEverybody();
    follow([&] { return StageViewModel::hasPassed(id) && isInTheGame(); }, "the way home from " + id);
  }
  EXPECT_EQ(GameData::LineupData::Instance().GetLineupHeroList(BattleLineupType::Attack)->size(), 2u);
  follow([] { return levelOf("TownHall") == 2; }, "a town hall of level 2");
  follow([] { return GameData::PlayerHeroData::Instance().Length() == 3; }, "a third hero");
  follow([] { return bool(PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName("FeiTing")); },
      "an airship");
  follow([] { return battle() && battle()->IsInBattle; }, "a raid");
  beatEverybody();
  follow([] { return isGuideFinished(); }, "the end of all lessons");
}

TEST_F(GuideTest, PlayerContinuesAfterALostFirstBattle) {
  start();
  signUp();
  waitUntil([] { return battle() && battle()->IsInBattle; }, "the first battle");
  battle()->BattleOver(false, GameBattle::BattleEndStyle::BattleEnd);
  tap("跳过");
  tap("确定");
  waitFor("Panel_SetName/Button_OK");
}

// The setting JumpOverGuide2 leaves out the lessons 6_1 to 6_5.
TEST_F(GuideTest, SettingLeavesOutTheLessonsAboutSingleFeatures) {
  const std::filesystem::path settings = dataFolder() / "settings/GameConfig.json";
  Json config = parseJson(*readFile(settings), "the configuration");
  config.as_object()["JumpOverGuide2"] = true;
  replaceFile(settings, writeJson(config));
  const JsonArray things{
      {{"codename", "FeiTing"}, {"pos", {{"x", 33}, {"y", 10}}}}, {{"instanceId", 10000}, {"level", 2}}};
  enterCity(writeJson(JsonObject{{"stages", fiveStages()}, {"instances", things}, {"guides", {"3", "4", "5"}}}));
  const auto& lessons = HotScriptClassMapping::PlayerGuideManager;
  EXPECT_TRUE(lessons->IsFinishedPlayerGuide("6_3"));
  EXPECT_FALSE(lessons->IsFinishedPlayerGuide("6"));
}

// Each time the tutorial shows a new text, it is interrupted: the windows close, the connection is lost or the client
// restarts. Then the tutorial must continue with the same lesson, and never repeat a finished one.
TEST_F(GuideTest, GuideContinuesAfterEachInterruption) {
  enterCity();
  const std::function<void()> kInterruptions[] = {
      [] {
        for (const auto layer : {UILayerType::WindowLayer, UILayerType::PopLayer})
          if (!battle()) KvLib::UIManager::Instance().CloseByUILayerType(layer);
      },
      [this] {
        local().closeGameConnections();
        message();
        log.take("SocketError:");
        tap("确定");
        waitUntil([this] { return !isInTheGame(); }, "the end of the city scene");
        ASSERT_EQ(goOn(), kInTheGame);
      },
      [this] {
        start();
        ASSERT_EQ(goOn(), kInTheGame);
      },
  };
  std::set<std::string> seen;
  while (!isGuideFinished()) {
    std::string words;
    follow(
        [&] {
          if (battle() && battle()->IsInBattle && !battleState().isBattleOver) beatEverybody();
          words = hand() ? read("Panel_PlayerGuide/Text_Words") : "";
          return isGuideFinished() || (!words.empty() && !seen.contains(words));
        },
        "the next lesson");
    SCOPED_TRACE(words);
    if (!isGuideFinished()) kInterruptions[seen.size() % std::size(kInterruptions)]();
    seen.insert(words);
  }
  EXPECT_GT(seen.size(), 12u);
  waitUntil([this] { return finishedLessons() >= kLessons; }, "the service to get all finished lessons");
  EXPECT_EQ(finishedLessons(), kLessons);
}

// The client reads a visited city into the same data as the player's own. Bob's results mustn't finish a lesson. After
// the visit, they mustn't allow a repair of the gate either, because the service would refuse it.
TEST_F(GuideTest, NewPlayerKeepsTheirOwnProgressAfterAVisit) {
  local().player("bob", R"({"pveLevelVO": {"PVE_1": {"pveLevelId": "PVE_1", "star": 3, "battleTime": 0}},
      "buildingLineUp": {"1": []},
      "instances": [{"instanceId": 10000, "level": 2}, {"codename": "FeiTing", "pos": {"x": 33, "y": 10}}]})");
  const JsonArray taught{"1", "2", "3", "4", "5", "6_1", "6_2", "6_3", "6_5", "6"};
  enterCity(writeJson(JsonObject{{"guides", taught}, {"stages", fiveStages()}}));
  const auto bob = local().remembered("accounts.bob.id").to_number<int64_t>();
  CommonMessageHandle::Instance().RequestVisitPlayer(bob * 10'000'000 + 1, false, "");
  waitFor("回城");
  step(60);
  tap("回城");
  waitFor("Panel_PlayerMainView/Button_Build");
  step(60);
  EXPECT_EQ(finishedLessons(), 0);
  EXPECT_FALSE(PlayerInfo::Instance().EditBuildGroupList.contains("1"));
  tapBuilding("GateRuin");
  tap("修复");
  waitFor("Dialog_BuildingBattle/Button_OK");
}

TEST_F(GuideTest, GuideDoesntReplaceTheBuildingThatThePlayerSelected) {
  constexpr const char* kMenu = "Panel_BuildMessage/Text_Name";
  const JsonArray things{{{"codename", "Draft"}, {"pos", {{"x", 30}, {"y", 26}}}}};
  enterCity(
      writeJson(JsonObject{{"guides", {"1", "2", "3", "4", "5"}}, {"stages", fiveStages()}, {"instances", things}}));
  const double entered = now();
  waitUntil([] { return hand().has_value(); }, "the hand");
  EXPECT_TRUE(isInReach("Panel_BuildMessage/shouqujinbi"));
  EXPECT_LT(now() - entered, 5);  // seconds; the hand must appear while the city is still opening

  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Group_Stage/Button_Take");
  lose();
  tap("Panel_BattleResultUI/Button_Soldiers");
  waitFor(kMenu);
  step(60);
  EXPECT_EQ(read(kMenu), "征兵所");
}

// Otherwise the shop opens again after a placement if the player can build another tower.
TEST_F(GuideTest, ShopDoesntCoverTheCityDuringTheGuide) {
  constexpr const char *kBuild = "Panel_PlayerMainView/Button_Build", *kShop = "Panel_Shop";
  const JsonArray taught{"1", "2", "3", "4", "5", "6_1", "6_2", "6_3", "6_5", "6_4"};
  enterCity(writeJson(JsonObject{{"guides", taught}, {"stages", fiveStages()}, {"gold", 9000}, {"food", 9000}}));
  tap(kBuild);
  tap("防御");
  take("箭塔");
  tap("Panel_BuildMessage/Button_OK");
  waitUntil([&] { return sees(kShop) || isInReach(kBuild); }, "the service's answer");
  EXPECT_FALSE(sees(kShop));
  EXPECT_FALSE(isGuideFinished());
}

TEST_F(GuideTest, HandIsHiddenWhileANewBuildingDoesntFit) {
  const JsonArray taught{"1", "2", "3", "4", "5", "6_1", "6_2", "6_3", "6_5"};
  enterCity(writeJson(JsonObject{{"guides", taught}, {"stages", fiveStages()}, {"gold", 9000}, {"food", 9000},
      {"instances", JsonArray{{{"instanceId", 10000}, {"level", 2}}}}}));
  follow([this] { return isInReach("Panel_BuildMessage/Button_OK"); }, "the airship");
  BuildingBuilder& builder = *BuildingBuilder::Instance();
  builder.SetGridSprite(builder.GetSelectBuilding(), BuildGridColor::red);
  step(10);
  EXPECT_FALSE(hand().has_value());
}

// The player may want to tap another button than the one at which the hand points.
TEST_F(GuideTest, GuidesTextCoversNoOtherButton) {
  const auto expectFreeButtons = [](const char* screen) {
    ASSERT_TRUE(hand().has_value());
    const RectTransform& words = RectTransform::of(*findObject("Panel_PlayerGuide")->child("Words"));
    int buttons = 0;
    for (const Ref<GameButton>& button : findObject(screen)->componentsBelow<GameButton>(Search::Active)) {
      if (!isReached(button->object())) continue;
      ++buttons;
      EXPECT_FALSE(words.contains(Finger::middleOf(button->object()), screens().UICamera().get()))
          << button->object().path();
    }
    EXPECT_GT(buttons, 1);
  };
  const JsonArray taught{"1", "2", "3", "4", "5", "6_1", "6_2", "6_3", "6_5"};
  enterCity(writeJson(JsonObject{{"guides", taught}, {"stages", fiveStages()}, {"gold", 9000}, {"food", 9000},
      {"instances", JsonArray{{{"instanceId", 10000}, {"level", 2}}}}}));
  waitUntil([] { return hand().has_value(); }, "the hand over the button of the shop");
  Finger().drag({300, 300}, {700, 150});
  tapBuilding("TownHall");
  step(60);
  expectFreeButtons("Panel_BuildMessage");
  expectFreeButtons("Panel_PlayerMainView");
  follow([this] { return sees("Panel_Shop/List_Offers/Button_Take"); }, "the shop");
  step(60);
  expectFreeButtons("Panel_Shop");
}

TEST_F(GuideTest, HeroesCanBeDeployedAnywhereInTheGuidesFrame) {
  enterCity();
  follow([this] { return battle() && sees("点这里，让英雄上阵"); }, "the first stage");
  const RectTransform& frame = RectTransform::of(findComponent<GuidePointer>()->object());
  const Rect area = frame.rect();
  for (const vec2 corner : {vec2(0, 0), vec2(0, 1), vec2(1, 0), vec2(1, 1)}) {
    const vec2 place = vec2(area.x, area.y) + corner * vec2(area.width, area.height);
    const vec2 pixel(screens().UICamera()->worldToScreen(frame.transform().toWorld(vec3(place, 0))));
    EXPECT_TRUE(battle()->DropInHot(pixel)) << pixel.x << ", " << pixel.y;
  }
}

TEST_F(GuideTest, GuideShowsWhereToDeployHeroes) {
  const JsonArray taught{"1", "2", "3", "4", "5", "6_1", "6_2", "6_3", "6_5", "6_4", "6"};
  enterCity(writeJson(JsonObject{{"guides", taught}, {"stages", fiveStages()}}));
  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Group_Stage/Button_Take");
  waitUntil([] { return battle() && battle()->IsInBattle; }, "the fight, which begins by itself");
  step(10);
  EXPECT_FALSE(hand().has_value());
  waitUntil([] { return hand().has_value(); }, "the hand");
  EXPECT_EQ(read("Panel_PlayerGuide/Text_Words"), "点这里，让英雄上阵");
}

TEST_F(GuideTest, GuideScrollsTheMapBackToTheNextStage) {
  constexpr const char* kStage = "Panel_WorldMap/Group_Stage/Button_Take";
  enterCity();
  waitFor(kStage);
  const float height = static_cast<float>(service<ScreenSize>().height);
  Finger().drag({height / 2, height / 2}, {height / 2 + 40, height / 2});
  waitUntil([&] { return !sees(kStage); }, "the stage to leave the screen");
  follow([&] { return sees(kStage); }, "the stage");
}

TEST_F(GuideTest, GuideCanBeSkipped) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  const auto isThere = [] { return hand().has_value(); };
  for (const char* const answer : {"取消", "确定"}) {
    waitUntil(isThere, "the hand");
    EXPECT_FALSE(isGuideFinished());
    tap("Panel_PlayerGuide/Button_Skip");
    tap(answer);
  }
  waitUntil([&] { return isGuideFinished() && !isThere(); }, "the end of all lessons");
  waitUntil([this] { return finishedLessons() >= kLessons; }, "the service to get all finished lessons");
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  // The hand also appears when the player has done nothing for a while. The key press prevents that.
  press(Key::End);
  step(100);
  EXPECT_TRUE(isGuideFinished());
  EXPECT_FALSE(isThere());
}

}  // namespace
}  // namespace Ostra
