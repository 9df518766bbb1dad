#include <thread>

#include "app/Platform.h"
#include "app/Preferences.h"
#include "assets/GameVersionManager.h"
#include "channels/SendLogToServer.h"
#include "channels/TrackSendHelper.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "net/HttpRequestManager.h"
#include "net/ServiceTest.h"
#include "resources/Resources.h"
#include "state/PlayerData.h"

namespace Ostra {

using testing::ElementsAre;

namespace {

// Tests the reports that the client sends to the operator.
class OperatorReportsTest : public ServiceTest {
protected:
  OperatorReportsTest() {
    local().add(R"({"when": {"path": "*"}, "answer": "ok"})");
    dataFolder();
    begin();
  }

  void begin() {
    service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
    OstraHttp::HttpRequestManager::Instance().Init();
    service<Platform>().deviceId = "d&1";
    service<Platform>().deviceModel = "城";
    GameConfigManager::Instance().TrackPath = local().address() + "/log";
    GameConfigManager::Instance().PostLogPath = local().address() + "/err";
    GameData::PlayerData::Instance().OnCustomizeEvent += [this](const std::string& label, const ValueMap& details) {
      events.push_back(label + " " + details.at("step").as<std::string>());
    };
  }

  // Returns the log lines that the service has received.
  std::vector<std::string> uploaded() {
    std::vector<std::string> texts;
    for (const JsonObject& request : local().requests())
      if (request.at("path") == "/err")
        texts.emplace_back(parseJson(jsonText(request.at("body")), "item").at("log").get_string());
    return texts;
  }

  std::vector<std::string> events;
};

}  // namespace

TEST_F(OperatorReportsTest, EachStepOfANewPlayerIsReportedOncePerDevice) {
  GameConfigManager::Instance().TrackPrefix = "a_";
  TrackSendHelper::SendTrack(TrackType::StartGame);
  TrackSendHelper::SendTrack(TrackType::StartGame);
  ASSERT_TRUE(stepUntil([&] { return local().count("/log") == 1; }));
  const JsonObject request = local().request("/log");
  EXPECT_EQ(request.at("param0"), "d&1");
  EXPECT_EQ(request.at("param1"), "12210A4E0010020100");
  EXPECT_EQ(request.at("param2"), "a_StartGame");

  restart();
  begin();
  GameConfigManager::Instance().TrackPrefix = "a_";
  TrackSendHelper::SendTrack(TrackType::StartGame);
  GameConfigManager::Instance().TrackPrefix = "b_";
  GameConfigManager::Instance().TrackPath = "";
  TrackSendHelper::SendTrack(TrackType::StartGame);
  TrackSendHelper::SendTrack(TrackType::StartGame);
  service<Platform>().kind = PlatformKind::Editor;
  TrackSendHelper::SendTrack(TrackType::SetName);
  stepAWhile();
  EXPECT_EQ(local().count("/log"), 1);
  EXPECT_THAT(events, ElementsAre("埋点 a_StartGame", "埋点 b_StartGame"));
  EXPECT_FALSE(service<Preferences>().has("b_SetName"));
}

TEST_F(OperatorReportsTest, PrologueStepIsReportedWithThePlayersId) {
  hooks().setWaitMaskActive = [](bool) {};
  GameConfigManager::Instance().CurrentServerPath = local().address() + "/dwr/{0}";
  local().add(R"([{"when": {"path": "/dwr/*"}, "answer": "ok"}])");
  GameData::PlayerData::Instance().SetUserID(7);
  TrackSendHelper::SendTrackThread(TrackThreadType::XZMD10);
  ASSERT_TRUE(stepUntil([&] { return local().count("/dwr/jsonp/UserBean/updateGuideStep") == 1; }));
  const JsonObject request = local().request("/dwr/jsonp/UserBean/updateGuideStep");
  EXPECT_EQ(request.at("param0"), "7");
  EXPECT_EQ(request.at("param1"), "XZMD10");
}

TEST_F(OperatorReportsTest, LogIsUploadedLineByLine) {
  GameVersion::GameVersionManager::Instance().GameVersion = "1.2.0";
  SendLogToServer::Instance().Init();
  const int64_t now = wallTime.time_since_epoch() / std::chrono::milliseconds(1);
  Log::info("before");
  ASSERT_TRUE(stepUntil([&] { return local().count("/err") == 1; }));
  EXPECT_EQ(jsonText(local().request("/err").at("body")),
      fmt::format(R"({{"uid":0,"channelId":"12210A4E0010020100","logType":3,"log":"before","version":"1.2.0",)"
                  R"("deviceModel":"城","dateTime":{}}})",
          now));

  session().setUserId(7);
  session().chooseServer(2);
  session().setLogin(true);
  std::thread([] { Log::error("of a worker"); }).join();
  ASSERT_TRUE(stepUntil([&] { return local().count("/err") == 2; }));
  const Json item = parseJson(jsonText(local().request("/err").at("body")), "item");
  EXPECT_EQ(item.at("uid"), 70'000'002);
  EXPECT_EQ(item.at("logType"), 0);
  EXPECT_TRUE(log.take("of a worker"));
}

TEST_F(OperatorReportsTest, NetworkErrorsArentUploaded) {
  SendLogToServer::Instance().Init();
  for (const char* text : {"SocketError:TimedOut", "x 连接错误:y", "连接超时!", "连接超时！"}) Log::info("{}", text);
  ASSERT_TRUE(stepUntil([&] { return !uploaded().empty(); }));
  stepAWhile();
  EXPECT_THAT(uploaded(), ElementsAre("连接超时！"));
}

TEST_F(OperatorReportsTest, LogUploadsUseAtMostFourConnections) {
  SendLogToServer::Instance().Init();
  local().add(R"({"when": {"path": "/err"}, "answer": "ok", "but": {"silent": true}})");
  for (int i = 0; i < 100; ++i) Log::info("line {}", i);
  stepAWhile();
  EXPECT_LE(local().count("/err"), 4);
  frames(30, 1);  // waits until the uploads have timed out
  local().add(R"({"when": {"path": "/err"}, "answer": "ok"})");
  Log::info("later");
  ASSERT_TRUE(stepUntil([&] { return uploaded().back() == "later"; }));
}

TEST_F(OperatorReportsTest, FailedUploadCausesNoFurtherUpload) {
  SendLogToServer::Instance().Init();
  for (const char* but : {R"({"silent": true})", R"({"status": 500})", R"({"refuse": true})"}) {
    local().add({{"when", {{"path", "/err"}}}, {"answer", "ok"}, {"but", parseJson(but, "case")}});
    const int before = local().count("/err");
    Log::info("a line");
    ASSERT_TRUE(stepUntil([&] { return local().count("/err") == before + 1; }));
    frames(30, 1);  // waits until an unanswered upload has timed out
    stepAWhile();
    EXPECT_EQ(local().count("/err"), before + 1) << but;
  }
  GameConfigManager::Instance().PostLogPath = "";
  Log::info("a line");
  stepAWhile();
  EXPECT_EQ(local().count("/err"), 3);
}

}  // namespace Ostra
