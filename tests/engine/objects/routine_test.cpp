#include "WorldTest.h"
#include "objects/Scope.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using State = RoutineHandle::State;

class RoutineRecorder : public Component {
public:
  std::vector<std::string> told;
  void tell(std::string what) { told.push_back(std::move(what)); }

  Routine countFrames(int count) {
    for (int i = 0; i < count; ++i) {
      tell(fmt::format_int(i).str());
      co_await nextFrame();
    }
    tell("end");
  }
  Routine nested() {
    tell("outer");
    co_await countFrames(1);
    tell("outer goes on");
  }
  Routine fails() {
    co_await nextFrame();
    throw Error("torn");
  }
  Routine catches(RoutineHandle other) {
    try {
      co_await other;
    } catch (const Error& error) {
      tell(error.what());
    }
  }
  Routine waits(float time) {
    co_await seconds(time);
    tell("waited");
  }
  Routine stopsItself() {
    object().setActive(false);
    tell("still here");
    co_await nextFrame();
    tell("never");
  }
  Routine waitsUntil(std::function<bool()> condition) {
    co_await until(std::move(condition));
    tell("now");
  }
  void Ring() { tell("ring"); }
  void Knock() { tell("knock"); }
  void Break() {
    destroyNow(object());
    throw Error("broken");
  }
};
const MemberTable<RoutineRecorder> kRoutineRecorder =
    Members<&RoutineRecorder::Ring, &RoutineRecorder::Knock, &RoutineRecorder::Break>{};

class Routines_ : public WorldTest {
protected:
  Ref<RoutineRecorder> teller = makeObject("teller")->add<RoutineRecorder>();
};

TEST_F(Routines_, RoutineRunsAtOnceToItsFirstWaitAndThenOncePerFrame) {
  const RoutineHandle handle = teller->start(teller->countFrames(2));
  EXPECT_THAT(teller->told, ElementsAre("0"));
  frames();
  EXPECT_THAT(teller->told, ElementsAre("0", "1"));
  EXPECT_EQ(handle.state(), State::Running);
  frames();
  EXPECT_THAT(teller->told, ElementsAre("0", "1", "end"));
  EXPECT_EQ(handle.state(), State::Ended);
}

TEST_F(Routines_, RoutineContinuesInTheFrameInWhichTheAwaitedOneEnds) {
  teller->start(teller->nested());
  frames();
  EXPECT_THAT(teller->told, ElementsAre("outer", "0", "end", "outer goes on"));

  teller->told.clear();
  const RoutineHandle later = teller->start(teller->countFrames(1));
  teller->start([](Ref<RoutineRecorder> t, RoutineHandle h) -> Routine {
    co_await h;
    t->tell("seen");
  }(teller, later));
  frames();
  EXPECT_THAT(teller->told, ElementsAre("0", "end", "seen"));
}

TEST_F(Routines_, WaitInSecondsUsesScaledTimeAndLastsAtLeastOneFrame) {
  teller->start(teller->waits(0));
  EXPECT_TRUE(teller->told.empty());
  frames();
  EXPECT_EQ(teller->told.size(), 1u);
  teller->start(teller->waits(0.5f));
  World::current().clock.setTimeScale(0.5f);
  frames(9);
  EXPECT_EQ(teller->told.size(), 1u);
  frames();
  EXPECT_EQ(teller->told.size(), 2u);
}

TEST_F(Routines_, UntilWaitsForItsConditionAndStopsTheRoutineIfTheConditionThrows) {
  bool ready = false;
  teller->start(teller->waitsUntil([&] { return ready; }));
  frames(2);
  EXPECT_TRUE(teller->told.empty());
  ready = true;
  frames();
  EXPECT_THAT(teller->told, ElementsAre("now"));

  const RoutineHandle failing =
      teller->start(teller->waitsUntil([&] { return ready ? ready = false : throw Error("gone"); }));
  frames();
  EXPECT_EQ(failing.state(), State::Stopped);
  EXPECT_TRUE(log.take("A condition that a routine of teller (RoutineRecorder) waits for: gone"));
}

TEST_F(Routines_, ConditionMayStopItsOwnRoutine) {
  bool ready = false;
  const RoutineHandle handle = teller->start(teller->waitsUntil([&] {
    if (ready) teller->object().setActive(false);
    return ready;
  }));
  ready = true;
  frames();
  EXPECT_EQ(handle.state(), State::Stopped);
  EXPECT_TRUE(teller->told.empty());
}

// Exceptions must not end the frame, even if the component that threw them no longer exists when they are logged.
TEST_F(Routines_, FailureOfADestroyedComponentDoesntStopOthers) {
  const Ref<RoutineRecorder> hasty = makeObject("hasty")->add<RoutineRecorder>(),
                             other = makeObject("other")->add<RoutineRecorder>();
  hasty->callLater("Break", 0);
  teller->start(teller->waitsUntil([this, isFirst = true]() mutable {
    if (!std::exchange(isFirst, false)) teller->Break();
    return false;
  }));
  other->callLater("Ring", 0);
  frames();
  EXPECT_THAT(other->told, ElementsAre("ring"));
  EXPECT_TRUE(log.take("A condition that a routine of something destroyed waits for: broken"));
  EXPECT_TRUE(log.take("A delayed call of Break of something destroyed: broken"));
}

TEST_F(Routines_, RoutineOfADeactivatedObjectStopsAndDoesntContinueLater) {
  const RoutineHandle handle = teller->start(teller->countFrames(9));
  teller->object().setActive(false);
  EXPECT_EQ(handle.state(), State::Stopped);
  EXPECT_FALSE(teller->start(teller->countFrames(1)));
  EXPECT_TRUE(log.take("teller (RoutineRecorder) can't start a routine"));
  teller->object().setActive(true);
  frames();
  EXPECT_THAT(teller->told, ElementsAre("0"));

  teller->setEnabled(false);  // disabling only the component doesn't stop its routines
  teller->start(teller->countFrames(1));
  frames();
  EXPECT_THAT(teller->told, ElementsAre("0", "0", "end"));
}

TEST_F(Routines_, RoutineThatStopsItselfEndsAtItsNextWait) {
  const RoutineHandle handle = teller->start(teller->stopsItself());
  frames(2);
  EXPECT_THAT(teller->told, ElementsAre("still here"));
  EXPECT_EQ(handle.state(), State::Stopped);
}

TEST_F(Routines_, ExceptionGoesToTheAwaitingRoutineOrTheLog) {
  const RoutineHandle failed = teller->start(teller->fails());
  frames();
  EXPECT_EQ(failed.state(), State::Failed);
  EXPECT_TRUE(log.take("A routine of teller (RoutineRecorder): torn"));

  teller->start(teller->catches(teller->start(teller->fails())));
  frames();
  EXPECT_THAT(teller->told, ElementsAre("torn"));

  const RoutineHandle stopped = teller->start(teller->catches(teller->start(teller->fails())));
  stopped.stop();
  frames();
  EXPECT_TRUE(log.take("A routine of teller (RoutineRecorder): torn"));
}

TEST_F(Routines_, DelayedCallsRepeatUntilTheirComponentIsDestroyed) {
  teller->callLater("Ring", 0.2f, 0.1f);
  EXPECT_THROW(teller->callLater("Rong", 1), Error);
  teller->object().setActive(false);
  frames(3);
  EXPECT_EQ(teller->told.size(), 2u);
  frames(1, 0.3);  // in a long frame, all calls that are due are made
  EXPECT_EQ(teller->told.size(), 5u);
  teller->cancelCalls("Ring");
  frames(2);
  EXPECT_EQ(teller->told.size(), 5u);
  teller->callLater("Ring", 0);
  destroy(teller);
  frames(2);
}

TEST_F(Routines_, DelayedCallsKeepTheirOrderInALongFrame) {
  teller->callLater("Ring", 0.3f);
  teller->callLater("Knock", 0.1f, 0.3f);
  frames(1, 0.5);
  EXPECT_THAT(teller->told, ElementsAre("knock", "ring", "knock"));
}

TEST_F(Routines_, ScopeEndsAllRoutinesStartedInIt) {
  RoutineHandle inside, outside;
  {
    const Scope battle;
    inside = teller->start(teller->countFrames(9), &battle);
    outside = teller->start(teller->countFrames(9));
    teller->callLater("Ring", 0, 0, &battle);
  }
  frames();
  EXPECT_EQ(inside.state(), State::Stopped);
  EXPECT_EQ(outside.state(), State::Running);
  EXPECT_THAT(teller->told, testing::Not(testing::Contains("ring")));
}

}  // namespace
}  // namespace Ostra
