#include "Bench.h"
#include "Visit.h"
#include "account/CommonMessageHandle.h"
#include "fight/Fight.h"
#include "raids/Raids.h"
#include "scenes/GameSceneManager.h"
#include "ui/UIManager.h"

namespace Ostra::bench {
namespace {

constexpr int kFramesASecond = 30;

// Found, fought, seen again, and brought home.
void raid(Visit& visit) {
  constexpr int kFramesAPicture = 5 * kFramesASecond;
  const auto scene = [] { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); };
  int frames = 0;
  const auto watch = [&] {
    visit.step();
    if (++frames % kFramesAPicture == 0) visit.draw();
  };
  Raids::Search();
  visit.stepUntil([&] { return scene() && scene()->IsInitOutHot; }, "an opponent");
  Raids::Attack();
  visit.stepUntil([&] { return scene()->IsInBattle; }, "the fight");
  Fight(watch).play(Fight::together());
  Raids::Replay({});
  visit.stepUntil([&] { return !battleState().isBattleOver && scene() && scene()->IsInBattle; }, "the replay");
  while (!battleState().isBattleOver) watch();
  CommonMessageHandle::Instance().SendOnC2S_Return_Home();
  visit.enterCity();
}

// A player looks into everything that his city offers, again and again.
void spendAnHour(Visit& visit) {
  constexpr const char* kScreens[] = {"Panel_Shop", "Dialog_Bag", "Dialog_HeroListUI", "Panel_Feat", "Dialog_Settings",
      "Panel_RecruitUI", "Panel_UserArmor", "Panel_NormalShop", "Panel_WorkShop"};
  constexpr int kSeconds = 3600, kSecondsForEach = 5;
  auto& screens = KvLib::UIManager::Instance();
  for (int second = 0; second < kSeconds; ++second) {
    const int visited = second / kSecondsForEach;
    const char* const screen = kScreens[visited / 2 % std::size(kScreens)];
    if (second % kSecondsForEach == 0) visited % 2 ? screens.Close(screen) : void(screens.Show(screen));
    for (int frame = 0; frame < kFramesASecond; ++frame) visit.step();
    if (second % kSecondsForEach == 2) visit.draw();
  }
}

void anEvening() {
  const std::vector<double> found = Visit::apart([] {
    Visit visit(writeJson(Fight::attackers(std::vector<int32_t>(5, 20))));
    const double begin = visit.processorTime();
    visit.logIn();
    visit.enterCity();
    const double entered = visit.processorTime();

    constexpr int kSecondsToRest = 10, kSeconds = 10;
    for (int frame = 0; frame < kFramesASecond * kSecondsToRest; ++frame) visit.step();
    const double rested = visit.processorTime();
    for (int frame = 0; frame < kFramesASecond * kSeconds; ++frame) {
      visit.step();
      visit.draw();
    }
    const double minute = (visit.processorTime() - rested) * 60 / kSeconds;
    raid(visit);
    spendAnHour(visit);
    return std::vector{entered - begin, minute};
  });
  figure("processor_time_from_the_login_into_the_city", found[0], "s", 2.5);
  figure("processor_time_a_minute_of_the_idle_city", found[1], "s", 40);
  figure("memory_after_an_hour", found[2], "MB", 370);
}

// Behind a large window, one picture of the city stays, and of the interface what doesn't move.
void aWindowOverTheCity() {
  const std::vector<double> found = Visit::apart([] {
    Visit visit("{}");
    visit.logIn();
    visit.enterCity();
    const double city = visit.frame();
    KvLib::UIManager::Instance().Show("Panel_RecruitUI");
    visit.frame();  // it grows
    return std::vector{visit.frame() / city};
  });
  figure("frame_with_an_open_window_to_city_frame", found[0], "x", 0.4);
}

const Set kEvening("evening", [] {
  aWindowOverTheCity();
  anEvening();
});

}  // namespace
}  // namespace Ostra::bench
