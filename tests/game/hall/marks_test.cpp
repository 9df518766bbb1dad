#include "../PlayerTest.h"
#include "heroes/PlayerHeroData.h"
#include "objects/ObjectSearch.h"
#include "state/PlayerEquipmentData.h"
#include "viewmodels/EquipmentViewModel.h"
#include "widgets/RedHint.h"

namespace Ostra {
namespace {

using HallRedDotTest = PlayerTest;

bool hasRedDot(const std::string& hero) {
  return std::ranges::any_of(findComponents<RedHintScript>(),
      [&](const Ref<RedHintScript>& dot) { return dot->TargetParams() == hero && dot->IsRedPointActive; });
}

TEST_F(HallRedDotTest, RedDotMarksAHeroWhileUnusedEquipmentFits) {
  enterCity(R"({"gold": 0, "food": 0, "tokens": [], "item": {"goods": []},
      "instances": [{"instanceId": 10002, "heros": [{"instanceId": 1, "codeName": "Her_yunque", "level": 1}]}],
      "attackLineup": {"lineupHeros": [{"heroId": 1, "attackIndex": 1, "pos": {"x": 0, "y": 0}}], "spells": []},
      "equipments": [{"instanceId": 11, "codeName": "Equ_tiejian", "level": 1, "advanceCount": 0, "speciality": []}]})");
  tap("Panel_PlayerMainView/Button_Hall");
  waitUntil([] { return hasRedDot("1"); }, "the red dot");
  EquipmentViewModel::wear(1, 0, GameData::PlayerEquipmentData::Instance().GetDataByKey(11));
  // The red dot disappears, because the player can't pay for any other upgrade.
  waitUntil([] { return !hasRedDot("1"); }, "the red dot to disappear");
}

// Nearly every hero could get the next level of a mastery for gems, so such an upgrade alone shows no red dot.
TEST_F(HallRedDotTest, RedDotIgnoresUpgradesThatCostGems) {
  enterCity(writeJson(warrior({{"gem", 5000}})));
  tap("Panel_PlayerMainView/Button_Hall");
  const auto areNamed = [] {
    return std::ranges::count_if(
               findComponents<RedHintScript>(), [](const auto& dot) { return !dot->TargetParams().empty(); }) >= 5;
  };
  waitUntil(areNamed, "the names over the heroes");
  frames(5, 0.1);
  for (const char* const hero : {"1", "2", "3", "4", "5"}) EXPECT_FALSE(hasRedDot(hero)) << hero;
}

}  // namespace
}  // namespace Ostra
