#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "core/Session.h"
#include "net/HttpMessage.h"
#include "net/SendJsonDataToServerHelper.h"
#include "net/ServerBytesMessage.h"
#include "net/ServerPath.h"
#include "net/ServiceTest.h"
#include "net/XqProtocol.h"

namespace Ostra {
namespace {

// Tests registration and login at the local service, with the client's own network code.
class LoginFlow : public ServiceTest {
protected:
  LoginFlow() : ServiceTest({.answers = "content/service", .verification = "0badcafe"}) {
    GameConfigManager::Instance().CurrentServerPath = local().address() + "/UserServer/dwr/{0}";
    log.clear();  // removes the error that there is no configuration file
    OstraHttp::HttpRequestManager::Instance().Init();
    SendJsonDataToServerHelper::Instance().Init();
    SocketManager::Instance().Init();
    hooks().setWaitMaskActive = [](bool) {};
  }

  Json ask(const std::string& url, const std::string& method = HttpMethods::Get, const std::string& body = {}) {
    std::optional<std::string> answer;
    HttpMessage::RequestHttp(url, method, body, [&](const std::string& text) { answer = text; });
    EXPECT_TRUE(stepUntil([&] { return answer.has_value(); })) << shownAddress(url);
    return parseJson(answer.value_or("null"), url);
  }
  Json login(const std::string& sign) {
    XqProtocol::regUserNewJSON form;
    form.channelSign = sign;
    return ask(ServerPath::LoginHttpAddr.withForm(form.Serialize2HttpClient()));
  }
  Json nameRole(const Json& account, const std::string& name) {
    return ask(ServerPath::UpdateNickNameAddr(), HttpMethods::Post,
        fmt::format("param0={}&param1={}&param2={}&param3=1", jsonText(account.at("userId")),
            XqProtocol::encodePercent(name), jsonText(account.at("checkId"))));
  }
};

TEST_F(LoginFlow, NewPlayerRegistersChoosesANameAndEntersTheGame) {
  EXPECT_TRUE(ask(ServerPath::UserFastReg.withForm("param0=")).at("name").is_string());
  EXPECT_TRUE(login("").as_object().contains("errorMsg"));

  const Json fresh = login("阿青.x");
  EXPECT_EQ(fresh.at("createRoleFlag"), 0);
  EXPECT_EQ(fresh.at("serverId"), "1");
  ask(ServerPath::ChangeServer({fresh.at("userId").as_int64(), 2, jsonText(fresh.at("checkId"))}));
  EXPECT_EQ(nameRole(fresh, "小明").at("reply"), "0");
  EXPECT_EQ(nameRole(login("阿红.x"), "小明").at("reply"), "-1");

  const Json known = login("阿青.x");
  EXPECT_EQ(known.at("userId"), fresh.at("userId"));
  EXPECT_EQ(known.at("serverId"), "2");
  EXPECT_EQ(writeJson(known.at("userServers")), R"([{"serverId":2,"userName":"小明"}])");

  ServerInfo server;
  ReadContext reading("server");
  TypeConverter<ServerInfo>::read(known.at("servers").at(1), server, reading);
  ServerInfo::Choose(server);
  session().setUserId(known.at("userId").as_int64());
  const auto address = [&](const std::string& check) {
    return ask(ServerPath::GetGameServerPath({session().userLongId(), "", check, 0}));
  };
  EXPECT_FALSE(address("unknown").as_object().contains("host"));
  const Json game = address(jsonText(known.at("checkId")));

  SocketManager& socket = SocketManager::Instance();
  socket.Connect(jsonText(game.at("host")), static_cast<int32_t>(game.at("port").as_int64()));
  socket.OnConnect = [] {
    ServerBytesMessage::Instance().SendCommandID1("0badcafe");
    SendJsonDataToServerHelper::Instance().Send(XqProtocol::C2S_LOGIN(), "0", 0);
  };
  Json city;
  SendJsonDataToServerHelper::Instance().AddCommandID2Event(
      "1", [&](const ServerJsonPackage& package) { city = package.Json().at("data").at("city"); });
  ASSERT_TRUE(stepUntil([&] { return !city.is_null(); }));
  EXPECT_EQ(city.at("name"), "小明");
  EXPECT_EQ(city.at("level"), 1);
  EXPECT_GT(city.at("propertyLongValue").at("LoginTime").as_int64(), 0);
  EXPECT_EQ(city.at("propertyLongValue").at("CreateTime"), city.at("createTime"));
}

TEST_F(LoginFlow, AccountsAreKeptWhenTheServiceRestarts) {
  std::vector<Json> ids;
  for (int run = 0; run < 2; ++run) {
    const LocalService service({.answers = "content/service", .memory = dataFolder() / "memory.json"});
    ids.push_back(ask(service.address() + "/UserServer/dwr/jsonp/UserBean/regUserNewJSON?param2=ann").at("userId"));
  }
  EXPECT_EQ(ids[0], ids[1]);
}

TEST_F(LoginFlow, SecondServiceCantOpenTheSameAccounts) {
  const LocalService::Options options{.answers = "content/service", .memory = dataFolder() / "memory.json"};
  int held[2];
  ASSERT_EQ(pipe(held), 0);
  const pid_t first = fork();
  if (first == 0) {
    const std::string lock = options.memory.string() + ".lock";
    const int file = open(lock.c_str(), O_CREAT | O_RDWR, 0600);
    _exit(lockf(file, F_LOCK, 0) == 0 && write(held[1], "!", 1) == 1 ? pause() : 1);
  }
  char sign = 0;
  ASSERT_EQ(read(held[0], &sign, 1), 1);
  EXPECT_THROW(LocalService{options}, Error);
  kill(first, SIGKILL);
  waitpid(first, nullptr, 0);
  EXPECT_NO_THROW(LocalService{options});
}

}  // namespace
}  // namespace Ostra
