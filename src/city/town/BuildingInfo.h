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

// A building in the scene: ties the object to its record, and takes and leaves the cells of the ground.
class BuildingInfo : public IAttackable {
public:
  static Global<Event<std::string, int32_t>> OnTaskProcess;              // group and amount of what was collected
  static Global<Event<Ref<BuildingInfo>, std::string, int32_t>> OnGain;  // what shows over it: icon and amount

  std::shared_ptr<GridInfo> gridInfo;  // where setBuilding() puts it
  BuildingDirection direction = {};
  vec3 position{0};            // where it was set last
  int32_t ShenjiangIndex = 0;  // of the place before the gate on which an altar stands; from 1
  bool IsReplace = false;      // two altars change places: the next setBuilding() leaves the old cells alone

  int64_t AssociateHeroKey = 0;
  Ref<GameBattle::BaseObject> AssociateHero;  // who stands on the altar

  Ref<Object> Build;  // its body, the child of that name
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

  bool IsCanMove() const;   // at all
  bool IsCanClick() const;  // not while its scaffolding moves
  bool IsBuilding() const;  // or being upgraded
  bool IsDie() const override;
  bool checkCanBuild() const;                             // whether it may stand at gridInfo
  bool checkCanBuildHero(int32_t) const { return true; }  // on that place before the gate

  void setBuilding(bool send_move = false, bool iswalls = false);
  void unSetBuilding(bool unsetBuild = true);
  void Create();  // a new one comes to life

  void SetBuildModelSate(bool state);  // worn down
  void pickOutDraw();

  // Collecting what it has made: see BuildingInfo_Collecting.cpp.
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

  WallTime collecting_;              // when it was asked for what it waits for
  int32_t gridW0_ = 0, gridH0_ = 0;  // the footprint that it holds now
};

}  // namespace Ostra
