#include "CanvasTest.h"
#include "core/GameColors.h"
#include "hud/BattleTimeUI.h"

namespace Ostra {
namespace {

class ClockTest : public CanvasTest {
protected:
  ClockTest() {
    World::current().clock.setFixedDelta(0.1f);
    const Ref<Object> whole = makeObject("Clock");
    whole->setActive(false);
    clock = whole->add<BattleTimeUI>();
    clock->MinText = makeObject("Minutes", whole)->add<Text>();
    clock->SecText = makeObject("Seconds", whole)->add<Text>();
    whole->setActive(true);
  }
  // How the clock looked within two seconds.
  struct Seen {
    bool white = false, red = false, large = false;
    friend bool operator==(const Seen&, const Seen&) = default;
  };
  Seen watch() {
    Seen seen;
    for (int i = 0; i < 20; ++i) {
      frames(1, 0.1);
      (clock->SecText->color == Color() ? seen.white : seen.red) = true;
      seen.large |= clock->SecText->transform().localScale().x > 1.5f;
    }
    return seen;
  }
  Ref<BattleTimeUI> clock;
};

TEST_F(ClockTest, ClockWarnsInTheLastSeconds) {
  constexpr int32_t kBattle = BattleTimeUI::TIME_TYPE_BATTLE, kSearch = BattleTimeUI::TIME_TYPE_SEARCH;
  const struct {
    int32_t type, time;
    const char *minutes, *seconds;
    Seen seen;
  } kCases[] = {
      {kBattle, 754, "12分", "34秒", {.white = true}},
      {kBattle, 65, "01分", "05秒", {.white = true}},
      {kBattle, 45, "", "45秒", {.white = true}},
      {kBattle, 25, "", "25秒", {.white = true, .red = true}},
      {kBattle, 8, "", "08秒", {.red = true, .large = true}},
      {kSearch, 8, "", "08秒", {.white = true, .red = true}},
  };
  for (const auto& [type, time, minutes, seconds, seen] : kCases) {
    SCOPED_TRACE(fmt::format("{} s, type {}", time, type));
    clock->SetType(type);
    clock->SetTime(60);  // this call and the next one reset the colour and the size of the text
    clock->SetTime(45);
    clock->SetTime(time);
    frames(5, 0.1);  // waits until the clock has changed its colour and size
    EXPECT_EQ(clock->MinText->text, minutes);
    EXPECT_EQ(clock->SecText->text, seconds);
    EXPECT_EQ(watch(), seen);
  }
}

TEST_F(ClockTest, ClockStopsAtZero) {
  clock->SetTime(-3);
  EXPECT_TRUE(log.take("battle time error"));
  EXPECT_EQ(clock->SecText->text, "00秒");
  frames(15, 0.1);
  EXPECT_TRUE(clock->DisableAnim);
}

}  // namespace
}  // namespace Ostra
