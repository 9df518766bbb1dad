#include "ui/UIManager.h"

#include <algorithm>

#include "app/Platform.h"
#include "assets/AssetItemManagers.h"
#include "core/Hooks.h"
#include "core/Reflection.h"
#include "core/RunTimer.h"
#include "core/WEFTHelper.h"
#include "drawing/Drawing.h"
#include "resources/Resources.h"
#include "tables/LanguageManager.h"
#include "ui/UIRootScript.h"

namespace Ostra::KvLib {

namespace {

UIAnimationType animationOf(UIStyleType style) {
  return style == UIStyleType::Dialog ? UIAnimationType::Scale : UIAnimationType::None;
}

UIStyleType styleOf(const std::string& uiID) { return UIIDAttributeManager::Instance().GetUIStyleType(uiID); }

constexpr vec2 kStandardResolution(1136, 640);

std::string nameOf(UILayerType layer) {
  const std::string name = EnumHelper::GetName(layer);
  return name.empty() ? fmt::to_string(static_cast<int32_t>(layer)) : name;
}

}  // namespace

UIManager::UIManager()
    : Screens(TemplateProvider::ofCache(AssetItemManager_GameUI::Instance())),
      ScenePrefabs(TemplateProvider::ofCache(AssetItemManager_ScenePrefab::Instance())),
      ScreenAspectRatioInfo({10, 1}, {1, 10}, kStandardResolution),
      UIAspectRatioInfo({1.93f, 1}, kNarrowestView, kStandardResolution) {}

void UIManager::Init() {
  if (uiRootScript_) return;
  const auto original = loadResource<Template>("UIRoot");
  if (!original) throw Error("Starting the interface: there is no resource 'UIRoot'");
  uiRootScript_ = WEFTHelper::AddChild<UIRootScript>({}, original);
  Object& root = uiRootScript_->object();
  keepAcrossScenes(root);
  root.transform.setLocalPosition({0, 1000, 0});

  for (const EnumMember& layer : typeOf<UILayerType>().enumMembers()) {
    const auto i = static_cast<int32_t>(layer.value);
    layers_.push_back(std::make_unique<UILayer>(
        std::string(layer.name), i, -10000.0f * static_cast<float>(i), root, uiRootScript_->UICanvasTemplate));
  }
  calculateResolution();
  if (!service<Platform>().isPhone()) RunTimer::Instance().OnUpdate += {this, &UIManager::watchScreen};
  OnShowUIFinished += {this, &UIManager::countFullMask};
  OnShowUIFinished += {this, &UIManager::pauseCoveredScene};
  OnShowUIFinished += {this, &UIManager::endSwitchWith};
  OnCloseUIAfter += {this, &UIManager::discountFullMask};
  OnCloseUIAfter += {this, &UIManager::pauseCoveredScene};
  OnCloseUIAfter += {this, &UIManager::endSwitchWith};
  implementHooks();
}

void UIManager::implementHooks() {
  Hooks& asked = hooks();
  asked.alert = [this](const Hooks::Alert& alert) {
    Alert(alert.title, alert.content, alert.onConfirm, alert.button, alert.closingConfirms, alert.isBeAgainst);
  };
  asked.confirm = [this](const Hooks::Confirm& confirm) {
    Confirm(confirm.title, confirm.content, confirm.onAnswer, confirm.okButton, confirm.cancelButton);
  };
  asked.driftAlert = [this](const std::string& text) { DriftAlert(text); };
  asked.setWaitMaskActive = [this](bool open) { SetWaitMaskActive(open); };
  asked.show = [this](const std::string& screen, const ValueList& parameters) { Show(screen, parameters); };
}

void UIManager::calculateResolution() {
  const ScreenSize& screen = service<ScreenSize>();
  lastScreen_ = {screen.width, screen.height};
  const vec2 pixels = glm::max(lastScreen_, vec2(1));  // a minimised window has the size 0
  ScreenAspectRatioInfo.CalculationNowResolution(pixels);
  UIAspectRatioInfo.CalculationNowResolution(pixels);
  uiRootScript_->SetBorder(
      UIAspectRatioInfo.IsEnlargeWidth ? 1 : 0, UIAspectRatioInfo.NowResolution, ScreenAspectRatioInfo.NowResolution);
}

void UIManager::watchScreen() {
  const ScreenSize& screen = service<ScreenSize>();
  if (!uiRootScript_ || lastScreen_ == vec2(screen.width, screen.height)) return;
  calculateResolution();
  EventHelper::Do(OnReCalculationNowResolution);
}

// --- Opening.

Ref<BaseWidget> UIManager::Show(const std::string& uiID, ValueList uiParams) {
  const UIAnimationType animation = animationOf(styleOf(uiID));
  return ShowByAnimType(uiID, animation, animation == UIAnimationType::Scale,
      UIIDAttributeManager::Instance().IsClickMaskClose(uiID), std::move(uiParams));
}

Ref<BaseWidget> UIManager::ShowByAnimType(
    const std::string& uiID, UIAnimationType type, bool isMask, bool isClickMaskClose, ValueList uiParams) {
  const UILayerType layerType = UIIDAttributeManager::Instance().GetUILayerType(uiID);
  UILayer* layer = GetLayer(layerType);
  if (!layer) {
    Log::error("{}的UI层{}不存在", uiID, nameOf(layerType));
    return {};
  }
  const OpenUIItem item{
      .UIID = uiID,
      .ViewStyle = styleOf(uiID),
      .IsMask = isMask,
      .IsClickMaskClose = isClickMaskClose,
      .AnimType = type,
      .OnShowUIBefore = [this, uiID] { OnShowUIBefore(uiID); },
      .OnShowUIFinished = [this, uiID] { OnShowUIFinished(uiID); },
      .OnShowUIFailed = [this, uiID] { endSwitchWith(uiID); },
      .UIParams = std::move(uiParams),
  };
  if (!IsAsync(uiID)) return layer->Show(item);
  layer->ShowAsync(item);
  return {};
}

void UIManager::ShowBySwitchSceneAnim(
    const std::string& uiID, Value uiParam, SwitchSceneAnim::SwitchSceneAnimType animType, bool isFull) {
  StartSwitchSceneAnim({
      .AnimType = animType,
      .OnStart = [=, this] { showCovered(uiID, uiParam, isFull); },
      .OnEnd = [this] { SetSwitchMaskHide(); },
      .IsFull = isFull,
  });
}

void UIManager::showCovered(const std::string& uiID, const Value& uiParam, bool isFull) {
  const bool wasOpen = IsShow(uiID);
  if (!isFull) switchEndsWith_ = uiID;
  const bool opens = Show(uiID, ValueList{uiParam}) || IsAsync(uiID);
  if (!opens || wasOpen) endSwitchWith(uiID);
}

void UIManager::endSwitchWith(std::string uiID) {
  if (!uiID.empty() && uiID == switchEndsWith_) EndSwitchSceneAnim();
}

// --- Finding.

Ref<BaseWidget> UIManager::Get(const std::string& uiID) const {
  for (const auto& layer : layers_)
    if (const Ref<BaseWidget> widget = layer->GetUI(uiID)) return widget;
  return {};
}

UILayer* UIManager::GetLayer(UILayerType layerType) const {
  const auto i = static_cast<size_t>(layerType);
  return i < layers_.size() ? layers_[i].get() : nullptr;
}

int32_t UIManager::GetLowLayerMaxOrderByID(int32_t layrID) const {
  int32_t highest = 0;
  for (size_t i = 0; i < layers_.size() && static_cast<int32_t>(i) < layrID; ++i)
    highest = std::max(highest, layers_[i]->getCurMaxOrder());
  return highest;
}

Ref<Camera> UIManager::UICamera() const { return uiRootScript_ ? uiRootScript_->UICamera : nullptr; }

// --- Closing.

void UIManager::Close(const std::string& uiID) { Close(Get(uiID)); }

void UIManager::Close(Ref<BaseWidget> widget) {
  if (widget) CloseByAnimType(widget, animationOf(styleOf(widget->TargetUIID())));
}

void UIManager::CloseByAnimType(const std::string& uiID, UIAnimationType type) { CloseByAnimType(Get(uiID), type); }

void UIManager::CloseByAnimType(Ref<BaseWidget> widget, UIAnimationType type) {
  if (!widget) return;
  if (UILayer* layer = GetLayer(widget->LayerID())) layer->Close(widget, type, OnCloseUIAfter);
}

void UIManager::CloseByUILayerTypeOtherUI(UILayerType uiLayerType, const std::vector<std::string>& uiIDs) {
  if (UILayer* layer = GetLayer(uiLayerType)) layer->CloseAllOtherUI(uiIDs, OnCloseUIAfter);
}

void UIManager::CloseAllOtherUI(const std::vector<std::string>& uiIDs) {
  for (const auto& layer : layers_) layer->CloseAllOtherUI(uiIDs, OnCloseUIAfter);
}

// --- Screens that cover the scene.

void UIManager::countFullMask(std::string uiID) {
  if (styleOf(uiID) != UIStyleType::FullMaskPanel) return;
  fullMasks_.push_back(std::move(uiID));
  EventHelper::Do(OnFullMaskChange, IsFullMask());
}

// Removes a closed screen from the list of screens that cover the scene.
void UIManager::discountFullMask(std::string uiID) {
  const auto found = std::find(fullMasks_.begin(), fullMasks_.end(), uiID);
  if (found == fullMasks_.end()) return;
  fullMasks_.erase(found);
  EventHelper::Do(OnFullMaskChange, IsFullMask());
}

void UIManager::pauseCoveredScene(std::string) {
  service<DrawingQuality>().worldRests =
      std::ranges::any_of(layers_, [](const auto& layer) { return layer->coversMostOfTheScreen(); });
}

// --- Dialogs and messages.

namespace Param = HotScript::UI::Param;

void UIManager::Alert(std::string title, std::string context, Callback<> callbackFunc, std::string okText,
    bool is_close_callback_confirm, bool isBeAgainst) {
  const auto param = std::make_shared<Param::Dialog_MessageUIParam>();
  param->DialogType = Param::Dialog_MessageUIParam::DialogTypeEnum::Alert;
  param->Title = std::move(title);
  param->Context = std::move(context);
  param->OnClickOK = std::move(callbackFunc);
  param->ButtonTextOK = std::move(okText);
  param->IsCloseOnClickConfirm = is_close_callback_confirm;
  param->IsBeAgainst = isBeAgainst;
  ShowOrSetParam("Dialog_MessageUI", param);
}

void UIManager::Confirm(std::string title, std::string context, Callback<bool> callbackFunc, std::string okText,
    std::string cancelText, Alignment contentTextAnchor) {
  ConfirmByTime(std::move(title), std::move(context), std::move(callbackFunc), std::move(okText), std::move(cancelText),
      contentTextAnchor, 0, {});
}

std::shared_ptr<Param::Dialog_MessageUIParam> UIManager::ConfirmByTime(std::string title, std::string context,
    Callback<bool> callbackFunc, std::string okText, std::string cancelText, Alignment contentTextAnchor,
    int32_t spacesecond, Callback<> refreshFunc) {
  const auto param = std::make_shared<Param::Dialog_MessageUIParam>();
  param->DialogType = Param::Dialog_MessageUIParam::DialogTypeEnum::Confirm;
  param->Title = std::move(title);
  param->Context = std::move(context);
  param->ContentTextAnchor = contentTextAnchor;
  param->OnClickConfirm = std::move(callbackFunc);
  param->ButtonTextOK = std::move(okText);
  param->ButtonTextCancel = std::move(cancelText);
  param->SpaceSecond = spacesecond;
  param->OnRefreshByTime = std::move(refreshFunc);
  ShowOrSetParam("Dialog_MessageUI", param);
  return param;
}

void UIManager::ServiceBulletins(std::string title, std::string context, Callback<> callbackFunc, std::string okText,
    bool, Alignment contentTextAnchor) {
  const auto param = std::make_shared<Param::Dialog_MessageUI_01Param>();
  param->Title = std::move(title);
  param->Context = std::move(context);
  param->ContentTextAnchor = contentTextAnchor;
  param->OnClickOK = std::move(callbackFunc);
  param->ButtonTextOK = std::move(okText);
  ShowOrSetParam("Dialog_MessageUI_01", param);
}

void UIManager::DriftAlert(std::string context) {
  const auto param = std::make_shared<Param::Panel_DriftMessageParam>();
  param->Context = std::move(context);
  ShowOrSetParam("Panel_DriftMessage", param);
}

void UIManager::DriftAlertName(const std::string& languageListID) {
  DriftAlert(LanguageManager::GetLanguageText(languageListID));
}

void UIManager::ShowParticulars(Value type, std::string listid, int32_t showType) {
  Show("Dialog_ItemParticulars", std::move(type), std::move(listid), showType);
}

void UIManager::ShowCombatPowerChange(int32_t showType, int32_t oldCombatPower, int32_t newCombatPower) {
  if (oldCombatPower == newCombatPower) return;
  const auto param = std::make_shared<Param::Dialog_CombatPowerChangeParam>();
  param->ShowType = showType;
  param->OldCombatPower = oldCombatPower;
  param->NewCombatPower = newCombatPower;
  Close("Dialog_CombatPowerChange");
  Show("Dialog_CombatPowerChange", param);
}

void UIManager::SetParam(const std::string& uiID, const Value& param, Callback<std::string> onSetParamFinished) {
  if (const Ref<BaseWidget> widget = Get(uiID)) widget->SetParam(param, std::move(onSetParamFinished));
}

void UIManager::ShowOrSetParam(const std::string& uiID, const Value& param) {
  if (const Ref<BaseWidget> widget = Get(uiID))
    widget->SetParam(param);
  else
    Show(uiID, param);
}

// --- Functions of the UI root.

void UIManager::SetWaitMaskActive(bool value, const std::string& text) {
  if (uiRootScript_) uiRootScript_->SetWaitMaskActive(value, text);
}

void UIManager::SetTimeOut(float seconds, Callback<> action) {
  if (uiRootScript_) uiRootScript_->SetTimeOut(seconds, std::move(action));
}

void UIManager::StartSwitchSceneAnim(const SwitchSceneAnim::SwitchSceneAnimData& animData) {
  switchEndsWith_.clear();  // a screen that is still loading must not end the new animation
  if (uiRootScript_) uiRootScript_->SwitchScene->StartAnim(animData);
}

void UIManager::EndSwitchSceneAnim() {
  switchEndsWith_.clear();
  if (!uiRootScript_) return;
  uiRootScript_->SwitchScene->EndAnim();
  EventHelper::Do(OnPlaySwitchSceneAnimEnd);
}

void UIManager::SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem) {
  if (uiRootScript_) uiRootScript_->SwitchScene->SetProgressItem(progressItem);
}

void UIManager::SetSwitchMaskHide() {
  if (uiRootScript_) uiRootScript_->SwitchScene->SetSwitchMaskHide();
}

bool UIManager::IsSwitchMaskShown() const {
  return uiRootScript_ && uiRootScript_->SwitchScene->Image_Mask->activeInTree();
}

}  // namespace Ostra::KvLib

namespace Ostra {

using KvLib::UIManager;
const MemberTable<UIManager> kUIManager = {
    {"Show", static_cast<Ref<KvLib::BaseWidget> (UIManager::*)(const std::string&, ValueList)>(&UIManager::Show)},
    {"Get", static_cast<Ref<KvLib::BaseWidget> (UIManager::*)(const std::string&) const>(&UIManager::Get)},
    Members<&UIManager::ShowByAnimType, &UIManager::ShowBySwitchSceneAnim, &UIManager::IsShow, &UIManager::UICamera,
        taking<const std::string&>(&UIManager::Close),
        taking<const std::string&, UIAnimationType>(&UIManager::CloseByAnimType), &UIManager::Alert,
        &UIManager::Confirm, &UIManager::ConfirmByTime, &UIManager::ServiceBulletins, &UIManager::DriftAlert,
        &UIManager::DriftAlertName, &UIManager::ShowParticulars, &UIManager::ShowCombatPowerChange,
        &UIManager::SetParam, &UIManager::SetWaitMaskActive, &UIManager::SetSwitchMaskHide,
        &UIManager::ScreenAspectRatioInfo, &UIManager::UIAspectRatioInfo, &UIManager::CloseByUILayerType,
        &UIManager::GetLowLayerMaxOrderByID>{},
};

}  // namespace Ostra
