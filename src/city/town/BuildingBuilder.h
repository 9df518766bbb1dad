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

// Lets the player select, drag and place buildings by touch. Changes of the city are visible immediately, and are sent
// to the server. Scripts find the functions of BuildingWorkManager, BuildingRemoval and CityPeople in this class, too.
//
// Only the selected building can be dragged. The first tap selects it.
class BuildingBuilder : public SingleTon<BuildingBuilder> {
public:
  // Called with the CodeName of a building when it is selected. Scripts can assign it.
  static Global<Callback<std::string>> SelectBuildingAction;

  // Events of the layout editor. OnPullBackBuilding: a building returns to the list of unplaced buildings. It may have
  // never been on the ground. OnPullDownBuilding: a building was placed on the ground.
  Event<std::shared_ptr<BuildingData>> OnPullBackBuilding, OnPullDownBuilding;
  Event<> OnStopClipScreen;

  // The building or hero that the player has chosen to place. The next OnPress(false) places it below the finger.
  std::shared_ptr<BuilderItem> SelectBuilderItem;

  bool EnableAction() const { return enableAction_; }
  void EnableAction(bool value) { enableAction_ = value; }
  static bool IsEditModel();  // true in the editors of layouts, stages and map grids

  // --- Touches: see BuildingBuilder.cpp.
  void OnPress(bool isDown);
  void OnDrag(vec2 delta);
  void OnClickBuildTopStateButton(Ref<BuildingInfo> info);  // selects the building after a tap on its bubble
  Ref<BuildingInfo> GetPressBuilding() const;               // the building below the finger

  // --- The selected building.
  void SelectBuilding(Ref<BuildingInfo> building);
  void UnSelectBuilding(Ref<BuildingInfo> building, bool showRect = true);  // ignores `showRect`
  Ref<BuildingInfo> GetSelectBuilding() const { return selected_; }
  // Selects a building that the player drags out of the layout editor's list of unplaced buildings.
  bool SelectBuildingOnDragOut(Ref<BuildingInfo> building);
  void ShowBuildUI(bool show, Ref<BuildingInfo> follow = {});
  // Colours the floor below the building, if the player can move it. The player can confirm the position only if the
  // colour is green.
  void SetGridSprite(Ref<BuildingInfo> building, BuildGridColor color);
  void SetGridSprite(Ref<BuildingInfo> building, bool canBuild);
  void ShowDefendRange(bool show, Ref<BuildingInfo> building);  // see BuildingDefendRange
  // Moves the building to the height of the ground. Ignores buildings that the player can't move. If the building is
  // outside the grid, `isOverflow` chooses the height. True: a little above the lowest terrace. False: the height of
  // the hero positions before the gate.
  static void SetOverflow(Ref<BuildingInfo> building, bool isOverflow);

  // --- Placement: see BuildingBuilder_Placement.cpp.
  bool ConfirmBuild();                     // places the selected building at its current position
  void ConfirmBuildResult(bool showRect);  // ends the placement
  // Ends the selection: moves the selected building back to its old position, or removes a new building.
  void DoBuilding(bool showRect);
  void ResetBuilding();   // moves the selected building back to its old position; does nothing if the building is new
  void CancelBuild();     // removes the selected building, for example a new one that the player doesn't want
  void ClearPressInfo();  // ends the current touch and the selection
  void RotateBuilding();
  void MoveToFreePlace(Ref<BuildingInfo> building);  // moves a new building to the nearest free position
  // Modes of the layout editor. SetDeleteSate: a tap removes a building from the layout. SetClipScreenState: a tap
  // raises OnStopClipScreen, because the editor has hidden its buttons for a screenshot.
  void SetDeleteSate(bool state);
  void SetClipScreenState(bool state);
  void StartPullBackBuilding(Ref<BuildingInfo> info);  // removes the building from the edited layout
  // Shows or hides a building. A hidden building occupies no cells. The layout editor hides the buildings that the
  // edited layout doesn't contain.
  static void SetBuildingActiveState(Ref<BuildingInfo> info, bool state);
  static void PullBackAllEditBuilding();

  // --- New buildings.
  // These functions create new buildings. `buildId` 0: the building gets a new id. If the tables have no such building,
  // the functions log that and return null.
  static Ref<BuildingInfo> CreateBuilding(const std::string& tid, int64_t buildId,
      int64_t associateHeroKey = 0,     // id of the hero on the altar; 0: no hero
      const std::string& listId = {});  // id of a row of the table MonsterBuild; empty: `tid` is used
  // Creates a building or a decoration below the finger. If the finger still touches the screen, it drags the building.
  Ref<BuildingInfo> CreateBuildingExt(const std::string& tid, int64_t buildId, int64_t associateHeroKey = 0);
  // Moves the building to this position, which may be between two cells. It can be placed on the cell below.
  void SetBuildingPos(Ref<BuildingInfo> building, vec3 place);
  static Ref<BuildingInfo> CreateObstacle(const std::string& tid, int64_t buildId);
  static Ref<BuildingInfo> CreateDecorate(const std::string& tid, int64_t buildId);

  void onStart() override;
  void onFrame() override;
  void onDestroyed() override;

private:
  // These functions handle touches and keys.
  void beginPress();
  void endPress();
  bool releaseInEditor();
  void setPressed(Ref<BuildingInfo> building);
  bool releasePressed();
  bool handleTap(Ref<BuildingInfo> building);
  bool placeTrayItem();
  void followFinger();
  void handleDesignerKeys();
  void finishTouch();

  bool IsPressBuilding(const BuildingInfo& building) const;
  std::shared_ptr<GridInfo> GetCurrentGridInfo() const;
  std::shared_ptr<GridInfo> GetCurrentDragGridInfo(const BuildingInfo& building) const;
  bool moveAltar(BuildingInfo& altar);

  void SetSelectBuilding(Ref<BuildingInfo> building);
  void ShowDragArea();
  void ShowDownArea();
  void playSound(const BuildingInfo& building, TableText SoundTableItem::* sound) const;

  bool enableAction_ = false;
  Ref<BuildingInfo> pressed_, dragged_, selected_;
  bool isHolding_ = false;  // the finger holds the building, and the camera doesn't move
  // True: the player drags a building out of a list on the screen. The list doesn't report the movements, so the
  // position of the finger is checked in each frame.
  bool isFollowing_ = false;
  std::optional<int> followedFinger_;  // none: the mouse
  bool isNewCreate_ = false;  // the selected building is being placed for the first time
  bool hasClosedMain_ = false;
  bool isShowDragArea_ = false, isShowDownArea_ = false;
  bool isDeleteState_ = false, isClipScreenState_ = false;
  Ref<BuildingDefendRange> defendRange_;
  Ref<Camera> selectionCamera_;  // draws the selected building over all other buildings
};

}  // namespace Ostra
