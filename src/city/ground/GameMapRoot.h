#pragma once

#include "core/Singletons.h"

namespace Ostra {

class GameSceneHelper;
class LineDrawer;
class SceneHoldAreaDrawer;

// What the template of a map's root ties together, as far as the ground and the camera know it. GameMapRootScript, with
// which maps are loaded, derives from it.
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
