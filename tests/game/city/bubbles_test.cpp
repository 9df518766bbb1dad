#include "../PlayerTest.h"
#include "Finger.h"
#include "objects/ObjectSearch.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/Panel_BuildTopInfo.h"

namespace Ostra {

class Bubbles : public PlayerTest {
protected:
  static Panel_BuildTopInfo& bubbleOf(const std::string& codeName) {
    return static_cast<Panel_BuildTopInfo&>(*buildingOf(codeName)->BuildTopPanel);
  }
};

TEST_F(Bubbles, SayWhatEachBuildingWants) {
  enterCity(R"({"level": 12, "exp": 12000, "instances": [
      {"codename": "TechLab", "pos": {"x": 5, "y": 6}}, {"codename": "Work", "pos": {"x": 9, "y": 6}},
      {"codename": "Draft", "pos": {"x": 13, "y": 6}}]})");
  for (const auto& [codeName, words] :
      {std::pair("TechLab", "可以研究"), {"Work", "可以制造"}, {"Draft", "可以征兵"}}) {
    waitFor(words);
    EXPECT_EQ(bubbleOf(codeName).Text_StatusInfo->text, words);
  }
  frames(100, 0.1);  // the camera has come to rest
  Finger().click(Finger::middleOf(bubbleOf("TrainHero").Button_Unit->object()));
  waitFor("Panel_RecruitUI");
}

TEST_F(Bubbles, LieOverTheNamesOfHeroesWhoWalkBehindThem) {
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
  EXPECT_LT(std::ranges::max(names), std::ranges::min(bubbles));
}

}  // namespace Ostra
