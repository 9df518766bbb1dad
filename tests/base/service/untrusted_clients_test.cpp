// Every program on this computer reaches the service, and so may a page that is open in a browser.
#include <fstream>
#include <thread>

#include "../../service/UntrustedClient.h"
#include "DiskFaults.h"
#include "GameTablesOfContent.h"
#include "WorldTest.h"
#include "service/ClientConnections.h"
#include "service/RequestParser.h"
#include "service/RequestProcessor.h"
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

  UntrustedClient::Page account(const std::string& call, const std::string& headers = "") {
    return UntrustedClient(local().webPort()).get(kAccounts + call, headers);
  }
  Json login(const std::string& account) {
    return parseJson(this->account("regUserNewJSON?param2=" + account).body, "an account");
  }
  // Takes the way of an honest client, as somebody who may be another one.
  Json enter(const Json& account, int64_t as = 0) {
    const int64_t user = as ? as : account.at("userId").to_number<int64_t>();
    UntrustedClient(local().webPort())
        .get(fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param1=&param2={}&param3=0",
            user * 10'000'000 + 1, jsonText(account.at("checkId"))));
    return meet(user);
  }
  static int64_t idOf(const Json& account) { return account.at("userId").to_number<int64_t>(); }
  Json address(const Json& account, int64_t server) {  // of the game
    const std::string asked = fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param2={}",
        idOf(account) * 10'000'000 + server, jsonText(account.at("checkId")));
    return parseJson(UntrustedClient(local().webPort()).get(asked).body, "an address");
  }
  std::string name(const Json& account, const std::string& name, const std::string& head = "1") {
    return this
        ->account(fmt::format("updateNickNameById?param0={}&param1={}&param2={}&param3={}", idOf(account), name,
            jsonText(account.at("checkId")), head))
        .body;
  }
  Json meet(int64_t user) {
    UntrustedClient guest(local().gamePort());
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
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1);  // nobody asked for the address
  EXPECT_EQ(enter(bob, idOf(ann)).at("error"), -1);
  EXPECT_EQ(enter(ann).at("error"), 1);
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1) << "somebody follows her in";
  address(ann, 1);
  now_ = now_.load() + std::chrono::minutes(2);
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1);  // that was long ago

  const std::string bobs = fmt::format("&param2={}", jsonText(bob.at("checkId")));
  account(fmt::format("changeServer?param0={}&param1=7", idOf(ann)) + bobs);
  EXPECT_EQ(login("ann:x").at("serverId"), "1");
  account(fmt::format("updateNickNameById?param0={}&param1=Fool", idOf(ann)) + bobs);
  EXPECT_EQ(login("ann:x").at("userServers").as_array().size(), 0u);
}

TEST_F(Strangers, FindNoServersBesideThoseOfTheList) {
  const Json ann = login("ann:x");
  EXPECT_TRUE(address(ann, 8).as_object().contains("host"));
  EXPECT_FALSE(address(ann, 9).as_object().contains("host"));
  account(fmt::format("changeServer?param0={}&param1=9&param2={}", idOf(ann), jsonText(ann.at("checkId"))));
  EXPECT_EQ(login("ann:x").at("serverId"), "1");
}

// All three numbers of a header are about one player.
TEST_F(Strangers, ComeUnderNoNumberThatIsntTheirs) {
  const auto read = [](const char* head) { return readGameMessage(std::string(head) + "!#1!#TownHall!#0!#0!#0!#"); };
  EXPECT_EQ(read("10010000001!#1").at("user"), 1001);
  EXPECT_THROW(read("10000000001!#10000001"), Error);  // together they are the other's long id
}

TEST_F(Strangers, WithoutAnAccountLeaveNothingBehind) {
  const std::string book(2000, 'x');
  for (const char* const nobody : {"null", "", "0"}) {
    account(fmt::format("changeServer?param0={}&param1=2&param2=nonsense", nobody));
    account(fmt::format("changeServer?param0={}&param1={}&param2=nonsense", nobody, book));
    account(fmt::format("updateNickNameById?param0={}&param1=Bob&param2=nonsense&param3=1", nobody));
  }
  for (const char* const kind : {"chosen", "names", "roles", "heads"}) EXPECT_TRUE(local().remembered(kind).is_null());
  const Json ann = login("ann:x");
  for (const char* const zeros : {"0", "00", "000"})  // nor does she have more than one place
    account(fmt::format("changeServer?param0={}{}&param1=2&param2={}", zeros, idOf(ann), jsonText(ann.at("checkId"))));
  EXPECT_EQ(local().remembered("chosen").as_object().size(), 1u);
}

TEST_F(Strangers, HaveOneNameEachThatHarmsNobodyWhoReadsIt) {
  const Json ann = login("ann:x"), bob = login("bob:x");
  constexpr const char *kTaken = R"({"reply":"0"})", *kRefused = R"({"reply":"-1"})";
  EXPECT_EQ(name(ann, "Fox"), kTaken);
  EXPECT_EQ(name(bob, "Fox"), kRefused);
  EXPECT_EQ(name(ann, "Wolf"), kTaken);
  EXPECT_EQ(name(bob, "Fox"), kTaken) << "she has another one by now";
  EXPECT_EQ(name(ann, "%3Csize=400%3EX%3C/size%3E"), kRefused);
  EXPECT_EQ(name(ann, "Bear", std::string(2000, '1')), kRefused);
  name(ann, "Bear", "none");
  EXPECT_EQ(enter(ann).at("data").at("city").at("userExInfoVO").at("head"), "1");
}

// Who begins with one tap gets a name and a password, and logs in with them when he has read them.
TEST_F(Strangers, CantTakeANameThatSomebodyWasGiven) {
  for (int i = 1; i < 4; ++i) login(fmt::format("player100{}:x", i));
  const Json given = parseJson(account("UserFastReg?param0=").body, "a new account");
  const std::string name = jsonText(given.at("name"));
  EXPECT_TRUE(login(name + ":x").as_object().contains("errorMsg"));
  EXPECT_TRUE(login(name + ":" + jsonText(given.at("password"))).as_object().contains("userId"));
  EXPECT_NE(jsonText(parseJson(account("UserFastReg?param0=").body, "another one").at("name")), name);
}

TEST_F(Strangers, PagesOfABrowserAreSentAway) {
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Origin: http://evil.example\r\n").status, 400);
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Sec-Fetch-Site: cross-site\r\n").status, 400);
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Host: evil.example:80\r\n").status, 400);  // his name for 127.0.0.1
}

TEST_F(Strangers, WhoGuessesPasswordsHasAFewTriesAndHoldsNobodyUp) {
  login("ann:right");
  for (int i = 0; i < 5; ++i) EXPECT_EQ(jsonText(login("ann:wrong").at("errorMsg")), "账号或密码不对，请重新输入。");
  EXPECT_EQ(jsonText(login("ann:right").at("errorMsg")), "密码错了太多次，请一分钟后再试。");
  EXPECT_TRUE(login("bob:x").as_object().contains("userId"));

  std::atomic<int> guessed = 0;  // all at once
  std::vector<std::thread> guessing;
  for (int i = 0; i < 12; ++i)
    guessing.emplace_back([&] { guessed += jsonText(login("bob:wrong").at("errorMsg")).starts_with("账号"); });
  for (std::thread& each : guessing) each.join();
  EXPECT_EQ(guessed, 5);
}

TEST_F(Strangers, WhoWantAnAccountWaitForThoseWhoHaveOne) {
  constexpr int kNewcomers = 40;
  login("ann:x");
  std::vector<std::unique_ptr<UntrustedClient>> newcomers;
  for (int i = 0; i < kNewcomers; ++i) {
    newcomers.push_back(std::make_unique<UntrustedClient>(local().webPort()));
    newcomers.back()->send(
        fmt::format("GET {}regUserNewJSON?param2=new{}:x HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n", kAccounts, i));
  }
  EXPECT_TRUE(login("ann:x").as_object().contains("userId"));
  EXPECT_LT(local().remembered("passwords").as_object().size(), kNewcomers / 2);
}

// Who stays is no reason why others can't come.
TEST(GuestsOfTheService, HavePlacesForWhoLogsIn) {
  boost::asio::io_context io;
  boost::asio::ip::tcp::acceptor door(io, {boost::asio::ip::address_v4::loopback(), 0});
  ClientConnections guests(8);
  const auto come = [&](int64_t account = 0) {
    boost::asio::ip::tcp::socket socket(io);
    socket.open(boost::asio::ip::tcp::v4());
    const auto guest = guests.welcome(std::move(socket));
    guest->account = account;
    return guest;
  };
  constexpr int64_t kAnn = 1, kCrowd = 2;
  const auto ann = come(kAnn);
  std::vector<std::shared_ptr<ClientConnection>> crowd;
  for (int i = 0; i < 20; ++i) crowd.push_back(come(kCrowd));
  const auto bob = come(), cid = come();
  EXPECT_TRUE(bob->socket.is_open() && cid->socket.is_open());
  EXPECT_TRUE(ann->socket.is_open()) << "she has one place, and says little";
}

TEST_F(Strangers, AreToldWhatNobodyAnswersAndBringNoBooks) {
  const Json ann = login("ann:x");
  UntrustedClient(local().webPort())
      .get(fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param2={}",
          ann.at("userId").to_number<int64_t>() * 10'000'000 + 1, jsonText(ann.at("checkId"))));
  UntrustedClient guest(local().gamePort());
  guest.verify("");
  guest.say("1", ann.at("userId").to_number<int64_t>(), {"M1"});
  guest.hear();
  guest.say("C2S_No_Such_Thing", ann.at("userId").to_number<int64_t>());
  EXPECT_EQ(guest.hear().at("exInfo"), "unknown");
  constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
  guest.say("C2S_Get_Point_Count", idOf(ann), {"Pnt_AP"}, kNever);
  EXPECT_EQ(guest.hear().at("error"), 1);
  EXPECT_EQ(UntrustedClient(local().webPort()).post("/err", "param0=a small report").status, 200);
  EXPECT_THROW(UntrustedClient(local().webPort()).post("/err", std::string(15 << 20, 'x')), std::exception);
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

TEST_F(Strangers, AFileThatIsGoneOrEmptyIsADamagedOne) {
  const std::filesystem::path file = dataFolder() / "service.json.cities";
  login("bob:x");
  const Json ann = login("ann:x");  // if all began anew she would be the first
  for (const bool isGone : {true, false}) {
    for (int start = 0; start < 2; ++start) {  // there is a copy of the last one
      restart();
      local();
    }
    restart();
    std::filesystem::remove(file);
    if (!isGone) std::ofstream(file).close();
    EXPECT_EQ(login("ann:x").at("userId"), ann.at("userId"));
  }
}

// A killed service leaves its newest work beside the file.
TEST_F(Strangers, WhatWasThereAtTheLastStartOutlivesADamageToTheRest) {
  const std::filesystem::path file = dataFolder() / "service.json.cities", beside = file.string() + "-wal";
  const auto kill = [&] {
    const std::string kept = *readFile(file), rest = *readFile(beside);
    restart();
    replaceFile(file, kept);
    replaceFile(beside, rest);
  };
  login("bob:x");
  const Json ann = login("ann:x");
  kill();
  login("cid:x");
  kill();
  std::string damaged = *readFile(beside);
  damaged.at(100) ^= 0x55;
  replaceFile(beside, damaged);
  EXPECT_EQ(login("ann:x").at("userId"), ann.at("userId"));
}

TEST_F(Strangers, ACityThatIsGoneIsToldAndNotFoundedAnew) {
  const Json ann = login("ann:x");
  ASSERT_EQ(enter(ann).at("error"), 1);
  restart();
  Store(dataFolder() / "service.json.cities").run("DELETE FROM cities");
  EXPECT_EQ(enter(ann).at("error"), 500);
}

TEST_F(Strangers, WhatCantBeWrittenDidntHappen) {
  const auto ask = [](RequestProcessor& processor, const std::string& name) {
    const JsonObject said = {{"path", kAccounts + std::string("regUserNewJSON")}, {"param2", name + ":x"},
        {"proven", name + ":x"}, {"proof", name}};
    return processor.answer(said).content;
  };
  const LocalService::Options kept = options();
  for (int change = 1; change < 60; change += 3) {
    std::filesystem::remove_all(dataFolder());
    {
      RequestProcessor processor(kept);
    }
    withFullDisk(
        change,
        [&] {
          try {
            RequestProcessor processor(kept);
            const bool isKnown = ask(processor, "ann").is_object();
            EXPECT_EQ(ask(processor, "ann").is_object(), isKnown) << change;
          } catch (const Error&) {  // it can't even begin
          }
        },
        dataFolder());
    RequestProcessor processor(kept);
    const Json ann = ask(processor, "ann"), bob = ask(processor, "bob");
    EXPECT_NE(ann.at("userId"), bob.at("userId")) << change;
  }
}

TEST_F(Strangers, ABattleThatCantBeWrittenDoesntBeginAndCostsNothing) {
  constexpr Cities::Player kAnn{7, 1};
  const JsonObject begins = {{"message", "C2S_PVE_Init"}, {"user", kAnn.user}, {"server", kAnn.server}, {"building", 0},
      {"time", 0}, {"param0", "Exp_Mission_1_Small_1"}};
  const LocalService::Options kept = options();
  const auto points = [&] {
    RequestProcessor processor(kept);
    return processor.cities().get(kAnn).at("recoverAtts").at(0).at("curPoint").to_number<int64_t>();
  };
  int prevented = 0;
  for (bool isBegun = false; !isBegun;) {
    std::filesystem::remove_all(dataFolder());
    RequestProcessor(kept).cities().change(kAnn, {});
    const int64_t before = points();
    const auto begin = [&] {
      try {
        RequestProcessor processor(kept);
        RequestProcessor::Visitor ann{kAnn};
        isBegun = processor.answer(begins, &ann).fault.status == 0;
      } catch (const Error&) {  // the service can't even start
      }
    };
    withFullDisk(prevented + 1, begin, dataFolder());
    ASSERT_EQ(points(), before - (isBegun ? 4 : 0)) << prevented;
    prevented += !isBegun;
  }
  EXPECT_GT(prevented, 3);
}

}  // namespace
}  // namespace Ostra
