#pragma once

#include <array>

#include "core/Singletons.h"
#include "ui/AspectRatioInfo.h"
#include "ui/SwitchSceneAnim.h"
#include "ui/TemplateProvider.h"
#include "ui/UILayer.h"
#include "ui/UIParams.h"

namespace Ostra {
class UIRootScript;
}

namespace Ostra::KvLib {

// Opens, finds and closes screens by their ids:
//
//   UIManager::Instance().Show("Dialog_HeroGrowth", heroId);
//   UIManager::Instance().Confirm("", "退出战斗？", [](bool yes) { if (yes) leave(); });
class UIManager : public Singleton<UIManager>, public CallbackReceiver {
public:
  UIManager();
  UIManager(const UIManager&) = delete;
  UIManager& operator=(const UIManager&) = delete;
  void Init();  // called once before any screen is opened

  TemplateProvider Screens, ScenePrefabs;  // sources of templates: the asset caches, unless tools or tests replace them

  // --- Opening. The screen finds its parameters in BaseWidget::args.

  // Opens a screen. Returns null for an asynchronous screen, even if it is already open.
  Ref<BaseWidget> Show(const std::string& uiID, ValueList uiParams = {});
  template <class... P>
    requires(sizeof...(P) > 0 && (std::is_constructible_v<Value, P> && ...))
  Ref<BaseWidget> Show(const std::string& uiID, P&&... uiParams) {
    return Show(uiID, ValueList{Value(std::forward<P>(uiParams))...});
  }
  template <std::derived_from<BaseWidget> T, class... P>
  Ref<T> Show(const std::string& uiID, P&&... uiParams) {
    return as<T>(Show(uiID, std::forward<P>(uiParams)...));
  }
  Ref<BaseWidget> ShowByAnimType(
      const std::string& uiID, UIAnimationType type, bool isMask, bool isClickMaskClose, ValueList uiParams = {});
  // Opens a screen while the animation of a scene switch covers it. `isFull` false: the animation ends when the screen
  // is open. True: the animation ends by itself, even if the screen isn't open yet.
  void ShowBySwitchSceneAnim(
      const std::string& uiID, Value uiParam, SwitchSceneAnim::SwitchSceneAnimType animType, bool isFull);

  // --- Finding.

  Ref<BaseWidget> Get(const std::string& uiID) const;
  template <std::derived_from<BaseWidget> T>
  Ref<T> Get(const std::string& uiID) const {
    return as<T>(Get(uiID));
  }
  bool IsShow(const std::string& uiID) const { return bool(Get(uiID)); }
  UILayer* GetLayer(UILayerType layerType) const;         // null before Init
  int32_t GetLowLayerMaxOrderByID(int32_t layrID) const;  // highest sorting order in the layers below `layrID`
  bool IsAsync(const std::string& uiID) const { return UIIDAttributeManager::Instance().IsAsync(uiID); }
  bool IsFullMask() const { return !fullMasks_.empty(); }  // true if a screen covers the whole scene
  Ref<Camera> UICamera() const;
  Ref<UIRootScript> GetUIRootScript() const { return uiRootScript_; }

  // --- Closing.

  void Close(const std::string& uiID);
  void Close(Ref<BaseWidget> widget);
  void CloseByAnimType(const std::string& uiID, UIAnimationType type);
  void CloseByAnimType(Ref<BaseWidget> widget, UIAnimationType type);
  void CloseByUILayerType(UILayerType uiLayerType) { CloseByUILayerTypeOtherUI(uiLayerType, {}); }
  void CloseByUILayerTypeOtherUI(UILayerType uiLayerType, const std::vector<std::string>& uiIDs);
  void CloseAll() { CloseAllOtherUI({}); }
  void CloseAllOtherUI(const std::vector<std::string>& uiIDs);

  // --- Events. Most have the id of a screen as argument.

  Event<std::string> OnShowUIBefore;     // the screen was created and initialised, and starts opening
  Event<std::string> OnShowUIFinished;   // the screen is open
  Event<std::string> OnCloseUIAfter;     // the screen was closed; exceptions of a listener reach the caller of Close()
  Event<bool> OnFullMaskChange;          // true if any open screen covers the whole scene
  Event<> OnPlaySwitchSceneAnimEnd;      // raised when EndSwitchSceneAnim() begins to uncover the screen
  Event<> OnReCalculationNowResolution;  // the window's size has changed

  // --- Dialogs and messages.

  void Alert(std::string title, std::string context, Callback<> callbackFunc = {}, std::string okText = {},
      bool is_close_callback_confirm = false, bool isBeAgainst = false);
  void Confirm(std::string title, std::string context, Callback<bool> callbackFunc, std::string okText = {},
      std::string cancelText = {}, Alignment contentTextAnchor = Alignment::MiddleCenter);
  // Calls `refreshFunc` every `spacesecond` seconds while the dialog is open. The function may change the text, which
  // is `Context` in the returned parameters.
  std::shared_ptr<HotScript::UI::Param::Dialog_MessageUIParam> ConfirmByTime(std::string title, std::string context,
      Callback<bool> callbackFunc, std::string okText, std::string cancelText, Alignment contentTextAnchor,
      int32_t spacesecond, Callback<> refreshFunc);
  void ServiceBulletins(std::string title, std::string context, Callback<> callbackFunc = {}, std::string okText = {},
      bool is_close_callback_confirm = false, Alignment contentTextAnchor = Alignment::MiddleCenter);
  void DriftAlert(std::string context);                    // shows a message that floats upwards and fades out
  void DriftAlertName(const std::string& languageListID);  // shows a text of the tables in the same way as DriftAlert()
  // Shows the details of an item. `type` is its ShowItemType, `listid` its id in the tables. `showType` has no effect.
  void ShowParticulars(Value type, std::string listid, int32_t showType);
  void ShowCombatPowerChange(int32_t showType, int32_t oldCombatPower, int32_t newCombatPower);
  // Passes a parameter to an open screen. Has no effect if it isn't open.
  void SetParam(const std::string& uiID, const Value& param, Callback<std::string> onSetParamFinished = {});
  // Opens a screen, or passes the parameter to it if it is already open.
  void ShowOrSetParam(const std::string& uiID, const Value& param);

  // --- Functions of the UI root.

  // Calls are counted: the mask stays visible until there was a call with `false` for each call with `true`.
  void SetWaitMaskActive(bool value, const std::string& text = {});
  void SetTimeOut(float seconds, Callback<> action);  // calls the function after this many seconds
  void StartSwitchSceneAnim(const SwitchSceneAnim::SwitchSceneAnimData& animData);
  void EndSwitchSceneAnim();
  void SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem);
  void SetSwitchMaskHide();
  bool IsSwitchMaskShown() const;  // the mask of a change of scenes, which may be invisible, receives all touches

  AspectRatioInfo ScreenAspectRatioInfo;  // size of the whole screen
  AspectRatioInfo UIAspectRatioInfo;      // size of the area that the interface uses

private:
  template <class T>
  static Ref<T> as(Ref<BaseWidget> widget) {
    return widget ? Value(Handle(widget)).as<Ref<T>>() : nullptr;
  }

  void calculateResolution();
  void watchScreen();
  void countFullMask(std::string uiID);
  void discountFullMask(std::string uiID);
  void pauseCoveredScene(std::string uiID);  // stops redrawing the world behind large windows
  void showCovered(const std::string& uiID, const Value& uiParam, bool isFull);
  void endSwitchWith(std::string uiID);
  void implementHooks();

  Ref<UIRootScript> uiRootScript_;
  std::vector<std::unique_ptr<UILayer>> layers_;
  vec2 lastScreen_{0};
  std::vector<std::string> fullMasks_;  // open screens that cover the scene
  // Id of the screen that ends the scene switch when it has opened or failed to open.
  std::string switchEndsWith_;
};

}  // namespace Ostra::KvLib
