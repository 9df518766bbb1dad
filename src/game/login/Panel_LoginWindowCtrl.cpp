#include "login/Panel_LoginWindowCtrl.h"

#include "account/GameHelper.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "canvas/Unicode.h"
#include "channels/Channel.h"
#include "channels/TrackSendHelper.h"
#include "core/LocalDataManager.h"
#include "core/RunPlatformHelper.h"
#include "core/WEFTHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/HotScriptManager.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "login/LoginHelper.h"
#include "modes/editor/PveEditorScene.h"
#include "net/HttpMessage.h"
#include "net/SendJsonDataToServerHelper.h"
#include "net/ServerPath.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/channel_configTableItem.h"
#include "ui/Screens.h"
#include "values/Json.h"

namespace Ostra {

using HotScript::UI::Param::Dialog_NoticeParam;

namespace {

// Returns the settings of the login window for this edition. Editions without a row in the table channel_config use the
// defaults.
const channel_configTableItem& edition() {
  static const channel_configTableItem none;
  const std::string id = Channel::Instance()->GetChannelID();
  return ExcelData::Haschannel_configListID(id) ? *ExcelData::Getchannel_configTableItem(id) : none;
}

}  // namespace

void Panel_LoginWindowCtrl::addEvents() {
  using Ctrl = Panel_LoginWindowCtrl;
  targetWidget->OnOpen += {this, &Ctrl::handleOnOpen};
  targetWidget->OnStartGame += {this, &Ctrl::handleOnStartGame};
  targetWidget->OnBeginGame += {this, &Ctrl::handleOnBeginGame};
  targetWidget->OnGetNoticeInfo += {this, &Ctrl::handleOnGetNotice};
  targetWidget->OnChangeAccount += {this, &Ctrl::handleOnChangeAccount};
  targetWidget->OnChangeServerID += {this, &Ctrl::handleOnChangeServerID};
  LoginHelper::Instance().OnLoginServerInfo += {this, &Ctrl::handleOnLoginServerInfo};
}

// Listeners of the widget's own events needn't be removed: the events are destroyed with the widget.
void Panel_LoginWindowCtrl::removeEvents() {
  LoginHelper::Instance().OnLoginServerInfo -= {this, &Panel_LoginWindowCtrl::handleOnLoginServerInfo};
}

// --- Before the login.

void Panel_LoginWindowCtrl::handleOnOpen() {
  Channel::Instance()->InitLoginBackage({targetWidget->denglu, targetWidget->denglu1});
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{.AssetType = AssetType::Sound, .FileNames = {"SOUND_OPERATE_BUTTON_BACK"}}});
  loading->OnStatusChange += [window = targetWidget](IProgressItemBase& item) {
    if (window && item.Status() == Progress::ProgressItemStatus::Finished) window->CheckHotUpdate();
  };
  loading->Start(true);
}

void Panel_LoginWindowCtrl::handleOnStartGame() {
  targetWidget->HideLoading();
  // Without the script module, the player can't log in.
  if (!HotScriptManager::Instance().appdomain()) return targetWidget->AskForRepair();
  TrackSendHelper::SendTrack(TrackType::SDK_Login);
  if (GameConfigManager::IsGameEditor()) {  // the stage editor needs no server
    screens().Close("Panel_LoginWindow");
    return PveEditorScene::Begin();
  }
  Channel::Instance()->Login();
  targetWidget->Button_SDKLogin->object().setActive(edition().Button_SDKLogin);
}

void Panel_LoginWindowCtrl::handleOnLoginServerInfo(RequestServerListData& account) {
  Panel_LoginWindowScript& window = *targetWidget;
  if (!RunPlatformHelper::IsEditor()) window.Button_Account->object().setActive(edition().Button_Account);

  const bool isThere = account.GetServerInfo(account.ServerId), hasServers = !account.ServerInfoArray.empty();
  if (!isThere && hasServers) account.ServerId = account.ServerInfoArray.back().Id;
  rslData_ = account;
  showServer(isThere ? account.GetServerInfo(account.ServerId) : nullptr);
  if (!hasServers)
    screens().Alert(textOf("UI_GrowActivity_00"), textOf("UI_ServerErrorMessgae_22"), &backToLogin);
  else if (!isThere)
    handleOnClickItemSelectServerID(account.ServerId, true);

  if (*GameConfigManager::IsReviewStatus) {
    // If the preselected server is missing, the game begins when the account centre has confirmed another server.
    if (isThere) LoginHelper::Instance().BeginGame();
  } else {
    window.Button_SDKLogin->object().setActive(false);
    window.Button_PrivacyAgreement->object().setActive(!edition().PrivacyAgreement.empty());
    window.OnUIEvent_OnCloseServerList();  // the list may still show the servers of another account
  }
  handleOnGetNotice(0);
}

void Panel_LoginWindowCtrl::showServer(const ServerInfo* server) {
  Panel_LoginWindowScript& window = *targetWidget;
  window.BeginText_ServerID->text = server ? fmt::format("{}区", server->Id) : "";
  window.BeginText_ServerState->text = server ? getServerState(server->Hot) : "";
  window.BeginText_ServerName->text = server ? server->Name : "";
  const UserServerInfo* const role = server ? rslData_.GetUserServerInfo(server->Id) : nullptr;
  window.PlayerNameObj->setActive(role);
  if (role) window.Text_PlayerName->text = role->userName;
}

void Panel_LoginWindowCtrl::handleOnBeginGame() { LoginHelper::Instance().BeginGame(); }

void Panel_LoginWindowCtrl::handleOnGetNotice(int32_t kind) {
  const auto show = [kind, window = targetWidget](const std::string& answer) {
    if (!window) return;
    // Number of characters. An answer without a notice, such as "[]" or "null", isn't longer.
    constexpr size_t kNothing = 4;
    if (toCodePoints(answer).size() > kNothing)
      screens().Show("Dialog_Notice", std::make_shared<Dialog_NoticeParam>(Dialog_NoticeParam{.Json = answer}));
    else if (kind > 0)
      screens().DriftAlertName("UI_Dialog_Notice_01");
  };
  HttpMessage::RequestHttp(ServerPath::GetNotice({0}), HttpMethods::Get, "", show);
}

void Panel_LoginWindowCtrl::handleOnChangeAccount() {
  Channel::Instance()->ChangeAccount();
  SendJsonDataToServerHelper::Instance().clearWaitResponse();
  if (const auto& guide = HotScriptClassMapping::PlayerGuideManager) guide->Dispose();
  LocalData::LocalDataManager::Instance().SaveNow();
  LocalData::LocalDataManager::Instance().ClearAllLocalDataItem();
}

// --- The list of servers.

Hot_State Panel_LoginWindowCtrl::getHotState(int32_t hot) {
  if (hot >= 10 && hot < 20) return Hot_State::Hot_Recommend;
  if (hot >= 20 && hot < 30) return Hot_State::Hot_NewSever;
  return Hot_State::Hot_None;
}

std::string Panel_LoginWindowCtrl::getServerState(int32_t hot) {
  return textOf(getFluencyState(hot) ? "UI_Dialog_Server_State_2" : "UI_Dialog_Server_State_0");
}

void Panel_LoginWindowCtrl::handleOnChangeServerID() {
  constexpr size_t kAllServers = 1;
  targetWidget->ServerListObj->setActive(true);
  targetWidget->BeginGameObj->setActive(false);
  const std::vector<Ref<Toggle>>& tabs = targetWidget->ToggleList;
  for (size_t tab = 0; tab < tabs.size(); ++tab)
    tabs[tab]->onValueChanged = Callback<bool>([this, tab](bool selected) { ClickToggleButton(tab, selected); });
  tabs.at(kAllServers)->setIsOn(true);
  ClickToggleButton(kAllServers, true);
}

void Panel_LoginWindowCtrl::ClickToggleButton(size_t tab, bool selected) {
  constexpr size_t kWithRole = 0;
  const Panel_LoginWindowScript& window = *targetWidget;
  WEFTHelper::SetChildsActive(window.LastServerContent, false);
  window.ToggleList[tab]->object().child("Text")->component<Text>()->color =
      selected ? window.SelectColor : window.UnSelectColor;
  if (!selected) return;

  std::vector<ServerListItemInfo> rows;
  for (const ServerInfo& server : rslData_.ServerInfoArray) {
    const UserServerInfo* const role = rslData_.GetUserServerInfo(server.Id);
    if (tab == kWithRole && !role) continue;
    rows.push_back({
        .state = server.Hot,
        .id = server.Id,
        .name = server.Name,
        .userName = role ? role->userName : "",
        .hotSate = getHotState(server.Hot),
        .fluencyState = getFluencyState(server.Hot),
    });
  }
  SetServerList(rows);
}

void Panel_LoginWindowCtrl::SetServerList(const std::vector<ServerListItemInfo>& rows) {
  WEFTHelper::SetData<LoginServerListInfoScript>(targetWidget->LastServerContent, targetWidget->LastTimeServerInfo,
      rows, [this](Ref<LoginServerListInfoScript> row, const ServerListItemInfo& info, int) {
        row->object().name = fmt::format("{},{}", info.id, rslData_.UserId);
        row->SetServerInfo(info, {this, &Panel_LoginWindowCtrl::handleOnClickItemSelectServerID});
      });
}

void Panel_LoginWindowCtrl::handleOnClickItemSelectServerID(int32_t serverId, bool isFirstChange) {
  HttpMessage::RequestHttp(
      ServerPath::ChangeServer({rslData_.UserId, serverId, rslData_.CheckId}), HttpMethods::Get, "",
      [=, this, window = targetWidget](const std::string& answer) {
        if (window) handleOnServerChanged(answer, serverId, isFirstChange);
      },
      [](HttpMessage&) { LoginHelper::Instance().NoAnswerRelogin(); });
}

void Panel_LoginWindowCtrl::handleOnServerChanged(const std::string& answer, int32_t serverId, bool isFirstChange) {
  const Json json = parseJson(answer, "the answer to the choice of a server");
  const Json* const reply = member(json, "reply");
  if (!reply || !reply->is_bool()) return;
  LoginHelper::Instance().ServerID = serverId;
  if (!isFirstChange) targetWidget->OnUIEvent_OnCloseServerList();
  showServer(rslData_.GetServerInfo(serverId));
  if (isFirstChange && *GameConfigManager::IsReviewStatus) LoginHelper::Instance().BeginGame();
}

const UICtrlRegistration<Panel_LoginWindowCtrl> kPanel_LoginWindowCtrl;

}  // namespace Ostra
