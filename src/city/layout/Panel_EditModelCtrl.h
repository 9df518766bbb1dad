#pragma once

#include "layout/Layouts.h"
#include "layout/Panel_EditModelScript.h"
#include "ui/UICtrl.h"

namespace Ostra {

// Controls the editor for layouts of the city. The tray of the editor contains the unplaced buildings.
class Panel_EditModelCtrl : public UICtrl<Panel_EditModelScript>,
                            public Singleton<Panel_EditModelCtrl>,
                            public CallbackReceiver {
public:
  std::string TargetUIID() const override { return UIID::Panel_EditModel; }

protected:
  void addEvents() override;
  void removeEvents() override;

private:
  using Building = Layouts::Building;

  void handleOnOpen();
  void handleOnEditIndexChooseButton_EditClick(int32_t index);
  void retrunToChoosePanel();
  void placeBuildings();
  bool isComplete() const;
  void refreshPanel();
  void refreshButtonList();

  void addToIconMap(const Building& building);
  void deleteFromIconMap(const Building& building);
  void handleOnDragBuildIconItemOut(Ref<EditModelBuildItem> item, const PointerEvent& event);
  void handleOnPointUpBuildIconItem(Ref<EditModelBuildItem> item, const PointerEvent& event);
  void handleOnPullDownBuilding(Building building);
  void handleOnPullBackBuilding(Building building);

  void startHandleOnButton_SaveClick();
  void handleOnButton_SaveClick(bool accepted);
  void handleOnButton_DelaySaveClick();
  void startHandleOnButton_CancelClick();
  void handleOnButton_CancelClick(bool accepted);
  void handleOnButton_RemoveAllClick();
  void handleOnButton_DeleteModelClick() { setDeleteModelState(!isDeleteState_); }
  void setDeleteModelState(bool state);
  void handleOnButton_ClipScreenClick();
  void handleOnStopClipScreenState();
  void handleOnButton_ChatClick();

  int32_t curIndex_ = Layouts::kNone;  // index of the open layout; kNone: the player is choosing a layout
  Panel_EditModelScript::Tray tray_;
  Ref<EditModelBuildItem> draggedSlot_;  // slot from which the player is dragging a building; null: none
  bool isDeleteState_ = false;
  Subscription chatCloses_;
};

}  // namespace Ostra
