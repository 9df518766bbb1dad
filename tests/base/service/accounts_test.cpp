#include <gmock/gmock.h>

#include "service/Answers.h"

namespace Ostra {
namespace {

JsonObject login(const char* account) {
  return {{"path", "/UserServer/dwr/jsonp/UserBean/regUserNewJSON"}, {"param2", account}};
}

TEST(Accounts, KnowTheirPasswordsAndDontKeepThem) {
  Answers answers;
  answers.read("content/service");
  EXPECT_TRUE(answers.answer(login("ann:open sesame")).content.as_object().contains("userId"));
  EXPECT_TRUE(answers.answer(login("ann:open sesame")).content.as_object().contains("userId"));
  EXPECT_TRUE(answers.answer(login("ann:sesame")).content.as_object().contains("errorMsg"));
  answers.answer(login("bob:open sesame"));
  const JsonObject& kept = answers.state.at("passwords").as_object();
  EXPECT_THAT(writeJson(answers.state), testing::Not(testing::HasSubstr("sesame")));
  EXPECT_NE(kept.at("ann"), kept.at("bob"));
}

TEST(Accounts, AnswersTellTheTimeOfTheClockThatTheyWereGiven) {
  WallTime now{std::chrono::sys_days{std::chrono::year{2026} / 3 / 14}};
  Answers answers;
  answers.clock = [&] { return now; };
  answers.add(parseJson(R"({"when": {"message": "C2S_PING"}, "answer": "{now_ms}"})", "a row"));
  const auto ask = [&] { return answers.answer({{"message", "C2S_PING"}}).content.as_int64(); };
  const int64_t before = ask();
  now += std::chrono::hours(8);
  EXPECT_EQ(ask(), before + 8 * 3600 * 1000);
}

}  // namespace
}  // namespace Ostra
