#pragma once

#include "account/PlayerInfo.h"
#include "boot/GameLoop.h"
#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "login/LoginHelper.h"
#include "module/ModuleTest.h"
#include "net/ServiceTest.h"
#include "scenes/SceneHooks.h"
#include "state/BattleHooks.h"
#include "tables/ContentTables.h"

namespace Ostra {

inline constexpr const char *kGateway = "/UserServer/dwr/jsonp/UserBean/regUserNewJSON",
                            *kNewAccount = "/UserServer/dwr/jsonp/UserBean/UserFastReg",
                            *kNaming = "/UserServer/dwr/jsonp/UserBean/updateNickNameById",
                            *kAddress = "/server/1/jsonp/XqUserCenterDwr/login";

// Tests the login code of the client with a real service. The screens are doubles that only record their arguments.
class LoginTest : public WithService<ModuleTest> {
protected:
  LoginTest() : WithService({.answers = "content/service", .verification = "0badcafe"}) {
    loadTables();
    load(moduleText("content/module"));
    GameLoop::Instance().Init();
    for (const char* id :
        {"Dialog_MessageUI", "Dialog_MessageUI_01", "Panel_DriftMessage", "Panel_Prelude", "Panel_SetName"})
      declare(id);
    login().EnterCity = [](const PlayerSceneParam&) {};
    sceneHooks().channelLogout = [this](bool) { ++logouts; };
    hooks().setWaitMaskActive = [this](bool open) { waiting_ += open ? 1 : -1; };
    GameConfigManager::Instance().CurrentServerPath = local().address() + "/UserServer/dwr/{0}";
    GameConfigManager::Instance().Verification = "0badcafe";
    GameConfigManager::Instance().JumpOverGuide = true;
    battleHooks().firstBattle = {};
    login().OnLoginServerInfo += [this](RequestServerListData&) { ++accounts; };
    GameData::PlayerData::Instance().OnCustomizeEvent += [this](const std::string&, const ValueMap& step) {
      steps += step.at("step").as<std::string>().substr(GameConfigManager::Instance().TrackPrefix.size()) + " ";
    };
  }

  static LoginHelper& login() { return LoginHelper::Instance(); }

  // Waits until all requests that show the wait mask are answered.
  void settle() {
    ASSERT_TRUE(stepUntil([&] { return waiting_ == 0; }));
  }
  void enter(const std::string& sign) {
    login().RegisterLogin(false, sign);
    settle();
    ASSERT_EQ(accounts, 1);
  }
  // Adds a role on the server with this id to the client's data about the account.
  void giveRole(int32_t serverId) { login().rServerListData->userServerInfoArray.push_back({serverId, "小明"}); }
  void answerOnce(const char* path, const std::string& answer) {
    local().add(fmt::format(R"([{{"when": {{"path": "{}"}}, {}, "times": 1}}])", path, answer));
  }

  // Confirms the open message and returns "title: text". Returns an empty text if no message is open.
  std::string message() {
    frames(3);
    if (const Ref<TestScreen> screen = manager().Get<TestScreen>("Dialog_MessageUI_01"))
      return confirm<HotScript::UI::Param::Dialog_MessageUI_01Param>(screen);
    const Ref<TestScreen> screen = manager().Get<TestScreen>("Dialog_MessageUI");
    return screen ? confirm<HotScript::UI::Param::Dialog_MessageUIParam>(screen) : "";
  }

  int accounts = 0, logouts = 0;
  std::string steps;

private:
  int waiting_ = 0;

  template <class Param>
  std::string confirm(Ref<TestScreen> screen) {
    const auto param = screen->args.at(0).as<std::shared_ptr<Param>>();
    manager().Close(screen);
    param->OnClickOK();
    frames(3);
    return param->Title + ": " + param->Context;
  }
};

}  // namespace Ostra
