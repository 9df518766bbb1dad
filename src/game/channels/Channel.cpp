#include "channels/Channel.h"

#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "app/HardwareInfo.h"
#include "app/OperatingSystem.h"
#include "channels/ChannelEvents.h"
#include "channels/Editions.h"
#include "channels/GameAnalytics.h"
#include "channels/PayParams.h"
#include "channels/SDKHelper.h"
#include "channels/TrackSendHelper.h"
#include "core/GameConfigManager.h"
#include "core/Reflection.h"
#include "core/RunPlatformHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPanel_SetNameCtrl.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "objects/Camera.h"
#include "scenes/GameSceneManager.h"
#include "state/PlayerData.h"
#include "tables/LanguageManager.h"
#include "town/BuildingBuilder.h"
#include "ui/FrontWindow.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr const char *kAccountScreen = "Panel_Login", *kMessageScreen = "Dialog_MessageUI";

std::unique_ptr<Channel> makeChannel() {
  const std::string& name = SDKConfigManager::Instance().ChannelType();
  if (name.empty()) {
    Log::error("当前没有选择渠道，请先打开Window/切换渠道初始化渠道");
    return nullptr;
  }
  try {
    const auto type = EnumHelper::GetEnumValues<ChannelType>(name);
    if (const Edition* const edition = Edition::find(type)) return std::make_unique<Channel>(*edition);
    Log::error("未实现当前渠道：{}", static_cast<int32_t>(type));
  } catch (const std::exception& error) {
    Log::exception("Reading the resource SDKConfig", error);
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
  info.OnLoginServerInfo += {this, &Channel::handleOnLogin};
  info.OnCreatePlayer += {this, &Channel::handleOnCreatePlayer};
  info.OnLogin += {this, &Channel::handleEnterGame};
  info.OnLogout += {this, &Channel::handleOnLogout};
  player().OnLevelup += {this, &Channel::handleOnLevelup};
  player().OnChangeUserID += {this, &Channel::handleOnChangeUserID};
  service<OperatingSystem>().exiting += {this, &Channel::handleOnExit};
  player().OnChangeServer += {this, &Channel::handleOnChangeOnChangeServer};
  player().OnGemReceived += {this, &Channel::hanleOnGemReceived};
  player().OnGemConsume += {this, &Channel::hanleOnGemConsume};
  player().OnCustomizeEvent += {this, &Channel::handleOnCustomizeEvent};
  NewGameObject_DonotDestroyOnLoadScript();
}

void Channel::NewGameObject_DonotDestroyOnLoadScript() {
  if (!isOnItsPlatform()) return;
  const Ref<Object> object = makeObject(edition_.sdk);
  keepAcrossScenes(*object);
  const Ref<SDKHelper> sdk = object->add<SDKHelper>();
  sdk->OnLoginSuccess += {this, &Channel::handleOnLoginSuccess};
  sdk->OnLoginFail += {this, &Channel::handleOnLoginFail};
  sdk->OnLogoutSuccess += {this, &Channel::handleOnLogoutSuccess};
  sdk->OnLogoutFail += [](const std::string& why) { EventHelper::Do(ChannelEvents::Instance().OnLogoutFail, why); };
  sdk->OnPaySuccess += {this, &Channel::handleOnPaySuccess};
  sdk->OnPayFail += {this, &Channel::handleOnPayFail};
  sdk->OnChangeAccountSuccess += [](const std::string&) { GameHelper::GanmeLogoutAndReloadLoginScene(false); };
  sdk->OnUploadOnlineTime += {this, &Channel::handleOnUploadOnlineTime};

  const std::string& appId = GameConfigManager::Instance().AnalyticsAppId;
  if (edition_.analytics == 0 || appId.empty()) return;
  analytics_ = deviceSDKs().gameAnalytics();
  if (!analytics_ || !(edition_.analytics & Edition::kProgress)) return;
  analytics_->start(appId, GetChannelID());
  analytics_->setAccount("-1");
}

std::string Channel::GetChannelID() const { return edition_.channelId; }
std::string Channel::GetChannelType() const { return EnumHelper::GetName(edition_.type); }
bool Channel::isOnItsPlatform() const { return service<Platform>().kind == edition_.platform; }

void Channel::callSDK(const char* method) const {
  if (method && isOnItsPlatform()) deviceSDKs().call(edition_.sdk, method, {});
}

// --- The login.

void Channel::InitLoginBackage(const LoginBackgrounds& backgrounds) const {
  backgrounds.denglu->setActive(!edition_.logout);
  backgrounds.denglu1->setActive(edition_.logout);
}

void Channel::Login() {
  if (edition_.logout && isOnItsPlatform())
    callSDK("Login");
  else
    screens().Show(kAccountScreen);
}

void Channel::ChangeAccount() {
  if (!edition_.logout) return void(screens().Show(kAccountScreen, true));
  if (!isOnItsPlatform()) return void(screens().Show(kAccountScreen));
  if (edition_.logsOutToChangeAccount) Logout(false);
  callSDK(edition_.change);
}

void Channel::handleOnLoginSuccess(std::string sign) {
  isLogin_ = true;
  TrackSendHelper::SendTrack(TrackType::SDK_Login_OK);
  EventHelper::Do(ChannelEvents::Instance().OnLoginSuccess, sign);
  loginHooksForPublishers().registerLogin(sign, {this, &Channel::handleOnRegistered});
}

void Channel::handleOnLoginFail(std::string why) {
  TrackSendHelper::SendTrack(TrackType::SDK_Login_Loser);
  EventHelper::Do(ChannelEvents::Instance().OnLoginFail, why);
}

void Channel::handleOnRegistered() {
  if (loginHooksForPublishers().isNewUser()) callSDK(edition_.newUser);
  if (edition_.reportsDevice) reportDevice();
}

// If the SDK is logged in, the login scene opens after the SDK has logged out.
void Channel::Logout(bool isReturnGameStartScenen) {
  if (isLogin_)
    callSDK(edition_.logout);
  else
    GameHelper::GanmeLogoutAndReloadLoginScene(isReturnGameStartScenen);
}

void Channel::handleOnLogoutSuccess(std::string) {
  isLogin_ = false;
  EventHelper::Do(ChannelEvents::Instance().OnLogoutSuccess);
  GameHelper::GanmeLogoutAndReloadLoginScene(false);
}

void Channel::GameCoerceUpdate(const std::string& url) {
  if (RunPlatformHelper::IsAndroid())
    service<OperatingSystem>().openAddress(url);
  else if (!RunPlatformHelper::IsIPhone())
    Log::error("游戏需要强更！！！");
  GameHelper::LogoutAndReloadLoginScene();
}

void Channel::InitSetNameBackage() const {
  HotScriptClassMapping::Panel_SetNameCtrl->SetLoginBack(edition_.hasBackButtonToLogin);
}

void Channel::Personal() { callSDK(edition_.personal); }
bool Channel::HasPersonal() const { return edition_.personal && isOnItsPlatform(); }

bool Channel::stepBack() {
  constexpr const char* kViews[] = {"Panel_InternalView", UIID::Panel_EditModel, UIID::Panel_BattleMainView,
      UIID::Panel_LoginWindow, "Panel_PlayerMainView", "Panel_Clan"};
  if (closeFrontWindow()) return true;
  if (frontWindow()) return false;  // the front window has no button that closes it
  if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance(); builder && builder->GetSelectBuilding()) {
    if (!leaveView(UIID::Panel_BuildMessage)) builder->ResetBuilding();
    return true;
  }
  return std::ranges::any_of(kViews, leaveView);
}

void Channel::Quit() {
  const bool isStarting = !KvLib::GameSceneManager::Instance().CurScene();
  if (isStarting && !screens().Screens.has(kMessageScreen))  // the question whether to quit can't be shown yet
    return service<OperatingSystem>().quit();
  if (edition_.quit && isOnItsPlatform()) return *edition_.quit ? callSDK(edition_.quit) : void();
  screens().Confirm(LanguageManager::GetLanguageFirstText("game_close_tips_02"),
      LanguageManager::GetLanguageFirstText("game_close_tips_01"), [](bool quits) {
        if (quits) service<OperatingSystem>().quit();
      });
}

// --- Payment.

bool Channel::CanPay() const { return isOnItsPlatform(); }

void Channel::Pay(const PayParams& order) {
  if (!isOnItsPlatform() || isPaying_ || order.PayType < 0 || order.PayType >= std::ssize(edition_.paymentMethods))
    return;
  const Edition::PaymentMethod& route = edition_.paymentMethods[static_cast<size_t>(order.PayType)];
  isPaying_ = edition_.blocksFurtherPayments;
  if (!route.servlet) return pay(route, order, "");
  const std::string address =
      SDKValueResolver::servlet(route.servlet) + SDKValueResolver(edition_, order).query(route.query);
  HttpMessage::RequestHttp(
      address, HttpMethods::Get, "", [=, this](const std::string& reply) { pay(route, order, reply); },
      [this](const HttpMessage&) { isPaying_ = false; });
}

// Starts the payment in the SDK. `reply`: the account centre's answer to the order. If the player who placed the order
// is no longer logged in, does nothing.
void Channel::pay(const Edition::PaymentMethod& route, const PayParams& order, const std::string& reply) {
  if (!player().IsLogin() || order.roleID != std::to_string(player().UserLongId())) return;
  SDKValueResolver words(edition_, order);
  words.reply = reply;
  deviceSDKs().call(edition_.sdk, route.method, words.arguments(route.arguments));
  if (analytics_ && edition_.analytics & Edition::kOrders)
    analytics_->chargeRequest({.order = order.orderID,
        .product = order.IAP,
        .price = order.exactPrice(),
        .currency = order.CurrencyType,
        .amount = static_cast<double>(order.coinNum),
        .payment = GetChannelType()});
}

void Channel::handleOnPaySuccess(std::string text) {
  Log::info("充值成功");
  isPaying_ = false;
  EventHelper::Do(ChannelEvents::Instance().OnPaySuccess, text);
  if (analytics_ && edition_.analytics & Edition::kPayments) analytics_->chargeSuccess(text);
}

void Channel::handleOnPayFail(std::string why) {
  Log::info("充值失败");
  isPaying_ = false;
  EventHelper::Do(ChannelEvents::Instance().OnPayFail, why);
}

// --- Reports about the player.

void Channel::SubmitInfo(int32_t type) {
  if (!isOnItsPlatform()) return;
  const SubmitInfoParams role(type);
  for (const Edition::PlayerReport& report : edition_.reports)
    if (report.when & 1 << type)
      deviceSDKs().call(edition_.sdk, report.method, SDKValueResolver(edition_, role).arguments(report.arguments));
}

template <class Method, class... A>
void Channel::reportToAnalytics(Method method, const A&... what) const {
  if (analytics_ && edition_.analytics & Edition::kProgress) (*analytics_.*method)(what...);
}

void Channel::handleOnLogin() { SubmitInfo(SubmitInfoParams::kLogin); }
void Channel::handleOnCreatePlayer() { SubmitInfo(SubmitInfoParams::kCreatePlayer); }
void Channel::handleEnterGame() { SubmitInfo(SubmitInfoParams::kEnterGame); }
void Channel::handleOnExit() { SubmitInfo(SubmitInfoParams::kExit); }
void Channel::handleOnLevelup() {
  SubmitInfo(SubmitInfoParams::kLevelup);
  reportToAnalytics(&GameAnalytics::setLevel, player().level());
}
void Channel::handleOnChangeUserID(int64_t userId) {
  reportToAnalytics(&GameAnalytics::setAccount, std::to_string(userId));
}
void Channel::handleOnChangeOnChangeServer(std::string server) {
  reportToAnalytics(&GameAnalytics::setGameServer, server);
}
void Channel::hanleOnGemReceived(std::string origin, double num) {
  reportToAnalytics(&GameAnalytics::rewardCurrency, num, origin);
}
void Channel::hanleOnGemConsume(std::string origin, int32_t group, double num) {
  reportToAnalytics(&GameAnalytics::purchaseItem, origin, group, num);
}
void Channel::handleOnCustomizeEvent(std::string label, ValueMap dic) {
  reportToAnalytics(&GameAnalytics::customEvent, label, dic);
}

void Channel::handleOnUploadOnlineTime(std::string) {
  if (!edition_.reportsDevice) return;
  constexpr int64_t kMs = 1000;
  constexpr int32_t kMinute = 60;
  const PlayerInfo& info = PlayerInfo::Instance();
  deviceSDKs().call(edition_.sdk, "PushOnlineTime",
      {{"onlineTime", int64_t{info.GetToDayOnLineTime() / kMinute}},
          {"timestamp", session().serverNowMilliseconds() / kMs}});
}

void Channel::reportDevice() const {
  constexpr WebServiceUrl kAddress(WebServiceUrl::Base::PresentAccountCentre,
      "jsonp/UserBean/"
      "initInfoVO?param0={0}&param1={1}&param2={2}&param3={3}&param4={4}&param5={5}&param6={6}&param7={7}&param8={8}&"
      "param9={9}&param10={10}&param11={11}&param12={12}&param13={13}&param14={14}&param15={15}");
  const auto ofSDK = [&](const char* getter) { return deviceSDKs().call(edition_.sdk, getter, {}); };
  const Platform& device = service<Platform>();
  const HardwareInfo& hardware = service<HardwareInfo>();
  const bool isIos = device.kind == PlatformKind::Ios;
  const Value imei = ofSDK("Get_imei"), none = std::string();
  const char* const network = device.network == NetworkKind::None     ? ""
                              : device.network == NetworkKind::Mobile ? "2G/3G/4G"
                                                                      : "wifi";
  const ScreenSize& screen = service<ScreenSize>();
  HttpMessage::RequestHttp(
      kAddress({device.operatingSystem.substr(0, device.operatingSystem.find(' ')), ofSDK("Get_osVersion"),
          ofSDK("Get_mac"), ofSDK("Get_device"), isIos ? imei : none, isIos ? none : imei, "lunta", 2,
          ofSDK("Get_subChannelID"), ofSDK("Get_packageVersion"), network, ofSDK("Get_subChannelName"),
          fmt::format("{}X{}", screen.width, screen.height), player().userId(), ofSDK("Get_username"),
          fmt::format("{0}_{0}_{1}_{2}_{3}_{4}", device.deviceModel, device.processors, device.processorMegahertz,
              hardware.processor, hardware.graphics)}),
      HttpMethods::Get, "", [](const std::string&) { Log::info("发送日志成功!!"); },
      [](const HttpMessage& failed) { Log::info("发送日志失败:{}", failed.RequestContext()->ErrorText()); });
}

const MemberTable<ChannelEvents> kChannelEvents =
    Members<&ChannelEvents::Instance, &ChannelEvents::OnInitSuccess, &ChannelEvents::OnInitFail,
        &ChannelEvents::OnLoginSuccess, &ChannelEvents::OnLoginFail, &ChannelEvents::OnLogoutSuccess,
        &ChannelEvents::OnLogoutFail, &ChannelEvents::OnPaySuccess, &ChannelEvents::OnPayFail>{};

// Used by the script module.
const MemberTable<Channel> kChannel = {
    {"Instance", &Channel::Instance},  // both Instance():Logout(true) and Logout(true) work
    {"GetChannelID", +[] { return Channel::Instance()->GetChannelID(); }},
    {"InitSetNameBackage", +[] { Channel::Instance()->InitSetNameBackage(); }},
    {"CDKeyRecord", +[](std::string key) { Channel::Instance()->CDKeyRecord(key); }},
    {"Logout", +[](bool isReturnGameStartScenen) { Channel::Instance()->Logout(isReturnGameStartScenen); }},
    {"Personal", +[] { Channel::Instance()->Personal(); }},
    {"Quit", +[] { Channel::Instance()->Quit(); }},
    {"stepBack", &Channel::stepBack},
    {"HasPersonal", +[] { return Channel::Instance()->HasPersonal(); }},
};

}  // namespace Ostra
