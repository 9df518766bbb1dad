#include "../PlayerTest.h"
#include "heroes/PlayerHeroData.h"
#include "objects/ObjectSearch.h"
#include "state/PlayerEquipmentData.h"
#include "viewmodels/EquipmentViewModel.h"
#include "widgets/RedHint.h"

namespace Ostra {
namespace {

using HallMarks = PlayerTest;

bool isMarked(const std::string& hero) {
  return std::ranges::any_of(findComponents<RedHintScript>(),
      [&](const Ref<RedHintScript>& dot) { return dot->TargetParams() == hero && dot->IsRedPointActive; });
}

TEST_F(HallMarks, HeroIsMarkedWhileEquipmentIsAvailable) {
  enterCity(R"({"gold": 0, "food": 0, "tokens": [], "item": {"goods": []},
      "instances": [{"instanceId": 10002, "heros": [{"instanceId": 1, "codeName": "Her_yunque", "level": 1}]}],
      "attackLineup": {"lineupHeros": [{"heroId": 1, "attackIndex": 1, "pos": {"x": 0, "y": 0}}], "spells": []},
      "equipments": [{"instanceId": 11, "codeName": "Equ_tiejian", "level": 1, "advanceCount": 0, "speciality": []}]})");
  tap("Panel_PlayerMainView/Button_Hall");
  waitUntil([] { return isMarked("1"); }, "the mark");
  EquipmentViewModel::wear(1, 0, GameData::PlayerEquipmentData::Instance().GetDataByKey(11));
  waitUntil([] { return !isMarked("1"); }, "the mark to disappear");  // the player can't pay for any other improvement
}

// Gems can buy the next step of a mastery for nearly every hero, so this alone doesn't mark a hero.
TEST_F(HallMarks, GemPurchasesDontMarkAHero) {
  enterCity(writeJson(warrior({{"gem", 5000}})));
  tap("Panel_PlayerMainView/Button_Hall");
  const auto areNamed = [] {
    return std::ranges::count_if(
               findComponents<RedHintScript>(), [](const auto& dot) { return !dot->TargetParams().empty(); }) >= 5;
  };
  waitUntil(areNamed, "the names over the heroes");
  frames(5, 0.1);
  for (const char* const hero : {"1", "2", "3", "4", "5"}) EXPECT_FALSE(isMarked(hero)) << hero;
}

}  // namespace
}  // namespace Ostra
