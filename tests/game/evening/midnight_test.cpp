#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "modes/arena/ArenaOffers.h"
#include "rules/Days.h"
#include "service/requests/Activities.h"

namespace Ostra {
namespace {

using std::chrono::minutes;

// Who has a screen open while a day or a week ends finds there what counts from then on.
class Midnight : public PlayerTest {
protected:
  void enter(const JsonObject& more) {
    JsonObject player{{"gold", 9000}, {"food", 9000}, {"gem", 200}, {"level", 9}, {"exp", 5000}};
    for (const auto& [key, value] : more) player[key] = value;
    enterCity(writeJson(warrior(player)));
  }
  void sleepUntil(WallTime time) {
    pass(std::chrono::ceil<minutes>(time - wallTime) + minutes(1));
    frames(30, 0.1);
    step(10);
    pass(minutes(0));
    step(10);
  }
  void sleepUntilMonday() { sleepUntil(rules::beginningOfWeek(rules::weekOf(wallTime) + 1)); }
  void expectToBeThere() {
    pass(minutes(0));
    step(30);
    EXPECT_FALSE(sees("Dialog_MessageUI")) << message();
  }
};

TEST_F(Midnight, TheMerchantHasOtherGoods) {
  enter({{"instances", JsonArray{{{"codename", "Market"}, {"pos", {{"x", 9}, {"y", 26}}}}}}});
  tapBuilding("Market");
  tap("神秘商店");
  waitFor("Panel_SpecialShop/Button_Take");
  sleepUntilMonday();
  tapFirst("Panel_SpecialShop/Box/List_Offers", "Button_Take");
  expectToBeThere();
}

TEST_F(Midnight, TheWeeksEventIsAnotherOne) {
  const int64_t week = rules::weekOf(wallTime);
  const auto ms = [](WallTime time) { return time.time_since_epoch() / std::chrono::milliseconds(1); };
  const int64_t from = ms(rules::beginningOfWeek(week)), to = ms(rules::beginningOfWeek(week + 1));
  enter({{"activitys",
      JsonArray{{{"id", 1}, {"codename", WeekEvent::ofWeek(week)}, {"beginTime", from}, {"endTime", to},
          {"displayBeginTime", from}, {"displayEndTime", to}, {"value", 100000}, {"rewards", JsonArray()}}}}});
  tap("Panel_PlayerMainView/Button_Activity");
  waitFor("Panel_PlayerActivity/Button_OK");
  sleepUntilMonday();
  tap("Panel_PlayerActivity/Button_OK");
  expectToBeThere();
}

TEST_F(Midnight, TheDrillBarsAnotherCareer) {
  enter({});
  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Button_Drill");
  tap("Panel_Performing/Button_LineUp");
  waitFor("Panel_Performing/Button_Take");
  const std::string before = ArenaOffers::Instance().rules(BattleModeType::Preforming);
  sleepUntil(rules::beginningOfWeek(rules::weekOf(wallTime) + 1) - std::chrono::hours(2));
  EXPECT_NE(ArenaOffers::Instance().rules(BattleModeType::Preforming), before);
  tap("Panel_Performing/Button_Take");
  expectToBeThere();
}

}  // namespace
}  // namespace Ostra
