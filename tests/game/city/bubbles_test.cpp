#include "../PlayerTest.h"
#include "Finger.h"
#include "objects/ObjectSearch.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/Panel_BuildTopInfo.h"
#include "overlays/PaoPaoCell.h"
#include "town/BuildingBottomUnit.h"

namespace Ostra {

class Bubbles : public PlayerTest {
protected:
  static Panel_BuildTopInfo& bubbleOf(const std::string& codeName) {
    return static_cast<Panel_BuildTopInfo&>(*buildingOf(codeName)->BuildTopPanel);
  }
};

TEST_F(Bubbles, BubblesShowWhatEachBuildingOffers) {
  enterCity(R"({"level": 12, "exp": 12000, "instances": [
      {"codename": "TechLab", "pos": {"x": 5, "y": 6}}, {"codename": "Work", "pos": {"x": 9, "y": 6}},
      {"codename": "Draft", "pos": {"x": 13, "y": 6}}, {"codename": "FeiTing", "pos": {"x": 15, "y": 14}}]})");
  pass(std::chrono::hours(2));  // fills the points for exploring
  for (const auto& [codeName, words] :
      {std::pair("TechLab", "军机处空闲"), {"Work", "可以制造"}, {"Draft", "征兵所空闲"}, {"FeiTing", "探索点满了"}}) {
    waitFor(words);
    EXPECT_EQ(bubbleOf(codeName).Text_StatusInfo->text, words);
  }
  frames(100, 0.1);  // waits until the camera stands still
  Finger().click(Finger::middleOf(bubbleOf("TrainHero").Button_Unit->object()));
  waitFor("Panel_RecruitUI");
}

TEST_F(Bubbles, DraftOfficeShowsTheBestVoucher) {
  enterCity(R"({"level": 12, "exp": 12000, "instances": [{"codename": "Draft", "pos": {"x": 13, "y": 6}}],
      "item": {"goods": [{"type": "Ite_unitdraft_3", "num": 1}, {"type": "Ite_unitdraft_2", "num": 1}]}})");
  constexpr int32_t kBest = 6;
  waitUntil([] { return buildingOf("Draft")->BuildTopPanel && bubbleOf("Draft").PanelState == kBest; }, "the sign");
}

TEST_F(Bubbles, UpgradeButtonDisappearsWhenTheWorkBegins) {
  enterCity(R"({"gold": 1000000, "food": 1000000})");
  frames(100, 0.1);  // waits until the camera stands still
  const Ref<BuildingInfo> hall = buildingOf("TownHall");
  const Ref<BuildingBottomUnit> below = hall->BuildBottomPanel;
  EXPECT_FALSE(below->Button_LevelUp->object().activeInTree());
  below->RefreshButton_LevelState(true, hall->data->Guid);
  frames(15, 0.1);
  Finger().click(Finger::middleOf(below->Button_LevelUp->object()));
  tap("Dialog_BuildingUpgrade/Button_OK");
  waitUntil([&] { return !below->GetCurState(); }, "the button to disappear");
}

TEST_F(Bubbles, BubbleDisappearsWhenItsWorkEnds) {
  const int64_t now = wallTime.time_since_epoch() / std::chrono::milliseconds(1);
  const JsonObject work{{"codename", "TaskBuilding"}, {"taskType", 1}, {"targetLevel", 1}, {"startTime", now}};
  enterCity(writeJson(JsonObject{{"instances",
      JsonArray{{{"codename", "Market"}, {"pos", {{"x", 11}, {"y", 12}}}, {"taskList", JsonArray{work}}}}}}));
  waitUntil([] { return buildingOf("Market")->BuildTopPanel && bubbleOf("Market").PanelState != 0; }, "the time left");
  tapBuilding("Market");
  tap("免费完成");
  EXPECT_GT(buildingOf("Market")->data->is_Creating, 0);  // the scaffolding is still being removed
  EXPECT_EQ(bubbleOf("Market").PanelState, 0);
  waitUntil([] { return buildingOf("Market")->data->is_Creating == 0; }, "the market");
  frames(30, 0.1);
  EXPECT_EQ(bubbleOf("Market").PanelState, 0);
}

TEST_F(Bubbles, TapOnTheCrownShowsThePlayersOfficialRank) {
  enterCity(R"({"level": 12, "exp": 12000, "exInfo": {"feat": null}})");
  frames(100, 0.1);
  const Ref<Object> crown = &findComponents<PaoPaoCell>().at(0)->object();
  const Ref<Panel_FollowObjectBase> bubble = Panel_BloodControllerScript::Instance()->GetFollowObjectByObj(crown);
  ASSERT_TRUE(bubble);
  static_cast<Panel_BuildingFollowObject&>(*bubble).BuildTopInfo->Button_Unit->onEnableClick();
  waitFor("下一官阶：里正");
  EXPECT_EQ(read("Panel_CityBattleTitleMain/Text_Level"), "平民");
  EXPECT_EQ(read("Panel_CityBattleTitleMain/Text_Later"), "→ 4\n→ 6\n");
  tap("Panel_CityBattleTitleMain/Button_OK");
  waitFor("Panel_Feat");
}

TEST_F(Bubbles, ChestThatCanBeOpenedHasAnEffect) {
  const int64_t end = (wallTime - std::chrono::hours(1)).time_since_epoch() / std::chrono::milliseconds(1);
  enterCity(writeJson(JsonObject{{"instances", JsonArray{{{"codename", "Altar"}, {"pos", {{"x", 15}, {"y", 14}}}}}},
      {"spoils", JsonArray{{{"instanceId", 1000050}, {"codeName", "Spo_1"}, {"endTime", end}}}}}));
  const auto hasChest = [] {
    return buildingOf("Altar")->BuildTopPanel && bubbleOf("Altar").Image_Baoxiang->object().activeInTree();
  };
  waitUntil(hasChest, "a chest over the altar");
  EXPECT_TRUE(bubbleOf("Altar").Image_Baoxiang->object().child("Effect_box_open"));
}

TEST_F(Bubbles, NamesOfHeroesAreDrawnOverBubbles) {
  enterCity(R"({"defenseLineup1": {"lineupHeros": [{"heroId": 1000000, "pos": {"x": 12, "y": 22}}], "spells": []}})");
  waitFor("云雀");
  const auto placesOf = [](const auto& all) {
    std::vector<size_t> places;
    for (const auto& each : all)
      if (each->FollowTransform) places.push_back(each->object().placeAmongSiblings());
    return places;
  };
  const auto names = placesOf(findComponents<Panel_HeroFollowObject>());
  const auto bubbles = placesOf(findComponents<Panel_BuildingFollowObject>());
  EXPECT_GT(std::ranges::min(names), std::ranges::max(bubbles));
}

}  // namespace Ostra
