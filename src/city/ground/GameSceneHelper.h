#pragma once

#include "buildings/MapRawData.h"
#include "core/Singletons.h"
#include "ground/Ground.h"

namespace Ostra {

class GroupLineRender;

// Makes the ground of a scene, and shows which of its cells are taken. What stands where on it is asked of GroundCells,
// GroundUnits, GroundBuildings and Gates, and what is played there, of SceneKind: scripts find all of that here.
class GameSceneHelper : public SingleTon<GameSceneHelper> {
public:
  static constexpr vec3 OldMapCenterPos{-15.4f, 12.45f, 3.95f};

  static Ref<Object> BuildRootTrans();  // below it buildings are placed

  void InitMapCells();                     // finds the map's centre among the siblings of its own object
  void ReMapCenter(int32_t w, int32_t h);  // moves it to where all maps have it
  // The planes of the raised layers: rays pass through them while they are off.
  static Ref<Object> layerOne();
  static Ref<Object> layerTwo();
  static void SetLayerTouch(bool isShow);

  void InitBattleHerroPoints();
  // The places before the gate, where heroes stand who defend the city outside. They count from 1; -1: none.
  void InitGateHeroPoints(Ref<Object> layout);  // its children
  int32_t GetGateHeroPointIndex(vec2 screenPos) const { return PickGateHeroPoint(screenPos); }
  int32_t GetGateHeroPointIndex(const GridInfo& cell) const;  // the nearest to a cell before the city
  vec3 GetGateHeroPointPos(int32_t index) const;

  // --- Filling it.
  // From a map-grid file (empty: a grid without cells) and what stands in the city (none: nothing). Run it on something
  // that outlives the scene.
  Routine Init(std::string mapGridInfoName, std::shared_ptr<MapRawData> mapRawData, Callback<> onFinished = {});
  static void addBuildByRawDataItems(const std::vector<MapRawData::ItemRawData>& buildings);
  void OnLoad();  // the map and all on it are there

  // --- The held area: which cells are taken.
  void InitCityHoldDrawerPutHero();
  void InitCityHoldDrawer();
  // Fills the masks of the three layers anew, and gives the lowest.
  const ByteMatrix& GetHoldArray(int32_t height, bool isExtendBorder);
  static ByteMatrix GetCanPutHoldArray(int32_t height);
  void ShowDropArena(float time);  // the outline of where troops are dropped; 0: until it is hidden
  static ByteMatrix GetObstacleArray();
  void hideDropArena();

  ByteMatrix OutCityHold, DataHight0, DataHight3, DataHight6;
  bool isSneakAttack = false, isCanPutAllLayer1 = false;
  Ref<GroupLineRender> rectLine;

  std::vector<vec3> m_gateHeroPoints;
  Ref<Object> m_gateHeroLayoutTran, internalHeroLayoutTran;
  std::vector<Ref<Object>> m_gateHeroPointEffects, internalHeroPointEffects;

  void onDestroyed() override;

private:
  static Routine readMapData(std::string mapGridInfoName);
  static Routine initMapGridInfos();
  static void shapeLayer(Object& layer, int32_t height);
  void InitInternalHeroPointEffects();
  int32_t PickGateHeroPoint(vec2 v) const;
  bool isHeld(const GridInfo& grid, int32_t height, bool isExtendBorder) const;
};

}  // namespace Ostra
