#pragma once

#include "core/Singletons.h"

namespace Ostra {

class GameSceneHelper;
class LineDrawer;
class SceneHoldAreaDrawer;

// Ties together what stands at the root of each map: the template City/MapRoot.
class GameMapRoot : public SingleTon<GameMapRoot> {
public:
  Ref<GameSceneHelper> GameScene;
  Ref<Object> BuildingPlatform, BuildRoot;  // buildings are placed below BuildRoot
  Ref<Ostra::LineDrawer> LineDrawer;
  Ref<SceneHoldAreaDrawer> SceneHoldArea, SceneHoldAreaPutHero;
  Ref<Object> MapRoot;    // the map's template goes below it
  Ref<Object> DropRange;  // where the outline of the drop range begins
};

}  // namespace Ostra
