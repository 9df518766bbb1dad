#include "Bench.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "core/RunTimer.h"
#include "core/ThreadRun.h"
#include "values/OrderedMap.h"

namespace Ostra::bench {
namespace {

using benchmark::DoNotOptimize;

// Measures a fixed step with 1000 running timers, and compares it with calling the timers' callbacks directly.
void measureTimers() {
  std::vector<Callback<float>> callbacks;
  std::vector<std::shared_ptr<CoolTimeInfo>> timers;
  float sum = 0;
  for (int i = 0; i < 1000; ++i) {
    const auto timer = std::make_shared<CoolTimeInfo>();
    timer->CoolTime = 1e9f;
    timer->OnTime = [&sum](float left) { sum += left; };
    callbacks.push_back(timer->OnTime);
    timers.push_back(timer);
    CoolTimeManager::Instance().AddCoolTimeEvent(timer);
  }
  const auto step = [] { EventHelper::Do(RunTimer::Instance().OnFixedUpdate); };
  duration("timers_step", "us", 30, step);
  ratio("timers_to_callbacks", 5, step, [&] {
    for (const auto& callback : callbacks) callback(1.0f);
    DoNotOptimize(sum);
  });
  for (const auto& timer : timers) CoolTimeManager::Instance().RemoveCoolTimeEvent(timer);
}

void measureEventBus() {
  KvEventManager& bus = KvEventManager::Inst();
  int sum = 0;
  const std::vector<KvEventHandler::HandleFunc> handlers(
      3, [&sum](const ValueList& arguments) { sum += arguments[0].as<int32_t>(); });
  for (const char* other : {"BattleScene.DropUnit", "BattleScene.MoraleChange", "BattleSkill.RefreshStrategyPoint"})
    bus.AddEventHandler(other, handlers[0]);
  for (const auto& handler : handlers) bus.AddEventHandler("BattleScene.UpdateBattleTime", handler);

  const auto raise = [&] { bus.CallEvent("BattleScene.UpdateBattleTime", {7}); };
  duration("bus_raise", "ns", 300, raise);
  ratio("bus_to_callbacks", 6, raise, [&] {
    const ValueList arguments = {7};
    for (const auto& handler : handlers) handler(arguments);
    DoNotOptimize(sum);
  });
}

// Removes and adds entries one by one, like units that die and spawn in a battle.
void measureMapChanges() {
  constexpr int64_t kEntries = 3000;
  const auto turnOver = [](auto& map) {
    for (int64_t i = 0; i < kEntries; ++i) map.erase(i * 7 % kEntries);
    for (int64_t i = 0; i < kEntries; ++i) map[i] = i;
    DoNotOptimize(map);
  };
  OrderedMap<int64_t, int64_t> ordered;
  std::unordered_map<int64_t, int64_t> plain;
  ratio("ordered_map_to_unordered", 4, [&] { turnOver(ordered); }, [&] { turnOver(plain); });
}

const BenchmarkSuite kCore("core", [] {
  const World world;
  ThreadRun::RunAsync([] {});  // shared pointers cost more when there are other threads, as in the running client
  measureTimers();
  measureEventBus();
  measureMapChanges();
});

}  // namespace
}  // namespace Ostra::bench
