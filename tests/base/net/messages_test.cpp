#include "app/OperatingSystem.h"
#include "net/MessagesTest.h"
#include "net/SendHeartMessageManager.h"
#include "net/ServerMessage.h"
#include "net/XqProtocol.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(MessagesTest, RequestCarriesItsHeaderAndTheReplyReachesAllHandlers) {
  local().add(R"({"when": {"message": "Buy"}, "answer": {"data": {"bought": "{param0}"}}})");
  listen("Buy");
  listen("Buy");
  session().setServerNow(1'700'000'000'123);
  server.SendParam("Buy", "TownHall", 9'000'000'000, {"剑", 5, int64_t{1} << 40, "a!!##b"});
  ASSERT_TRUE(stepUntilTold(2));
  const std::string reply = R"({"messageType":"Buy","error":1,"data":{"bought":"剑"}})";
  EXPECT_THAT(told, ElementsAre(reply, reply));
  const JsonObject request = local().request("Buy");
  EXPECT_EQ(request, (JsonObject{{"message", "Buy"}, {"user", 42}, {"server", 3}, {"group", "TownHall"},
                         {"building", 9'000'000'000}, {"time", 1'700'000'000'123}, {"param0", "剑"}, {"param1", "5"},
                         {"param2", "1099511627776"}, {"param3", "ab"}}));
}

TEST_F(MessagesTest, SendParamIgnoresArgumentsBehindAList) {
  server.SendParam("List", "", 0, {ValueList{"x", "y", "z"}, 1, 2});
  EXPECT_EQ(sent("List").at("param2"), "z");
  EXPECT_FALSE(local().request("List").contains("param3"));
  server.SendParam("None", "", 0);
  EXPECT_FALSE(sent("None").contains("param0"));
}

TEST_F(MessagesTest, MessagesOfWorkerThreadsAreSentInOrder) {
  std::thread([this] {
    for (int i = 0; i < 20; ++i) server.SendParam("Log", "", 0, {i});
  }).join();
  ASSERT_TRUE(stepUntil([&] { return local().count("Log") == 20; }));
  int next = 0;
  for (const JsonObject& request : local().requests())
    if (request.at("message") == "Log") EXPECT_EQ(jsonText(request.at("param0")), std::to_string(next++));
}

TEST_F(MessagesTest, EachReplyEndsItsWaitAndHidesTheWaitMask) {
  local().add(
      R"([{"when": {"message": "A"}, "answer": {"data": 1}}, {"when": {"message": "B"}, "answer": {"data": 2}}])");
  local().add(R"({"when": {"message": "A"}, "but": {"silent": true}, "times": 1})");
  listen("A");
  listen("B");
  server.SendParam("A", "", 0);
  server.SendParam("B", "", 0);
  server.SendParam("C", "", 0);
  EXPECT_EQ(masks, 2);
  ASSERT_TRUE(stepUntilTold(1));
  EXPECT_EQ(masks, 1);  // A got no reply yet, so its request still keeps the mask visible

  local().push({{"messageType", "A"}, {"data", 1}});
  ASSERT_TRUE(stepUntilTold(2));
  EXPECT_EQ(masks, 0);
  local().push({{"messageType", "A"}, {"data", 1}});  // a reply without a request
  ASSERT_TRUE(stepUntilTold(3));
  EXPECT_EQ(masks, 0);
  frames(300);
  EXPECT_EQ(told.size(), 3u);
}

TEST_F(MessagesTest, LostReplyTimesOutAlthoughLaterRequestsWereAnswered) {
  local().add(R"([{"when": {"message": "B"}, "answer": {"data": 2}}])");
  listen("B");
  server.SendParam("A", "", 0);
  frames(50);
  server.SendParam("B", "", 0);
  ASSERT_TRUE(stepUntilTold(1));
  frames(195);
  EXPECT_EQ(told.size(), 1u);
  frames(10);
  told.erase(told.begin());
  EXPECT_THAT(told, ElementsAre("Title/Silence", "logout"));
  EXPECT_TRUE(log.take("等待 A 消息返回超时.."));
  EXPECT_EQ(masks, 0);
  EXPECT_TRUE(stepUntil([&] { return local().gameConnections() == 0; }));
}

TEST_F(MessagesTest, UnexpectedErrorCodeEndsTheConnectionAndAllWaits) {
  for (const int code : {0, 2, -4, 7}) {
    local().add({{"when", {{"message", "A"}}}, {"answer", {{"error", code}, {"data", 60'000}}}});
    listen("A");
    server.SendParam("A", "", 0);
    server.SendParam("B", "", 0);
    ASSERT_TRUE(stepUntilTold(1));
    EXPECT_EQ(told[0], fmt::format("error {}", code));
    EXPECT_EQ(told.size(), code == 2 ? 2u : 1u);
    if (code == 2) EXPECT_EQ(told[1], "cool down 60000");
    EXPECT_EQ(masks, 0);
    EXPECT_FALSE(isConnected());
    told.clear();
    connect();
  }
}

TEST_F(MessagesTest, RefusedRequestRaisesTheExInfoEventOnly) {
  local().add(R"([{"when": {"message": "A"}, "answer": {"data": 1, "exInfo": "-112"}},
                  {"when": {"message": "B"}, "answer": {"data": 1, "exInfo": "2"}},
                  {"when": {"message": "C"}, "answer": {"data": 1, "exInfo": "1"}}])");
  listen("A");
  listen("C");
  server.SendParam("A", "", 0);
  server.SendParam("B", "", 0);
  server.SendParam("C", "", 0);
  ASSERT_TRUE(stepUntilTold(2));
  EXPECT_THAT(told, ElementsAre("A says -112", R"({"messageType":"C","error":1,"data":1,"exInfo":"1"})"));
  EXPECT_EQ(masks, 0);
}

TEST_F(MessagesTest, DamagedRepliesAreReportedAndLaterOnesHandled) {
  listen("A");
  server.SendParam("A", "", 0);
  const std::string damaged[] = {"{", "", "\"half \xE5\xBD\"", "[1]", R"({"messageType":"A"})",
      R"({"messageType":"A","error":"1"})", R"({"error":1})", R"({"messageType":5,"error":1})", std::string(500, '[')};
  for (const std::string& text : damaged) local().sendBytes(LocalService::frame(2, text));
  local().push({{"messageType", "A"}, {"data", "whole"}});
  ASSERT_TRUE(stepUntilTold(1));
  EXPECT_EQ(told.size(), 1u);
  EXPECT_EQ(log.faults().size(), std::size(damaged));
  log.clear();
  EXPECT_EQ(masks, 0);
}

TEST_F(MessagesTest, MessagesOfAnOldConnectionAreIgnored) {
  listen("A");
  for (int i = 0; i < 20; ++i) {
    local().push({{"messageType", "A"}, {"error", -1}});
    // Depending on `i`, the message is still in the socket, in the parser, or already parsed when the client connects
    // again.
    for (int wait = i; wait > 0; --wait) frames(1, 0.001);
    connect();
  }
  local().push({{"messageType", "A"}, {"data", 1}});
  ASSERT_TRUE(stepUntil([&] { return !told.empty() && told.back().starts_with("{"); }));
  EXPECT_TRUE(isConnected());
}

TEST_F(MessagesTest, HandlerMayFailOrRemoveItself) {
  server.AddCommandID2Event("A", [](const ServerJsonPackage&) { throw Error("a fault of mine"); });
  SendJsonDataToServerHelper::Handler once;
  once = [&](const ServerJsonPackage&) {
    told.push_back("once");
    server.RemoveCommandID2Event("B", once);
  };
  server.AddCommandID2Event("B", once);
  listen("B");
  for (const char* type : {"A", "B", "B"}) local().push({{"messageType", type}, {"data", ""}});
  ASSERT_TRUE(stepUntilTold(3));
  EXPECT_EQ(told[0], "once");
  EXPECT_EQ(told[2], told[1]);
  EXPECT_TRUE(log.take("a fault of mine"));
}

TEST_F(MessagesTest, WrongVerificationEndsTheConnectionAndIsntLogged) {
  SocketManager::Instance().Connect("127.0.0.1", local().gamePort());
  ASSERT_TRUE(stepUntil([] { return isConnected(); }));
  ServerBytesMessage::Instance().SendCommandID1("00000000");
  ASSERT_TRUE(stepUntil([&] { return local().gameConnections() == 0; }));
  EXPECT_TRUE(stepUntil([&] {
    // After the server has closed the connection, the first message may still seem to be sent.
    if (isConnected()) server.SendParam("A", "", 0);
    return SocketManager::Instance().socketStatus() == SocketManager::SocketStatus::Close;
  }));
  EXPECT_EQ(masks, 0);
  for (const LogLine& line : log.lines()) EXPECT_EQ(line.text.find("00000000"), std::string::npos);
}

// Sends a message through ServerMessage, and records the data of its replies.
class Sender : public ServerMessage, public CallbackReceiver {
public:
  Sender() { setCallBack("Move", {this, &Sender::handleMove}); }
  void move(int x, int y) { sendMessage("Move", "Wall", 7, 2, fmt::format("{}!#{}", x, y)); }
  void ask() { sendMessage("Move", "Wall", 7, 0, ""); }
  std::vector<std::string> answers;

private:
  void handleMove(const std::string& data) { answers.push_back(data); }
};

TEST_F(MessagesTest, AllSendersOfAMessageTypeGetTheDataOfEachReply) {
  local().add(
      R"([{"when": {"message": "Move", "param0": "1"}, "answer": {"data": {"x": "{param0}", "at": [1.5, null]}}},
                  {"when": {"message": "Move"}, "answer": {"data": 12}}])");
  Sender one, other;
  one.move(1, 2);
  one.ask();
  ASSERT_TRUE(stepUntil([&] { return other.answers.size() == 2; }));
  EXPECT_THAT(one.answers, ElementsAre(R"({"x":"1","at":[1.5,null]})", "12"));
  EXPECT_EQ(other.answers, one.answers);
}

TEST_F(MessagesTest, HeartbeatRunsWhileThePlayerIsLoggedIn) {
  local().add(R"({"when": {"message": "C2S_PING"}, "answer": {"data": 1700000000123}})");
  auto& heart = SendHeartMessageManager::Instance();
  heart.Init();
  std::vector<int64_t> times;
  heart.OnC2S_PINGResponse += [&](int64_t time) { times.push_back(time); };
  const auto sent = [&](size_t count) {
    return stepUntil([&] { return times.size() == count; }) && local().count("C2S_PING") == static_cast<int>(count);
  };
  service<OperatingSystem>().setFocus(false);
  service<OperatingSystem>().setFocus(true);  // sends nothing before the login

  session().setLogin(true);
  EXPECT_TRUE(sent(1));
  EXPECT_EQ(times[0], 1'700'000'000'123);
  World::current().clock.setTimeScale(0.5);  // the heartbeat follows real time
  frames(2980);
  EXPECT_TRUE(sent(1));
  frames(25);
  EXPECT_TRUE(sent(2));
  World::current().clock.setTimeScale(1);

  const auto returnAfter = [&](int seconds) {
    service<OperatingSystem>().setFocus(false);
    wallTime += std::chrono::seconds(seconds);
    service<OperatingSystem>().setFocus(true);
  };
  returnAfter(290);
  EXPECT_TRUE(sent(2));
  returnAfter(11);
  EXPECT_TRUE(sent(3));

  session().setLogin(false);
  frames(3100);
  EXPECT_TRUE(sent(3));
}

TEST_F(MessagesTest, LoginMessageUsesItsOwnFormat) {
  XqProtocol::C2S_LOGIN login;
  login.MachineModel = "Model !#5";
  server.Send(login, "0", 0);
  const JsonObject request = sent("1");
  EXPECT_EQ(request.at("param0"), "Model 5");
  EXPECT_EQ(request.at("group"), "0");
}

}  // namespace
}  // namespace Ostra
