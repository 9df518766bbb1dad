#include <thread>

#include "WorldTest.h"
#include "world/Random.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class Frames : public WorldTest {
protected:
  FrameClock& clock = World::current().clock;
};

// Records the clock in each callback.
class ClockRecorder : public Component {
public:
  int steps = 0, frames = 0;
  std::vector<float> deltas, times;
  void onFixedStep() override {
    ++steps;
    deltas.push_back(World::current().clock.delta());
    times.push_back(World::current().clock.time());
  }
  void onFrame() override {
    ++frames;
    deltas.push_back(World::current().clock.delta());
  }
};

TEST_F(Frames, FixedStepsRunFirstAndFollowTheScaledClock) {
  const Ref<ClockRecorder> stepper = makeObject()->add<ClockRecorder>();
  frames(1, 0.25);
  EXPECT_THAT(stepper->deltas, ElementsAre(0.1f, 0.1f, 0.25f));
  EXPECT_THAT(stepper->times, ElementsAre(0.25f, 0.25f));  // the time is constant within a frame
  EXPECT_FLOAT_EQ(clock.fixedTime(), 0.2f);

  clock.setTimeScale(0);
  frames(10);
  EXPECT_EQ(stepper->steps, 2);
  EXPECT_EQ(stepper->frames, 11);
  EXPECT_EQ(clock.time(), 0.25f);
  EXPECT_FLOAT_EQ(clock.unscaledTime(), 1.25f);

  clock.setTimeScale(2);
  frames(1, 3.5);  // long frames aren't shortened
  EXPECT_EQ(stepper->steps, 72);
  EXPECT_FLOAT_EQ(clock.time(), 7.25f);
  EXPECT_THROW(clock.setTimeScale(-1), Error);
}

TEST_F(Frames, FixedStepsDontDriftAgainstFrames) {
  const Ref<ClockRecorder> stepper = makeObject()->add<ClockRecorder>();
  frames(30'000, 1.0 / 30);
  EXPECT_EQ(stepper->steps, 10'000);
}

// A battle at double speed or on a slow device runs more game frames, not longer ones. Each picture is drawn after the
// last of its game frames.
TEST_F(Frames, GameFramesKeepTheirLengthAtAnySpeed) {
  constexpr float kEven = 1 / 30.0f;
  const Ref<ClockRecorder> stepper = makeObject()->add<ClockRecorder>();
  int pictures = 0;
  World::current().at(Stage::Drawing) += [&] { ++pictures; };
  clock.setFixedDelta(1000);
  clock.setConstantDelta(kEven);
  struct Case {
    float scale;
    double picture;  // seconds per picture
    int pictures, frames;
  };
  for (const Case& each : {Case{1, 1 / 30.0, 60, 60}, Case{2, 1 / 30.0, 60, 120}, Case{1.5f, 1 / 30.0, 60, 90},
           Case{1, 0.04, 50, 60}, Case{1, 1 / 60.0, 60, 30}, Case{1, 5, 1, 10}}) {
    stepper->deltas.clear();
    pictures = 0;
    clock.setTimeScale(each.scale);
    frames(each.pictures, each.picture);
    EXPECT_EQ(pictures, each.pictures);
    std::erase(stepper->deltas, 0.0f);  // a delta of 0 means that a picture was drawn between two game frames
    EXPECT_THAT(stepper->deltas, testing::AllOf(testing::SizeIs(each.frames), testing::Each(kEven))) << each.picture;
  }

  clock.setTimeScale(0);
  const float time = clock.time();
  frames(5);
  EXPECT_EQ(clock.time(), time);  // frames run while the game is paused, but its time stands still
  clock.setTimeScale(1);
  clock.setConstantDelta(0);
  frames(1, 0.25);
  EXPECT_EQ(clock.delta(), 0.25f);
}

TEST_F(Frames, MovementIsInterpolatedBetweenGameFrames) {
  clock.setConstantDelta(1 / 30.0f);
  double before = 0;
  for (int i = 0; i < 50; ++i) {
    frames(1, 0.04);
    const double shown = clock.exactTime() - (1 - clock.frameInterpolation()) / 30.0;
    if (i > 0) EXPECT_NEAR(shown - before, 0.04, 1e-4);
    before = shown;
  }
}

TEST_F(Frames, StagesRunInOrder) {
  std::vector<std::string> order;
  const std::pair<Stage, const char*> stages[] = {{Stage::Drawing, "drawing"}, {Stage::Input, "input"},
      {Stage::End, "end"}, {Stage::Contacts, "contacts"}, {Stage::Layout, "layout"}, {Stage::Animation, "animation"}};
  for (const auto& [stage, name] : stages)
    World::current().at(stage) += [&order, name = name] { order.push_back(name); };
  class Both : public Component {
  public:
    std::vector<std::string>* order;
    void onFrame() override { order->push_back("frame"); }
    void onLate() override { order->push_back("late"); }
    void Call() { order->push_back("call"); }
    Routine routine() {
      co_await nextFrame();
      order->push_back("routine");
    }
  };
  static const MemberTable<Both> kBoth = Members<&Both::Call>{};
  const Ref<Both> both = makeObject()->add<Both>();
  both->order = &order;
  both->callLater("Call", 0);
  both->start(both->routine());
  frames();
  EXPECT_THAT(order,
      ElementsAre("input", "frame", "contacts", "routine", "call", "animation", "late", "layout", "drawing", "end"));
}

TEST_F(Frames, FailingListenerOfAFrameStageDoesntStopTheOthers) {
  struct Part : CallbackReceiver {
    void run() { throw Error("no luck"); }
  } part;
  int others = 0;
  World::current().at(Stage::End) += Callback<>(&part, &Part::run);
  World::current().at(Stage::End) += [&] { ++others; };
  frames();
  EXPECT_EQ(others, 1);
  EXPECT_TRUE(log.take("Part: no luck"));
}

TEST_F(Frames, LogListenerCanIgnoreOtherThreadsAndDoesntGetItsOwnLines) {
  std::vector<std::string> onMain, onAny;
  std::mutex mutex;
  const auto main = Log::listen(Log::From::MainThread, [&](const LogLine& line) {
    onMain.push_back(line.text);
    Log::info("heard {}", line.text);
  });
  auto any = Log::listen(Log::From::AnyThread, [&](const LogLine& line) {
    const std::scoped_lock lock(mutex);
    onAny.push_back(line.text);
  });
  Log::info("here");
  std::thread([] { Log::info("there"); }).join();
  any.reset();
  Log::info("later");
  EXPECT_THAT(onMain, ElementsAre("here", "later"));
  EXPECT_THAT(onAny, ElementsAre("here", "there"));
}

#ifndef NDEBUG
TEST_F(Frames, ObjectsCanBeCreatedOnlyOnTheMainThread) {
  std::thread([] { EXPECT_THROW(makeObject(), Error); }).join();
}
#endif

TEST(Randoms, SameSeedGivesTheSameNumbersEverywhere) {
  Random random(42);
  EXPECT_THAT((std::vector{random.whole(0, 100), random.whole(0, 100), random.whole(-5, 5), random.whole(3, 3)}),
      ElementsAre(74, 15, -3, 3));
  for (int i = 0; i < 1000; ++i) {
    const float fraction = random.fraction();
    EXPECT_TRUE(fraction >= 0 && fraction <= 1);
  }
}

}  // namespace
}  // namespace Ostra
