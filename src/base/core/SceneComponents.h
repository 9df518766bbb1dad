#pragma once

#include "drawing/Renderer.h"
#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// Draws triangles in one colour, such as marked ground or the range of a skill.
class TriangleDrawer : public Component {
public:
  std::shared_ptr<Material> m_material;  // null: the renderer keeps its material

  void onCreated() override;

  // New vertices and triangles take effect at the next Rebuild().
  void SetVertices(std::vector<vec3> vertices) { vertices_ = std::move(vertices); }
  // A triangle consists of three indices of vertices.
  void SetTriangles(std::vector<int32_t> triangles) { triangles_ = std::move(triangles); }
  void Rebuild();
  void Rebuild(std::vector<vec3> vertices, std::vector<int32_t> triangles);
  void Clear();
  void SetColor(Color color);
  bool Active() const { return renderer_->enabled(); }
  void Active(bool active) { renderer_->setEnabled(active); }

private:
  Ref<MeshRenderer> renderer_;
  std::vector<vec3> vertices_;
  std::vector<int32_t> triangles_;
};

// Hides its object at the start and shows it after `delayTime` seconds of the game clock.
class Delay : public Component {
public:
  float delayTime = 1;

  void onStart() override;
  void show() { object().setActive(true); }
};

// Destroys its object after `DelayTime` seconds.
class DelayDestory : public Component {
public:
  float DelayTime = 1;

  void onStart() override;

private:
  Routine destroyLater();
};

// Hides its object after `DelayTime` seconds. If `isShow` is true, nothing happens: the component can't show a hidden
// object, because it only counts the time while the object is active.
class DelayHideObj : public Component {
public:
  float DelayTime = 0;
  bool isShow = false;

  void onStart() override;

private:
  Routine switchLater();
};

// Raises an event when its object is destroyed. The object and its components still exist then.
class GameObjectEventListener : public Component {
public:
  Event<Ref<Object>> OnGameObjectDestroy;

  void onDestroyed() override;
};

// Plays the animations and particles of its object and all active descendants when the space key is pressed. It is a
// tool for developers.
class ClickSpacePlay : public Component {
public:
  void onFrame() override;
};

// Changes the time scale with the keyboard. It is a tool for developers. While a Shift key is held, a digit on the
// keypad sets the time scale, and Escape quits the game. If the decimal point is also held, the time scale is a tenth
// of the digit.
class TimeScaleScript : public Component {
public:
  void onFrame() override;
};

}  // namespace Ostra
