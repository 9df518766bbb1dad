#pragma once

#include <memory>
#include <string>
#include <vector>

#include "drawing/Renderer.h"

// Small things that templates of effects and units are furnished with.
namespace Ostra {

struct CoolTimeInfo;

// Stretches the line on its object between two others, or between fixed points, and shows pictures on it in turn.
class LaserEffect : public Component {
public:
  std::vector<std::shared_ptr<Texture>> animTextures;
  float intervalTime = 0.1f;  // seconds for each
  int32_t materialId = 0;     // the line's material that they go to
  std::string textureName = "_MainTex";

  // Where an object is none, or is gone, the point counts.
  void SetTarget(Ref<Object> start, vec3 sPos, Ref<Object> end, vec3 pos);
  void onStart() override;
  void onFrame() override;

private:
  Ref<LineRenderer> lr_;
  std::shared_ptr<Material> mat_;  // none: nothing to animate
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

// Circles about a point of the world.
class RotateTornado : public Component {
public:
  float speed = 30;  // degrees a second
  vec3 pivot{0, 50, 0};

  void onFrame() override;
};

// On the hit effects of a unit: tells when one is gone, so that they can be counted.
class ParticalDestory : public Component {
public:
  Ref<Object> parent;  // the unit

  void DestorySelf(float time) { callLater("destorySelf", time); }
  void destorySelf() { destroy(object()); }
  void onDestroyed() override;
};

// Switches an object off and on again every so often: its effects begin anew.
class GameObjectSetActiveLoopScript : public Component {
public:
  float LoopDelayTime = 0;
  Ref<Object> TargetGo;  // none: its own

  void onStart() override;
  void onDestroyed() override;

private:
  std::shared_ptr<CoolTimeInfo> coolTime_;
};

// Keeps a part of the interface above something in the world.
class HudUI : public Component {
public:
  void SetFollowTransform(Ref<Object> tr) { ownertransform_ = tr; }
  void onFrame() override;

private:
  Ref<Object> ownertransform_;
};

// Templates name these. They do nothing.
class PlayerVideo : public Component {
public:
  bool Play = false;
};
class Dialog_MissionEventInfoScript : public Component {};

}  // namespace Ostra
