#include "overlays/Panel_BuildTopInfo.h"

#include "assets/AssetItemManagers.h"
#include "buildings/BuildingData.h"
#include "canvas/CanvasGroup.h"
#include "core/EventHelper.h"
#include "core/WEFTHelper.h"
#include "state/UnlockFunctionHelper.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingWorkManager.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr Color kPaper{0.97f, 0.94f, 0.86f}, kRed{0.75f, 0.28f, 0.2f}, kSteel{0.27f, 0.35f, 0.47f},
    kGreen{0.24f, 0.48f, 0.33f};

}  // namespace

void Panel_BuildTopInfo::onCreated() {
  for (const Ref<GameButton>& button : {Button_Unit, Rect_Status_Unit})
    button->onEnableClick += [this] { EventHelper::Do(buttonEvent_); };
  GameButton_Free->onEnableClick += [this] {
    if (building_ && BuildingBuilder::Instance()) BuildingWorkManager::OnClickQuickFinishButton(building_);
  };
  hideAll();
}

bool Panel_BuildTopInfo::IsShow() const {
  return Button_Unit->object().active() || Rect_Slider_Unit->object().active() || Rect_Status_Unit->object().active();
}

bool Panel_BuildTopInfo::DoClickEvent() {
  if (PanelState == 0 || !clickEvent_) return false;
  EventHelper::Do(clickEvent_);
  return true;
}

void Panel_BuildTopInfo::SetForcibleClose(bool state) { CanvasGroupInfo->alpha = state ? 0 : 1; }

void Panel_BuildTopInfo::hideAll() {
  for (const Component* part : {static_cast<Component*>(Button_Unit.get()),
           static_cast<Component*>(Rect_Slider_Unit.get()), static_cast<Component*>(Rect_Status_Unit.get())})
    part->object().setActive(false);
}

void Panel_BuildTopInfo::showPart(int32_t state, int32_t flagState, const Component& part) {
  hideAll();
  PanelState = state;
  PanelStateT = flagState;
  clickEvent_ = buttonEvent_ = {};
  part.object().setActive(true);
}

void Panel_BuildTopInfo::RefreshEmppty() {
  if (PanelState == 0) return;
  PanelState = PanelStateT = 0;
  clickEvent_ = buttonEvent_ = {};
  hideAll();
}

// --- Buttons.

void Panel_BuildTopInfo::showButton(const std::shared_ptr<Sprite>& picture, Color color, float scale) {
  Image_Icon->sprite = picture;
  Button_Unit->object().component<Image>()->color = color;
  Button_Unit->transform().setLocalScale(vec3(scale));
}

void Panel_BuildTopInfo::RefreshBubbleButton(
    int32_t state, int32_t flagState, const std::string& tokenIcon, Callback<> action) {
  // Without an icon, the button clears an obstacle. The player may unlock that while the city is open.
  const bool isLocked = tokenIcon.empty() && !UnlockFunctionHelper::IsUnlock("Button_Relic");
  if (state == PanelState && flagState == PanelStateT) return Button_Unit->object().setActive(!isLocked);
  showPart(state, flagState, *Button_Unit);
  clickEvent_ = buttonEvent_ = std::move(action);
  constexpr int32_t kFull = 2;
  if (tokenIcon.empty())
    showButton(iconOf(IconType::BuildOperatButton, "button_yichu"), kPaper, 0.6f);
  else
    showButton(iconOf(IconType::TokenIcon, tokenIcon), state == kFull ? kRed : kPaper, 1);
  Button_Unit->object().setActive(!isLocked);
  Image_Icon->color.a = flagState ? 0.5f : 1;  // transparent if the player has no room for the resource
}

void Panel_BuildTopInfo::RefreshBubbleShortcut(int32_t state, const Icon& icon, const std::string& screen) {
  if (state != PanelState) ShowPicture(state, iconOf(icon.set, icon.name), [screen] { screens().Show(screen); });
}

void Panel_BuildTopInfo::ShowPicture(int32_t state, const std::shared_ptr<Sprite>& picture, Callback<> action) {
  showPart(state, 0, *Button_Unit);
  buttonEvent_ = std::move(action);
  showButton(picture, kPaper, 0.8f);
  Image_Icon->color.a = 1;
}

// --- Short texts.

void Panel_BuildTopInfo::RefreshBubbleStatus(
    int32_t state, const std::string& textId, Callback<> action, TextColour colour, bool hasChest) {
  if (state == PanelState) return;
  showPart(state, 0, *Rect_Status_Unit);
  buttonEvent_ = std::move(action);
  Text_StatusInfo->text = textOf(textId);
  Image_Baoxiang->object().setActive(hasChest);
  if (hasChest) {
    Image_Baoxiang->sprite = iconOf(IconType::Box, "box_task_c4");
    if (Image_Baoxiang->object().children().empty())
      WEFTHelper::AddChild(
          &Image_Baoxiang->object(), AssetItemManager_ParticleForUI::Instance().GetAssetItem("Effect_box_open"));
  }
  Rect_Status_Unit->object().component<Image>()->color = colour == TextColour::Urgent     ? kRed
                                                         : colour == TextColour::Finished ? kGreen
                                                                                          : kSteel;
}

// --- Progress.

void Panel_BuildTopInfo::RefreshBubbleSilder(Ref<BuildingInfo> info, int32_t state, int32_t pos) {
  if (state == PanelState) return;
  showPart(state, 0, *Rect_Slider_Unit);
  Rect_Slider_Unit->transform().setLocalPosition({0, pos, 0});
  building_ = info;
  Image_Work->object().setActive(false);
  productIcon_ = {};
}

void Panel_BuildTopInfo::RefreshBubbleButtonProgress(
    const Icon& icon, const std::string& title, float progress, bool canFree) {
  if (!Rect_Slider_Unit->object().active()) return;
  if (icon != productIcon_) {
    productIcon_ = icon;
    Image_Work->object().setActive(!icon.name.empty());
    if (!icon.name.empty()) Image_Work->sprite = iconOf(icon.set, icon.name);
  }
  GameButton_Free->object().setActive(canFree);
  Text_Title->text = title;
  Rect_Slider_Unit->setValue(progress);
}

const MemberTable<Panel_BuildTopInfo> kPanel_BuildTopInfo = Members<&Panel_BuildTopInfo::CanvasGroupInfo,
    &Panel_BuildTopInfo::Button_Unit, &Panel_BuildTopInfo::Image_Icon, &Panel_BuildTopInfo::Rect_Slider_Unit,
    &Panel_BuildTopInfo::Image_Work, &Panel_BuildTopInfo::Text_Title, &Panel_BuildTopInfo::GameButton_Free,
    &Panel_BuildTopInfo::Rect_Status_Unit, &Panel_BuildTopInfo::Text_StatusInfo, &Panel_BuildTopInfo::Image_Baoxiang>{};

}  // namespace Ostra
