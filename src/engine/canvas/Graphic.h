#pragma once

#include <memory>
#include <optional>
#include <tuple>
#include <vector>

#include "canvas/Canvas.h"
#include "canvas/RectTransform.h"
#include "drawing/Drawable.h"

namespace Ostra {

struct CanvasVertex {
  vec3 position{0};
  Color32 color;
  vec2 uv{0};
};
// Triangles, three vertices each: six for a plain image or a glyph.
using CanvasVertices = std::vector<CanvasVertex>;

// Beside Component, on the object of a graphic: may change or replace what the graphic is drawn with, each time that is
// made anew.
class MeshEffect {
public:
  virtual ~MeshEffect() = default;
  virtual void modifyMesh(CanvasVertices& vertices) = 0;
};

// What holds at a place in the tree of a canvas, for all graphics there.
struct CanvasPlace {
  Ref<Canvas> root;
  float pixelsPerUnit = 1;
  int sortingLayer = 0, sortingOrder = 0;
  float alpha = 1;           // of all groups above
  bool touchable = true;     // as far as the groups above say
  std::optional<Rect> clip;  // what the masks above leave, in pixels of the screen

  static const std::shared_ptr<const CanvasPlace>& nowhere();
};

// Something visible on a canvas, as large as its rectangle. Its fields can be written at any time: what they changed is
// drawn in the same frame.
class Graphic : public Component, public Drawable {
public:
  Color color;                         // with alpha 0 it is touched, but not drawn
  bool raycastTarget = true;           // touches meet it instead of what lies behind
  std::shared_ptr<Material> material;  // none: the default look

  const RectTransform& rectTransform() const { return RectTransform::of(object()); }
  Rect rect() const { return rectTransform().rect(); }
  void markDirty() { dirty_ = true; }     // a mesh effect changed: have the mesh made anew
  const Mesh& mesh();                     // up to date
  const Material& drawnMaterial() const;  // its own, else the shared one of all graphics

  const CanvasPlace& place() const { return *place_; }
  int sortingLayer() const override { return place_->sortingLayer; }
  int sortingOrder() const override { return place_->sortingOrder; }
  void collect(std::vector<DrawItem>& items) override;
  void onCreated() override;

protected:
  virtual std::shared_ptr<const Texture> drawnTexture() const = 0;
  // Whether anything that the mesh depends on differs from what it was at the last call.
  virtual bool updateLook() = 0;
  virtual void fill(CanvasVertices& vertices) = 0;
  virtual mat4 drawnAt() const { return transform().matrix(); }

  template <class... T>
  static bool update(std::tuple<T...>& last, const std::tuple<const std::type_identity_t<T>&...>& now) {
    if (last == now) return false;
    last = now;
    return true;
  }

private:
  friend class CanvasFrame;

  std::shared_ptr<const CanvasPlace> place_ = CanvasPlace::nowhere();
  bool dirty_ = true;
  std::shared_ptr<Mesh> mesh_;
};

// Two triangles.
void addQuad(CanvasVertices& vertices, const Rect& place, const Rect& uv, Color32 color);

}  // namespace Ostra
