#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "objects/RectTransform.h"
#include "scenes/GameSceneBase.h"
#include "world/Event.h"

namespace Ostra {

class Panel_FollowObjectBase;

// Positions the overlays, such as bubbles and health bars, over their objects in the scene. While the camera moves, all
// overlays are hidden.
class FollowObjectManager : public Singleton<FollowObjectManager>, public CallbackReceiver {
public:
  void Add(Ref<Panel_FollowObjectBase> item);
  void Remvoe(Panel_FollowObjectBase& item);
  void UpdateAllPos();

  bool IsHideAllByCtrl() const { return isHideAllByCtrl_; }
  // `value` true: the next UpdateAllPos() hides all overlays, and new overlays are hidden at once. `value` false: the
  // next UpdateAllPos() shows them again.
  void IsHideAllByCtrl(bool value) { isHideAllByCtrl_ = value; }
  void SetParentRectTransform(Ref<RectTransform> root) { root_ = root; }

  void InitEvent();
  void RemoveAllEvent();
  void ClearAllInfo() { items_.clear(); }

private:
  struct TrackedOverlay {
    Ref<Panel_FollowObjectBase> object;
    vec3 lastPosition;
    bool moves = false;
  };

  // Converts world positions to positions in `root_`, the UI parent of the overlays.
  struct Projection {
    mat4 toView;  // converts to clip space: -1 to 1 across the screen after the division by w
    // The centre of the screen in `root_`, and the vectors from there to the right and top edges.
    vec2 middle, toRight, toTop;
    std::optional<vec2> operator()(vec3 point) const;  // none: the point is off the screen
  };

  bool isHideAll() const { return isHideAllByCtrl_ || isHideAllByDrag_ || isHideAllByUIID_; }
  std::optional<Projection> projection() const;  // none: all overlays are hidden, or there is no camera
  void update(TrackedOverlay& item, const Projection& projection, bool onlyMoved) const;
  void updateScale();
  void hideAll();
  void onFrame();
  void onCameraMoves();
  void onCameraRests();
  void onScreenOpened(const std::string& uiID);
  void onScreenClosed(const std::string& uiID);

  std::vector<TrackedOverlay> items_;
  Ref<RectTransform> root_;
  bool isHideAllByCtrl_ = false, isHideAllByDrag_ = false, isHideAllByUIID_ = false;
  float distance_ = 0, scale_ = 1;  // `scale_` is the scale of the overlays at the camera distance `distance_`
  ivec2 screen_{0};                 // screen size at the last UpdateAllPos
  KvLib::GameSceneType scene_ = KvLib::GameSceneType::None;
};

}  // namespace Ostra
