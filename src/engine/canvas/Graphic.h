#pragma once

#include <memory>
#include <optional>
#include <tuple>
#include <vector>

#include "canvas/Canvas.h"
#include "drawing/Drawable.h"
#include "objects/RectTransform.h"

namespace Ostra {

struct CanvasVertex {
  vec3 position{0};
  Color32 color;
  vec2 uv{0};
};
// A list of triangles with three vertices each. A plain image or a glyph has six vertices.
using CanvasVertices = std::vector<CanvasVertex>;

// An interface for components on a graphic's object. It can change the vertices each time the graphic's mesh is
// rebuilt.
class MeshEffect {
public:
  virtual ~MeshEffect() = default;
  virtual void modifyMesh(CanvasVertices& vertices) = 0;
};

// The properties that a graphic inherits from the canvases, groups and masks on its object and its ancestors.
struct InheritedCanvasState {
  Ref<Canvas> root;
  float pixelsPerUnit = 1;
  int sortingLayer = 0, sortingOrder = 0;
  float alpha = 1;           // product of the alphas of these groups
  bool touchable = true;     // false if one of these groups lets touches pass through
  std::optional<Rect> clip;  // intersection of these masks, in screen pixels; none: there is no mask

  static const std::shared_ptr<const InheritedCanvasState>& nowhere();  // for graphics that aren't on a canvas
};

// A visible element of a canvas that fills its rectangle. Its fields can be changed at any time; the change is visible
// in the same frame.
class Graphic : public Component, public Drawable {
public:
  Color color;                         // with alpha 0 it receives touches, but isn't drawn
  bool raycastTarget = true;           // true: receives touches
  std::shared_ptr<Material> material;  // null: the default material

  const RectTransform& rectTransform() const { return RectTransform::of(object()); }
  Rect rect() const { return rectTransform().rect(); }
  void markDirty() { dirty_ = true; }     // makes the graphic rebuild its mesh; call it after changing a mesh effect
  const Mesh& mesh();                     // rebuilt first if necessary
  const Material& drawnMaterial() const;  // its own material, or the default one

  const InheritedCanvasState& place() const { return *place_; }  // what it inherits from canvases, groups and masks
  int sortingLayer() const override { return place_->sortingLayer; }
  int sortingOrder() const override { return place_->sortingOrder; }
  void collect(std::vector<DrawItem>& items) override;
  void onCreated() override;

protected:
  virtual std::shared_ptr<const Texture> drawnTexture() const = 0;
  // Returns whether anything that the mesh depends on has changed since the last call.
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
  friend class CanvasUpdater;

  std::shared_ptr<const InheritedCanvasState> place_ = InheritedCanvasState::nowhere();
  bool dirty_ = true;
  std::shared_ptr<Mesh> mesh_;
};

// Adds a rectangle as two triangles.
void addQuad(CanvasVertices& vertices, const Rect& place, const Rect& uv, Color32 color);

}  // namespace Ostra
