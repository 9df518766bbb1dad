#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "modes/arena/ArenaOffers.h"
#include "rules/Days.h"

namespace Ostra {
namespace {

// What a new day sets back or brings, for who looks at it meanwhile.
class Midnight : public PlayerTest {
protected:
  std::chrono::minutes leftOfWeek() const {
    const auto left = rules::beginningOfWeek(rules::weekOf(wallTime) + 1) - wallTime;
    return std::chrono::duration_cast<std::chrono::minutes>(left);
  }
  void stayUp() {
    pass(leftOfWeek() + std::chrono::minutes(1));
    frames(2, 0.1);
  }
};

TEST_F(Midnight, TheMerchantSellsWhatHeShows) {
  constexpr const char* kGoods = "Panel_SpecialShop/Box/List_Offers";
  enterCity(R"({"level": 9, "exp": 5000, "gem": 5000, "gold": 9000, "food": 9000,
      "instances": [{"codename": "Market", "pos": {"x": 11, "y": 12}}]})");
  tapBuilding("Market");
  tap("神秘商店");
  waitFor(std::string(kGoods) + "/Button_Take");
  stayUp();
  tapFirst(kGoods, "Button_Take");
  waitFor("Panel_GetItem");
}

TEST_F(Midnight, TheNextGiftIsMarked) {
  enterCity(R"({"level": 9, "exp": 5000})");
  const auto hasDot = [] {
    const Ref<Object> dot = findObject("Button_Activity")->child("RedHintView/PointHintObj");
    return dot && dot->activeInTree();
  };
  tap("Panel_PlayerMainView/Button_Activity");
  tap("Panel_PlayerActivity/Button_OK");
  close("Panel_GetItem");
  close("Panel_PlayerActivity");
  waitUntil([&] { return !hasDot(); }, "the dot to go");
  stayUp();
  waitUntil(hasDot, "the dot");
}

TEST_F(Midnight, WhoHasFoughtEnoughMayFightAgain) {
  enterCity(writeJson(warrior({{"level", 9}, {"exp", 5000}})));
  ArenaOffers& arena = ArenaOffers::Instance();
  const int32_t place = arena.place(BattleModeType::Arena);
  arena.read({{"arena", {{"rank", place}, {"times", arena.triesLeft(BattleModeType::Arena)}}}});
  tap("Panel_PlayerMainView/Button_Map");
  tap("Button_Arena");
  const auto reads = [this](const char* tries) {
    return [this, tries] { return sees("Panel_Arena/Text_Tries") && read("Panel_Arena/Text_Tries") == tries; };
  };
  waitUntil(reads("今日还可挑战0次"), "that he has fought enough");
  stayUp();
  waitUntil(reads("今日还可挑战5次"), "another day's tries");
}

TEST_F(Midnight, SoldiersAreCalledAgain) {
  constexpr const char* kEnough = "今天已招满";
  enterCity(R"({"gold": 9000, "food": 9000, "item": {"goods": [{"type": "Ite_unitdraft_1", "num": 2}]},
      "instances": [{"codename": "Draft", "pos": {"x": 15, "y": 14}}]})");
  PlayerInfo::Instance().AddRecruitUnitNum("1", 5);
  tapBuilding("Draft");
  tap("征兵");
  waitFor(kEnough);
  stayUp();
  waitUntil([&] { return !sees(kEnough); }, "another day's drafts");
  take("小规模征兵");
}

TEST_F(Midnight, TheDrillGoesOnByTheNextRules) {
  constexpr std::chrono::minutes kAfterSeason(120);
  pass(leftOfWeek() - kAfterSeason - std::chrono::minutes(1));
  enterCity(writeJson(warrior({{"level", 9}, {"exp", 5000}})));
  tap("Panel_PlayerMainView/Button_Map");
  tap("Button_Drill");
  waitFor("Panel_Performing/Button_Take");
  const std::string rules = read("Panel_Performing/Text_Context");
  pass(std::chrono::minutes(2));
  waitUntil([&] { return read("Panel_Performing/Text_Context") != rules; }, "those of the next season");
}

}  // namespace
}  // namespace Ostra
