#include "overlays/Panel_BuildTopInfo.h"

#include "buildings/BuildingData.h"
#include "canvas/CanvasGroup.h"
#include "core/EventHelper.h"
#include "town/BuildingBuilder.h"
#include "ui/Screens.h"

namespace Ostra {

void Panel_BuildTopInfo::onCreated() {
  Button_Unit->onEnableClick += [this] { DoClickEvent(); };
  Rect_Status_Unit->onEnableClick += [this] { DoClickEvent(); };
  GameButton_Free->onEnableClick += [this] {
    if (building_ && BuildingBuilder::Instance()) BuildingBuilder::Instance()->OnClickQuickFinishButton(building_);
  };
  hideAll();
}

bool Panel_BuildTopInfo::IsShow() const {
  return Button_Unit->object().active() || Rect_Slider_Unit->object().active() || Rect_Status_Unit->object().active();
}

void Panel_BuildTopInfo::hideAll() {
  for (const Component* part : {static_cast<Component*>(Button_Unit.get()),
           static_cast<Component*>(Rect_Slider_Unit.get()), static_cast<Component*>(Rect_Status_Unit.get())})
    part->object().setActive(false);
}

bool Panel_BuildTopInfo::DoClickEvent() {
  if (PanelState == 0 || !clickEvent_) return false;
  EventHelper::Do(clickEvent_);
  return true;
}

void Panel_BuildTopInfo::SetForcibleClose(bool state) { CanvasGroupInfo->alpha = state ? 0 : 1; }

void Panel_BuildTopInfo::RefreshEmppty() {
  if (PanelState == 0) return;
  PanelState = PanelStateT = 0;
  clickEvent_ = {};
  hideAll();
}

void Panel_BuildTopInfo::RefreshBubbleButton(
    int32_t state, int32_t flagState, const std::string& tokenIcon, Callback<> action) {
  if (state == PanelState && flagState == PanelStateT) return;
  hideAll();
  PanelState = state;
  PanelStateT = flagState;
  clickEvent_ = std::move(action);
  Button_Unit->object().setActive(true);
  const bool isHarvest = !tokenIcon.empty();  // else something to clear away, which may wait
  Image_Icon->sprite =
      isHarvest ? iconOf(IconType::TokenIcon, tokenIcon) : iconOf(IconType::BuildOperatButton, "button_yichu");
  Button_Unit->transform().setLocalScale(vec3(isHarvest ? 1.0f : 0.6f));
  Image_Icon->color.a = flagState ? 0.5f : 1;  // there is no room for it
}

void Panel_BuildTopInfo::RefreshBubbleSilder(Ref<BuildingInfo> info, int32_t state) {
  if (state == PanelState) return;
  hideAll();
  PanelState = state;
  building_ = info;
  clickEvent_ = {};
  Rect_Slider_Unit->object().setActive(true);
}

void Panel_BuildTopInfo::RefreshBubbleButtonProgress(const std::string& title, float progress, bool canFree) {
  if (!Rect_Slider_Unit->object().active()) return;
  GameButton_Free->object().setActive(canFree && building_ && building_->data->CodeName != "Gate");
  Text_Title->text = title;
  Rect_Slider_Unit->setValue(progress);
}

void Panel_BuildTopInfo::RefreshBubbleStatus(
    int32_t state, const std::string& textId, Callback<> action, bool isUrgent) {
  if (state == PanelState) return;
  hideAll();
  PanelState = state;
  clickEvent_ = std::move(action);
  Rect_Status_Unit->object().setActive(true);
  Text_StatusInfo->text = text(textId);
  Rect_Status_Unit->object().component<Image>()->color =
      isUrgent ? Color(0.75f, 0.28f, 0.2f) : Color(0.27f, 0.35f, 0.47f);
}

const Described<Panel_BuildTopInfo> kPanel_BuildTopInfo = {
    {"CanvasGroupInfo", &Panel_BuildTopInfo::CanvasGroupInfo},
    {"Button_Unit", &Panel_BuildTopInfo::Button_Unit},
    {"Image_Icon", &Panel_BuildTopInfo::Image_Icon},
    {"Rect_Slider_Unit", &Panel_BuildTopInfo::Rect_Slider_Unit},
    {"Text_Title", &Panel_BuildTopInfo::Text_Title},
    {"GameButton_Free", &Panel_BuildTopInfo::GameButton_Free},
    {"Rect_Status_Unit", &Panel_BuildTopInfo::Rect_Status_Unit},
    {"Text_StatusInfo", &Panel_BuildTopInfo::Text_StatusInfo},
};

}  // namespace Ostra
