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

// A building in the scene. It connects the object with its record, and takes and releases cells of the ground.
class BuildingInfo : public IAttackable {
public:
  static Global<Event<std::string, int32_t>> OnTaskProcess;  // group of the building, collected amount
  // A gain to show over the building: icon, amount.
  static Global<Event<Ref<BuildingInfo>, std::string, int32_t>> OnGain;

  std::shared_ptr<GridInfo> gridInfo;  // target of setBuilding
  BuildingDirection direction = {};
  vec3 position{0};            // position at the last setBuilding
  int32_t ShenjiangIndex = 0;  // for altars: number of the place before the gate, from 1; below 1: none
  bool IsReplace = false;      // two altars change places: the next setBuilding doesn't release the old cells

  int64_t AssociateHeroKey = 0;
  Ref<GameBattle::BaseObject> AssociateHero;  // hero on the altar

  Ref<Object> Build;  // its body, the child "Build"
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

  bool IsCanMove() const;   // can be moved at all
  bool IsCanClick() const;  // false while the scaffolding is animated
  bool IsBuilding() const;  // is being built or upgraded
  bool IsDie() const override;
  bool checkCanBuild() const;                             // can stand at gridInfo
  bool checkCanBuildHero(int32_t) const { return true; }  // can stand on this place before the gate

  void setBuilding(bool send_move = false, bool iswalls = false);
  void unSetBuilding(bool unsetBuild = true);
  void Create();  // starts the behaviour of a new building

  void SetBuildModelSate(bool state);  // true: worn look, without animations
  void pickOutDraw();

  // Collection of the produced resources: see BuildingInfo_Collecting.cpp.
  void CollectResource();
  void StartCollect(bool collect);
  void handleOnCollectResource(WallTime collectTime, int32_t num);
  void updateCollectCallBack(WallTime collectTime, int32_t collectNum);

  void onCreated() override;
  void onStart() override;

private:
  bool standsOnTheGround() const;
  void leaveCells();
  void takeCells();
  void takeGateWallCells();
  void blockBody(int32_t weight);

  WallTime collecting_;              // time of the collection that waits for a reply
  int32_t gridW0_ = 0, gridH0_ = 0;  // footprint whose cells the building holds
};

}  // namespace Ostra
