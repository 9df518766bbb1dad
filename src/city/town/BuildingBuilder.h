#pragma once

#include <memory>
#include <string>

#include "core/Singletons.h"
#include "objects/Camera.h"
#include "tables/TableText.h"
#include "town/BuildEditStateFloorScript.h"
#include "town/BuilderItem.h"
#include "town/BuildingInfo.h"

namespace Ostra {

class BuildingDefendRange;
struct SoundTableItem;

// Lets the player select, drag and place buildings by touch. Changes are visible immediately, and are sent to the
// server. Scripts also find the functions of BuildingWork, BuildingRemoval and CityPeople here.
//
// Only the selected building can be dragged: the first tap selects it.
class BuildingBuilder : public SingleTon<BuildingBuilder> {
public:
  // Tells the script module the CodeName of the selected building.
  static Global<Callback<std::string>> SelectBuildingAction;
  static Global<Event<bool>> OnPlacing;  // raised when the selection changes; true: a new building is being placed

  // A building went into the layout's tray; a building was placed on the ground.
  Event<std::shared_ptr<BuildingData>> OnPullBackBuilding, OnPullDownBuilding;
  Event<> OnStopClipScreen;

  // The item that the player took from a tray. The next tap on the ground places and selects it. If the player drags it
  // out of the tray, the tray closes and calls OnPress(false). From then on, the item follows the finger.
  std::shared_ptr<BuilderItem> SelectBuilderItem;

  bool EnableAction() const { return enableAction_; }
  void EnableAction(bool value) { enableAction_ = value; }
  static bool IsEditModel();  // true in scenes for editing layouts or maps

  // --- Touches: see BuildingBuilder.cpp.
  void OnPress(bool isDown);
  void OnDrag(vec2 delta);
  void OnClickBuildTopStateButton(Ref<BuildingInfo> info);  // a tap on the building's bubble

  // --- The selected building.
  void SelectBuilding(Ref<BuildingInfo> building);
  void UnSelectBuilding(Ref<BuildingInfo> building, bool showRect = true);
  Ref<BuildingInfo> GetSelectBuilding() const { return select_; }
  bool SelectBuildingOnDragOut(Ref<BuildingInfo> building);  // for a drag out of the tray
  void letGo(Ref<BuildingInfo> building);  // ends the selection, because the building's menu is outdated
  void ShowBuildUI(bool show, Ref<BuildingInfo> follow = {});
  void SetGridSprite(Ref<BuildingInfo> building, BuildGridColor color);
  void SetGridSprite(Ref<BuildingInfo> building, bool canBuild);
  void ShowDefendRange(bool show, Ref<BuildingInfo> building);  // range of its attacks
  // Sets the building to the height of the ground.
  static void SetOverflow(Ref<BuildingInfo> building, bool isOverflow);

  // --- Placement: see BuildingBuilder_Placement.cpp.
  bool ConfirmBuild();                     // at its current place
  void ConfirmBuildResult(bool showRect);  // ends the placement
  void DoBuilding(bool showRect);          // returns the building to its old place; removes a new one
  void ResetBuilding();                    // the same, but keeps a new building
  void CancelBuild();
  void ClearPressInfo();
  void RotateBuilding();
  void MoveToFreePlace(Ref<BuildingInfo> building);
  void SetDeleteSate(bool state);
  void SetClipScreenState(bool state);
  void StartPullBackBuilding(Ref<BuildingInfo> info);
  static void SetBuildingActiveState(Ref<BuildingInfo> info, bool state);
  static void PullBackAllEditBuilding();

  // --- New buildings.
  // With the id 0, the building gets a new id. If the tables lack the building, the functions log that and return null.
  static Ref<BuildingInfo> CreateBuilding(const std::string& tid, int64_t buildId,
      int64_t associateHeroKey = 0,     // hero on the altar; 0: none
      const std::string& listId = {});  // row of the table MonsterBuild; empty: `tid` is used
  // Creates a building or a decoration below the finger, which continues to drag it.
  Ref<BuildingInfo> CreateBuildingExt(const std::string& tid, int64_t buildId, int64_t associateHeroKey = 0);
  void SetBuildingPos(Ref<BuildingInfo> building, vec3 place);  // moves the building to the cell at this position
  static Ref<BuildingInfo> CreateObstacle(const std::string& tid, int64_t buildId);
  static Ref<BuildingInfo> CreateDecorate(const std::string& tid, int64_t buildId);

  void onStart() override;
  void onFrame() override;
  void onDestroyed() override;

private:
  // Touches.
  void beginPress();
  void endPress();
  bool releaseInEditor();
  void hold(Ref<BuildingInfo> building);
  bool releasePressed();
  bool tap(Ref<BuildingInfo> building);
  bool takeFromTray();
  void followFinger();
  void obeyDesigners();
  void finishTouch();

  Ref<BuildingInfo> GetPressBuilding() const;
  bool IsPressBuilding(const BuildingInfo& building) const;
  std::shared_ptr<GridInfo> GetCurrentGridInfo() const;
  std::shared_ptr<GridInfo> GetCurrentDragGridInfo(const BuildingInfo& building) const;
  bool moveAltar(BuildingInfo& altar);

  void SetSelectBuilding(Ref<BuildingInfo> building);
  void ShowDragArea();
  void ShowDownArea();
  void playSound(const BuildingInfo& building, TableText SoundTableItem::* sound) const;

  bool enableAction_ = false;
  Ref<BuildingInfo> press_, drag_, select_;
  bool isHolding_ = false;    // the finger pressed the building, and the camera doesn't move
  bool isFollowing_ = false;  // the finger started on a tray, which no longer reports its moves
  bool isNewCreate_ = false;  // the selected building is being placed for the first time
  bool hasClosedMain_ = false;
  bool isShowDragArea_ = false, isShowDownArea_ = false;
  bool isDeleteState_ = false, isClipScreenState_ = false;
  Ref<BuildingDefendRange> defendRange_;
  Ref<Camera> selectionCamera_;  // draws the selected building over all others
};

}  // namespace Ostra
