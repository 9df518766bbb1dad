#pragma once

#include <set>

#include "buildings/MapRawData.h"
#include "core/Singletons.h"
#include "ground/Ground.h"

namespace Ostra {

class GroupLineRender;

// Creates the ground of a scene and shows which of its cells are occupied. Scripts find most functions of GridQueries,
// FreeUnitPositionFinder, BuildingLookup, Gates and CurrentScene in this class, too. C++ code calls those classes
// directly.
class GameSceneHelper : public SingleTon<GameSceneHelper> {
public:
  static constexpr vec3 OldMapCenterPos{-15.4f, 12.45f, 3.95f};

  static Ref<Object> BuildRootTrans();  // parent of the buildings

  void InitMapCells();  // sets Ground::MapCenter, and adds colliders to the two upper terraces
  // Sets Ground::Grid_X and Ground::Grid_Y, and moves the ground to its fixed position OldMapCenterPos.
  void ReMapCenter(int32_t w, int32_t h);
  // The surfaces of the two upper terraces, for ray casts. While they are switched off, rays pass through them.
  static Ref<Object> layerOne();
  static Ref<Object> layerTwo();
  static void SetLayerTouch(bool isShow);

  void InitBattleHerroPoints();  // creates the positions for heroes inside the town hall
  // Positions before the gate for heroes that defend the city. They are numbered from 1; -1: no position.
  void InitGateHeroPoints(Ref<Object> layout);  // uses the positions of the children of `layout`
  int32_t GetGateHeroPointIndex(vec2 screenPos) const { return PickGateHeroPoint(screenPos); }
  // Returns the number of the hero position that is nearest to the cell, except for the positions in `taken`. -1: the
  // cell isn't before the gate, or there is no such position.
  int32_t GetGateHeroPointIndex(const GridInfo& cell, const std::set<int32_t>& taken = {}) const;
  vec3 GetGateHeroPointPos(int32_t index) const;

  // --- Creation.
  // Creates the ground from a map-grid file, and lists the buildings of `mapRawData` in Ground::BuildingList, without
  // creating their objects. Null: no buildings. Start this routine on an object that outlives the scene.
  Routine Init(std::string mapGridInfoName, std::shared_ptr<MapRawData> mapRawData, Callback<> onFinished = {});
  static void addBuildByRawDataItems(const std::vector<MapRawData::ItemRawData>& buildings);
  void OnLoad();  // prepares the highlights of occupied cells; call it after the map and its buildings are loaded

  // --- Masks and highlights of occupied cells.
  void InitCityHoldDrawerPutHero();
  void InitCityHoldDrawer();
  // Returns the mask of the occupied cells on the lowest terrace, whatever `height` is. Pass false for `isExtendBorder`
  // while the player moves a building: then the cells of this building count as free, and terrain on which no building
  // can stand counts as occupied.
  const ByteMatrix& GetHoldArray(int32_t height, bool isExtendBorder);
  // Returns a mask of the cells at `height`. 1: troops can't be deployed on the cell. Stairs and high walls always have
  // the value 0.
  static ByteMatrix GetCanPutHoldArray(int32_t height);
  // Outlines the area where troops can be deployed. Only some PVE stages have this outline. `time` is in seconds; 0:
  // the outline stays until hideDropArena. From the second call in a battle on, a message explains the area.
  void ShowDropArena(float time);
  static ByteMatrix GetObstacleArray();  // one byte per quarter cell; 1: obstacle
  void hideDropArena();

  // Masks of occupied cells. GetHoldArray sets DataHight0, DataHight3 and DataHight6, one for each terrace. Only
  // scripts can set OutCityHold, the mask for the field before the city.
  ByteMatrix OutCityHold, DataHight0, DataHight3, DataHight6;
  bool isSneakAttack = false, isCanPutAllLayer1 = false;
  bool isFirstShowArea = false;  // true: ShowDropArena was called in this battle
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
  bool isOccupied(const GridInfo& grid, int32_t height, bool isExtendBorder) const;
};

}  // namespace Ostra
