#include "channels/Channel.h"

#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "app/Application.h"
#include "channels/NoSDKChannels.h"
#include "channels/SDKConfigManager.h"
#include "core/PersistentRoot.h"
#include "core/Reflection.h"
#include "core/RunPlatformHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/faces/IHotScriptPanel_SetNameCtrl.h"
#include "tables/LanguageManager.h"
#include "ui/FrontWindow.h"
#include "ui/Screens.h"

namespace Ostra {

// By what editions differ, where it is no behaviour.
struct Edition {
  ChannelType type;
  const char* channelId;
  bool namingLeadsBack;  // from the naming screen to the login
  std::unique_ptr<Channel> (*make)(const Edition& edition);
};

namespace {

template <class T>
std::unique_ptr<Channel> make(const Edition& edition) {
  return std::make_unique<T>(edition);
}

constexpr Edition kEditions[] = {
    {ChannelType::none_android, "12210A4E0010020100", true, make<none_android::Channel_Android_NoSDK>},
    {ChannelType::none_ios, "12200AJ33000000100", false, make<none_ios::Channel_IOS_NoSDK>},
};

constexpr const char *kAccountScreen = "Panel_Login", *kMessageScreen = "Dialog_MessageUI";

std::unique_ptr<Channel> makeChannel() {
  const std::string& name = SDKConfigManager::Instance().ChannelType();
  if (name.empty()) {
    Log::error("当前没有选择渠道，请先打开Window/切换渠道初始化渠道");
    return nullptr;
  }
  try {
    const auto type = EnumHelper::GetEnumValues<ChannelType>(name);
    const Edition* edition = std::ranges::find(kEditions, type, &Edition::type);
    if (edition != std::end(kEditions)) return edition->make(*edition);
    Log::error("未实现当前渠道：{}", static_cast<int32_t>(type));
  } catch (const std::exception& error) {
    Log::exception("The resource SDKConfig", error);
  }
  return nullptr;
}

Global<std::unique_ptr<Channel>> instance;

}  // namespace

Channel* Channel::Instance() {
  if (!*instance) *instance = makeChannel();
  return instance->get();
}

void Channel::Init() {
  PlayerInfo& info = PlayerInfo::Instance();
  GameData::PlayerData& player = PlayerInfo::Pd();
  info.OnLoginServerInfo += {this, &Channel::handleOnLogin};
  info.OnCreatePlayer += {this, &Channel::handleOnCreatePlayer};
  info.OnLogin += {this, &Channel::handleEnterGame};
  player.OnLevelup += {this, &Channel::handleOnLevelup};
  player.OnChangeUserID += {this, &Channel::handleOnChangeUserID};
  GameObject_DonotDestroyOnLoadScript::Instance().OnExit += {this, &Channel::handleOnExit};
  player.OnChangeServer += {this, &Channel::handleOnChangeOnChangeServer};
  player.OnGemReceived += {this, &Channel::hanleOnGemReceived};
  player.OnGemConsume += {this, &Channel::hanleOnGemConsume};
  player.OnCustomizeEvent += {this, &Channel::handleOnCustomizeEvent};
  NewGameObject_DonotDestroyOnLoadScript();
}

std::string Channel::GetChannelID() const { return edition_.channelId; }
std::string Channel::GetChannelType() const { return EnumHelper::GetName(edition_.type); }

void Channel::InitLoginBackage(const LoginBackgrounds& backgrounds) {
  backgrounds.denglu->setActive(true);
  backgrounds.denglu1->setActive(false);
}

void Channel::Login() { screens().Show(kAccountScreen); }
void Channel::ChangeAccount() { screens().Show(kAccountScreen, true); }

void Channel::Logout(bool isReturnGameStartScenen) {
  GameHelper::GanmeLogoutAndReloadLoginScene(isReturnGameStartScenen);
}

void Channel::GameCoerceUpdate(const std::string& url) {
  if (RunPlatformHelper::IsAndroid())
    service<Application>().openAddress(url);
  else if (!RunPlatformHelper::IsIPhone())
    Log::error("游戏需要强更！！！");
  GameHelper::LogoutAndReloadLoginScene();
}

void Channel::InitSetNameBackage() { HotScriptClassMapping::Panel_SetNameCtrl->SetLoginBack(edition_.namingLeadsBack); }

void Channel::Quit() {
  if (!screens().Screens.has(kMessageScreen))  // the client is still starting, and can't ask
    return service<Application>().quit();
  if (closeFrontWindow()) return;
  screens().Confirm(LanguageManager::GetLanguageFirstText("game_close_tips_02"),
      LanguageManager::GetLanguageFirstText("game_close_tips_01"), [](bool quits) {
        if (quits) service<Application>().quit();
      });
}

// For the script module.
const Described<Channel> kChannel = {
    {"GetChannelID", +[] { return Channel::Instance()->GetChannelID(); }},
    {"InitSetNameBackage", +[] { Channel::Instance()->InitSetNameBackage(); }},
    {"CDKeyRecord", +[](std::string key) { Channel::Instance()->CDKeyRecord(key); }},
    {"Logout", +[](bool isReturnGameStartScenen) { Channel::Instance()->Logout(isReturnGameStartScenen); }},
    {"Personal", +[] { Channel::Instance()->Personal(); }},
};

}  // namespace Ostra
