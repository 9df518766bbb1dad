#include <atomic>
#include <thread>

#include "WorldTest.h"
#include "core/OstraSynchronize.h"
#include "core/ThreadRun.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Workers : public WorldTest {
protected:
  template <class Condition>
  static bool waitFor(const Condition& condition) {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    while (!condition() && std::chrono::steady_clock::now() < end)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return condition();
  }

  std::vector<std::string> heard;
};

TEST_F(Workers, AtMostEightActionsRunAtOnceEvenAfterFailures) {
  for (int i = 0; i < 20; ++i) ThreadRun::RunAsync([] { throw Error("dropped"); });

  std::atomic<int> running = 0, most = 0, ended = 0;
  std::atomic<bool> go = false;
  const auto work = [&] {
    most = std::max<int>(most, ++running);
    go.wait(false);
    --running;
    ++ended;
  };
  for (int i = 0; i < 8; ++i) ThreadRun::RunAsync(work);
  ASSERT_TRUE(waitFor([&] { return running == 8; }));
  std::thread ninth([&] { ThreadRun::RunAsync(work); });
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  EXPECT_EQ(running, 8);
  go = true;
  go.notify_all();
  ninth.join();
  EXPECT_TRUE(waitFor([&] { return ended == 9; }));
  EXPECT_EQ(most, 8);
}

TEST_F(Workers, ResultsArriveInTheNextFrame) {
  std::atomic<bool> done = false;
  std::thread::id ranOn;
  ThreadRun::RunAsync([&] {
    ThreadRun::QueueOnMainThread(
        [&](const std::string& result) {
          heard.push_back(result);
          ranOn = std::this_thread::get_id();
          ThreadRun::QueueOnMainThread([&] { heard.push_back("later"); });
        },
        std::string("result"));
    done = true;
  });
  ASSERT_TRUE(waitFor([&] { return done.load(); }));
  EXPECT_THAT(heard, IsEmpty());
  frames();
  EXPECT_THAT(heard, ElementsAre("result"));
  EXPECT_EQ(ranOn, std::this_thread::get_id());
  frames();
  EXPECT_THAT(heard, ElementsAre("result", "later"));
}

TEST_F(Workers, DelaysFollowTheGameClock) {
  frames(5, 1);
  ThreadRun::QueueOnMainThread([&] { heard.push_back("a"); }, 2);
  ThreadRun::QueueOnMainThread([&] { heard.push_back("b"); }, 1.5f);
  frames(1, 1);
  EXPECT_THAT(heard, IsEmpty());
  World::current().clock.setTimeScale(0);
  frames(5, 1);
  EXPECT_THAT(heard, IsEmpty());
  World::current().clock.setTimeScale(1);
  ThreadRun::QueueOnMainThread([&] { heard.push_back("at once"); });
  frames(1, 1);
  EXPECT_THAT(heard, ElementsAre("at once", "a", "b"));
}

TEST_F(Workers, ShutdownWaitsForRunningActionsBeforeServicesEnd) {
  static std::atomic<int> seen;
  seen = 0;
  struct Late {
    int value = 7;
    ~Late() { value = -1; }
  };
  std::atomic<bool> began = false;
  ThreadRun::RunAsync([&] {
    Late& late = service<Late>();
    began = true;
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
    seen = late.value;
  });
  ASSERT_TRUE(waitFor([&] { return began.load(); }));
  restart();
  EXPECT_EQ(seen, 7);
}

TEST_F(Workers, PostponedActionsMayAddMoreActions) {
  ThreadMainFuns& later = ThreadMainFuns::Instance();
  later.AddAbilityFun([&] {
    heard.push_back("first");
    later.AddAbilityFun([&] { heard.push_back("added"); });
    throw Error("one fails");
  });
  later.RunAbilityFun();
  later.RunAbilityFun();
  EXPECT_THAT(heard, ElementsAre("first", "added"));
  EXPECT_TRUE(log.take("one fails"));
  later.AddAbilityFun([&] { heard.push_back("never"); });
  later.ClearAbilityFun();
  later.RunAbilityFun();
  EXPECT_EQ(heard.size(), 2);
}

class SynchronizeTest : public WorldTest {
protected:
  using Script = OstraSynchronize::OstraSynchronizeScript;
  struct Manager : OstraSynchronize::IOstraSynchronize {
    Manager(std::string name, std::vector<std::string>& heard) : name(std::move(name)), heard(heard) {}
    void Synchronize() override {
      heard.push_back(name);
      if (onSynchronize) std::exchange(onSynchronize, nullptr)();
    }
    void Dispose() override {
      heard.push_back("end of " + name);
      if (leavesAtItsEnd) Script::RemoveSynchronizeItem(*this);
    }
    std::string name;
    std::vector<std::string>& heard;
    std::function<void()> onSynchronize;
    bool leavesAtItsEnd = false;
  };

  std::vector<std::string> turn() {
    heard.clear();
    frames();
    return heard;
  }

  std::vector<std::string> heard;
  Manager text{"text", heard}, socket{"socket", heard}, http{"http", heard};
};

TEST_F(SynchronizeTest, ManagersAreUpdatedInOrderAndDisposedOnce) {
  Script::RemoveSynchronizeItem(text);
  Script::AddSynchronizeItem(text);
  Script::AddSynchronizeItem(socket);
  {
    Manager gone("gone", heard);
    Script::AddSynchronizeItem(gone);
  }
  text.onSynchronize = [&] {
    Script::AddSynchronizeItem(http);
    throw Error("a fault of one manager");
  };
  EXPECT_THAT(turn(), ElementsAre("text", "socket", "http"));
  EXPECT_TRUE(log.take("a fault of one manager"));
  Script::RemoveSynchronizeItem(socket);
  EXPECT_THAT(turn(), ElementsAre("text", "http"));
  heard.clear();
  text.leavesAtItsEnd = true;
  restart();
  EXPECT_THAT(heard, ElementsAre("end of text", "end of http"));
}

class SingletonTest : public WorldTest {};

struct DestroyableSingleton : KvLib::Singleton<DestroyableSingleton> {
  int value = 0;
  void destroyInstance() { setNull(); }
};

struct InScene : SingleTon<InScene> {};

TEST_F(SingletonTest, DestroyedSingletonIsCreatedAgain) {
  DestroyableSingleton::Instance().value = 3;
  EXPECT_EQ(DestroyableSingleton::Instance().value, 3);
  DestroyableSingleton::Instance().destroyInstance();
  EXPECT_EQ(DestroyableSingleton::Instance().value, 0);
}

TEST_F(SingletonTest, SceneSingletonIsFoundInTheScene) {
  EXPECT_FALSE(InScene::Instance());
  const auto first = makeObject("first")->add<InScene>(), second = makeObject("second")->add<InScene>();
  EXPECT_EQ(InScene::Instance(), second);
  destroy(second);
  EXPECT_EQ(InScene::Instance(), first);
  destroy(Ref<Object>(first->object()));
  EXPECT_FALSE(InScene::Instance());
}

}  // namespace
}  // namespace Ostra
