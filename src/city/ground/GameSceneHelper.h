#pragma once

#include "buildings/MapRawData.h"
#include "core/Singletons.h"
#include "ground/Ground.h"

namespace Ostra {

class GroupLineRender;

// Creates the ground of a scene and shows which of its cells are taken. Scripts find the functions of GroundCells,
// GroundUnits, GroundBuildings, Gates and SceneKind in this class, too. C++ code calls those classes directly.
class GameSceneHelper : public SingleTon<GameSceneHelper> {
public:
  static constexpr vec3 OldMapCenterPos{-15.4f, 12.45f, 3.95f};

  static Ref<Object> BuildRootTrans();  // parent of all buildings

  void InitMapCells();                     // sets Ground::MapCenter, and adds colliders to the two raised layers
  void ReMapCenter(int32_t w, int32_t h);  // sets the size of the grid; moves the centre to its fixed position
  // The surfaces of the two raised layers, for ray casts. While they are switched off, rays pass through them.
  static Ref<Object> layerOne();
  static Ref<Object> layerTwo();
  static void SetLayerTouch(bool isShow);

  void InitBattleHerroPoints();
  // Places before the gate for heroes that defend the city outside. The numbers of the places start at 1; -1: no place.
  void InitGateHeroPoints(Ref<Object> layout);  // uses the positions of the children of `layout`
  int32_t GetGateHeroPointIndex(vec2 screenPos) const { return PickGateHeroPoint(screenPos); }
  int32_t GetGateHeroPointIndex(const GridInfo& cell) const;  // the place nearest to a cell before the gate
  vec3 GetGateHeroPointPos(int32_t index) const;

  // --- Creation.
  // Creates the ground from a map-grid file and adds the buildings of a city. An empty name creates a grid without
  // cells; null `mapRawData` adds no buildings. Start it on an object that outlives the scene.
  Routine Init(std::string mapGridInfoName, std::shared_ptr<MapRawData> mapRawData, Callback<> onFinished = {});
  static void addBuildByRawDataItems(const std::vector<MapRawData::ItemRawData>& buildings);
  void OnLoad();  // call it after the map and its buildings are loaded

  // --- Taken cells.
  void InitCityHoldDrawerPutHero();
  void InitCityHoldDrawer();
  // Computes the masks of taken cells for all three layers, and returns the mask of the lowest layer. Ignores `height`.
  const ByteMatrix& GetHoldArray(int32_t height, bool isExtendBorder);
  static ByteMatrix GetCanPutHoldArray(int32_t height);
  // Outlines the area where troops can be deployed. `time` is in seconds; 0: the outline stays until hideDropArena.
  void ShowDropArena(float time);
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
