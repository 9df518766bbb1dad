// Any program on this computer can connect to the service, and so can a web page that is open in a browser.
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

class UntrustedClients : public WorldTest {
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

  UntrustedClient::HttpResponse account(const std::string& call, const std::string& headers = "") {
    return UntrustedClient(local().webPort()).get(kAccounts + call, headers);
  }
  Json login(const std::string& account) {
    return parseJson(this->account("regUserNewJSON?param2=" + account).body, "an account");
  }
  // Logs in as the client does: asks for the address of the game, then connects. `as` is the user id that is sent; 0:
  // the account's own.
  Json enter(const Json& account, int64_t as = 0) {
    const int64_t user = as ? as : account.at("userId").to_number<int64_t>();
    UntrustedClient(local().webPort())
        .get(fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param1=&param2={}&param3=0",
            user * 10'000'000 + 1, jsonText(account.at("checkId"))));
    return meet(user);
  }
  static int64_t idOf(const Json& account) { return account.at("userId").to_number<int64_t>(); }
  Json address(const Json& account, int64_t server) {  // returns the address of the game server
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
    UntrustedClient client(local().gamePort());
    client.verify("");
    client.say("1", user, {"M1"});
    return client.hear();
  }

  std::atomic<WallTime> now_ = WallTime(std::chrono::hours(24 * 365 * 50));

private:
  std::unique_ptr<LocalService> local_;
};

TEST_F(UntrustedClients, InvalidAccountNamesAreRefused) {
  EXPECT_EQ(account("regUserNewJSON?param2=%ff%fe:x").status, 400);
  EXPECT_TRUE(login("%e2%80%ae:x").as_object().contains("errorMsg"));                 // a right-to-left override
  EXPECT_TRUE(login(std::string(300, 'a') + ":x").as_object().contains("errorMsg"));  // too long
  const Json ann = login("ann:x");
  restart();
  EXPECT_EQ(login("ann:x").at("userId"), ann.at("userId"));
}

TEST_F(UntrustedClients, RequestsNeedTheSecretCheckIdFromTheLogin) {
  const Json ann = login("ann:x"), bob = login("bob:x");
  // Refused: the client must first ask the web service for the address of the game server.
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1);
  EXPECT_EQ(enter(bob, idOf(ann)).at("error"), -1);
  EXPECT_EQ(enter(ann).at("error"), 1);
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1) << "a second connection must ask for the address again";
  address(ann, 1);
  now_ = now_.load() + std::chrono::minutes(2);
  EXPECT_EQ(meet(idOf(ann)).at("error"), -1);  // the client asked for the server's address too long ago

  const std::string bobs = fmt::format("&param2={}", jsonText(bob.at("checkId")));
  account(fmt::format("changeServer?param0={}&param1=7", idOf(ann)) + bobs);
  EXPECT_EQ(login("ann:x").at("serverId"), "1");
  account(fmt::format("updateNickNameById?param0={}&param1=Fool", idOf(ann)) + bobs);
  EXPECT_EQ(login("ann:x").at("userServers").as_array().size(), 0u);
}

TEST_F(UntrustedClients, OnlyListedServersCanBeChosen) {
  const Json ann = login("ann:x");
  EXPECT_TRUE(address(ann, 8).as_object().contains("host"));
  EXPECT_FALSE(address(ann, 9).as_object().contains("host"));
  account(fmt::format("changeServer?param0={}&param1=9&param2={}", idOf(ann), jsonText(ann.at("checkId"))));
  EXPECT_EQ(login("ann:x").at("serverId"), "1");
}

TEST_F(UntrustedClients, HeaderWithTheIdOfAnotherServerIsRefused) {
  const auto read = [](const char* head) { return readGameMessage(std::string(head) + "!#1!#TownHall!#0!#0!#0!#"); };
  EXPECT_EQ(read("10010000001!#1").at("user"), 1001);
  EXPECT_THROW(read("10000000001!#10000001"), Error);  // this player is on server 1, not on server 10000001
}

TEST_F(UntrustedClients, RequestsWithoutAnAccountStoreNothing) {
  const std::string longText(2000, 'x');
  for (const char* const nobody : {"null", "", "0"}) {
    account(fmt::format("changeServer?param0={}&param1=2&param2=nonsense", nobody));
    account(fmt::format("changeServer?param0={}&param1={}&param2=nonsense", nobody, longText));
    account(fmt::format("updateNickNameById?param0={}&param1=Bob&param2=nonsense&param3=1", nobody));
  }
  for (const char* const kind : {"chosen", "names", "roles", "heads"}) EXPECT_TRUE(local().remembered(kind).is_null());
  const Json ann = login("ann:x");
  for (const char* const zeros : {"0", "00", "000"})  // an id with leading zeros must not create another entry
    account(fmt::format("changeServer?param0={}{}&param1=2&param2={}", zeros, idOf(ann), jsonText(ann.at("checkId"))));
  EXPECT_EQ(local().remembered("chosen").as_object().size(), 1u);
}

TEST_F(UntrustedClients, PlayerNamesAreUniqueAndWithoutMarkup) {
  const Json ann = login("ann:x"), bob = login("bob:x");
  constexpr const char *kAccepted = R"({"reply":"0"})", *kRefused = R"({"reply":"-1"})";
  EXPECT_EQ(name(ann, "Fox"), kAccepted);
  EXPECT_EQ(name(ann, "Fox"), kAccepted) << "the answer was lost, and Ann tries again";
  EXPECT_EQ(name(bob, "Fox"), kRefused);
  EXPECT_EQ(name(ann, "Wolf"), kAccepted);
  EXPECT_EQ(name(bob, "Fox"), kAccepted) << "Ann has changed her name, so another player can use Fox";
  EXPECT_EQ(name(ann, "%3Csize=400%3EX%3C/size%3E"), kRefused);
  for (const char* const blank : {"%20%20", "%E3%80%80", "%E3%85%A4", "%E2%A0%80"})
    EXPECT_EQ(name(ann, blank), kRefused) << blank;
  EXPECT_EQ(name(ann, "Bear", std::string(2000, '1')), kRefused);
  name(ann, "Bear", "none");
  EXPECT_EQ(enter(ann).at("data").at("city").at("userExInfoVO").at("head"), "1");
}

// Fast registration creates a name and a password. The player logs in with them later.
TEST_F(UntrustedClients, GeneratedAccountNameIsReserved) {
  for (int i = 1; i < 4; ++i) login(fmt::format("player100{}:x", i));
  const Json given = parseJson(account("UserFastReg?param0=").body, "a new account");
  const std::string name = jsonText(given.at("name"));
  EXPECT_TRUE(login(name + ":x").as_object().contains("errorMsg"));
  EXPECT_TRUE(login(name + ":" + jsonText(given.at("password"))).as_object().contains("userId"));
  EXPECT_NE(jsonText(parseJson(account("UserFastReg?param0=").body, "another one").at("name")), name);
}

// The service chooses the name. Parameters of the request must not replace it.
TEST_F(UntrustedClients, GeneratedAccountIgnoresNamesInTheRequest) {
  login("ann:x");
  for (const char* const chosen : {"mine:x", "ann:x"}) {
    const UntrustedClient::HttpResponse given = account(fmt::format("UserFastReg?offer={}", chosen));
    EXPECT_THAT(given.body, testing::HasSubstr(R"("name":"player)")) << chosen;
  }
  EXPECT_FALSE(local().remembered("passwords").as_object().contains("mine"));
}

// The service reserves memory for a message as soon as its length arrives. So connections without a login may only send
// short messages.
TEST_F(UntrustedClients, LongMessagesBeforeTheLoginCloseTheConnection) {
  const auto say = [&](size_t verification, size_t message) {
    UntrustedClient client(local().gamePort());
    client.verify(std::string(verification, 'x'));
    client.say("C2S_Battle_Log", 7, {std::string(message, 'x')});
    return client.hear();
  };
  EXPECT_EQ(say(100, 1000).at("error"), -1);  // a refusal: the connection has no login
  EXPECT_THROW(say(600, 1000), std::exception);
  EXPECT_THROW(say(100, 70'000), std::exception);
}

TEST_F(UntrustedClients, RequestsOfWebPagesAreRefused) {
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Origin: http://evil.example\r\n").status, 400);
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Sec-Fetch-Site: cross-site\r\n").status, 400);
  // This host name could resolve to 127.0.0.1.
  EXPECT_EQ(account("regUserNewJSON?param2=ann:x", "Host: evil.example:80\r\n").status, 400);
}

TEST_F(UntrustedClients, WrongPasswordsAreLimitedPerAccount) {
  login("ann:right");
  for (int i = 0; i < 5; ++i) EXPECT_EQ(jsonText(login("ann:wrong").at("errorMsg")), "账号或密码不对，请重新输入。");
  EXPECT_EQ(jsonText(login("ann:right").at("errorMsg")), "密码错了太多次，请一分钟后再试。");
  EXPECT_TRUE(login("bob:x").as_object().contains("userId"));

  std::atomic<int> guessed = 0;  // number of wrong passwords that the service has checked
  std::vector<std::thread> guessing;
  for (int i = 0; i < 12; ++i)
    guessing.emplace_back([&] { guessed += jsonText(login("bob:wrong").at("errorMsg")).starts_with("账号"); });
  for (std::thread& each : guessing) each.join();
  EXPECT_EQ(guessed, 5);

  now_ = now_.load() - std::chrono::hours(8);  // the clock was ahead, and is corrected
  EXPECT_TRUE(login("ann:right").as_object().contains("userId"));
}

// The first logins with a new name register it: one of them creates the account, and the others must find it.
TEST_F(UntrustedClients, SimultaneousLoginsWithTheRightPasswordSucceed) {
  local();
  for (const char* const kind : {"first logins", "later logins"}) {
    std::vector<Json> accounts(8);
    std::vector<std::thread> clients;
    for (Json& each : accounts) clients.emplace_back([&] { each = login("ann:right"); });
    for (std::thread& each : clients) each.join();
    for (const Json& each : accounts) {
      ASSERT_TRUE(each.as_object().contains("userId")) << kind << ": " << writeJson(each);
      EXPECT_EQ(idOf(each), idOf(accounts[0]));
    }
  }
}

TEST_F(UntrustedClients, LoginsDontWaitForRegistrations) {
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

// Connections that stay open must not keep other players out.
TEST(ClientConnections, IdleConnectionsAreClosedForNewLogins) {
  boost::asio::io_context io;
  boost::asio::ip::tcp::acceptor acceptor(io, {boost::asio::ip::address_v4::loopback(), 0});
  ClientConnections connections(8);
  const auto come = [&](int64_t account = 0) {
    boost::asio::ip::tcp::socket socket(io);
    socket.open(boost::asio::ip::tcp::v4());
    const auto connection = connections.addConnection(std::move(socket));
    connection->account = account;
    return connection;
  };
  constexpr int64_t kAnn = 1, kCrowd = 2;
  const auto ann = come(kAnn);
  std::vector<std::shared_ptr<ClientConnection>> crowd;
  for (int i = 0; i < 20; ++i) crowd.push_back(come(kCrowd));
  const auto bob = come(), cid = come();
  EXPECT_TRUE(bob->socket.is_open() && cid->socket.is_open());
  EXPECT_TRUE(ann->socket.is_open()) << "an account with a single connection keeps it";
}

TEST_F(UntrustedClients, UnknownMessagesAreAnsweredAndLargeOnesRefused) {
  const Json ann = login("ann:x");
  UntrustedClient(local().webPort())
      .get(fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param2={}",
          ann.at("userId").to_number<int64_t>() * 10'000'000 + 1, jsonText(ann.at("checkId"))));
  UntrustedClient client(local().gamePort());
  client.verify("");
  client.say("1", ann.at("userId").to_number<int64_t>(), {"M1"});
  client.hear();
  client.say("C2S_No_Such_Thing", ann.at("userId").to_number<int64_t>());
  EXPECT_EQ(client.hear().at("exInfo"), "unknown");
  constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
  client.say("C2S_Get_Point_Count", idOf(ann), {"Pnt_AP"}, kNever);
  EXPECT_EQ(client.hear().at("error"), 1);
  EXPECT_EQ(UntrustedClient(local().webPort()).post("/err", "param0=a small report").status, 200);
  EXPECT_THROW(UntrustedClient(local().webPort()).post("/err", std::string(15 << 20, 'x')), std::exception);
  EXPECT_TRUE(local().requests().empty());  // the service keeps its requests only if `keepsRequests` is set
}

// A damaged file loses at most the changes since the last start.
TEST_F(UntrustedClients, ServiceStartsWithADamagedFile) {
  const Json ann = login("ann:x");
  ASSERT_EQ(enter(ann).at("error"), 1);
  restart();
  const std::filesystem::path file = dataFolder() / "service.json.cities";
  const std::string whole = *readFile(file);
  for (size_t at = 0; at < whole.size(); at += std::max<size_t>(1, whole.size() / 11)) {
    login("ann:x");  // starts the service, which copies its undamaged database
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

TEST_F(UntrustedClients, MissingOrEmptyFileIsRestoredFromItsCopy) {
  const std::filesystem::path file = dataFolder() / "service.json.cities";
  login("bob:x");
  // Ann registers after Bob. If the service lost its accounts, Ann's next login would give her another id.
  const Json ann = login("ann:x");
  for (const bool isGone : {true, false}) {
    // The service copies its database at each start, so after these starts the copy contains both accounts.
    for (int start = 0; start < 2; ++start) {
      restart();
      local();
    }
    restart();
    std::filesystem::remove(file);
    if (!isGone) std::ofstream(file).close();
    EXPECT_EQ(login("ann:x").at("userId"), ann.at("userId"));
  }
}

// A service that is killed leaves its latest changes in the write-ahead log.
TEST_F(UntrustedClients, DamagedDatabaseLogLosesOnlyChangesSinceTheLastStart) {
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

TEST_F(UntrustedClients, MissingCityIsAnErrorAndIsNotReplaced) {
  const Json ann = login("ann:x");
  ASSERT_EQ(enter(ann).at("error"), 1);
  restart();
  ServiceDatabase(dataFolder() / "service.json.cities").run("DELETE FROM cities");
  EXPECT_EQ(enter(ann).at("error"), 500);
}

TEST_F(UntrustedClients, AccountIsOnlyConfirmedIfItIsStored) {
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
          } catch (const Error&) {  // the service may fail to start with a full disk
          }
        },
        dataFolder());
    RequestProcessor processor(kept);
    const Json ann = ask(processor, "ann"), bob = ask(processor, "bob");
    EXPECT_NE(ann.at("userId"), bob.at("userId")) << change;
  }
}

TEST_F(UntrustedClients, BattleThatCantBeStoredDoesntBeginAndCostsNothing) {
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
        RequestProcessor::PlayerConnection ann{kAnn};
        isBegun = processor.answer(begins, &ann).fault.status == 0;
      } catch (const Error&) {  // the service may fail to start with a full disk
      }
    };
    withFullDisk(prevented + 1, begin, dataFolder());
    ASSERT_EQ(points(), before - (isBegun ? 4 : 0)) << prevented;
    prevented += !isBegun;
  }
  EXPECT_GT(prevented, 3);
}

// After a long silence, a connection delivers old requests all at once. A battle keeps its length, so that an honest
// player doesn't lose the victory. A client can't pretend that a battle was longer than it can have been.
TEST_F(UntrustedClients, BattleThatArrivesLateKeepsItsLength) {
  using std::chrono::seconds;
  constexpr Cities::Player kAnn{7, 1};
  const LocalService::Options kept = options();
  RequestProcessor processor(kept);
  processor.cities().change(kAnn, {});
  RequestProcessor::PlayerConnection ann{kAnn};
  const auto say = [&](const char* message, const char* parameter, seconds ago) {
    const int64_t time = (now_.load() - ago).time_since_epoch() / std::chrono::milliseconds(1);
    const JsonObject request = {{"message", message}, {"user", kAnn.user}, {"server", kAnn.server}, {"building", 0},
        {"time", time}, {"param0", parameter}};
    return processor.answer(request, &ann).fault.status == 0;
  };
  struct Battle {
    seconds begun, ended;  // how long ago
    bool counts;
  };
  constexpr seconds kAgesAgo{std::chrono::years(30)};
  for (const Battle& battle : {Battle{seconds(20), seconds(0), true}, {seconds(240), seconds(120), true},
           {seconds(90), seconds(61), true}, {seconds(90), seconds(59), true}, {seconds(90), seconds(0), true},
           {seconds(1), seconds(0), false}, {seconds(240), seconds(239), false}, {kAgesAgo, kAgesAgo, false}}) {
    SCOPED_TRACE(fmt::format("begun {} s ago, ended {} s ago", battle.begun.count(), battle.ended.count()));
    now_ = now_.load() + std::chrono::hours(1);
    EXPECT_TRUE(say("C2S_PVE_Init", "Exp_Mission_1_Small_1", battle.begun));
    EXPECT_EQ(say("C2S_PVE_Result", "3", battle.ended), battle.counts);
  }

  // Two battles of two minutes can't have taken place in the same two minutes.
  now_ = now_.load() + std::chrono::hours(1);
  for (const bool isFirst : {true, false}) {
    EXPECT_TRUE(say("C2S_PVE_Init", "Exp_Mission_1_Small_1", seconds(240)));
    EXPECT_EQ(say("C2S_PVE_Result", "3", seconds(120)), isFirst);
  }
}

}  // namespace
}  // namespace Ostra
