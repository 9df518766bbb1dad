#pragma once

#include <string>

#include "camera/CameraMove.h"
#include "ground/GameSceneHelper.h"

namespace Ostra {

// Shows the ground of a map without buildings, so that developers can test it. Also shows the path between the last two
// free cells that were tapped.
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
