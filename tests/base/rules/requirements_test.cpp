#include "rules/Requirements.h"
#include "WorldTest.h"
#include "tables/buildingsTableItem.h"
#include "tables/obstaclesTableItem.h"

namespace Ostra::rules {

class RequirementsTest : public WorldTest {};

TEST_F(RequirementsTest, EachUnmetConditionIsReported) {
  buildingsTableItem gate;
  gate.TownHallLevel = 3;
  gate.CityLevel = 5;
  gate.FeatLevel = 2;
  gate.UnlockLevelID = "Stage_7";
  obstaclesTableItem rock;
  rock.ClearTownHallLevel = 3;
  rock.ClearFeatLevel = 2;

  struct Case {
    PlayerProgress standing;
    std::string gate, rock;
  };
  const auto never = [](std::string_view) { return false; };
  const auto seventh = [](std::string_view stage) { return stage == "Stage_7"; };
  const auto said = [](const MissingRequirements& lacks) {
    std::string all;
    for (const auto& [isLacking, name] : {std::pair(lacks.hall, "hall "), std::pair(lacks.level, "level "),
             std::pair(lacks.feats, "feats "), std::pair(lacks.stage, "stage ")})
      if (isLacking) all += name;
    EXPECT_EQ(static_cast<bool>(lacks), !all.empty());
    return all;
  };
  for (const Case& each : std::initializer_list<Case>{
           {{3, 5, 2, seventh}, "", ""},
           {{3, 5, 2}, "", ""},  // without the fourth value, the required stage isn't checked
           {{2, 9, 9, seventh}, "hall ", "hall "},
           {{9, 4, 9, seventh}, "level ", ""},
           {{9, 9, 1, never}, "feats stage ", "feats "},
       }) {
    EXPECT_EQ(said(missingRequirements(gate, each.standing)), each.gate);
    EXPECT_EQ(said(missingRequirements(rock, each.standing)), each.rock);
  }
}

}  // namespace Ostra::rules
