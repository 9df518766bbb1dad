// Every program on this computer reaches the service, and so may a page that is open in a browser.
#include <thread>

#include "../../service/Stranger.h"
#include "DiskFaults.h"
#include "GameTablesOfContent.h"
#include "WorldTest.h"
#include "service/Desk.h"
#include "world/Files.h"

namespace Ostra {
namespace {

constexpr const char* kAccounts = "/UserServer/dwr/jsonp/UserBean/";

class Strangers : public WorldTest {
protected:
  LocalService::Options options() {
    return {
        .answers = "content/service", .memory = dataFolder() / "service.json", .clock = [this] { return now_.load(); }};
  }
  LocalService& local() {
    if (!local_) local_ = std::make_unique<LocalService>(options());
    return *local_;
  }
  void restart() { local_.reset(); }

  Stranger::Page account(const std::string& call, const std::string& headers = "") {
    return Stranger(local().webPort()).get(kAccounts + call, headers);
  }
  Json login(const std::string& account) {
    return parseJson(this->account("regUserNewJSON?param2=" + account).body, "an account");
  }
  // Takes the way of an honest client, as somebody who may be another one.
  Json enter(const Json& account, int64_t as = 0) {
    const int64_t user = as ? as : account.at("userId").to_number<int64_t>();
    Stranger(local().webPort())
        .get(fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param1=&param2={}&param3=0",
            user * 10'000'000 + 1, jsonText(account.at("checkId"))));
    return meet(user);
  }
  Json meet(int64_t user) {
    Stranger guest(local().gamePort());
    guest.verify("");
    guest.say("1", user, {"M1"});
    return guest.hear();
  }

  std::atomic<WallTime> now_ = WallTime(std::chrono::hours(24 * 365 * 50));

private:
  std::unique_ptr<LocalService> local_;
};

TEST_F(Strangers, ANameThatIsNoTextIsRefusedAtTheDoor) {
  EXPECT_EQ(account("regUserNewJSON?param2=%ff%fe:x").status, 400);
  EXPECT_TRUE(login("%e2%80%ae:x").as_object().contains("errorMsg"));                 // turns all that follows around
  EXPECT_TRUE(login(std::string(300, 'a') + ":x").as_object().contains("errorMsg"));  // a book
  const Json ann = login("ann:x");
  restart();
  EXPECT_EQ(login("ann:x").at("userId"), ann.at("userId"));
}

TEST_F(Strangers, OnlyWhoHasTheCheckIdOfAnAccountActsForIt) {
  const Json ann = login("ann:x"), bob = login("bob:x");
  const auto idOf = [](const Json& account) { return account.at("userId").to_number<int64_t>(); };
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1);  // nobody asked for the address
  EXPECT_EQ(enter(bob, idOf(ann)).at("error"), -1);
  EXPECT_EQ(enter(ann).at("error"), 1);
  now_ = now_.load() + std::chrono::minutes(2);
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1);  // that was long ago

  const std::string bobs = fmt::format("&param2={}", jsonText(bob.at("checkId")));
  account(fmt::format("changeServer?param0={}&param1=7", idOf(ann)) + bobs);
  EXPECT_EQ(login("ann:x").at("serverId"), "1");
  account(fmt::format("updateNickNameById?param0={}&param1=Fool", idOf(ann)) + bobs);
  EXPECT_EQ(login("ann:x").at("userServers").as_array().size(), 0u);
}

TEST_F(Strangers, PagesOfABrowserAreSentAway) {
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Origin: http://evil.example\r\n").status, 400);
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Sec-Fetch-Site: cross-site\r\n").status, 400);
}

TEST_F(Strangers, WhoGuessesPasswordsHasAFewTriesAndHoldsNobodyUp) {
  login("ann:right");
  for (int i = 0; i < 5; ++i) EXPECT_EQ(jsonText(login("ann:wrong").at("errorMsg")), "账号或密码不对，请再看一看。");
  EXPECT_EQ(jsonText(login("ann:right").at("errorMsg")), "密码错了太多次，请一分钟后再试。");
  EXPECT_TRUE(login("bob:x").as_object().contains("userId"));
}

TEST_F(Strangers, AreToldWhatNobodyAnswersAndBringNoBooks) {
  const Json ann = login("ann:x");
  Stranger(local().webPort())
      .get(fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param2={}",
          ann.at("userId").to_number<int64_t>() * 10'000'000 + 1, jsonText(ann.at("checkId"))));
  Stranger guest(local().gamePort());
  guest.verify("");
  guest.say("1", ann.at("userId").to_number<int64_t>(), {"M1"});
  guest.hear();
  guest.say("C2S_No_Such_Thing", ann.at("userId").to_number<int64_t>());
  EXPECT_EQ(guest.hear().at("exInfo"), "unknown");
  EXPECT_EQ(Stranger(local().webPort()).post("/err", "param0=a small report").status, 200);
  EXPECT_THROW(Stranger(local().webPort()).post("/err", std::string(15 << 20, 'x')), std::exception);
  EXPECT_TRUE(local().requests().empty());  // only tests keep them
}

// What the client has shown belongs to the player: a damaged file takes at most what came since the last start.
TEST_F(Strangers, ADamagedByteNeverKeepsTheServiceFromStarting) {
  const Json ann = login("ann:x");
  ASSERT_EQ(enter(ann).at("error"), 1);
  restart();
  const std::filesystem::path file = dataFolder() / "service.json.cities";
  const std::string whole = *readFile(file);
  for (size_t at = 0; at < whole.size(); at += std::max<size_t>(1, whole.size() / 11)) {
    login("ann:x");  // a copy is made of what is sound
    restart();
    std::string damaged = *readFile(file);
    damaged[at % damaged.size()] ^= 0x55;
    replaceFile(file, damaged);
    ASSERT_NO_THROW(local()) << at;
    const Json back = login("ann:x");
    EXPECT_TRUE(back.as_object().contains("userId")) << at << writeJson(back);
    restart();
  }
}

TEST_F(Strangers, ACityThatIsGoneIsToldAndNotFoundedAnew) {
  const Json ann = login("ann:x");
  ASSERT_EQ(enter(ann).at("error"), 1);
  restart();
  Store(dataFolder() / "service.json.cities").run("DELETE FROM cities");
  EXPECT_EQ(enter(ann).at("error"), 500);
}

TEST_F(Strangers, WhatCantBeWrittenDidntHappen) {
  const auto ask = [](Desk& desk, const std::string& name) {
    const JsonObject said = {
        {"path", kAccounts + std::string("regUserNewJSON")}, {"param2", name + ":x"}, {"proof", name}};
    return desk.answer(said).content;
  };
  const LocalService::Options kept = options();
  for (int change = 1; change < 60; change += 3) {
    std::filesystem::remove_all(dataFolder());
    { Desk desk(kept); }
    withFullDisk(
        change,
        [&] {
          try {
            Desk desk(kept);
            const bool isKnown = ask(desk, "ann").is_object();
            EXPECT_EQ(ask(desk, "ann").is_object(), isKnown) << change;
          } catch (const Error&) {  // it can't even begin
          }
        },
        dataFolder());
    Desk desk(kept);
    const Json ann = ask(desk, "ann"), bob = ask(desk, "bob");
    EXPECT_NE(ann.at("userId"), bob.at("userId")) << change;
  }
}

TEST_F(Strangers, ABattleThatCantBeWrittenDoesntBeginAndCostsNothing) {
  constexpr Cities::Player kAnn{7, 1};
  const JsonObject begins = {{"message", "C2S_PVE_Init"}, {"user", kAnn.user}, {"server", kAnn.server}, {"building", 0},
      {"time", 0}, {"param0", "Exp_Mission_1_Small_1"}};
  const LocalService::Options kept = options();
  const auto points = [&] {
    Desk desk(kept);
    return desk.cities().get(kAnn).at("recoverAtts").at(0).at("curPoint").to_number<int64_t>();
  };
  int prevented = 0;
  for (bool isBegun = false; !isBegun;) {
    std::filesystem::remove_all(dataFolder());
    Desk(kept).cities().change(kAnn, {});
    const int64_t before = points();
    const auto begin = [&] {
      try {
        Desk desk(kept);
        Desk::Visitor ann{kAnn};
        isBegun = desk.answer(begins, &ann).but.status == 0;
      } catch (const Error&) {  // the service can't even start
      }
    };
    withFullDisk(prevented + 1, begin, dataFolder());
    ASSERT_EQ(points(), before - (isBegun ? 8 : 0)) << prevented;
    prevented += !isBegun;
  }
  EXPECT_GT(prevented, 3);
}

}  // namespace
}  // namespace Ostra
