#pragma once

#include <string>

#include "camera/CameraMove.h"
#include "ground/GameSceneHelper.h"

namespace Ostra {

// Shows only the ground of a map in the scene "Ground", so that developers can test it. A tap on a cell shows a
// placement tile there and the path from the last tile. A tap on an obstacle shakes the camera.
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
  void showPath(const GridInfo& from, const GridInfo& to);

  Ref<GameSceneHelper> helper_;
  Ref<CameraMove> camera_;
  bool isDragged_ = false;
  const GridInfo* last_ = nullptr;
  Ref<Object> tile_;
  Ref<LineRenderer> pathLine_;
};

}  // namespace Ostra
