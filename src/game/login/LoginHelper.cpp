#include "login/LoginHelper.h"

#include <cmath>

#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "app/Platform.h"
#include "assets/GameVersionManager.h"
#include "channels/Channel.h"
#include "channels/TrackSendHelper.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/KvEventManager.h"
#include "core/PersistentRoot.h"
#include "guide/GuideTimingScript.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/ScriptAccess.h"
#include "hotscript/proxies/IHotScriptPanel_SetNameCtrl.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "hotscript/proxies/IHotScriptPlayerUserData.h"
#include "net/HttpMessage.h"
#include "net/SendJsonDataToServerHelper.h"
#include "net/ServerBytesMessage.h"
#include "net/ServerPath.h"
#include "net/XqProtocol.h"
#include "state/BattleHooks.h"
#include "state/PlayerData.h"
#include "tables/LanguageManager.h"
#include "tables/TimeHelper.h"
#include "ui/Screens.h"

namespace Ostra {

using namespace HotScript::UI::Param;

namespace {

constexpr const char* kLoginMessage = "1";

void logout() { GameHelper::LogoutAndReloadLoginScene(); }

void alertNetwork(const char* textId) {
  screens().Alert(textOf("UI_Dialog_Error_3"), textOf(textId), &logout, textOf("UI_MessageUI_02"));
}

// Returns the fields about this client. The requests for a login and for a new account contain them.
XqProtocol::regUserNewJSON clientForm() {
  XqProtocol::regUserNewJSON form;
  form.gameVersion = "0";
  form.gameVersion2 = GameVersion::GameVersionManager::Instance().GameVersion;
  form.channel = Channel::Instance()->GetChannelID();
  return form;
}

const char* deviceType(PlatformKind kind) {
  if (kind == PlatformKind::Ios) return "IPHONE";
  return kind == PlatformKind::Android ? "ANDK" : "";
}

// Fills in the fields for a login with a publisher's SDK. Some SDKs append the id of the account to the sign:
// "sign|id".
void fillFromSDK(XqProtocol::regUserNewJSON& form, const std::string& sign) {
  const Platform& device = service<Platform>();
  form.channelType = Channel::Instance()->GetChannelType();
  form.channelSign = sign;
  form.phoneIMEI = device.deviceId;
  if (const size_t end = sign.find('|'); end != std::string::npos) {
    form.channelSign = sign.substr(0, end);
    form.channelId = form.phoneIMEI = sign.substr(end + 1, sign.find('|', end + 1) - end - 1);
  }
  form.appId = "K27";
  form.channelVerifyVersion = 1;
  form.deviceType = deviceType(device.kind);
  form.desktopType = device.deviceModel;
  form.appUdid = std::to_string(static_cast<int>(device.network) + 1);
}

// Returns the screen or the place with which the city opens. It depends on the player's progress in the first mission.
PlayerSceneParam firstViewOfCity() {
  constexpr const char* kMission = "Exp_Mission_1";
  const auto isPassed = HotScriptClassMapping::HotScript_GameModule_Mission_Helper_GetStageStatusType;
  if (!GameConfigManager::HasLessons()) return {};
  if (!isPassed(kMission, "Exp_Mission_1_Small_3")) {
    const Panel_WorldMapParam map{.MoveToMissionListID = kMission, .IsClick = true};
    return {.OpenUIID = "Panel_WorldMap", .UIParams = {std::make_shared<Panel_WorldMapParam>(map)}};
  }
  return {.InInternal = !isPassed(kMission, "Exp_Mission_1_Small_5")};
}

}  // namespace

void LoginHelper::Init() {
  SendJsonDataToServerHelper::Instance().AddCommandID2Event(kLoginMessage, {this, &LoginHelper::HandleOnLoginPacket});
  PlayerInfo::Instance().OnLogin += {this, &LoginHelper::handleOnPlayerInfoLogin};
  PlayerInfo::Instance().OnLogout += {this, &LoginHelper::handleOnLogout};

  battleHooks().endFirstBattle = [this] { endFirstBattle(); };
  hooks().loginCoolDown = [this](int64_t milliseconds) { CoolDown(milliseconds); };
  loginHooksForPublishers().registerLogin = [this](const std::string& sign, const Callback<>& done) {
    RegisterLogin(true, sign, done);
  };
  loginHooksForPublishers().isNewUser = [this] { return IsNewUser; };
  LoginForScripts& scripts = loginForScripts();
  scripts.RegisterLogin = [this](const std::string& sign, const Callback<>& done) { RegisterLogin(false, sign, done); };
  scripts.KeptAccount = [this] {
    const auto kept = KeptAccount::load();
    if (!kept) return ValueMap{{"typedName", typedName_}, {"isDamaged", KeptAccount::exists()}};
    return ValueMap{{"typedName", typedName_}, {"name", kept->name}, {"password", kept->password},
        {"isAssigned", kept->isAssigned}};
  };
  scripts.UserFastReg = [this](const Callback<>& done) { UserFastReg(done); };
  scripts.SetName = [this](const std::string& name, const std::string& head) {
    UpdateNickNameForSetNameIUICtrl(name, head);
  };
}

// --- The account.

void LoginHelper::RegisterLogin(bool isSDKLogin, const std::string& sign, Callback<> loginFinish) {
  if (service<Platform>().network == NetworkKind::None) return NotNetworkRelogin();
  XqProtocol::regUserNewJSON form = clientForm();
  if (isSDKLogin) {
    fillFromSDK(form, sign);
  } else {
    form.channelType = "offical";
    form.channelSign = sign;
    typedName_ = sign.substr(0, sign.find(':'));
  }
  TrackSendHelper::SendTrack(TrackType::ServerListRequest);
  Log::info("发送网关:");
  request_ = HttpMessage::RequestHttp(
      ServerPath::LoginHttpAddr.withForm(form.Serialize2HttpClient()), HttpMethods::Get, "",
      [=, this](const std::string& answer) {
        handleAccount(answer, [=, this] {
          typedName_.clear();
          if (!isSDKLogin) EventHelper::Do([&] { saveAccount(sign); });
          EventHelper::Do(loginFinish);
        });
      },
      [this](HttpMessage&) {
        TrackSendHelper::SendTrack(TrackType::ServerListRequest_Error);
        NotNetworkRelogin();
      });
}

void LoginHelper::saveAccount(const std::string& sign) {
  const size_t end = sign.find(':');
  if (end == std::string::npos) return;
  const std::string name = sign.substr(0, end), password = sign.substr(end + 1);
  const auto kept = KeptAccount::load();
  if (!kept || kept->name != name || kept->password != password) KeptAccount{name, password}.save();
}

void LoginHelper::handleAccount(const std::string& answer, const Callback<>& loginFinish) {
  const Json json = parseJson(answer, "the account centre's answer to the login");
  if (const Json* message = member(json, "errorMsg")) {
    TrackSendHelper::SendTrack(TrackType::ServerListRequest_BackError);
    return screens().Alert(
        "", LanguageManager::GetLanguageFirstText("UI_ServerErrorMessgae_10") + jsonText(*message), &logout);
  }
  if (const Json* error = member(json, "error")) return screens().Alert("", jsonText(error->at("message")), &logout);

  rServerListData = std::make_shared<RequestServerListData>(json);
  const auto account = rServerListData;  // keeps the answer alive if a listener replaces rServerListData
  TrackSendHelper::SendTrack(TrackType::ServerListRequest_OK);
  if (account->SystemStatus == RequestServerListData::kMaintenance) return getMaintainNotice();

  IsNewUser = account->IsNewUser;
  ServerID = account->ServerId;
  IsCreateRoleFlag = account->CreateRoleFlag == 0;
  if (const auto& user = HotScriptClassMapping::PlayerUserData) {
    user->IsBand(account->band);
    user->UserID(account->UserId);
  }
  player().SetUserID(account->UserId);
  if (account->ChannelId) player().ChannelId(*account->ChannelId);
  EventHelper::Do(OnLoginServerInfo, *account);
  EventHelper::Do(loginFinish);
}

void LoginHelper::UserFastReg(Callback<> onRegFinished) {
  if (service<Platform>().network == NetworkKind::None) return NotNetworkRelogin();
  TrackSendHelper::SendTrack(TrackType::ServerListRequest);
  Log::info("快速注册!!!{}", TimeHelper::FormatDate(World::current().clock.now(), "yyyy/MM/dd HH:mm:ss"));
  request_ = HttpMessage::RequestHttp(
      ServerPath::UserFastReg.withForm(clientForm().Serialize2HttpClient()), HttpMethods::Get, "",
      [this, onRegFinished](const std::string& answer) {
        typedName_.clear();
        // Saves the account before the first login: only this answer contains the password.
        EventHelper::Do([&] {
          const Json account = parseJson(answer, "the new account");
          const Json *name = member(account, "name"), *password = member(account, "password");
          if (name && password) KeptAccount{jsonText(*name), jsonText(*password), true}.save();
        });
        HotScriptClassMapping::PlayerUserData->LoadFastRegResponse(answer);
        EventHelper::Do(onRegFinished);
      },
      [this](HttpMessage&) {
        TrackSendHelper::SendTrack(TrackType::ServerListRequest_Error);
        NotNetworkRelogin();
      });
}

void LoginHelper::NotNetworkRelogin() { alertNetwork("UI_Dialog_Error_2"); }
void LoginHelper::NoAnswerRelogin() { alertNetwork("UI_Dialog_Error_1"); }

void LoginHelper::getMaintainNotice() {
  request_ =
      HttpMessage::RequestHttp(ServerPath::GetMaintainNotice(), HttpMethods::Get, "", [](const std::string& answer) {
        const Json json = parseJson(answer, "the maintenance notice");
        const JsonArray& notices = json.as_array();
        if (notices.empty()) return screens().ServiceBulletins("Tips", "The server is maintaining", &logout);
        const Json& last = notices.back();
        screens().ServiceBulletins(
            jsonText(last.at("title")), jsonText(last.at("contents")), &logout, textOf("UI_MessageUI_02"));
      });
}

// --- The role.

void LoginHelper::BeginGame() {
  const auto account = rServerListData;
  if (!account) return;
  if (account->SystemStatus == RequestServerListData::kMaintenance) return getMaintainNotice();
  Log::info("=-----开始冒险-----=");
  player().SetUserID(account->UserId);
  // If the list doesn't have the chosen server, the previous one stays.
  if (const ServerInfo* const server = account->GetServerInfo(ServerID)) player().CurServerInfo(*server);
  if (account->ServerInfoArray.empty() || !player().CurServerInfo())
    return screens().Alert(textOf("UI_GrowActivity_00"), textOf("UI_ServerErrorMessgae_11"));
  EventHelper::Do(PlayerInfo::Instance().OnLoginServerInfo);
  TrackSendHelper::SendTrack(TrackType::StartGame);
  IsCreateRoleFlag = !account->GetUserServerInfo(ServerID);
  if (IsCreateRoleFlag)
    playPrelude();
  else
    RequestServerAddr(account->CheckId);
}

namespace {

void playFilm(const std::string& name, Callback<> then) {
  const Panel_PreludeScriptParam film{.ShowType = 1, .Mp4Name = name};
  screens().Show("Panel_Prelude", std::make_shared<Panel_PreludeScriptParam>(film), std::move(then));
}

}  // namespace

void LoginHelper::playPrelude() {
  playFilm("001.mp4", [this] {
    const auto& battle = battleHooks().firstBattle;
    if (!battle) return chooseName();
    // Closes the login window, so that it isn't visible after the tutorial's first battle.
    screens().Close(UIID::Panel_LoginWindow);
    battle();
  });
}

void LoginHelper::endFirstBattle() {
  if (const auto& guide = HotScriptClassMapping::PlayerGuideManager) guide->Dispose();
  playFilm("002.mp4", {this, &LoginHelper::chooseName});
}

void LoginHelper::chooseName() {
  Log::info("=-----开始创建角色-----=");
  TrackSendHelper::SendTrack(TrackType::SetName);
  if (!*GameConfigManager::IsReviewStatus) return void(screens().Show("Panel_SetName"));
  UpdateNickNameForSetNameIUICtrl(HotScriptClassMapping::Panel_SetNameCtrl->GetRandomName(), "1");
}

void LoginHelper::UpdateNickNameForSetNameIUICtrl(const std::string& nickName, const std::string& headStr) {
  if (!rServerListData) throw Error("The role can't be named '{}': the player isn't logged in", nickName);
  request_ = HttpMessage::RequestHttp(ServerPath::UpdateNickNameAddr(), WebServiceUrl::kFormType, HttpMethods::Post,
      WebServiceUrl::form({rServerListData->UserId, nickName, rServerListData->CheckId, headStr}),
      [this, nickName](const std::string& answer) { handleNaming(answer, nickName); });
}

void LoginHelper::handleNaming(const std::string& answer, const std::string& nickName) {
  if (jsonText(parseJson(answer, "the answer to the role's name").at("reply")) == "-1") {
    TrackSendHelper::SendTrack(TrackType::SetName_Loser);
    if (!*GameConfigManager::IsReviewStatus) return KvEventManager::Inst().CallEvent("SetNameUICtrl.RepetOperate");
    return UpdateNickNameForSetNameIUICtrl(HotScriptClassMapping::Panel_SetNameCtrl->GetRandomName(), "1");
  }
  // Saves the name, so that the player needn't choose it again if the connection to the game server fails.
  rServerListData->userServerInfoArray.push_back({ServerID, nickName});
  player().SetName(nickName);
  EventHelper::Do(PlayerInfo::Instance().OnCreatePlayer);
  TrackSendHelper::SendTrack(TrackType::SetName_OK);
  RequestServerAddr(rServerListData->CheckId);
}

// --- The game server.

void LoginHelper::RequestServerAddr(const std::string& checkId) {
  request_ = HttpMessage::RequestHttp(ServerPath::GetGameServerPath({player().UserLongId(), "", checkId, 0}),
      HttpMethods::Get, "", {this, &LoginHelper::handleServerAddr}, [this](HttpMessage&) { NoAnswerRelogin(); });
}

void LoginHelper::handleServerAddr(const std::string& answer) {
  const Json json = parseJson(answer, "the game server's address");
  const Json *host = member(json, "host"), *port = member(json, "port");
  if (host && port) return connectSocket(std::string(host->as_string()), port->to_number<int32_t>());
  screens().Alert(textOf("UI_GrowActivity_00"), textOf("UI_ServerErrorMessgae_12") + answer);
}

void LoginHelper::connectSocket(const std::string& host, int32_t port) {
  isLoginSent_ = false;
  SendJsonDataToServerHelper::Instance().clearWaitResponse();  // removes the requests of an earlier login
  SocketManager::Instance().Connect(host, port);
  SocketManager::Instance().OnConnect = Callback<>(this, &LoginHelper::handleOnConnect);
}

void LoginHelper::handleOnConnect() {
  ServerBytesMessage::Instance().SendCommandID1(GameConfigManager::Instance().Verification);
  XqProtocol::C2S_LOGIN login;
  login.MachineModel = service<Platform>().deviceModel;
  isLoginSent_ = true;
  SendJsonDataToServerHelper::Instance().Send(login, "0", 0);
}

void LoginHelper::HandleOnLoginPacket(const ServerJsonPackage& reply) {
  if (!std::exchange(isLoginSent_, false)) return;
  Log::info("=-----Game登录成功-----=");
  PlayerInfo::Instance().Login(reply);
}

void LoginHelper::handleOnPlayerInfoLogin() {
  Object& lasting = GameObject_DonotDestroyOnLoadScript::Instance().object();
  if (!lasting.component<GuideTimingScript>()) lasting.add<GuideTimingScript>();
  EnterCity(firstViewOfCity());
}

void LoginHelper::handleOnLogout() {
  isLoginSent_ = false;
  if (const auto request = request_.lock())
    OstraHttp::HttpRequestManager::Instance().StopResponse(request->RequestContext());
}

// --- The countdown while the server doesn't accept the player.

void LoginHelper::CoolDown(int64_t milliseconds) {
  const auto timer = std::make_shared<CoolTimeInfo>();
  timer->CoolTime = BeAgainstCountDown = static_cast<float>(milliseconds) / 1000;
  timer->OnTime = {this, &LoginHelper::handleCoolDown};
  CoolTimeManager::Instance().AddCoolTimeEvent(timer);
}

void LoginHelper::handleCoolDown(float seconds) {
  BeAgainstCountDown = seconds;
  std::string left;
  if (seconds > 0 && OnBeAgainstCountDownStr) {
    const int whole = toInt(seconds);
    left = textOf(
        "Text_Countdown", {whole < 60 ? fmt::format("{}s", whole) : fmt::format("{}:{}", whole / 60, whole % 60)});
  }
  EventHelper::Do(OnBeAgainstCountDownStr, left);
}

const MemberTable<LoginHelper> kLoginHelper =
    Members<&LoginHelper::Instance, &LoginHelper::RegisterLogin, &LoginHelper::UserFastReg,
        &LoginHelper::UpdateNickNameForSetNameIUICtrl, &LoginHelper::BeginGame, &LoginHelper::OnLoginServerInfo,
        &LoginHelper::ServerID, &LoginHelper::BeAgainstCountDown, &LoginHelper::OnBeAgainstCountDownStr>{};

}  // namespace Ostra
