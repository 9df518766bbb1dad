#include <gmock/gmock.h>

#include "service/Password.h"
#include "service/PredefinedRequestAnswers.h"
#include "service/RequestProcessor.h"

namespace Ostra {
namespace {

JsonObject login(const std::string& account) {
  return {{"path", "/UserServer/dwr/jsonp/UserBean/regUserNewJSON"}, {"param2", account}};
}

TEST(Accounts, PasswordsAreCheckedButNotStored) {
  PredefinedRequestAnswers answers;
  answers.read("content/service");
  const auto ask = [&](const std::string& account) {
    JsonObject asked = login(account);
    const std::string toProve = answers.answer(asked).toProve;
    EXPECT_EQ(toProve, account);
    const Json* const kept = answers.remembered("passwords", account.substr(0, 3));
    asked["proven"] = toProve;
    asked["proof"] = hashPassword(account.substr(4), kept ? jsonText(*kept) : "");
    return answers.answer(asked).content.as_object();
  };
  EXPECT_TRUE(ask("ann:open sesame").contains("userId"));
  EXPECT_TRUE(ask("ann:open sesame").contains("userId"));
  EXPECT_TRUE(ask("ann:sesame").contains("errorMsg"));
  ask("bob:open sesame");
  const JsonObject& kept = answers.state.at("passwords").as_object();
  EXPECT_THAT(writeJson(answers.state), testing::Not(testing::HasSubstr("sesame")));
  EXPECT_NE(kept.at("ann"), kept.at("bob"));
}

TEST(Accounts, AnswersContainTheTimeOfTheGivenClock) {
  WallTime now{std::chrono::sys_days{std::chrono::year{2026} / 3 / 14}};
  PredefinedRequestAnswers answers;
  answers.clock = [&] { return now; };
  answers.add(parseJson(R"({"when": {"message": "C2S_PING"}, "answer": "{now_ms}"})", "a row"));
  const auto ask = [&] { return answers.answer({{"message", "C2S_PING"}}).content.as_int64(); };
  const int64_t before = ask();
  now += std::chrono::hours(8);
  EXPECT_EQ(ask(), before + 8 * 3600 * 1000);
}

// Such as after a mistake in content/service/, while the log of requests is off.
TEST(ServiceLog, FaultyAnswerIsReportedAsAnError) {
  std::string errors;
  const LocalService::Options options{.tellError = [&](const std::string& line) { errors += line; }};
  RequestProcessor processor(options);
  processor.answers.add(parseJson(R"({"when": {"path": "/x"}, "answer": "{json:README.md}"})", "a row"));
  EXPECT_EQ(processor.answer({{"path", "/x"}}).fault.status, 500);
  EXPECT_THAT(errors, testing::AllOf(testing::HasSubstr("/x"), testing::HasSubstr("README.md")));
}

// After such a refusal, the player must log in again. The authors of scripts must learn why.
TEST(ServiceLog, UnexpectedRefusalIsReportedAsAnError) {
  std::string errors;
  const LocalService::Options options{
      .answers = "content/service", .tellError = [&](const std::string& line) { errors = line; }};
  RequestProcessor processor(options);
  RequestProcessor::PlayerConnection connection;
  const auto errorOf = [&](const char* message) {
    errors.clear();
    processor.answer({{"message", message}, {"user", 7}, {"server", 1}, {"building", 0}, {"time", 0}}, &connection);
    return errors;
  };
  EXPECT_EQ(errorOf("C2S_Clan_Found"), "C2S_Clan_Found is refused: This connection isn't logged in as player 7");
  EXPECT_EQ(errorOf("C2S_Clan_Fund"), "C2S_Clan_Fund: no answer row fits, and the city has no answer");
  EXPECT_EQ(errorOf("C2S_PING"), "");
}

}  // namespace
}  // namespace Ostra
