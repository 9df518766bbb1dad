#pragma once

#include <optional>
#include <string>
#include <vector>

#include "canvas/RectTransform.h"
#include "core/Singletons.h"
#include "scenes/GameSceneBase.h"
#include "values/Event.h"

namespace Ostra {

class Panel_FollowObjectBase;

// Keeps things of the interface over what they belong to in the scene. While the camera moves they are out of sight;
// what stands still is placed anew only when it has come to rest. Tags of heroes keep clear of each other and of each
// KeepClearArea; what else would lie below one isn't shown.
class FollowObjectManager : public Singleton<FollowObjectManager>, public Bindable {
public:
  void Add(Ref<Panel_FollowObjectBase> item);
  void Remvoe(Panel_FollowObjectBase& item);
  void UpdateAllPos();

  bool IsHideAllByCtrl() const { return isHideAllByCtrl_; }
  void IsHideAllByCtrl(bool value) { isHideAllByCtrl_ = value; }  // before many are added; then UpdateAllPos()
  void SetParentRectTransform(Ref<RectTransform> root) { root_ = root; }

  void InitEvent();
  void RemoveAllEvent();
  void ClearAllInfo() { items_.clear(); }

private:
  struct Item {
    Ref<Panel_FollowObjectBase> object;
    vec3 lastPosition;
    bool moves = false;
    vec2 place{0}, aside{0};  // on the root, and how far it made way
  };

  // The way from the world onto the root, which all items of a pass share.
  struct Projection {
    mat4 toView;                  // -1 to 1 across the screen, once divided by w
    vec2 middle, toRight, toTop;  // of the screen, on the root
    std::vector<Rect> covered;    // there
    // None: it is out of sight, or would shine through a cover.
    std::optional<vec2> operator()(vec3 point, const Panel_FollowObjectBase& item, float scale) const;
  };

  bool isHideAll() const { return isHideAllByCtrl_ || isHideAllByDrag_ || isHideAllByUIID_; }
  std::optional<Projection> projection() const;  // none: nothing is shown now
  void update(Item& item, const Projection& projection, bool onlyMoved) const;
  void makeWay(const Projection& projection, float part);
  void reckonScale();
  void hideAll();
  void onFrame();
  void onPlacing(bool isPlacing);
  void onCameraMoves();
  void onCameraRests();
  void onScreenOpened(const std::string& uiID);
  void onScreenClosed(const std::string& uiID);

  std::vector<Item> items_;
  Ref<RectTransform> root_;
  bool isHideAllByCtrl_ = false, isHideAllByDrag_ = false, isHideAllByUIID_ = false;
  float distance_ = 0, scale_ = 1;  // of the camera when the scale was reckoned
  ivec2 screen_{0};                 // its size when all were placed
  KvLib::GameSceneType scene_ = KvLib::GameSceneType::None;
};

}  // namespace Ostra
