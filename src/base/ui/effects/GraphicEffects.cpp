#include "ui/effects/GraphicEffects.h"

#include <algorithm>

#include "world/Log.h"

namespace Ostra {

namespace {

Color operator*(const Color& a, const Color& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

Color32 mix(Color32 from, Color32 to, float part) {
  part = std::clamp(part, 0.0f, 1.0f);
  const auto channel = [part](int a, int b) { return toInt(static_cast<float>(a) + static_cast<float>(b - a) * part); };
  return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b), channel(from.a, to.a)};
}

}  // namespace

void GraphicMeshEffect::UpdateVertices() const {
  if (const Ref<Graphic> graphic = component<Graphic>()) graphic->markDirty();
}

namespace WEFT {

void UIGradient::apply(CanvasVertices& vertices) {
  if (vertices.empty()) return Log::error("UIGradient error obj: {}", object().name);
  ApplyGradient(vertices, 0, vertices.size());
}

void UIGradient::ApplyGradient(CanvasVertices& vertices, size_t start, size_t end) const {
  float bottom = vertices[0].position.y, top = bottom;
  for (size_t i = start; i < end; ++i) {
    bottom = std::min(bottom, vertices[i].position.y);
    top = std::max(top, vertices[i].position.y);
  }
  const Color32 from = Color(bottomColor) * BGColor, to = Color(topColor) * BGColor;
  for (size_t i = start; i < end; ++i)
    vertices[i].color = top > bottom ? mix(from, to, (vertices[i].position.y - bottom) / (top - bottom)) : from;
}

}  // namespace WEFT

void OutlineAndShadow::changeDistance(vec2& field, vec2 distance) {
  distance = glm::clamp(distance, -kMaxEffectDistance, kMaxEffectDistance);
  if (distance != field) change(field, distance);
}

// Draws an outline and a shadow behind a text. They consist of copies of the text in other colours.
void OutlineAndShadow::apply(CanvasVertices& vertices) {
  const size_t count = vertices.size();
  vertices.reserve(count * 6);
  // Moves and colours the text, and adds a copy of the original text in front of it.
  const auto pass = [&](vec2 offset, Color32 color) {
    const size_t first = vertices.size() - count;
    for (size_t i = first; i < first + count; ++i) {
      vertices.push_back(vertices[i]);
      vertices[i].position += vec3(offset, 0);
      const int alpha = m_UseGraphicAlpha ? color.a * vertices[i].color.a / 255 : color.a;
      vertices[i].color = {color.r, color.g, color.b, alpha};
    }
  };
  const vec2 out = m_OutlineDistance;
  for (const vec2 offset : {out, vec2(out.x, -out.y), vec2(-out.x, out.y), -out}) pass(offset, m_OutlineColor);
  pass(m_ShadowDistance, m_ShadowColor);
}

namespace WEFT {
const MemberTable<UIGradient> kUIGradient =
    Members<&UIGradient::topColor, &UIGradient::bottomColor, &UIGradient::BGColor, &UIGradient::UpdateVertices>{};
}  // namespace WEFT

const MemberTable<OutlineAndShadow> OutlineAndShadow::kMembers =
    Members<&OutlineAndShadow::m_OutlineColor, &OutlineAndShadow::m_OutlineDistance, &OutlineAndShadow::m_ShadowColor,
        &OutlineAndShadow::m_ShadowDistance, &OutlineAndShadow::m_UseGraphicAlpha>{};

}  // namespace Ostra
