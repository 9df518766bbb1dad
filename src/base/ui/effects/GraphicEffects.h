#pragma once

#include "canvas/Graphic.h"

namespace Ostra {

// Base of effects that change the mesh of the graphic on their object. The mesh is rebuilt when a setter is called or a
// field is set by name. After changing a public field directly, call UpdateVertices().
class GraphicMeshEffect : public Component, public MeshEffect {
public:
  void onEnabled() override { UpdateVertices(); }
  void onDisabled() override { UpdateVertices(); }
  void onFieldSet() override { UpdateVertices(); }
  void UpdateVertices() const;

  void modifyMesh(CanvasVertices& vertices) final {
    if (running()) apply(vertices);
  }

protected:
  virtual void apply(CanvasVertices& vertices) = 0;
};

namespace WEFT {

// Adds a vertical colour gradient to a text or image.
class UIGradient : public GraphicMeshEffect {
public:
  Color32 topColor;
  Color32 bottomColor{0, 0, 0};
  Color BGColor;  // topColor and bottomColor are multiplied by this colour

  void ApplyGradient(CanvasVertices& vertices, size_t start, size_t end) const;

protected:
  void apply(CanvasVertices& vertices) override;
};

}  // namespace WEFT

// Adds an outline of four copies and a shadow behind a text.
class OutlineAndShadow : public GraphicMeshEffect {
public:
  static constexpr float kMaxEffectDistance = 600;

  Color outlineColor() const { return m_OutlineColor; }
  vec2 outlineDistance() const { return m_OutlineDistance; }
  Color shadowColor() const { return m_ShadowColor; }
  vec2 shadowDistance() const { return m_ShadowDistance; }
  bool useGraphicAlpha() const { return m_UseGraphicAlpha; }  // true: the effect fades with the text
  void setOutlineColor(Color color) { change(m_OutlineColor, color); }
  void setOutlineDistance(vec2 distance) { changeDistance(m_OutlineDistance, distance); }
  void setShadowColor(Color color) { change(m_ShadowColor, color); }
  void setShadowDistance(vec2 distance) { changeDistance(m_ShadowDistance, distance); }
  void setUseGraphicAlpha(bool use) { change(m_UseGraphicAlpha, use); }

protected:
  void apply(CanvasVertices& vertices) override;

private:
  static const MemberTable<OutlineAndShadow> kMembers;

  template <class T>
  void change(T& field, const T& value) {
    field = value;
    UpdateVertices();
  }
  void changeDistance(vec2& field, vec2 distance);

  Color m_OutlineColor{0, 0, 0};
  vec2 m_OutlineDistance{0.5f};
  Color m_ShadowColor{0, 0, 0, 205 / 255.0f};
  vec2 m_ShadowDistance{0, -1};
  bool m_UseGraphicAlpha = true;
};

}  // namespace Ostra
