#pragma once

#include "core/Singletons.h"

namespace Ostra {

class GameSceneHelper;
class LineDrawer;
class SceneHoldAreaDrawer;

// References to the objects at the root of each map. The template City/MapRoot sets them.
class GameMapRoot : public SingleTon<GameMapRoot> {
public:
  Ref<GameSceneHelper> GameScene;
  Ref<Object> BuildingPlatform, BuildRoot;  // BuildRoot: parent of the buildings
  Ref<Ostra::LineDrawer> LineDrawer;
  // Highlights of the occupied cells in the city, and of the cells where heroes can be placed. The client never
  // shows the second one.
  Ref<SceneHoldAreaDrawer> SceneHoldArea, SceneHoldAreaPutHero;
  Ref<Object> MapRoot;    // parent of the objects that the map's template creates
  Ref<Object> DropRange;  // marks the corner with the lowest coordinates of the area where troops can be deployed
};

}  // namespace Ostra
