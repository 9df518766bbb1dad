#include "layout/Panel_EditModelCtrl.h"

#include "camera/CameraMove.h"
#include "heroes/HeroData.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "town/CityPeople.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr const char* kChat = "Panel_Chat";

BuildingBuilder& builder() { return *BuildingBuilder::Instance(); }

// Returns the kind of a building. In the list of unplaced buildings, all buildings of one kind share a slot.
const std::string& kindOf(const BuildingData& building) {
  return building.AssocHeroData ? building.AssocHeroData->ListID : building.ListID;
}

void placeAt(BuildingInfo& building, ivec2 place) {
  building.data->PosX = place.x;
  building.data->PosY = place.y;
  BuildingObjects::putBack(building);
  BuildingBuilder::SetBuildingActiveState(building, true);
  building.setBuilding();
  CityPeople::ShenjiangAI(true, building);
}

}  // namespace

void Panel_EditModelCtrl::addEvents() {
  using Ctrl = Panel_EditModelCtrl;
  Panel_EditModelScript& panel = *targetWidget;
  panel.OnOpen += {this, &Ctrl::handleOnOpen};
  panel.EditIndexChoose->OnButton_EditClick += {this, &Ctrl::handleOnEditIndexChooseButton_EditClick};
  panel.OnDragBuildIconItemOut = {this, &Ctrl::handleOnDragBuildIconItemOut};
  panel.OnPointUpBuildIconItem = {this, &Ctrl::handleOnPointUpBuildIconItem};
  panel.Button_Save->onEnableClick += {this, &Ctrl::startHandleOnButton_SaveClick};
  panel.Button_DelaySave->onEnableClick += {this, &Ctrl::handleOnButton_DelaySaveClick};
  panel.Button_DelaySave->onUnEnableClick += [] { screens().DriftAlertName("UI_EditModel_34"); };
  panel.Button_Cancel->onEnableClick += {this, &Ctrl::startHandleOnButton_CancelClick};
  panel.Button_EditList->onEnableClick += {targetWidget.get(), &Panel_EditModelScript::ChangeButtonListState};
  panel.Button_RemoveAll->onEnableClick += {this, &Ctrl::handleOnButton_RemoveAllClick};
  panel.Button_DeleteModel->onEnableClick += {this, &Ctrl::handleOnButton_DeleteModelClick};
  panel.Button_ClipScreen->onEnableClick += {this, &Ctrl::handleOnButton_ClipScreenClick};
  panel.Button_Chat->onEnableClick += {this, &Ctrl::handleOnButton_ChatClick};

  builder().OnPullDownBuilding += {this, &Ctrl::handleOnPullDownBuilding};
  builder().OnPullBackBuilding += {this, &Ctrl::handleOnPullBackBuilding};
  builder().OnStopClipScreen += {this, &Ctrl::handleOnStopClipScreenState};
}

// The events of the panel and the scene need no removal, because they are destroyed with their owners.
void Panel_EditModelCtrl::removeEvents() {
  curIndex_ = Layouts::kNone;
  tray_.clear();
  isDeleteState_ = false;
  chatCloses_ = {};
}

// --- Opening a layout.

void Panel_EditModelCtrl::handleOnOpen() {
  targetWidget->Text_DeleteModel->text = textOf("UI_EditModel_01");
  targetWidget->Button_Chat->object().setActive(UIIDAttributeManager::Instance().IsDeclared(kChat));
  targetWidget->EditIndexChoose->InitPanelInfo(Layouts::InUse());
  refreshPanel();
}

void Panel_EditModelCtrl::handleOnEditIndexChooseButton_EditClick(int32_t index) {
  curIndex_ = index;
  targetWidget->EditIndexChoose->object().setActive(false);
  targetWidget->Text_CurIndex->text = textOf("UI_EditModel_28", {index + 1});
  setDeleteModelState(false);
  Layouts::BeginEditing(index);
  placeBuildings();
}

void Panel_EditModelCtrl::retrunToChoosePanel() {
  builder().ResetBuilding();
  curIndex_ = Layouts::kNone;
  tray_.clear();
  refreshPanel();
  CameraMove::Instance()->ResetToDefaultCamera();  // the small maps of the layouts show the city as the camera sees it
  targetWidget->EditIndexChoose->object().setActive(true);
  targetWidget->EditIndexChoose->InitPanelInfo(Layouts::kNone);
}

// Moves each building to its position in the layout. Buildings without a position go to the list of unplaced buildings.
void Panel_EditModelCtrl::placeBuildings() {
  tray_.clear();
  for (const Building& each : Layouts::Movable()) {
    if (!each->buildingInfo) continue;  // the model is missing, which was already reported
    const std::optional<ivec2> place = Layouts::PositionIn(Layouts::Edited(curIndex_), *each);
    if (place) {
      placeAt(*each->buildingInfo, *place);
    } else {
      BuildingBuilder::SetBuildingActiveState(each->buildingInfo, false);
      addToIconMap(each);
    }
  }
  refreshPanel();
}

void Panel_EditModelCtrl::refreshPanel() {
  targetWidget->InitUnit->object().setActive(curIndex_ != Layouts::kNone);
  targetWidget->InitBuildList(tray_);
  refreshButtonList();
}

bool Panel_EditModelCtrl::isComplete() const {
  return std::ranges::all_of(Layouts::Movable(),
      [this](const Building& each) { return Layouts::PositionIn(Layouts::Edited(curIndex_), *each).has_value(); });
}

void Panel_EditModelCtrl::refreshButtonList() {
  if (curIndex_ == Layouts::kNone) return;
  targetWidget->SetSaveState(isComplete(), curIndex_ != Layouts::InUse());
}

// --- The tray.

void Panel_EditModelCtrl::addToIconMap(const Building& building) { tray_[kindOf(*building)].push_back(building); }

void Panel_EditModelCtrl::deleteFromIconMap(const Building& building) {
  std::vector<Building>& waiting = tray_[kindOf(*building)];
  std::erase(waiting, building);
  if (waiting.empty()) tray_.erase(kindOf(*building));
}

// Called while the player drags a building out of the list of unplaced buildings. The first call puts the building on
// the ground, and later calls move the building.
void Panel_EditModelCtrl::handleOnDragBuildIconItemOut(Ref<EditModelBuildItem> item, const PointerEvent& event) {
  if (item == draggedSlot_) return builder().OnDrag(event.delta);
  if (draggedSlot_) return;  // another finger is dragging a building
  builder().ResetBuilding();
  const Building building = tray_.at(item->Kind()).front();
  if (!builder().SelectBuildingOnDragOut(building->buildingInfo)) return;
  draggedSlot_ = item;
  deleteFromIconMap(building);
  item->object().setParent(targetWidget->object());
  item->transform().setLocalScale(vec3(0));
  refreshPanel();
}

void Panel_EditModelCtrl::handleOnPointUpBuildIconItem(Ref<EditModelBuildItem> item, const PointerEvent&) {
  if (item != draggedSlot_) return;
  draggedSlot_ = nullptr;
  destroy(item->object());
  builder().OnPress(false);
}

void Panel_EditModelCtrl::handleOnPullDownBuilding(Building building) {
  if (curIndex_ == Layouts::kNone) return;
  Layouts::Put(curIndex_, *building);
  refreshButtonList();
}

void Panel_EditModelCtrl::handleOnPullBackBuilding(Building building) {
  if (curIndex_ == Layouts::kNone) return;
  std::vector<Building>& waiting = tray_[kindOf(*building)];
  if (std::ranges::count(waiting, building) == 0) {
    Layouts::Remove(curIndex_, *building);
    waiting.push_back(building);
  }
  refreshPanel();
}

void Panel_EditModelCtrl::handleOnButton_RemoveAllClick() {
  builder().ResetBuilding();
  Layouts::Edited(curIndex_) = {.IsEdit = true};
  Layouts::StoreUnsavedChanges();
  placeBuildings();
}

// --- Saving and discarding.

void Panel_EditModelCtrl::startHandleOnButton_SaveClick() {
  builder().ResetBuilding();
  screens().Confirm(
      textOf("UI_EditModel_31"), textOf("UI_EditModel_32"), {this, &Panel_EditModelCtrl::handleOnButton_SaveClick});
}

void Panel_EditModelCtrl::handleOnButton_SaveClick(bool accepted) {
  if (!targetWidget || curIndex_ == Layouts::kNone) return;
  if (accepted && !isComplete()) return screens().DriftAlertName("UI_EditModel_20");
  if (accepted) Layouts::Save(curIndex_, Layouts::Edited(curIndex_));
  retrunToChoosePanel();
}

void Panel_EditModelCtrl::handleOnButton_DelaySaveClick() {
  Layouts::Edited(curIndex_).IsEdit = true;
  Layouts::StoreUnsavedChanges();
  retrunToChoosePanel();
}

void Panel_EditModelCtrl::startHandleOnButton_CancelClick() {
  if (!Layouts::Edited(curIndex_).IsEdit) return handleOnButton_CancelClick(true);
  screens().Confirm(
      textOf("UI_EditModel_31"), textOf("UI_EditModel_35"), {this, &Panel_EditModelCtrl::handleOnButton_CancelClick});
}

void Panel_EditModelCtrl::handleOnButton_CancelClick(bool accepted) {
  if (!accepted || !targetWidget || curIndex_ == Layouts::kNone) return;
  builder().ResetBuilding();
  Layouts::Edited(curIndex_) = {};
  Layouts::StoreUnsavedChanges();
  retrunToChoosePanel();
}

// --- Other modes, and the chat.

void Panel_EditModelCtrl::setDeleteModelState(bool state) {
  isDeleteState_ = state;
  targetWidget->SetDeleteModelState(state);
  builder().SetDeleteSate(state);
}

void Panel_EditModelCtrl::handleOnButton_ClipScreenClick() {
  targetWidget->SetPanelAlpha(0);
  setDeleteModelState(false);
  builder().SetClipScreenState(true);
}

void Panel_EditModelCtrl::handleOnStopClipScreenState() {
  targetWidget->SetPanelAlpha(1);
  builder().SetClipScreenState(false);
}

void Panel_EditModelCtrl::handleOnButton_ChatClick() {
  chatCloses_ = screens().OnCloseUIAfter.add([this](const std::string& id) {
    if (id != kChat || !targetWidget) return;
    const Subscription last = std::move(chatCloses_);
    targetWidget->Button_Chat->object().setActive(true);
  });
  screens().Show(kChat, 0);
  targetWidget->Button_Chat->object().setActive(false);
}

const UICtrlRegistration<Panel_EditModelCtrl> kPanel_EditModelCtrl;

}  // namespace Ostra
