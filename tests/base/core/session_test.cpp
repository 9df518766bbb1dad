#include "core/Session.h"

#include "WorldTest.h"
#include "core/Hooks.h"

namespace Ostra {
namespace {

class SessionTest : public WorldTest {};

TEST_F(SessionTest, ServerClockAdvancesFromItsLastCorrection) {
  session().setServerNow(1'000'000);
  EXPECT_EQ(session().serverNowMilliseconds(), 1'000'000);
  frames(5, 0.1);
  EXPECT_EQ(session().serverNowMilliseconds(), 1'000'500);
}

TEST_F(SessionTest, InvalidServerTimeDoesntOverflow) {
  for (const int64_t absurd : {INT64_MIN, int64_t{-1}, INT64_MAX}) {
    session().setServerNow(absurd);
    EXPECT_GE(session().serverNowMilliseconds(), 0);
  }
}

TEST_F(SessionTest, LoginIsReportedOnceAndIdsKeep64Bits) {
  int told = 0;
  const Subscription listening = session().onLoginChanged.add([&](bool) { ++told; });
  session().setLogin(true);
  session().setLogin(true);
  EXPECT_EQ(told, 1);
  session().setUserId(3'000'000'000);
  session().chooseServer(12);
  EXPECT_EQ(session().userLongId(), 30'000'000'000'000'012);
}

TEST_F(SessionTest, HookWithoutImplementationReturnsTheDefaultAndLogsOnce) {
  EXPECT_EQ(hooks().recordedRandom(1, "a"), 0.0f);
  EXPECT_EQ(hooks().recordedRandom(1, "b"), 0.0f);
  EXPECT_TRUE(log.take("recorded random values"));
  EXPECT_FALSE(log.take("recorded random values"));
  hooks().recordedRandom = [](int64_t id, const std::string&) { return static_cast<float>(id); };
  EXPECT_EQ(hooks().recordedRandom(1, "a"), 1.0f);
}

}  // namespace
}  // namespace Ostra
