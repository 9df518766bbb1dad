#include "login/Panel_LoginWindowScript.h"

#include "account/GameHelper.h"
#include "animation/Tween.h"
#include "app/Input.h"
#include "assets/AssetItemManagers.h"
#include "canvas/EventSystem.h"
#include "channels/Channel.h"
#include "channels/TrackSendHelper.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "scenes/BeforInGameLoadManager.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/channel_configTableItem.h"
#include "ui/Screens.h"
#include "ui/effects/TypeWriter.h"
#include "values/Json.h"
#include "world/Random.h"

namespace Ostra {

using GameVersion::GameVersionManager;
using GameVersion::UpdateFinishState;

namespace {

constexpr const char* kOk = "确定";

std::string firstText(const std::string& id, const ValueList& arguments = {}) {
  return LanguageManager::GetLanguageFirstText(id, arguments);
}

float partOf(int64_t done, int64_t total) {
  return total > 0 ? static_cast<float>(static_cast<double>(done) / static_cast<double>(total)) : 0;
}

std::string megabytes(int64_t bytes) {
  constexpr double bToM = 1048576;
  return fmt::format("{:.2f}", static_cast<double>(bytes) / bToM);
}

std::string tip(int from, int to) {
  return firstText(fmt::format("UI_Panel_LoginWindow_88_{}", service<Random>().whole(from, to + 1)));
}

}  // namespace

void Panel_LoginWindowScript::init() {
  Button_BeginGame->onEnableClick += {this, &Panel_LoginWindowScript::handleOnClickBegin};
  Button_Account->onEnableClick += [this] { OnChangeAccount(); };
  Button_Notice->onEnableClick += [this] { OnGetNoticeInfo(1); };
  Button_Repair->onEnableClick += {this, &Panel_LoginWindowScript::AskForRepair};
  Button_SDKLogin->onEnableClick += {this, &Panel_LoginWindowScript::handleOnClickSDKLogin};
  Button_PrivacyAgreement->onEnableClick += {this, &Panel_LoginWindowScript::handleOnClickPrivacyAgreement};
  initFinished();
}

void Panel_LoginWindowScript::Open() {
  handleUpdates();
  showVersion();
  SetTiShi(firstText("UI_Panel_LoginWindowScript_03"));
  OnOpen();
}

void Panel_LoginWindowScript::showVersion() {
  const std::string& version = GameVersionManager::Instance().GameVersion;
  VersionNum->object().setActive(!version.empty());
  VersionNum->text = "Ver:" + version;
}

void Panel_LoginWindowScript::SetLoadingActive(bool tip, bool bar, bool progress) {
  Text_TiShi->object().setActive(tip);
  Slider_Loading->object().setActive(bar);
  Text_Progress->object().setActive(progress);
}

void Panel_LoginWindowScript::HideLoading() {
  constexpr bool kHidden = false;
  SetLoadingActive(kHidden, kHidden, kHidden);
}

// --- Updates.

void Panel_LoginWindowScript::CheckHotUpdate() {
  const GameConfigManager::GameConfig& config = GameConfigManager::Instance();
  if (config.DefaultLoadMode != LoadAssetMode::LocalAssetBundle || config.NoHotter) return loadInitGameAsset();
  GameVersionManager::Instance().CheckAppVersionAndSandboxVersion(Channel::Instance()->GetChannelID());
}

// Lets this window handle the events of updates. Each event has only one handler, so the handlers of the previous
// window are replaced.
void Panel_LoginWindowScript::handleUpdates() {
  using Window = Panel_LoginWindowScript;
  GameVersionManager& updates = GameVersionManager::Instance();
  updates.OnCopyAppAssetsSize = {this, &Window::handleOnCopyAppAssetsSize};
  updates.OnDecompressSize = {this, &Window::handleOnDecompressSize};
  updates.OnDecompressFinish = {this, &Window::handleOnDecompressFinish};
  updates.OnNeedAssetUpdate = {this, &Window::handleOnNeedAssetUpdate};
  updates.OnUpdateAssetsSize = {this, &Window::handleOnUpdateAssetsSize};
  updates.OnCannotCheckAssetUpdate = {this, &Window::handleOnCannotCheckAssetUpdate};
  updates.OnCoerceUpdate = {this, &Window::handleOnCoerceUpdate};
  updates.OnError = {this, &Window::handleOnError};
  updates.OnReviewStatus = {this, &Window::loadInitGameAsset};
  updates.OnFinish = {this, &Window::handleOnFinish};
}

void Panel_LoginWindowScript::nextTick(std::function<void()> step) {
  CoolTimeManager::Instance().AddCoolTimeEvent(0, [window = Ref(this), step = std::move(step)] {
    if (window) step();
  });
}

void Panel_LoginWindowScript::showProgress(float part, const std::string& tip) {
  constexpr bool kTip = true, kBar = true, kProgress = false;
  SetLoadingActive(kTip, kBar, kProgress);
  SetSlider_LoadingValue(part);
  SetTiShi(tip);
}

void Panel_LoginWindowScript::handleOnCopyAppAssetsSize(int64_t copied, int64_t total) {
  showProgress(partOf(copied, total) / 2, firstText("Panel_LoginWindowScript_UnzipAssets"));
}

void Panel_LoginWindowScript::handleOnDecompressSize(int64_t unpacked, int64_t total) {
  showProgress(0.5f + partOf(unpacked, total) / 2, firstText("Panel_LoginWindowScript_UnzipAssets"));
}

void Panel_LoginWindowScript::handleOnDecompressFinish() {
  SetSlider_LoadingValue(0);
  HideLoading();
}

void Panel_LoginWindowScript::handleOnNeedAssetUpdate(int64_t size, const FileList& files) {
  HideLoading();
  screens().Alert(
      firstText("UI_Dialog_Update_2"), firstText("UI_Dialog_Update_1", {megabytes(size)}),
      [window = Ref(this), files] {
        if (window) window->SetSlider_LoadingValue(0);
        GameVersionManager::Instance().StartDownloadAssets(files);
      },
      kOk);
}

void Panel_LoginWindowScript::handleOnUpdateAssetsSize(int64_t received, int64_t total) {
  nextTick([=, this] {
    showProgress(partOf(received, total), firstText("UI_Dialog_Update_4", {megabytes(received), megabytes(total)}));
  });
}

void Panel_LoginWindowScript::handleOnCannotCheckAssetUpdate(const std::string& message) {
  HideLoading();
  screens().Alert(firstText("UI_Dialog_Update_2"), message, &backToLogin, kOk);
}

void Panel_LoginWindowScript::handleOnCoerceUpdate(const std::string& address) {
  HideLoading();
  screens().Alert(
      firstText("UI_Dialog_Update_2"), firstText("UI_Dialog_Update_3"),
      [address] { Channel::Instance()->GameCoerceUpdate(address); }, kOk);
}

void Panel_LoginWindowScript::handleOnError(const std::string& message) {
  nextTick([message] { screens().Alert(firstText("UI_Dialog_Update_7"), message, &backToLogin, kOk); });
}

void Panel_LoginWindowScript::handleOnFinish(UpdateFinishState state) {
  switch (state) {
    case UpdateFinishState::NoHotterUpdate:
      LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
      showVersion();
      return loadInitGameAsset();
    case UpdateFinishState::LoginGame:
      Log::info("---无强更热更直接进入游戏--");
      showVersion();
      return loadInitGameAsset();
    case UpdateFinishState::AnewStart:
      return nextTick([this] {
        Log::info("---热更更新完后重新启动游戏--");
        HideLoading();
        GameHelper::GanmeLogoutAndReloadLoginScene(true);
      });
  }
}

// --- Loading.

void Panel_LoginWindowScript::loadInitGameAsset() {
  const bool isReview = *GameConfigManager::IsReviewStatus;
  SetLoadingActive(true, !isReview, isReview);
  if (isReview)
    start(showReviewTips());
  else
    SetTiShi(tip(1, 20));
  TrackSendHelper::SendTrack(TrackType::LoadAssetInit);
  BeforInGameLoadManager::Instance().Load(
      {this, &Panel_LoginWindowScript::handleOnLoadProgress}, {this, &Panel_LoginWindowScript::handleOnLoaded});
}

Routine Panel_LoginWindowScript::showReviewTips() {
  for (int i = 0; i < 10; ++i) {
    SetTiShi(tip(21, 25));
    co_await seconds(3);
  }
}

void Panel_LoginWindowScript::handleOnLoadProgress(float part) {
  SetSlider_LoadingValue(part);
  SetText_Progress(fmt::format("文件加载{}/{}", toInt(static_cast<float>(fileCount) * part), fileCount));
}

void Panel_LoginWindowScript::handleOnLoaded() {
  TrackSendHelper::SendTrack(TrackType::LoadAssetInit_OK);
  HideLoading();
  OnStartGame();
}

// --- Buttons.

// The Enter key works only if a tap on the button would work, so not while a dialog covers it. Repeated events of a
// held key are ignored: the player may still hold the key with which they have logged in.
void Panel_LoginWindowScript::onFrame() {
  const Input& input = service<Input>();
  const auto isIn = [](const auto& keys) { return keys.contains(Key::Return) || keys.contains(Key::KeypadEnter); };
  const bool wasHeld = std::exchange(isReturnHeld_, isIn(input.held));
  if (wasHeld || !isIn(input.pressed)) return;
  const Object& button = Button_BeginGame->object();
  if (!button.activeInTree()) return;
  const Ref<Camera> camera = Canvas::cameraOf(button);
  const vec3 middle = camera ? camera->worldToScreen(button.transform.position()) : button.transform.position();
  const auto touched = service<EventSystem>().under(vec2(middle));
  if (!touched.empty() && touched.front()->object().isBelow(button)) Button_BeginGame->onEnableClick();
}

void Panel_LoginWindowScript::handleOnClickBegin() {
  if (Toggle_PrivacyAgreement->isOn()) return OnBeginGame();
  screens().DriftAlertName("UI_Panel_PlayerMainViewScript_82");
}

void Panel_LoginWindowScript::AskForRepair() {
  screens().Confirm(firstText("UI_GrowActivity_00"), firstText("Panel_LoginWindow_Repair"), [](bool yes) {
    if (!yes) return;
    GameVersionManager::Instance().DeleteSandBoxAssets();
    GameHelper::LogoutAndReloadLoginScene(true);
  });
}

void Panel_LoginWindowScript::handleOnClickSDKLogin() { Channel::Instance()->Login(); }

void Panel_LoginWindowScript::handleOnClickPrivacyAgreement() {
  const std::string& name =
      ExcelData::Getchannel_configTableItem(Channel::Instance()->GetChannelID())->PrivacyAgreement;
  const auto text = AssetItemManager_PrivacyAgreementJsonData::Instance().GetAssetItem(name);
  if (!text) return;
  const Json agreement = parseJson(text->bytes, name);
  screens().Show("Dialog_PrivacyAgreement", std::make_shared<Json>(agreement.at("datas")));
}

void Panel_LoginWindowScript::OnUIEvent_OnChangeServerID() { OnChangeServerID(); }

void Panel_LoginWindowScript::OnUIEvent_OnCloseServerList() {
  ServerListObj->setActive(false);
  BeginGameObj->setActive(true);
}

// --- The prologue.

void Panel_LoginWindowScript::PrologueAnimation(Callback<> end) {
  prologueTweener->onFinished += std::move(end);
  prologueTweener->Play();
  LogoTweener->Play();
}

Routine Panel_LoginWindowScript::TyperWritter(std::string content, Ref<Text> target) {
  constexpr float kSecondsForLetter = 0.1f;
  return TypeWriter().TypeTaggedLetters(std::move(content), kSecondsForLetter, [target](const std::string& shown) {
    if (target) target->text = shown;
  });
}

void Panel_LoginWindowScript::ShowText(Callback<> end) { start(writeStory(std::move(end))); }

Routine Panel_LoginWindowScript::writeStory(Callback<> end) {
  PrologueTextObj->setActive(true);
  Text_Prologue->text.clear();
  co_await start(TyperWritter(LanguageManager::GetLanguageText("info_xuzhang_loda_5"), Text_Prologue));
  co_await seconds(1);
  EventHelper::Do(end);
}

void Panel_LoginWindowScript::PrologueTextMoveAnimation(Callback<> end) {
  constexpr vec3 kOutOfSight(0, -960, 0);
  UTweenPosition& away = *prologueTweenerT;
  away.m_local = true;
  away.from = prologueTweener->transform().localPosition();
  away.to = away.from + kOutOfSight;
  away.m_delay = 0;
  away.m_duration = 3.2f;
  away.onFinished += std::move(end);
  away.Play();
}

void Panel_LoginWindowScript::FadeGraphic() {
  for (const Ref<Graphic>& graphic : object().componentsBelow<Graphic>(Search::All))
    tween(graphic, 0.5f, [graphic, alpha = graphic->color.a](float part) { graphic->color.a = alpha * (1 - part); });
}

const MemberTable<Panel_LoginWindowScript, KvLib::BaseWidget> kPanel_LoginWindowScript = {
    Members<&Panel_LoginWindowScript::LoginBG, &Panel_LoginWindowScript::denglu, &Panel_LoginWindowScript::denglu1,
        &Panel_LoginWindowScript::Frame_1136, &Panel_LoginWindowScript::Slider_Loading,
        &Panel_LoginWindowScript::Text_TiShi, &Panel_LoginWindowScript::Text_Progress,
        &Panel_LoginWindowScript::VersionNum, &Panel_LoginWindowScript::fileCount,
        &Panel_LoginWindowScript::BeginGameObj, &Panel_LoginWindowScript::BeginText_ServerState,
        &Panel_LoginWindowScript::BeginText_ServerID, &Panel_LoginWindowScript::BeginText_ServerName,
        &Panel_LoginWindowScript::PlayerNameObj, &Panel_LoginWindowScript::Text_PlayerName,
        &Panel_LoginWindowScript::Toggle_PrivacyAgreement, &Panel_LoginWindowScript::Button_BeginGame,
        &Panel_LoginWindowScript::Button_Account, &Panel_LoginWindowScript::Button_Notice,
        &Panel_LoginWindowScript::Button_Repair, &Panel_LoginWindowScript::Button_SDKLogin,
        &Panel_LoginWindowScript::Button_PrivacyAgreement, &Panel_LoginWindowScript::ServerListObj,
        &Panel_LoginWindowScript::LastServerContent, &Panel_LoginWindowScript::LastTimeServerInfo,
        &Panel_LoginWindowScript::ToggleList, &Panel_LoginWindowScript::SelectColor,
        &Panel_LoginWindowScript::UnSelectColor, &Panel_LoginWindowScript::prologueTweener,
        &Panel_LoginWindowScript::LogoTweener, &Panel_LoginWindowScript::prologueTweenerT,
        &Panel_LoginWindowScript::PrologueTextObj, &Panel_LoginWindowScript::Text_Prologue,
        &Panel_LoginWindowScript::OnOpen, &Panel_LoginWindowScript::OnStartGame, &Panel_LoginWindowScript::OnBeginGame,
        &Panel_LoginWindowScript::OnChangeServerID, &Panel_LoginWindowScript::OnChangeAccount,
        &Panel_LoginWindowScript::OnGetNoticeInfo, &Panel_LoginWindowScript::SetLoadingActive,
        &Panel_LoginWindowScript::HideLoading, &Panel_LoginWindowScript::SetTiShi,
        &Panel_LoginWindowScript::SetText_Progress, &Panel_LoginWindowScript::SetSlider_LoadingValue,
        &Panel_LoginWindowScript::CheckHotUpdate, &Panel_LoginWindowScript::loadInitGameAsset,
        &Panel_LoginWindowScript::PrologueAnimation, &Panel_LoginWindowScript::ShowText,
        &Panel_LoginWindowScript::PrologueTextMoveAnimation, &Panel_LoginWindowScript::FadeGraphic,
        &Panel_LoginWindowScript::OnUIEvent_OnChangeServerID, &Panel_LoginWindowScript::OnUIEvent_OnCloseServerList>{},
    {"ShowPrologueText", +[](Panel_LoginWindowScript& window, Callback<> end) { window.ShowText(std::move(end)); }},
    {"TyperWritter", +[](Panel_LoginWindowScript& window, std::string content,
                          Ref<Text> target) { window.start(window.TyperWritter(std::move(content), target)); }},
};

}  // namespace Ostra
