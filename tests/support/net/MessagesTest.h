#pragma once

#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/Session.h"
#include "net/SendJsonDataToServerHelper.h"
#include "net/ServerBytesMessage.h"
#include "net/ServiceTest.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"

namespace Ostra {

inline constexpr const char* kVerification = "0badcafe";

// A client that is connected to a local service and has sent kVerification, without which the service ends the
// connection. `told` records what the client passes to its hooks and event handlers.
class MessagesTest : public ServiceTest {
protected:
  MessagesTest() : ServiceTest({.verification = kVerification}) {
    session().setUserId(42);
    session().chooseServer(3);
    server.Init();
    SocketManager::Instance().Init();
    server.AddNeedWaitReponseMessageTypesAndNotifyMessageTypes({"A", "B"}, {});
    server.OnResponseCommandID2Error += [this](int32_t code) { told.push_back(fmt::format("error {}", code)); };
    server.OnResponseExInfoType +=
        [this](const std::string& type, const std::string& info) { told.push_back(type + " says " + info); };
    hooks().setWaitMaskActive = [this](bool open) { masks += open ? 1 : -1; };
    LanguageManager::SetLanguageType(LanguageType::CN);
    loadTable("Language", "ListID CN\nprologue_name_Determine_01 Title\nWaitServerMessageTimeout Silence");
    hooks().alert = [this](const Hooks::Alert& alert) {
      told.push_back(alert.title + "/" + alert.content);
      alert.onConfirm();
    };
    hooks().logoutAndReloadLoginScene = [this] { told.push_back("logout"); };
    hooks().loginCoolDown = [this](int64_t time) { told.push_back(fmt::format("cool down {}", time)); };
    connect();
  }

  void connect() {
    SocketManager::Instance().Connect("127.0.0.1", local().gamePort());
    ASSERT_TRUE(stepUntil([] { return isConnected(); }));
    ServerBytesMessage::Instance().SendCommandID1(kVerification);
    ASSERT_TRUE(stepUntil([this] { return local().count("verification") > 0; }));
  }
  static bool isConnected() { return SocketManager::Instance().socketStatus() == SocketManager::SocketStatus::Idle; }

  // Records each reply of this type in `told`.
  void listen(const std::string& type) {
    server.AddCommandID2Event(type, [this](const ServerJsonPackage& package) { told.push_back(package.GetJson()); });
  }
  bool stepUntilTold(size_t count) {
    return stepUntil([&] { return told.size() >= count; });
  }
  JsonObject sent(const std::string& type) {
    EXPECT_TRUE(stepUntil([&] { return local().count(type) > 0; })) << type;
    return local().request(type);
  }

  SendJsonDataToServerHelper& server = SendJsonDataToServerHelper::Instance();
  std::vector<std::string> told;
  int masks = 0;
};

}  // namespace Ostra
