#include "canvas/Text.h"

namespace Ostra {

Font& Text::usedFont() const { return font ? *font : *Font::standard(); }

const StyledText& Text::styled() {
  if (update(read_, {text, font, fontSize, bold, italic, richText, lineSpacing})) {
    styled_ = StyledText(text, {fontSize, {}, bold, italic}, richText);
    unbroken_.reset();
    broken_.reset();
    layoutChanged_ = true;
  }
  return styled_;
}

const TextLayout& Text::layout(float widest) {
  const StyledText& styled = this->styled();
  if (!unbroken_) unbroken_.emplace(styled, usedFont(), lineSpacing);
  if (unbroken_->width <= widest) return *unbroken_;
  if (!broken_ || brokenAt_ != widest) {
    broken_.emplace(styled, usedFont(), lineSpacing, widest);
    brokenAt_ = widest;
    layoutChanged_ = true;
  }
  return *broken_;
}

const TextLayout& Text::layout() { return layout(wraps ? rect().width : TextLayout::kUnbroken); }

vec2 Text::preferredSize(float widest) {
  const TextLayout& layout = this->layout(widest);
  return {layout.width, layout.height};
}

void Text::arrange() {
  if (!fitWidth && !fitHeight) return;
  RectTransform& own = RectTransform::of(object());
  if (fitWidth) own.setSize(Axis::Horizontal, preferredSize().x);
  if (fitHeight) own.setSize(Axis::Vertical, std::max(layout().height, minHeight));
}

bool Text::updateLook() {
  layout();
  const bool looksOther = update(look_, {color, rect(), place().pixelsPerUnit, alignment, clips, usedFont().atlas()});
  return std::exchange(layoutChanged_, false) || looksOther;
}

// Returns the upper left corner of each visible line, in the rectangle's space.
std::vector<vec2> Text::lineStarts(const TextLayout& layout) const {
  const Rect rect = this->rect();
  size_t count = layout.lines.size();
  float height = layout.height;
  while (clips && count > 0 && height > rect.height + 0.01f) height -= layout.lines[--count].height;

  const vec2 before = roomBefore(alignment);
  float top = rect.y + rect.height - (rect.height - height) * before.y;
  std::vector<vec2> starts;
  for (size_t i = 0; i < count; top -= layout.lines[i++].height)
    starts.emplace_back(rect.x + (rect.width - layout.lines[i].width) * before.x, top);
  return starts;
}

void Text::fill(CanvasVertices& vertices) {
  const TextLayout& layout = this->layout();
  const std::vector<vec2> starts = lineStarts(layout);
  // If the atlas is full, new letters cause a new atlas. Then all glyphs are requested again.
  Font& font = usedFont();
  std::shared_ptr<Texture> atlas;
  for (int attempt = 0; attempt < 3 && (attempt == 0 || atlas != font.atlas()); ++attempt) {
    atlas = font.atlas();
    vertices.clear();
    for (size_t i = 0; i < starts.size(); ++i) fillLine(vertices, layout, layout.lines[i], starts[i]);
  }
  std::get<std::shared_ptr<Texture>>(look_) = font.atlas();
}

void Text::fillLine(CanvasVertices& vertices, const TextLayout& layout, const TextLayout::Line& line, vec2 start) {
  const float scale = place().pixelsPerUnit;
  const float baseline = std::round((start.y - line.ascent) * scale);
  float pen = start.x * scale;
  for (size_t i = line.begin; i < line.end; pen += layout.advances[i++] * scale) {
    const StyledText::Letter letter = styled_.letters[i];
    const TextStyle& style = styled_.styles[letter.style];
    const int pixels = static_cast<int>(std::lround(style.size * scale));
    const Font::Glyph& glyph = usedFont().glyph(letter.code, {pixels, style.bold, style.italic});
    if (glyph.place.width == 0) continue;
    const Rect place = {(std::round(pen) + glyph.place.x) / scale, (baseline + glyph.place.y) / scale,
        glyph.place.width / scale, glyph.place.height / scale};
    addQuad(vertices, place, glyph.uv,
        style.color ? Color{style.color->r, style.color->g, style.color->b, style.color->a * color.a} : color);
  }
}

vec2 Text::letterPlace(size_t index) {
  const TextLayout& layout = this->layout();
  const std::vector<vec2> starts = lineStarts(layout);
  for (size_t i = 0; i < starts.size(); ++i) {
    const TextLayout::Line& line = layout.lines[i];
    if (index > line.end && i + 1 < starts.size()) continue;
    vec2 place = starts[i] - vec2(0, line.height / 2);
    for (size_t at = line.begin; at < std::min(index, line.end); ++at) place.x += layout.advances[at];
    return place;
  }
  return {rect().x, rect().center().y};
}

// Moves the text by less than a pixel, so that its letters, which are drawn for whole pixels, stay sharp.
mat4 Text::drawnAt() const {
  mat4 matrix = transform().matrix();
  const Ref<Canvas>& root = place().root;
  if (!root) return matrix;
  const mat4& canvas = root->transform().matrix();
  const Rect area = RectTransform::of(root->object()).rect();
  const vec2 pixel = (vec2(root->transform().toLocal(matrix[3])) - vec2(area.x, area.y)) * place().pixelsPerUnit;
  // The offset of 0.51 makes adjacent texts at half a pixel move in the same direction despite rounding errors.
  const vec2 shift = (glm::floor(pixel + 0.51f) - pixel) / place().pixelsPerUnit;
  matrix[3] += canvas[0] * shift.x + canvas[1] * shift.y;
  return matrix;
}

const MemberTable<Text, Graphic> kText =
    Members<&Text::text, &Text::font, &Text::fontSize, &Text::bold, &Text::italic, &Text::richText, &Text::alignment,
        &Text::lineSpacing, &Text::wraps, &Text::clips, &Text::fitWidth, &Text::fitHeight, &Text::minHeight>{};

}  // namespace Ostra
