#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/OrderedMap.h"

namespace Ostra {

// From back to front. The value is also the layer's place in the screen manager.
enum class UILayerType : int32_t { BackLayer, MainViewLayer, WindowLayer, PopLayer, TipLayer, RootLayer };

enum class UIStyleType : int32_t {
  Dialog,         // grows out of a black mask
  Panel,          // is there at once
  FullMaskPanel,  // covers the scene entirely
};

enum class UIAnimationType : int32_t { None, Scale };

// How a screen is opened.
struct UIIDAttribute {
  UILayerType LayerType = UILayerType::BackLayer;
  UIStyleType StyleType = UIStyleType::Dialog;
  std::string ShowTokenInfo;  // which currencies show above it: for those who ask
  bool IsAsync = false;       // built over several frames, under the wait mask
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

// A screen as it is declared: here, and by the script module.
struct UIIDDeclaration {
  std::string id;  // also the name of its template
  std::optional<UIIDAttribute> attribute;
};
using UIIDDeclarations = std::vector<UIIDDeclaration>;

// The screens that the client itself knows. Those of the script module come at run time.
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

// Answers how a screen is opened. An unknown one is reported, and opened with the defaults.
class UIIDAttributeManager : public Singleton<UIIDAttributeManager> {
public:
  UIIDAttributeManager();

  UILayerType GetUILayerType(const std::string& uiid) const { return find(uiid).LayerType; }
  UIStyleType GetUIStyleType(const std::string& uiid) const { return find(uiid).StyleType; }
  std::string GetShowTokenInfo(const std::string& uiid) const { return find(uiid).ShowTokenInfo; }
  bool IsAsync(const std::string& uiid) const { return find(uiid).IsAsync; }
  bool IsClickMaskClose(const std::string& uiid) const { return find(uiid).IsClickMaskClose; }

  // Adds the screens of the script module. Those that are known already stay what they are.
  void Fill(const UIIDDeclarations& declarations);
  bool IsDeclared(const std::string& uiid) const;  // who offers a way to a screen asks first
  bool IsHotUI(const std::string& uiid) const;

private:
  const UIIDAttribute& find(const std::string& uiid) const;

  OrderedMap<std::string, std::optional<UIIDAttribute>> uiidAttributeDic_;
  std::vector<std::string> hotUIIDList_;  // of the last call of Fill
};

}  // namespace Ostra
