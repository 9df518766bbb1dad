#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/OrderedMap.h"

namespace Ostra {

// The layers of screens, from back to front. The value is also the index of the layer in the UIManager.
enum class UILayerType : int32_t { BackLayer, MainViewLayer, WindowLayer, PopLayer, TipLayer, RootLayer };

enum class UIStyleType : int32_t {
  Dialog,         // scales up over a black mask
  Panel,          // appears at once
  FullMaskPanel,  // covers the whole scene
};

enum class UIAnimationType : int32_t { None, Scale };

// How a screen is opened.
struct UIIDAttribute {
  UILayerType LayerType = UILayerType::BackLayer;
  UIStyleType StyleType = UIStyleType::Dialog;
  std::string ShowTokenInfo;  // currencies to show above the screen; only scripts can use it
  bool IsAsync = false;       // created over several frames, while the wait mask is shown
  bool IsClickMaskClose = false;

  UIIDAttribute() = default;
  UIIDAttribute(UILayerType layer, UIStyleType style, bool isAsync, bool isClickMaskClose)
      : UIIDAttribute(layer, style, {}, isAsync, isClickMaskClose) {}
  UIIDAttribute(UILayerType layer, UIStyleType style, std::string showTokenInfo, bool isAsync, bool isClickMaskClose)
      : LayerType(layer),
        StyleType(style),
        ShowTokenInfo(std::move(showTokenInfo)),
        IsAsync(isAsync),
        IsClickMaskClose(isClickMaskClose) {}
};

// The declaration of a screen, in the client or in the script module.
struct UIIDDeclaration {
  std::string id;  // id of the screen, and name of its template
  std::optional<UIIDAttribute> attribute;
};
using UIIDDeclarations = std::vector<UIIDDeclaration>;

// The ids of the client's own screens. Those of the script module are added at run time.
struct UIID {
  static constexpr const char* Panel_PVEEditorMainView = "Panel_PVEEditorMainView";
  static constexpr const char* Panel_BattleMainView = "Panel_BattleMainView";
  static constexpr const char* Panel_FloatText = "Panel_FloatText";
  static constexpr const char* Panel_BloodController = "Panel_BloodController";
  static constexpr const char* Panel_BuildMessage = "Panel_BuildMessage";
  static constexpr const char* Panel_LoginWindow = "Panel_LoginWindow";
  static constexpr const char* Panel_BattleTip = "Panel_BattleTip";
  static constexpr const char* Panle_MapGridEdit = "Panel_MapGridEdit";
  static constexpr const char* Panel_RecorderView = "Panel_RecorderView";
  static constexpr const char* Panel_GetItem = "Panel_GetItem";
  static constexpr const char* Dialog_PveEditor = "Dialog_PveEditor";
  static constexpr const char* Dialog_BoxAward = "Dialog_BoxAward";
  static constexpr const char* Panel_Spotlight = "Panel_Spotlight";
  static constexpr const char* Dialog_ObstaclesRemove = "Dialog_ObstaclesRemove";
  static constexpr const char* Panel_EditModel = "Panel_EditModel";
  static constexpr const char* Panel_MajiaPlayerGuide = "Panel_MajiaPlayerGuide";

  static UIIDDeclarations declarations();
};

// Returns how a screen is opened. An unknown id is reported and gets the defaults.
class UIIDAttributeManager : public Singleton<UIIDAttributeManager> {
public:
  UIIDAttributeManager();

  UILayerType GetUILayerType(const std::string& uiid) const { return find(uiid).LayerType; }
  UIStyleType GetUIStyleType(const std::string& uiid) const { return find(uiid).StyleType; }
  std::string GetShowTokenInfo(const std::string& uiid) const { return find(uiid).ShowTokenInfo; }
  bool IsAsync(const std::string& uiid) const { return find(uiid).IsAsync; }
  bool IsClickMaskClose(const std::string& uiid) const { return find(uiid).IsClickMaskClose; }

  // Adds the screens of the script module. The declarations of the client's own screens don't change.
  void Fill(const UIIDDeclarations& declarations);
  bool IsDeclared(const std::string& uiid) const;  // check it before you offer a button that opens the screen
  bool IsHotUI(const std::string& uiid) const;     // true: only the script module declares the screen

private:
  const UIIDAttribute& find(const std::string& uiid) const;

  OrderedMap<std::string, std::optional<UIIDAttribute>> uiidAttributeDic_;
  std::vector<std::string> hotUIIDList_;  // the screens that the last call of Fill() has added
};

}  // namespace Ostra
