#include "canvas/Text.h"

namespace Ostra {

Font& Text::usedFont() const { return font ? *font : *Font::standard(); }

const StyledText& Text::styled() {
  if (update(read_, {text, font, color, fontSize, bold, italic, richText, lineSpacing})) {
    styled_ = StyledText(text, {fontSize, color, bold, italic}, richText);
    unbroken_.reset();
    broken_.reset();
    readAnew_ = true;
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
    readAnew_ = true;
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
  if (fitHeight) own.setSize(Axis::Vertical, layout().height);
}

bool Text::updateLook() {
  layout();
  const bool looksOther = update(look_, {rect(), place().pixelsPerUnit, alignment, clips, usedFont().atlas()});
  return std::exchange(readAnew_, false) || looksOther;
}

size_t Text::shownLines(const TextLayout& layout, float room, float& height) const {
  height = layout.height;
  size_t count = layout.lines.size();
  while (clips && count > 0 && height > room + 0.01f) height -= layout.lines[--count].height;
  return count;
}

void Text::fill(CanvasVertices& vertices) {
  const TextLayout& layout = this->layout();
  Font& font = usedFont();
  const Rect rect = this->rect();
  const vec2 before = roomBefore(alignment);
  const float scale = place().pixelsPerUnit;
  // Letters that come into a full atlas push the others into a new one: then all are asked for again.
  std::shared_ptr<Texture> atlas;
  for (int attempt = 0; attempt < 3 && (attempt == 0 || atlas != font.atlas()); ++attempt) {
    atlas = font.atlas();
    vertices.clear();
    float height = 0;
    const size_t count = shownLines(layout, rect.height, height);
    float top = rect.y + rect.height - (rect.height - height) * before.y;
    for (size_t i = 0; i < count; ++i) {
      const TextLayout::Line& line = layout.lines[i];
      const float baseline = std::round((top - line.ascent) * scale);
      float pen = (rect.x + (rect.width - line.width) * before.x) * scale;
      for (size_t at = line.begin; at < line.end; pen += layout.advances[at++] * scale) {
        const TextStyle& style = styled_.styles[styled_.letters[at].style];
        const int pixels = static_cast<int>(std::lround(style.size * scale));
        const Font::Glyph& glyph = font.glyph(styled_.letters[at].code, {pixels, style.bold, style.italic});
        if (glyph.place.width == 0) continue;
        addQuad(vertices,
            {(std::round(pen) + glyph.place.x) / scale, (baseline + glyph.place.y) / scale, glyph.place.width / scale,
                glyph.place.height / scale},
            glyph.uv, style.color);
      }
      top -= line.height;
    }
  }
  std::get<std::shared_ptr<Texture>>(look_) = font.atlas();
}

vec2 Text::letterPlace(size_t index) {
  const TextLayout& layout = this->layout();
  const Rect rect = this->rect();
  const vec2 before = roomBefore(alignment);
  float height = 0;
  const size_t count = shownLines(layout, rect.height, height);
  float top = rect.y + rect.height - (rect.height - height) * before.y;
  for (size_t i = 0; i < count; top -= layout.lines[i++].height) {
    const TextLayout::Line& line = layout.lines[i];
    if (index > line.end && i + 1 < count) continue;
    float x = rect.x + (rect.width - line.width) * before.x;
    for (size_t at = line.begin; at < std::min(index, layout.advances.size()); ++at) x += layout.advances[at];
    return {x, top - line.height / 2};
  }
  return {rect.x, top};
}

// Moved by less than a pixel, so that letters drawn for whole pixels also land on them.
mat4 Text::drawnAt() const {
  mat4 matrix = transform().matrix();
  const Ref<Canvas>& root = place().root;
  if (!root) return matrix;
  const mat4& canvas = root->transform().matrix();
  const Rect area = RectTransform::of(root->object()).rect();
  const vec2 pixel = (vec2(root->transform().toLocal(matrix[3])) - vec2(area.x, area.y)) * place().pixelsPerUnit;
  const vec2 shift = (glm::round(pixel) - pixel) / place().pixelsPerUnit;
  matrix[3] += canvas[0] * shift.x + canvas[1] * shift.y;
  return matrix;
}

const DescribedEnum<Alignment> kAlignments = {
    {"UpperLeft", Alignment::UpperLeft},
    {"UpperCenter", Alignment::UpperCenter},
    {"UpperRight", Alignment::UpperRight},
    {"MiddleLeft", Alignment::MiddleLeft},
    {"MiddleCenter", Alignment::MiddleCenter},
    {"MiddleRight", Alignment::MiddleRight},
    {"LowerLeft", Alignment::LowerLeft},
    {"LowerCenter", Alignment::LowerCenter},
    {"LowerRight", Alignment::LowerRight},
};

const Described<Text, Graphic> kText = {
    {"text", &Text::text},
    {"font", &Text::font},
    {"fontSize", &Text::fontSize},
    {"bold", &Text::bold},
    {"italic", &Text::italic},
    {"richText", &Text::richText},
    {"alignment", &Text::alignment},
    {"lineSpacing", &Text::lineSpacing},
    {"wraps", &Text::wraps},
    {"clips", &Text::clips},
    {"fitWidth", &Text::fitWidth},
    {"fitHeight", &Text::fitHeight},
};

}  // namespace Ostra
