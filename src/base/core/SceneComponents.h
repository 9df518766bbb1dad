#pragma once

#include "drawing/Renderer.h"
#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// Draws triangles in one colour: marked ground, the reach of a skill.
class TriangleDrawer : public Component {
public:
  std::shared_ptr<Material> m_material;  // none: the plain one

  void onCreated() override;

  // Kept until the next rebuild.
  void SetVertices(std::vector<vec3> vertices) { vertices_ = std::move(vertices); }
  void SetTriangles(std::vector<int32_t> triangles) { triangles_ = std::move(triangles); }  // three indices each
  void Rebuild();
  void Rebuild(std::vector<vec3> vertices, std::vector<int32_t> triangles);
  void Clear();
  void SetColor(Color color);
  bool Active() const { return renderer_->enabled(); }
  void SetActive(bool active) { renderer_->setEnabled(active); }

private:
  Ref<MeshRenderer> renderer_;
  std::vector<vec3> vertices_;
  std::vector<int32_t> triangles_;
};

// Hides its object at the start, and shows it after so many seconds of the game clock.
class Delay : public Component {
public:
  float delayTime = 1;

  void onStart() override;
  void show() { object().setActive(true); }
};

// Destroys its object after so many seconds.
class DelayDestory : public Component {
public:
  float DelayTime = 1;

  void onStart() override;

private:
  Routine destroyLater();
};

// Shows or hides its object after so many seconds.
class DelayHideObj : public Component {
public:
  float DelayTime = 0;
  bool isShow = false;

  void onStart() override;

private:
  Routine switchLater();
};

// Tells others that its object is being destroyed: it is still whole then.
class GameObjectEventListener : public Component {
public:
  Event<Ref<Object>> OnGameObjectDestroy;

  void onDestroyed() override;
};

// For developers. The space key plays all animations and particles below.
class ClickSpacePlay : public Component {
public:
  void onFrame() override;
};

// For developers. With the left shift key held, a digit on the keypad sets the time scale (with the point held too, a
// tenth of it), and Escape quits.
class TimeScaleScript : public Component {
public:
  void onFrame() override;
};

}  // namespace Ostra
