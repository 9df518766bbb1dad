#pragma once

#include <array>

#include "core/Singletons.h"
#include "ui/AspectRatioInfo.h"
#include "ui/SwitchSceneAnim.h"
#include "ui/TemplateSource.h"
#include "ui/UILayer.h"
#include "ui/UIParams.h"

namespace Ostra {
class UIRootScript;
}

namespace Ostra::KvLib {

// Opens, finds and closes screens by their ids:
//
//   UIManager::Instance().Show("Dialog_Bag", heroId, true);
//   UIManager::Instance().Confirm("", "退出战斗？", [](bool yes) { if (yes) leave(); });
class UIManager : public Singleton<UIManager>, public Bindable {
public:
  UIManager();
  UIManager(const UIManager&) = delete;
  UIManager& operator=(const UIManager&) = delete;
  void Init();  // once, before any screen is opened

  TemplateSource Screens, ScenePrefabs;  // the asset caches, unless a tool or test puts something else here

  // --- Open: each with the parameters that its widget finds in `args`.

  // None for an asynchronous screen, which comes later.
  Ref<BaseWidget> Show(const std::string& uiID, ValueList uiParams = {});
  template <class... P>
  requires(sizeof...(P) > 0 && (std::is_constructible_v<Value, P> && ...)) Ref<BaseWidget> Show(
      const std::string& uiID, P&&... uiParams) {
    return Show(uiID, ValueList{Value(std::forward<P>(uiParams))...});
  }
  template <std::derived_from<BaseWidget> T, class... P>
  Ref<T> Show(const std::string& uiID, P&&... uiParams) {
    return as<T>(Show(uiID, std::forward<P>(uiParams)...));
  }
  Ref<BaseWidget> ShowByAnimType(
      const std::string& uiID, UIAnimationType type, bool isMask, bool isClickMaskClose, ValueList uiParams = {});
  // Under the animation of a scene switch, which ends when the screen is open. `isFull`: it goes on by itself.
  void ShowBySwitchSceneAnim(
      const std::string& uiID, Value uiParam, SwitchSceneAnim::SwitchSceneAnimType animType, bool isFull);

  // --- Find.

  Ref<BaseWidget> Get(const std::string& uiID) const;
  template <std::derived_from<BaseWidget> T>
  Ref<T> Get(const std::string& uiID) const {
    return as<T>(Get(uiID));
  }
  bool IsShow(const std::string& uiID) const { return bool(Get(uiID)); }
  UILayer* GetLayer(UILayerType layerType) const;         // none before Init
  int32_t GetLowLayerMaxOrderByID(int32_t layrID) const;  // the highest sorting order below that layer
  bool IsAsync(const std::string& uiID) const { return UIIDAttributeManager::Instance().IsAsync(uiID); }
  bool IsFullMask() const { return !fullMasks_.empty(); }  // a screen covers the scene entirely
  Ref<Camera> UICamera() const;
  Ref<UIRootScript> GetUIRootScript() const { return uiRootScript_; }

  // --- Close.

  void Close(const std::string& uiID);
  void Close(Ref<BaseWidget> widget);
  void CloseByAnimType(const std::string& uiID, UIAnimationType type);
  void CloseByAnimType(Ref<BaseWidget> widget, UIAnimationType type);
  void CloseByUILayerType(UILayerType uiLayerType) { CloseByUILayerTypeOtherUI(uiLayerType, {}); }
  void CloseByUILayerTypeOtherUI(UILayerType uiLayerType, const std::vector<std::string>& uiIDs);
  void CloseAll() { CloseAllOtherUI({}); }
  void CloseAllOtherUI(const std::vector<std::string>& uiIDs);

  // --- Hear: most with the id of a screen.

  Event<std::string> OnShowUIBefore;    // it is built and initialised, and begins to open
  Event<std::string> OnShowUIFinished;  // it is open
  Event<std::string> OnCloseUIAfter;    // what is thrown here reaches who closed it
  Event<bool> OnFullMaskChange;         // is any open?
  Event<> OnPlaySwitchSceneAnimEnd;
  Event<> OnReCalculationNowResolution;  // the size of the window changed

  // --- Tell the player.

  void Alert(std::string title, std::string context, Callback<> callbackFunc = {}, std::string okText = {},
      bool is_close_callback_confirm = false, bool isBeAgainst = false);
  void Confirm(std::string title, std::string context, Callback<bool> callbackFunc, std::string okText = {},
      std::string cancelText = {}, Alignment contentTextAnchor = Alignment::MiddleCenter);
  // Calls `refreshFunc` every so many seconds while it is open; that may change the record.
  std::shared_ptr<HotScript::UI::Param::Dialog_MessageUIParam> ConfirmByTime(std::string title, std::string context,
      Callback<bool> callbackFunc, std::string okText, std::string cancelText, Alignment contentTextAnchor,
      int32_t spacesecond, Callback<> refreshFunc);
  void ServiceBulletins(std::string title, std::string context, Callback<> callbackFunc = {}, std::string okText = {},
      bool is_close_callback_confirm = false, Alignment contentTextAnchor = Alignment::MiddleCenter);
  void DriftAlert(std::string context);
  void DriftAlertName(const std::string& languageListID);
  void ShowParticulars(Value type, std::string listid, int32_t showType);  // of an item, by its ShowItemType
  void ShowCombatPowerChange(int32_t showType, int32_t oldCombatPower, int32_t newCombatPower);
  // To a screen that is open; else nothing happens.
  void SetParam(const std::string& uiID, const Value& param, Callback<std::string> onSetParamFinished = {});
  // Opens a screen, or gives the parameter to the one that is open already.
  void ShowOrSetParam(const std::string& uiID, const Value& param);

  // --- Ask the root.

  void SetWaitMaskActive(bool value, const std::string& text = {});  // counted: it shows while any request is open
  void SetTimeOut(float seconds, Callback<> action);
  void StartSwitchSceneAnim(const SwitchSceneAnim::SwitchSceneAnimData& animData);
  void EndSwitchSceneAnim();
  void SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem);
  void SetSwitchMaskHide();

  AspectRatioInfo ScreenAspectRatioInfo;  // of the whole screen
  AspectRatioInfo UIAspectRatioInfo;      // of the part that the interface uses

private:
  template <class T>
  static Ref<T> as(Ref<BaseWidget> widget) {
    return widget ? Value(Handle(widget)).as<Ref<T>>() : nullptr;
  }

  void calculateResolution();
  void watchScreen();
  void countFullMask(std::string uiID);
  void discountFullMask(std::string uiID);
  void letWorldRest(std::string uiID);  // behind large windows
  void showCovered(const std::string& uiID, const Value& uiParam, bool isFull);
  void endSwitchWith(std::string uiID);
  void implementHooks();

  Ref<UIRootScript> uiRootScript_;
  std::vector<std::unique_ptr<UILayer>> layers_;
  vec2 lastScreen_{0};
  std::vector<std::string> fullMasks_;  // those that are open and cover the scene
  std::string switchEndsWith_;          // the screen that ends the scene switch when it is open, or never will be
};

}  // namespace Ostra::KvLib
