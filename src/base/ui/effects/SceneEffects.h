#pragma once

#include <memory>
#include <string>
#include <vector>

#include "drawing/Renderer.h"

// Small components for templates of effects and units.
namespace Ostra {

struct CoolTimeInfo;

// Stretches a line between two objects or points and animates its texture.
class LaserEffect : public Component {
public:
  std::vector<std::shared_ptr<Texture>> animTextures;
  float intervalTime = 0.1f;  // seconds per texture
  int32_t materialId = 0;     // index of the LineRenderer's material with the animated texture
  std::string textureName = "_MainTex";

  // Sets the ends of the line. If the object `start` or `end` is null or was destroyed, the point `sPos` or `pos` is
  // used.
  void SetTarget(Ref<Object> start, vec3 sPos, Ref<Object> end, vec3 pos);
  void onStart() override;
  void onFrame() override;

private:
  Ref<LineRenderer> lr_;
  std::shared_ptr<Material> mat_;  // null: the texture isn't animated
  Ref<Object> startTr_, targetTr_;
  vec3 sPos_{0}, tPos_{0};
  float timeT_ = 0;
  size_t nowId_ = 0;
};

class RotateObject : public Component {
public:
  bool rotate = true;
  vec3 rotateAxis{0, 1, 0};

  void onStart() override { rotate = true; }
  void onFrame() override;
};

// Moves its object in a circle around a vertical axis.
class RotateTornado : public Component {
public:
  float speed = 30;  // degrees per second
  vec3 pivot{0, 50, 0};

  void onFrame() override;
};

// Reports the end of a hit effect, so that the effects on a unit can be counted.
class ParticalDestory : public Component {
public:
  Ref<Object> parent;  // the unit on which the effect plays

  void DestorySelf(float time) { callLater("destorySelf", time); }
  void destorySelf() { destroy(object()); }
  void onDestroyed() override;
};

// Restarts effects by periodically deactivating and activating an object.
class GameObjectSetActiveLoopScript : public Component {
public:
  float LoopDelayTime = 0;
  Ref<Object> TargetGo;  // null: the component's own object

  void onStart() override;
  void onDestroyed() override;

private:
  std::shared_ptr<CoolTimeInfo> coolTime_;
};

// Keeps an element of the interface above an object in the world.
class HudUI : public Component {
public:
  void SetFollowTransform(Ref<Object> tr) { ownertransform_ = tr; }
  void onFrame() override;

private:
  Ref<Object> ownertransform_;
};

// These components do nothing, and no template in content/ uses them.
class PlayerVideo : public Component {
public:
  bool Play = false;
};
class Dialog_MissionEventInfoScript : public Component {};

}  // namespace Ostra
