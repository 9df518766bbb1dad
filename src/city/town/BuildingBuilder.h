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
class CapsuleCollider;
struct ReqOneInfo;
struct buildingsTableItem;
struct SoundTableItem;
class WaitMaskRequest;

namespace HotScript::UI::Param {
struct Dialog_MessageUIParam;
}

// The one way by which the player acts on buildings: he selects one, drags it from cell to cell, places it; builds,
// upgrades, finishes, stops, clears and sells. What he does shows at once, and is told to the server.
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
  void ShowBuildUI(bool show, Ref<BuildingInfo> follow = {});
  void SetGridSprite(Ref<BuildingInfo> building, BuildGridColor color);
  void SetGridSprite(Ref<BuildingInfo> building, bool canBuild);
  void ShowDefendRange(bool show, Ref<BuildingInfo> building);    // how far it reaches
  void SetOverflow(Ref<BuildingInfo> building, bool isOverflow);  // its height above the ground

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

  // --- What comes and goes: see BuildingBuilder_Objects.cpp.
  // An id of 0 stands for a new one. None, and logged, when the tables have no such thing.
  static Ref<BuildingInfo> CreateBuilding(const std::string& tid, int64_t buildId,
      int64_t associateHeroKey = 0,     // with the hero, if any, on it
      const std::string& listId = {});  // of the table MonsterBuild; empty: the building of that TID
  // Below the finger, which goes on dragging it. A decoration, too.
  Ref<BuildingInfo> CreateBuildingExt(const std::string& tid, int64_t buildId, int64_t associateHeroKey = 0);
  void SetBuildingPos(Ref<BuildingInfo> building, vec3 place);  // onto the cell there
  static Ref<BuildingInfo> CreateObstacle(const std::string& tid, int64_t buildId);
  static Ref<BuildingInfo> CreateDecorate(const std::string& tid, int64_t buildId);
  static bool HasNoRemoveBaseRequirement(const BuildingData& obstacle) { return blockersOf(obstacle).empty(); }
  static std::shared_ptr<BuildingData> GetCouldUseObstacles();  // the one to clear next; none: there is none
  void StartRemoveBuild(Ref<BuildingInfo> info);                // of an obstacle
  void StartSellDecorate(Ref<BuildingInfo> info);
  void StartRepairGateRuin(Ref<BuildingInfo> ruin);  // a gate takes its place

  // --- Who lives in the city: see BuildingBuilder_People.cpp.
  // A villager. `pos` 0 to 5 says where he lives; with any other he stays where the world begins.
  static Ref<GameBattle::BaseObject> CreateBuildingPeople(const std::string& model, bool startAi, int32_t pos);
  static void AddVillagers();  // those around the town hall
  // Puts a hero on an altar. None, and logged, when nobody has him.
  static Ref<GameBattle::BaseObject> CreateBuildingHero(
      Ref<BuildingInfo> altar, int64_t heroKey, bool startAi, bool isOutCity);
  void PlaceNewHero(int64_t heroKey);                                    // on an altar that the player puts somewhere
  void ReplaceHero(Ref<BuildingInfo> altar, int64_t heroKey);            // the other one goes
  static Ref<CapsuleCollider> AddCollider(Ref<Object> object, bool on);  // off: takes it away
  static void ShenjiangAI(bool isOpen, Ref<BuildingInfo> altar);         // its hero goes about; else he stands on it
  static bool IsCanPutHero();  // whether the lineup of defence has room for one more: at all, in the city, before it
  static bool IsCanPutInCityHero();
  static bool IsCanPutOutCityHero();

  // --- What takes time: see BuildingBuilder_Work.cpp.
  void StartUpgrade(const Given<BuildingData>& record);
  void StartReform(const Given<BuildingData>& record, int32_t choice);  // into one of up to three others
  void StartBuildingBuild(Ref<BuildingInfo> info);
  void StartBuildingDecorate(Ref<BuildingInfo> info);
  // sendMessage: its time has run out, and the server is told. isLoop: it stands in its scaffolding.
  void FinishBuildProcess(Ref<BuildingInfo> info, WallTime now, bool sendMessage, bool isLoop);
  void OnClickQuickFinishButton(Ref<BuildingInfo> info);
  void SendComplete_Gem(Ref<BuildingInfo> info, WallTime now, int32_t cost);
  void OnClickStopBuildButton(Ref<BuildingInfo> info);
  static void AddRepairTime(
      const std::shared_ptr<BuildingData>& gate, int32_t type, int32_t addSeconds, const ReqOneInfo& cost);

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
  void moveTo(BuildingInfo& building, std::shared_ptr<GridInfo> cell);
  void putBack(BuildingInfo& building);  // to where its record says

  static std::shared_ptr<HeroData> heroOf(const BuildingInfo& altar);
  bool placeHero(BuildingInfo& altar, const std::shared_ptr<HeroData>& hero);
  void changePlaces(const BuildingInfo& altar, Ref<BuildingInfo> other);

  void SetSelectBuilding(Ref<BuildingInfo> building);
  void ShowDragArea();
  void ShowDownArea();
  void playSound(const BuildingInfo& building, TableText SoundTableItem::* sound) const;

  static std::vector<std::string> blockersOf(const BuildingData& obstacle);  // their names
  void showRemoveDialog();
  void renewRemoveDialog();
  void askForRoomForLoot();
  void removeObstacle(bool yes);
  void shrinkAway(Ref<BuildingInfo> info, Callback<> whenGone);
  void replaceGateRuin(Ref<BuildingInfo> ruin);

  void finishConstruction(Ref<BuildingInfo> info, bool sendMessage, bool isLoop);
  void finishUpgrade(Ref<BuildingInfo> info, bool sendMessage, bool isLoop);
  Ref<BuildingInfo> renew(Ref<BuildingInfo> info, const buildingsTableItem& row);
  void showExperience(Ref<BuildingInfo> info);
  void refreshFinishDialog();
  void finishForGems(bool yes);
  void askForRoom(Ref<BuildingInfo> info);
  void stopWork(Ref<BuildingInfo> info);
  void remove(Ref<BuildingInfo> info);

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

  Ref<BuildingInfo> removingBuild_;           // the obstacle that the player is asked about
  std::shared_ptr<WaitMaskRequest> waiting_;  // while something shrinks away
  Ref<BuildingInfo> finishing_;               // whose finish is offered for gems
  int32_t finishingCost_ = 0;
  std::shared_ptr<HotScript::UI::Param::Dialog_MessageUIParam> finishDialog_;
};

}  // namespace Ostra
