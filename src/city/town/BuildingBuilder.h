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

// How the player's finger acts on buildings: he selects one, drags it from cell to cell, places it. What he does shows
// at once, and is told to the server. Scripts find here, too, what he does with one that stands: BuildingWork,
// BuildingRemoval and CityPeople.
//
// A press never grabs a building that isn't selected: the first tap selects it, and only then can it be dragged.
class BuildingBuilder : public SingleTon<BuildingBuilder> {
public:
  static Global<Callback<std::string>> SelectBuildingAction;  // the script module hears what was selected
  static Global<Event<bool>> OnPlacing;  // with each selection: whether a new building looks for its place

  Event<std::shared_ptr<BuildingData>> OnPullBackBuilding, OnPullDownBuilding;  // into the layout's tray, and out of it
  Event<> OnStopClipScreen;

  // What the player took from a tray: the next tap on the ground puts it there, selected. A tray from which he drags it
  // out closes and calls OnPress(false): from then on it follows his finger.
  std::shared_ptr<BuilderItem> SelectBuilderItem;

  bool EnableAction() const { return enableAction_; }
  void EnableAction(bool value) { enableAction_ = value; }
  static bool IsEditModel();  // a scene in which layouts or maps are edited

  // --- Touches: see BuildingBuilder.cpp.
  void OnPress(bool isDown);
  void OnDrag(vec2 delta);
  void OnClickBuildTopStateButton(Ref<BuildingInfo> info);  // a tap on its bubble

  // --- The selected building.
  void SelectBuilding(Ref<BuildingInfo> building);
  void UnSelectBuilding(Ref<BuildingInfo> building, bool showRect = true);
  Ref<BuildingInfo> GetSelectBuilding() const { return select_; }
  bool SelectBuildingOnDragOut(Ref<BuildingInfo> building);  // see there
  void letGo(Ref<BuildingInfo> building);                    // what could be done with it no longer fits
  void ShowBuildUI(bool show, Ref<BuildingInfo> follow = {});
  void SetGridSprite(Ref<BuildingInfo> building, BuildGridColor color);
  void SetGridSprite(Ref<BuildingInfo> building, bool canBuild);
  void ShowDefendRange(bool show, Ref<BuildingInfo> building);           // how far it reaches
  static void SetOverflow(Ref<BuildingInfo> building, bool isOverflow);  // its height above the ground

  // --- Placing it: see BuildingBuilder_Placement.cpp.
  bool ConfirmBuild();                     // where it is now
  void ConfirmBuildResult(bool showRect);  // ends the placement
  void DoBuilding(bool showRect);          // back to where it stood
  void ResetBuilding();                    // the same, unless it is new
  void CancelBuild();
  void ClearPressInfo();
  void RotateBuilding();
  void MoveToFreePlace(Ref<BuildingInfo> building);
  void SetDeleteSate(bool state);
  void SetClipScreenState(bool state);
  void StartPullBackBuilding(Ref<BuildingInfo> info);
  static void SetBuildingActiveState(Ref<BuildingInfo> info, bool state);
  static void PullBackAllEditBuilding();

  // --- New ones.
  // An id of 0 stands for a new one. None, and logged, when the tables have no such thing.
  static Ref<BuildingInfo> CreateBuilding(const std::string& tid, int64_t buildId,
      int64_t associateHeroKey = 0,     // with the hero, if any, on it
      const std::string& listId = {});  // of the table MonsterBuild; empty: the building of that TID
  // Below the finger, which goes on dragging it. A decoration, too.
  Ref<BuildingInfo> CreateBuildingExt(const std::string& tid, int64_t buildId, int64_t associateHeroKey = 0);
  void SetBuildingPos(Ref<BuildingInfo> building, vec3 place);  // onto the cell there
  static Ref<BuildingInfo> CreateObstacle(const std::string& tid, int64_t buildId);
  static Ref<BuildingInfo> CreateDecorate(const std::string& tid, int64_t buildId);

  void onStart() override;
  void onFrame() override;
  void onDestroyed() override;

private:
  // What a touch has hold of.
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
  bool isHolding_ = false;    // the finger came down on a building, and the camera stays
  bool isFollowing_ = false;  // it came down on a tray, which tells nothing of it any more
  bool isNewCreate_ = false;  // the selected one is being placed for the first time
  bool hasClosedMain_ = false;
  bool isShowDragArea_ = false, isShowDownArea_ = false;
  bool isDeleteState_ = false, isClipScreenState_ = false;
  Ref<BuildingDefendRange> defendRange_;
  Ref<Camera> selectionCamera_;  // draws the selected building over all others
};

}  // namespace Ostra
