#include "layout/EditModelBuildItem.h"

#include "animation/Tween.h"
#include "buildings/BuildingData.h"
#include "heroes/HeroData.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

void EditModelBuildItem::onCreated() {
  initialPos_ = ObjectBG->transform.localPosition();
  EditModelItemTouch& touch = *component<EditModelItemTouch>();
  touch.OnPointDownEvent += {this, &EditModelBuildItem::OnButtonPointDown};
  touch.OnPointUpEvent += {this, &EditModelBuildItem::OnButtonPointUp};
  touch.OnDragEvent += {this, &EditModelBuildItem::OnDragItem};
  touch.OnDragUpOutItem += {this, &EditModelBuildItem::OnDragItemOut};
  touch.OnStartDragHorizontal += {this, &EditModelBuildItem::OnDragItemHorizontal};
}

std::shared_ptr<Sprite> EditModelBuildItem::IconOf(const BuildingData& building) {
  if (building.AssocHeroData) return iconOf(IconType::HeroIcon, building.AssocHeroData->Icon);
  return iconOf(IconType::BuildingIcon,
      std::string(building.DecorateTable ? building.DecorateTable->HudIcon : building.staticBuild->HudIcon));
}

void EditModelBuildItem::InitInfo(const std::string& kind, const BuildingData& building, size_t num) {
  kind_ = kind;
  ObjectBG->setActive(true);
  const bool isAltar = bool(building.AssocHeroData);
  ItemBoxPos->setActive(isAltar);
  for (Object* const part : {&Image_Icon->object(), &Text_Name->object(), &Text_Level->object()})
    part->setActive(!isAltar);
  if (isAltar) {
    if (!itemBox_) itemBox_ = ItemBoxScript::GetItemBox(ItemBoxPos);
    itemBox_->SetData(building.AssocHeroData, {.isShowLineOrLuck = true, .isButton = false});
  } else {
    Image_Icon->sprite = IconOf(building);
    Text_Name->text = building.Name;
    Text_Level->text = fmt::format("Lv{}", building.level);
  }
  Text_Num->text = fmt::format("x{}", num);
}

void EditModelBuildItem::initEmpyInfo() {
  kind_.clear();
  ObjectBG->setActive(false);
}

// --- Touches.

void EditModelBuildItem::OnButtonPointDown(const PointerEvent& event) {
  isDragHorizontal_ = isOut_ = false;
  if (ParentScrollView) ParentScrollView->OnBeforeDrag(event);
}

void EditModelBuildItem::OnDragItem(const PointerEvent& event) {
  if (isOut_) return OnDragItemOut(event);
  const float lift = std::max(component<EditModelItemTouch>()->movementOf(event).y, 0.0f);
  ObjectBG->transform.setLocalPosition(initialPos_ + vec3(0, lift, 0));
}

void EditModelBuildItem::OnDragItemOut(const PointerEvent& event) {
  if (kind_.empty()) return;
  isOut_ = true;
  OnTouch_ItemDragOut(this, event);
}

void EditModelBuildItem::OnDragItemHorizontal(const PointerEvent& event) {
  if (isOut_) return OnDragItemOut(event);
  if (!ParentScrollView) return;
  if (!std::exchange(isDragHorizontal_, true)) {
    returnPicture();
    ParentScrollView->OnBeginDrag(event);
  }
  ParentScrollView->OnDrag(event);
}

void EditModelBuildItem::OnButtonPointUp(const PointerEvent& event) {
  returnPicture();
  if (std::exchange(isDragHorizontal_, false) && ParentScrollView) ParentScrollView->OnEndDrag(event);
  if (!kind_.empty()) OnButton_ItemClickUp(this, event);
}

void EditModelBuildItem::returnPicture() { moveLocallyTo(*ObjectBG, initialPos_, 0.3f); }

const MemberTable<EditModelBuildItem> kEditModelBuildItem = Members<&EditModelBuildItem::ObjectBG,
    &EditModelBuildItem::Image_Icon, &EditModelBuildItem::Text_Num, &EditModelBuildItem::Text_Name,
    &EditModelBuildItem::Text_Level, &EditModelBuildItem::ItemBoxPos, &EditModelBuildItem::ParentScrollView>{};

}  // namespace Ostra
