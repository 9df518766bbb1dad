#pragma once

#include <string>

#include "camera/CameraMove.h"
#include "ground/GameSceneHelper.h"

namespace Ostra {

// Shows the bare ground of a map, to look at and to play with: the scene "Ground". A tap on a cell puts a placement
// tile there and draws the way from the tile before; what can't be walked on shakes the camera.
class GroundViewer : public Component {
public:
  std::string mapGridInfoName = "map_grid_show";

  void onStart() override { start(show()); }
  void onDestroyed() override;

private:
  Routine show();
  void buildGround();
  void press(bool isDown);
  void drag(vec2 delta);
  void tap();
  void showTile(const GridInfo& cell);
  void showWay(const GridInfo& from, const GridInfo& to);

  Ref<GameSceneHelper> helper_;
  Ref<CameraMove> camera_;
  bool isDragged_ = false;
  const GridInfo* last_ = nullptr;
  Ref<Object> tile_;
  Ref<LineRenderer> way_;
};

}  // namespace Ostra
