#include "WorldTest.h"
#include "app/Input.h"
#include "app/OperatingSystem.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/PersistentRoot.h"
#include "core/RunTimer.h"

#include <thread>

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::FloatEq;
using testing::IsEmpty;

class EventHelperTest : public WorldTest {};

TEST_F(EventHelperTest, ExceptionIsReportedAndDoesntReachTheCaller) {
  std::vector<std::string> reports;
  *EventHelper::OnException = [&](const std::exception& exception) { reports.push_back(exception.what()); };
  std::vector<int> heard;
  Event<int> event;
  event += [&](int value) { heard.push_back(value); };
  event += [](int) { throw Error("second"); };
  event += [&](int value) { heard.push_back(-value); };

  EventHelper::Do(event, 5);
  EventHelper::Do(Callback<>([] { throw 1; }));
  EventHelper::Do(Callback<>());
  EventHelper::DoException("未找到资源:{0}", "x");
  EXPECT_THAT(heard, ElementsAre(5));
  EXPECT_THAT(reports, ElementsAre("second", "A callback threw an object that isn't an exception", "未找到资源:x"));
}

TEST_F(EventHelperTest, FailingExceptionHandlerIsntCalledForItsOwnFault) {
  int asked = 0;
  *EventHelper::OnException = [&](const std::exception&) {
    ++asked;
    EventHelper::Do(Callback<>([] { throw Error("inside"); }));
    throw Error("handler");
  };
  EventHelper::DoException("first");
  EXPECT_EQ(asked, 1);
  EXPECT_TRUE(log.take("inside"));
  EXPECT_TRUE(log.take("handler"));
}

TEST_F(EventHelperTest, CallbackMayReplaceItselfWhileItRuns) {
  Callback<> onFinished;
  const auto text = std::make_shared<std::string>("still there");
  std::string seen;
  onFinished = [&, copy = *text] {
    onFinished = nullptr;
    seen = copy;
  };
  EventHelper::Do(onFinished);
  EXPECT_EQ(seen, "still there");
}

class RunTimerTest : public WorldTest {};

TEST_F(RunTimerTest, EventRaisedOnceASecondReportsTheElapsedTime) {
  std::vector<float> seconds;
  int updates = 0, steps = 0;
  RunTimer& hub = RunTimer::Instance();
  hub.OnUpdate += [&] { ++updates; };
  hub.OnFixedUpdate += [&] { ++steps; };
  hub.OnSecondUpdate += [&](float elapsed) { seconds.push_back(elapsed); };

  frames(6, 0.4);
  EXPECT_THAT(seconds, ElementsAre(FloatEq(1.2f), FloatEq(1.2f)));
  frames(1, 3.5);
  EXPECT_THAT(seconds, ElementsAre(FloatEq(1.2f), FloatEq(1.2f), FloatEq(3.5f)));
  EXPECT_EQ(updates, 7);
  EXPECT_EQ(steps, 59);

  World::current().clock.setTimeScale(0);
  frames(5, 1);
  EXPECT_EQ(updates, 12);
  EXPECT_EQ(steps, 59);
  EXPECT_EQ(seconds.size(), 3);
}

TEST_F(RunTimerTest, RootObjectReportsTheExitTheFocusAndTheEscapeKey) {
  int quits = 0, ends = 0;
  hooks().quitChannel = [&] { ++quits; };
  std::vector<bool> focus;
  auto& root = GameObject_DonotDestroyOnLoadScript::Instance();
  root.OnExit += [&] {
    ++ends;
    // Other objects may still unsubscribe during the exit.
    RunTimer::Instance().OnUpdate -= Callback<>();
  };
  root.OnFocus += [&](bool focused) { focus.push_back(focused); };
  EXPECT_EQ(&RunTimer::Instance().object(), &root.object());
  makeObject("second")->add<GameObject_DonotDestroyOnLoadScript>();
  EXPECT_EQ(&GameObject_DonotDestroyOnLoadScript::Instance(), &root);

  Input& input = service<Input>();
  for (int frame = 0; frame < 4; ++frame) {  // Escape is held for two frames, released and pressed again
    input.held = frame == 2 ? std::set<Key>() : std::set{Key::Escape};
    input.pressed = {input.held.begin(), input.held.end()};
    frames();
  }
  service<OperatingSystem>().setFocus(false);
  EXPECT_EQ(quits, 2);
  EXPECT_THAT(focus, ElementsAre(false));
  restart();
  EXPECT_EQ(ends, 1);
}

class Timers : public WorldTest {
protected:
  std::shared_ptr<CoolTimeInfo> timer(float length) {
    auto info = std::make_shared<CoolTimeInfo>();
    info->CoolTime = length;
    info->OnTime = [this](float left) { heard.push_back(numberText(std::round(left * 100) / 100)); };
    info->OnComplete = [this] { heard.push_back("done"); };
    return info;
  }
  std::vector<std::string> step(int count, double seconds = 0.5) {
    heard.clear();
    World::current().clock.setFixedDelta(static_cast<float>(seconds));
    frames(count, seconds);
    return heard;
  }
  CoolTimeManager& timers() { return CoolTimeManager::Instance(); }

  std::vector<std::string> heard;
};

// Fixed steps run before RunTimer updates its game time. So a timer sees the time of the previous frame.
TEST_F(Timers, TimerCompletesOnlyAfterItsFullTime) {
  const auto info = timer(2);
  timers().AddCoolTimeEvent(info);
  EXPECT_THAT(step(1), ElementsAre("2"));
  EXPECT_THAT(step(4), ElementsAre("1.5", "1", "0.5", "0"));
  timers().AddCoolTimeEvent(info);  // has no effect, because the timer is active
  EXPECT_THAT(step(1), ElementsAre("0", "done"));
  EXPECT_THAT(step(2), IsEmpty());

  timers().AddCoolTimeEvent(info);
  EXPECT_THAT(step(2), ElementsAre("2", "1.5"));
}

TEST_F(Timers, RepeatingTimerDoesntDriftAndCompletesAtMostOncePerStep) {
  const auto info = timer(1);
  info->IsLoop = true;
  info->OnTime = nullptr;
  timers().AddCoolTimeEvent(info);
  EXPECT_THAT(step(4), ElementsAre("done"));  // the timer sees the times 0, 0.5, 1 and 1.5
  EXPECT_EQ(info->LoopTimes, 2);
  EXPECT_THAT(step(2), ElementsAre("done"));  // the timer sees the times 2 and 2.5

  World::current().clock.setTimeScale(8);
  World::current().clock.setFixedDelta(4);
  heard.clear();
  frames(3, 0.5);  // the time scale is 8, so each frame lasts 4 s of game time
  EXPECT_EQ(heard.size(), 2);
  timers().RemoveCoolTimeEvent(info);
  EXPECT_THAT(step(3), IsEmpty());
}

TEST_F(Timers, CallbacksMayAddAndRemoveTimers) {
  const auto removed = timer(100), added = timer(7);
  const auto first = timer(0.1f);
  first->OnComplete = [&] {
    heard.push_back("first");
    timers().RemoveCoolTimeEvent(removed);
    timers().AddCoolTimeEvent(added);
    timers().AddCoolTimeEvent(first);
  };
  first->OnTime = [&](float) { throw Error("a fault of one timer"); };
  timers().AddCoolTimeEvent(first);
  timers().AddCoolTimeEvent(removed);
  EXPECT_THAT(step(2), ElementsAre("100", "99.5", "first"));
  EXPECT_THAT(step(1), ElementsAre("6.5", "first"));
  while (log.take("a fault of one timer")) continue;
}

TEST_F(Timers, UnscaledTimersCatchUpAfterAPause) {
  const auto unscaled = timer(3);
  unscaled->IgnoreTimeScale = true;
  timers().AddCoolTimeEvent(unscaled);
  EXPECT_THAT(step(1), ElementsAre("2.5"));
  World::current().clock.setTimeScale(0);
  EXPECT_THAT(step(20), IsEmpty());
  World::current().clock.setTimeScale(1);
  EXPECT_THAT(step(1), ElementsAre("0", "done"));
}

TEST_F(Timers, OtherThreadsMayAddTimers) {
  const auto kept = timer(5), dropped = timer(9);
  timers();
  std::thread([&] {
    timers().AddCoolTimeEvent(kept);
    timers().AddCoolTimeEvent(dropped);
    timers().RemoveCoolTimeEvent(dropped);
  }).join();
  EXPECT_THAT(step(1), ElementsAre("5"));
  timers().AddCoolTimeEvent(1, {&RunTimer::Instance(), &RunTimer::onFrame});
  EXPECT_THAT(timers().Log(), testing::MatchesRegex("重复次数:1\\|.+\n重复次数:1\\|RunTimer\n"));
  timers().AddCoolTimeEvent(nullptr);
  EXPECT_TRUE(log.take("CoolTimeInfo == null"));
}

}  // namespace
}  // namespace Ostra
