#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ground/Ground.h"

namespace Ostra {

class BuildingAccessoryCtrl;
class BuildingBottomUnit;
class BuildingBubble;
class BuildingBuildCtrl;
class EngineBuilding;
class ParticleSystem;

namespace GameBattle {
class BaseObject;
}

// A building in the scene. It connects the object with the building's data, and occupies and releases cells of the
// ground.
class BuildingInfo : public IAttackable {
public:
  // Raised after the player collected resources from a building. The arguments are the group of the building and the
  // collected amount.
  static Global<Event<std::string, int32_t>> OnTaskProcess;
  // Raised when a gain should be shown over a building. The arguments are the building, the icon and the amount.
  static Global<Event<Ref<BuildingInfo>, std::string, int32_t>> OnGain;

  std::shared_ptr<GridInfo> gridInfo;  // first cell of the footprint that the next setBuilding occupies
  BuildingDirection direction = {};
  vec3 position{0};  // position at the last setBuilding
  // For altars: number of the hero position before the gate, from 1; below 1: the altar isn't before the gate.
  int32_t ShenjiangIndex = 0;
  // True: the next setBuilding doesn't release the old cells. Scripts can set it while they exchange two altars.
  bool IsReplace = false;

  int64_t AssociateHeroKey = 0;
  Ref<GameBattle::BaseObject> AssociateHero;  // hero on the altar

  Ref<Object> Build;  // the building's model, which is the child object "Build"
  Ref<EngineBuilding> Enginebuilding;
  Ref<BuildingBuildCtrl> BuildCtrl;
  Ref<BuildingAccessoryCtrl> BuildAccessoryCtrl;
  Ref<BuildingBubble> BuildTopPanel;
  Ref<BuildingBottomUnit> BuildBottomPanel;
  std::vector<Ref<ParticleSystem>> ParticleSystemList;

  void SetData(const NotNull<BuildingData>& record);
  void SetGridSize(int32_t w, int32_t h, BuildingDirection direction);
  void ChangeDirection(BuildingDirection direction);
  void SetDirection(BuildingDirection direction);
  static vec3 DirectionToRotation(BuildingDirection direction);

  bool IsCanMove() const;   // true: the player can move this kind of building
  bool IsCanClick() const;  // false during the animation at the end of construction or an upgrade
  bool IsBuilding() const;  // is being built or upgraded, or plays the animation at the end
  bool IsDie() const override;
  bool checkCanBuild() const;                             // true: the building can stand at gridInfo, or can't be moved
  bool checkCanBuildHero(int32_t) const { return true; }  // altars can stand at each position before the gate

  // Occupies the cells at gridInfo; ignores the parameters.
  void setBuilding(bool send_move = false, bool iswalls = false);
  void unSetBuilding(bool unsetBuild = true);  // releases the cells; ignores the parameter
  void Create();                               // starts the behaviour of a new building
  void OnClickBuilding();                      // selects the building, as a tap on its bubble does

  // `state` true: the building's animations stop, and its materials with the property `_qiehuan` look worn.
  void SetBuildModelSate(bool state);
  void pickOutDraw();  // enables the meshes that BuildingCombineManager has disabled

  // Collection of the produced resources: see BuildingInfo_Collecting.cpp.
  void CollectResource();           // asks for a confirmation if the player's storage is full
  void StartCollect(bool collect);  // collects the resources; false: the player declined
  void handleOnCollectResource(WallTime collectTime, int32_t num);
  void updateCollectCallBack(WallTime collectTime, int32_t collectNum);

  void onCreated() override;
  void onStart() override;

private:
  bool occupiesCells() const;
  void releaseCells();
  void occupyCells();
  void occupyGateWallCells();
  void blockBody(int32_t weight);

  WallTime collectionTime_;          // time of the last request to collect resources
  int32_t gridW0_ = 0, gridH0_ = 0;  // size of the area that the building occupies
};

}  // namespace Ostra
