#include "canvas/Image.h"

#include <array>

namespace Ostra {

namespace {

Rect partOfTexture(const Sprite& sprite) {
  if (!sprite.texture) return {0, 0, 1, 1};
  const vec2 size(sprite.texture->width(), sprite.texture->height());
  return {sprite.rect.x / size.x, sprite.rect.y / size.y, sprite.rect.width / size.x, sprite.rect.height / size.y};
}

Rect partOfRect(const Rect& whole, vec2 from, vec2 to) {
  return {whole.x + whole.width * from.x, whole.y + whole.height * from.y, whole.width * (to.x - from.x),
      whole.height * (to.y - from.y)};
}

// Adds a sprite in up to nine pieces. The border keeps its size. If the rectangle is too small for it, the border
// shrinks in proportion.
void addSliced(CanvasVertices& vertices, const Rect& place, const Sprite& sprite, Color32 color) {
  const float unit = 100 / sprite.pixelsPerUnit;
  const vec2 low(sprite.border.x, sprite.border.y), high(sprite.border.z, sprite.border.w);
  const vec2 size(place.width, place.height), pixels(sprite.rect.width, sprite.rect.height);
  const vec2 fits = size / glm::max((low + high) * unit, vec2(1e-6f));
  const float shrink = std::min({1.0f, fits.x, fits.y});
  const std::array<vec2, 4> at = {vec2(0), low * unit * shrink / size, 1.0f - high * unit * shrink / size, vec2(1)};
  const std::array<vec2, 4> uv = {vec2(0), low / pixels, 1.0f - high / pixels, vec2(1)};
  const Rect whole = partOfTexture(sprite);
  for (size_t y = 0; y < 3; ++y)
    for (size_t x = 0; x < 3; ++x) {
      if (sprite.isHollow && x == 1 && y == 1) continue;
      const Rect piece = partOfRect(place, {at[x].x, at[y].y}, {at[x + 1].x, at[y + 1].y});
      if (piece.width > 0 && piece.height > 0)
        addQuad(vertices, piece, partOfRect(whole, {uv[x].x, uv[y].y}, {uv[x + 1].x, uv[y + 1].y}), color);
    }
}

// Adds the part of the rectangle that a clock hand passes on its way from the top, for radial filling.
void addPie(CanvasVertices& vertices, const Rect& place, const Rect& uv, Color32 color, float amount, bool backwards) {
  const auto vertex = [&](vec2 at) {
    const Rect point = partOfRect(place, at, at), texel = partOfRect(uv, at, at);
    return CanvasVertex{{point.x, point.y, 0}, color, {texel.x, texel.y}};
  };
  const auto onBorder = [&](float turn) {  // turn: 0 at the top, 1 after a full turn
    const float angle = (backwards ? -turn : turn) * 2 * glm::pi<float>();
    const vec2 way(std::sin(angle), std::cos(angle));
    return 0.5f + way * 0.5f / std::max(std::abs(way.x), std::abs(way.y));
  };
  float from = 0;
  for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
    const float to = std::min(corner, amount);
    if (to <= from) return;
    vec2 first = onBorder(from), second = onBorder(to);
    if (backwards) std::swap(first, second);
    vertices.insert(vertices.end(), {vertex(vec2(0.5f)), vertex(first), vertex(second)});
    from = to;
  }
}

}  // namespace

std::shared_ptr<const Texture> Image::drawnTexture() const { return sprite ? sprite->texture : nullptr; }

bool Image::updateLook() { return update(look_, {color, rect(), sprite, fillAmount, fillMethod, fillBackwards}); }

void Image::fill(CanvasVertices& vertices) {
  const Rect place = rect();
  const Rect uv = sprite ? partOfTexture(*sprite) : Rect{0, 0, 1, 1};
  if (fillAmount >= 1) {
    if (sprite && sprite->border != vec4(0) && place.width > 0 && place.height > 0)
      addSliced(vertices, place, *sprite, color);
    else
      addQuad(vertices, place, uv, color);
    return;
  }
  const float amount = std::max(fillAmount, 0.0f);
  if (amount == 0) return;
  if (fillMethod == Fill::Radial) return addPie(vertices, place, uv, color, amount, fillBackwards);
  vec2 from(0), to(1);
  const int axis = fillMethod == Fill::Horizontal ? 0 : 1;
  (fillBackwards ? from : to)[axis] = fillBackwards ? 1 - amount : amount;
  addQuad(vertices, partOfRect(place, from, to), partOfRect(uv, from, to), color);
}

vec2 Image::nativeSize() const {
  if (!sprite) return rectTransform().size();
  return vec2(sprite->rect.width, sprite->rect.height) * (100 / sprite->pixelsPerUnit);
}

void Image::setNativeSize() {
  RectTransform& own = RectTransform::of(object());
  const vec2 size = nativeSize();
  own.setSize(Axis::Horizontal, size.x);
  own.setSize(Axis::Vertical, size.y);
}

void RawImage::setNativeSize() {
  if (!texture) return;
  RectTransform& own = RectTransform::of(object());
  own.setSize(Axis::Horizontal, static_cast<float>(texture->width()));
  own.setSize(Axis::Vertical, static_cast<float>(texture->height()));
}

const EnumTable<Image::Fill> kFills = Members<Image::Fill::Horizontal, Image::Fill::Vertical, Image::Fill::Radial>{};

const MemberTable<Image, Graphic> kImage = {
    Members<&Image::sprite, &Image::fillAmount, &Image::fillMethod, &Image::fillBackwards>{},
    {"SetNativeSize", &Image::setNativeSize},
};

const MemberTable<RawImage, Graphic> kRawImage = {
    Members<&RawImage::texture, &RawImage::uvRect>{},
    {"SetNativeSize", &RawImage::setNativeSize},
};

}  // namespace Ostra
