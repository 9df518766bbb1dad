#include "ui/UIID.h"

#include <algorithm>
#include <utility>

#include "core/EventHelper.h"

namespace Ostra {

UIIDDeclarations UIID::declarations() {
  using enum UILayerType;
  using enum UIStyleType;
  constexpr bool kAsync = true, kAtOnce = false, kMaskCloses = true;
  return {
      {Panel_PVEEditorMainView, {{MainViewLayer, Panel, kAsync, kMaskCloses}}},
      {Panel_BattleMainView, {{MainViewLayer, Panel, kAtOnce, kMaskCloses}}},
      {Panel_FloatText, {{BackLayer, Panel, kAsync, kMaskCloses}}},
      {Panel_BloodController, {{BackLayer, Panel, kAtOnce, kMaskCloses}}},
      {Panel_BuildMessage, {{BackLayer, Panel, kAtOnce, kMaskCloses}}},
      {Panel_LoginWindow, {{MainViewLayer, Panel, kAsync, kMaskCloses}}},
      {Panel_BattleTip, {{BackLayer, Panel, kAsync, kMaskCloses}}},
      {Panle_MapGridEdit, {{MainViewLayer, Panel, kAsync, kMaskCloses}}},
      {Panel_RecorderView, {{PopLayer, Panel, kAtOnce, kMaskCloses}}},
      {Panel_GetItem, {{WindowLayer, Panel, kAtOnce, kMaskCloses}}},
      {Dialog_PveEditor, {{WindowLayer, Dialog, kAsync, kMaskCloses}}},
      {Dialog_BoxAward, {{WindowLayer, Dialog, kAsync, kMaskCloses}}},
      {Panel_Spotlight, {{PopLayer, Panel, kAsync, kMaskCloses}}},
      {Dialog_ObstaclesRemove, {{WindowLayer, Dialog, kAsync, kMaskCloses}}},
      {Panel_EditModel, {{MainViewLayer, Panel, kAsync, kMaskCloses}}},
      {"Dialog_MessageUI", {{TipLayer, Dialog, kAtOnce, !kMaskCloses}}},  // also needed without the script module
      {Panel_MajiaPlayerGuide, {{WindowLayer, Panel, kAsync, kMaskCloses}}},
  };
}

UIIDAttributeManager::UIIDAttributeManager() {
  for (UIIDDeclaration& declared : UIID::declarations()) uiidAttributeDic_[declared.id] = std::move(declared.attribute);
}

void UIIDAttributeManager::Fill(const UIIDDeclarations& declarations) {
  // The script module starts again after an update, and then declares its screens again.
  const std::vector<std::string> earlier = std::exchange(hotUIIDList_, {});
  for (const auto& [id, attribute] : declarations) {
    if (uiidAttributeDic_.contains(id) && std::ranges::find(earlier, id) == earlier.end()) continue;
    if (!attribute) EventHelper::DoException("未找到{}的UIIDAttribute", id);
    uiidAttributeDic_[id] = attribute;
    hotUIIDList_.push_back(id);
  }
}

bool UIIDAttributeManager::IsDeclared(const std::string& uiid) const {
  const auto* attribute = uiidAttributeDic_.find(uiid);
  return attribute && *attribute;
}

bool UIIDAttributeManager::IsHotUI(const std::string& uiid) const {
  return std::find(hotUIIDList_.begin(), hotUIIDList_.end(), uiid) != hotUIIDList_.end();
}

const UIIDAttribute& UIIDAttributeManager::find(const std::string& uiid) const {
  static const UIIDAttribute none;
  const auto* attribute = uiidAttributeDic_.find(uiid);
  if (attribute && *attribute) return **attribute;
  EventHelper::DoException("Unknown screen '{}'. Add it to UIID.cpp, or declare it in the script module.", uiid);
  return none;
}

const EnumTable<UILayerType> kUILayerTypes = Members<UILayerType::BackLayer, UILayerType::MainViewLayer,
    UILayerType::WindowLayer, UILayerType::PopLayer, UILayerType::TipLayer, UILayerType::RootLayer>{};

const EnumTable<UIStyleType> kUIStyleTypes =
    Members<UIStyleType::Dialog, UIStyleType::Panel, UIStyleType::FullMaskPanel>{};

const EnumTable<UIAnimationType> kUIAnimationTypes = Members<UIAnimationType::None, UIAnimationType::Scale>{};

const MemberTable<UIIDAttribute> kUIIDAttribute = Members<&UIIDAttribute::LayerType, &UIIDAttribute::StyleType,
    &UIIDAttribute::ShowTokenInfo, &UIIDAttribute::IsAsync, &UIIDAttribute::IsClickMaskClose>{};

const MemberTable<UIIDDeclaration> kUIIDDeclaration = Members<&UIIDDeclaration::id, &UIIDDeclaration::attribute>{};

const MemberTable<UIIDAttributeManager> kUIIDAttributeManager = Members<&UIIDAttributeManager::Instance,
    &UIIDAttributeManager::GetUILayerType, &UIIDAttributeManager::GetUIStyleType,
    &UIIDAttributeManager::GetShowTokenInfo, &UIIDAttributeManager::IsAsync, &UIIDAttributeManager::IsClickMaskClose,
    &UIIDAttributeManager::IsDeclared, &UIIDAttributeManager::IsHotUI, &UIIDAttributeManager::Fill>{};

}  // namespace Ostra
