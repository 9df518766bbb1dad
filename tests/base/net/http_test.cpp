#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>

#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "core/Session.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "net/ServiceTest.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"

namespace Ostra {
namespace {

using OstraHttp::HttpRequestManager;
using Status = OstraHttp::WebRequestContextStatus;
using testing::ElementsAre;

class Http : public ServiceTest {
protected:
  Http() {
    HttpRequestManager::Instance().Init();
    hooks().setWaitMaskActive = [this](bool open) { masks += open ? 1 : -1; };
    LanguageManager::SetLanguageType(LanguageType::CN);
    loadTable("LanguageFirst",
        "ListID CN\nUI_ServerErrorMessgae_13 Title\nUI_ServerErrorMessgae_14 Again\nUI_ServerErrorMessgae_15 "
        "Failed:{0}");
    hooks().alert = [this](const Hooks::Alert& alert) {
      told.push_back(alert.title + "/" + alert.content + "/" + alert.button);
    };
  }

  std::string url(const std::string& path) { return local().address() + path; }
  HttpMessage::Pointer get(const std::string& path) {
    return HttpMessage::RequestHttp(url(path), HttpMethods::Get, "", tell(), tellError());
  }
  HttpMessage::OnText tell() {
    return [this](const std::string& text) { told.push_back(text); };
  }
  HttpMessage::OnError tellError() {
    return
        [this](HttpMessage& message) { told.emplace_back(webExceptionName(message.RequestContext()->ErrorStatus())); };
  }
  // Sends a request, and returns the server's side of its connection, so that the test can write the answer itself.
  boost::asio::ip::tcp::socket getFromTest() {
    boost::asio::ip::tcp::acceptor acceptor(io_, {boost::asio::ip::address_v4::loopback(), 0});
    sent = HttpMessage::RequestHttp(fmt::format("http://127.0.0.1:{}/", acceptor.local_endpoint().port()),
        HttpMethods::Get, "", tell(), tellError());
    return acceptor.accept();
  }
  // Writes the rest of an answer. Returns when the client has closed the connection, so no callback can follow later.
  void finish(boost::asio::ip::tcp::socket server, std::string_view rest) {
    boost::system::error_code error;
    boost::asio::write(server, boost::asio::buffer(rest), error);
    server.shutdown(boost::asio::socket_base::shutdown_send, error);
    for (std::string asked(1000, ' '); !error;) server.read_some(boost::asio::buffer(asked), error);
    frames(3);
  }
  bool stepUntilTold(size_t count = 1) {
    return stepUntil([&] { return told.size() >= count; });
  }
  bool reaches(const HttpRequestManager::Context& context, Status status) {
    return stepUntil([&] { return context->Status() >= status; }) && context->Status() == status;
  }

  std::vector<std::string> told;
  int masks = 0;
  HttpMessage::Pointer sent;  // the message of getFromTest()

private:
  boost::asio::io_context io_;
};

TEST_F(Http, WaitMaskIsVisibleUntilTheResponseArrives) {
  local().add(R"({"when": {"path": "/a"}, "answer": {"said": "{param0}", "小": 1}})");
  get("/a?param0=x%20y");
  EXPECT_EQ(masks, 1);
  ASSERT_TRUE(stepUntilTold());
  EXPECT_THAT(told, ElementsAre(R"({"said":"x y","小":1})"));
  EXPECT_EQ(masks, 0);
}

// Many players have a proxy. It can't reach the local service.
TEST_F(Http, RequestToThisComputerUsesNoProxy) {
  local().add(R"({"when": {"path": "/a"}, "answer": "ok"})");
  setenv("http_proxy", "http://127.0.0.1:9", 1);
  get("/a");
  EXPECT_TRUE(stepUntilTold());
  unsetenv("http_proxy");
  EXPECT_THAT(told, ElementsAre("ok"));
}

TEST_F(Http, RequestsKeepMethodHeadersAndBody) {
  local().add(R"({"when": {"path": "/form"}, "answer": "ok"})");
  const std::string form = "application/x-www-form-urlencoded;charset=utf-8";
  HttpMessage::RequestHttp(url("/form"), form, HttpMethods::Post, "param0=%E5%B0%8F", tell());
  ASSERT_TRUE(stepUntilTold());
  JsonObject request = local().request("/form");
  EXPECT_EQ(request["param0"], "小");
  EXPECT_EQ(request["headers"].at("content-type"), Json(form));

  HttpMessage::RequestHttp(url("/form"), HttpMethods::Post, R"({"log":1})", tell());
  ASSERT_TRUE(stepUntilTold(2));
  request = local().request("/form");
  EXPECT_EQ(request["body"], R"({"log":1})");
  EXPECT_FALSE(request["headers"].get_object().contains("content-type"));

  for (const char* method : {HttpMethods::Put, HttpMethods::Delete, HttpMethods::Get}) {
    const auto context = std::make_shared<OstraHttp::WebRequestContext>();
    context->RequestData = {
        .URL = url("/form"), .Method = method, .HeaderKeys = {"X-One"}, .HeaderValues = {"1"}, .RequestBytes = "b"};
    HttpRequestManager::Instance().Request(context);
    ASSERT_TRUE(reaches(context, Status::Finished));
    request = local().request("/form");
    EXPECT_EQ(request["method"], method);
    EXPECT_EQ(request["body"], "b");
    EXPECT_EQ(request["headers"].at("x-one"), "1");
  }
}

TEST_F(Http, EachFailureHasItsErrorStatus) {
  const struct {
    const char* but;
    const char* name;
  } kCases[] = {
      {R"({"status": 500})", "ProtocolError"},
      {R"({"status": 404})", "ProtocolError"},
      {R"({"cut": 0})", "ConnectionClosed"},
      {R"({"cut": 60})", "ConnectionClosed"},
      {R"({"refuse": true})", "ReceiveFailure"},
      {R"({"redirect": "/a"})", "ProtocolError"},  // endless redirects
      {R"({"redirect": "file:///etc/hostname"})", "UnknownError"},
  };
  local().add(R"({"when": {"path": "/a"}, "answer": "a text of more than twenty-five letters"})");
  for (const auto& each : kCases) {
    SCOPED_TRACE(each.but);
    local().add({{"when", {{"path", "/a"}}}, {"answer", "a text of more than twenty-five letters"},
        {"but", parseJson(each.but, "case")}});
    get("/a?param7=secret");
    ASSERT_TRUE(stepUntilTold());
    EXPECT_EQ(told.back(), each.name);
    EXPECT_TRUE(log.take(fmt::format("请求错误:{} GET {}/a: ", each.name, local().address())));
    told.clear();
  }
  HttpMessage::RequestHttp("http://127.0.0.1:1/", HttpMethods::Get, "", tell(), tellError());
  ASSERT_TRUE(stepUntilTold());
  HttpMessage::RequestHttp("http://no.such.host.invalid/", HttpMethods::Get, "", tell(), tellError());
  ASSERT_TRUE(stepUntilTold(2));
  EXPECT_THAT(told, ElementsAre("ConnectFailure", "NameResolutionFailure"));
  EXPECT_EQ(masks, 0);
  for (const LogLine& line : log.lines()) EXPECT_EQ(line.text.find("secret"), std::string::npos);
  log.clear();
}

TEST_F(Http, AnswerThatIsntHttpIsAProtocolViolation) {
  finish(getFromTest(), "220 mail.example ready\r\n");
  ASSERT_TRUE(stepUntilTold());
  EXPECT_THAT(told, ElementsAre("ServerProtocolViolation"));
  log.clear();
}

TEST_F(Http, RedirectsAreFollowedAndPartsOfTheBodyAreJoined) {
  local().add(R"([{"when": {"path": "/old"}, "answer": "moved", "but": {"redirect": "/new"}},
                  {"when": {"path": "/new"}, "answer": "here it is", "but": {"split": 3}}])");
  const auto message = get("/old");
  ASSERT_TRUE(stepUntilTold());
  EXPECT_THAT(told, ElementsAre("here it is"));
  EXPECT_EQ(message->RequestContext()->Response().ContentLength, 10);
}

TEST_F(Http, SilentServerTimesOutInGameTime) {
  boost::asio::ip::tcp::socket server = getFromTest();
  frames(99);
  EXPECT_TRUE(told.empty());
  frames(3);
  EXPECT_THAT(told, ElementsAre("Timeout"));
  EXPECT_TRUE(log.take("请求错误:Timeout 连接超时！"));
  EXPECT_EQ(masks, 0);
  finish(std::move(server), "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nlate");
  EXPECT_EQ(told.size(), 1u);
}

TEST_F(Http, BodyMayTakeLongerThanTheTimeOut) {
  const std::string body(400, 'x');
  local().add({{"when", {{"path", "/a"}}}, {"answer", body}, {"but", {{"split", 1}}}});
  const auto message = get("/a");
  ASSERT_TRUE(reaches(message->RequestContext(), Status::Response));
  frames(300);
  ASSERT_TRUE(stepUntilTold());
  EXPECT_THAT(told, ElementsAre(body));
}

TEST_F(Http, StoppedRequestDoesntCallBackAndHidesTheWaitMask) {
  boost::asio::ip::tcp::socket server = getFromTest();
  boost::asio::write(server, boost::asio::buffer(std::string_view("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf")));
  ASSERT_TRUE(reaches(sent->RequestContext(), Status::Response));
  HttpRequestManager::Instance().StopResponse(sent->RequestContext());
  EXPECT_EQ(masks, 0);
  finish(std::move(server), " done");
  EXPECT_EQ(sent->RequestContext()->Status(), Status::StopResponse);
  EXPECT_TRUE(told.empty());
}

TEST_F(Http, LargeBodyArrivesInChunks) {
  const std::string body(3 << 20, 'z');
  local().add({{"when", {{"path", "/big"}}}, {"answer", body}});
  std::string got;
  size_t longest = 0;
  const auto message =
      HttpMessage::RequestHttpReturnByte(url("/big"), HttpMethods::Get, true, "", [&](std::string_view chunk) {
        EXPECT_FALSE(onMainThread());
        got += chunk;
        longest = std::max(longest, chunk.size());
      });
  ASSERT_TRUE(reaches(message->RequestContext(), Status::Finished));
  EXPECT_TRUE(got == body);
  EXPECT_LE(longest, size_t{1} << 20);
  EXPECT_EQ(message->RequestContext()->ResponseData().Bytes, "");

  got.clear();
  HttpMessage::RequestHttpReturnByte(
      url("/big"), HttpMethods::Get, false, "", [&](std::string_view all) { got = all; });
  ASSERT_TRUE(stepUntil([&] { return !got.empty(); }));
  EXPECT_TRUE(got == body);
}

TEST_F(Http, FailuresOpenADialogUnlessTheCallerHandlesThem) {
  HttpMessage::RequestHttp(url("/none"), HttpMethods::Get, "", tell());
  ASSERT_TRUE(stepUntilTold(1));
  EXPECT_EQ(told.back(), "Title/Failed:ProtocolError/Again");
  HttpMessage::RequestHttpReturnByte(url("/none"), HttpMethods::Get, false, "", {});
  ASSERT_TRUE(stepUntilTold(2));
  EXPECT_THAT(told.back(), testing::AllOf(testing::StartsWith("Title/GET "), testing::HasSubstr("/none: ")));
  HttpMessage::RequestHttpThread(url("/none"), HttpMethods::Get, "", tell(), tellError());
  ASSERT_TRUE(stepUntilTold(3));
  EXPECT_EQ(told.back(), "ProtocolError");
  EXPECT_TRUE(log.take("连接错误:GET"));
  log.clear();

  // Uploading the log must not add new lines to the log.
  HttpMessage::RequestHttpThread(url("/none"), HttpMethods::Post, "{}", tell(), tellError(), HttpMessage::Report::No);
  ASSERT_TRUE(stepUntilTold(4));
  EXPECT_TRUE(log.lines().empty());
}

TEST_F(Http, PendingRequestIsDiscardedAtShutdown) {
  local().add(R"({"when": {"path": "/a"}, "answer": "late", "but": {"silent": true}})");
  get("/a");
  ASSERT_TRUE(stepUntil([&] { return local().count("/a") == 1; }));
  restart();
}

class Addresses : public WorldTest {};

TEST_F(Addresses, AccountCentreKeepsItsAddressAfterTheFirstUse) {
  auto& config = GameConfigManager::Instance();
  log.clear();  // removes the error that there is no configuration file
  config.CurrentServerPath = "http://one/UserServer/dwr/{0}";
  EXPECT_EQ(ServerPath::GetNotice({12}), "http://one/UserServer/dwr/jsonp/UserBean/getSysNoticeByServer?param0=12");
  EXPECT_EQ(ServerPath::GetNotice(), "http://one/UserServer/dwr/jsonp/UserBean/getSysNoticeByServer?param0={0}");
  EXPECT_EQ(ServerPath::OrderIDAddr(), "http://one/UserServer/servlet/MqPaySign{0}");
  EXPECT_EQ(ServerPath::UserFastReg.withForm("param0=a%7B1%7D&param1="),
      "http://one/UserServer/dwr/jsonp/UserBean/UserFastReg?param0=a%7B1%7D&param1=");
  config.CurrentServerPath = "http://two/{0}";
  EXPECT_EQ(ServerPath::GetMaintainNotice(), "http://one/UserServer/dwr/jsonp/UserBean/getSysMaintenanceNotice");
  EXPECT_EQ(ServerPath::AddLog({"{1}", "é&"}), "http://two/jsonp/UserBean/addLog?param0=%7B1%7D&param1=%C3%A9%26");
}

TEST_F(Addresses, GameAddressesFollowTheChosenServer) {
  EXPECT_EQ(ServerPath::VisitPlayer({1, 2}), "");
  ServerInfo::Choose({.Id = 7, .URL = "http://u", .ClanUrl = "http://c", .Url4 = "http://4"});
  EXPECT_EQ(ServerPath::VisitPlayer({session().userLongId(), 7}), "http://4/jsonp/XqDwr/visitPlayer?param0=7&param1=7");
  EXPECT_EQ(ServerPath::GetKingdomRank(), "http://c/jsonp/ClanDwr/getClanRanking?param0=-1");
}

}  // namespace
}  // namespace Ostra
