#pragma once

#include "canvas/Alignment.h"
#include "canvas/Graphic.h"
#include "canvas/LayoutPart.h"
#include "canvas/TextLayout.h"

namespace Ostra {

// Written words. They may carry marks for colour, size, bold and italic, see StyledText.
class Text : public Graphic, public LayoutPart {
public:
  std::string text;
  std::shared_ptr<Font> font;  // none: the standard one
  float fontSize = 14;
  bool bold = false, italic = false;
  bool richText = true;  // false: marks are text like any other
  Alignment alignment = Alignment::UpperLeft;
  float lineSpacing = 1;
  bool wraps = true;   // lines that are too long go on below
  bool clips = false;  // lines that don't fit are left out

  bool fitWidth = false, fitHeight = false;  // its rectangle is as large as the words
  float minHeight = 0;                       // but no lower than this

  // What it needs, unbroken or in lines of at most a given width.
  vec2 preferredSize(float widest = TextLayout::kUnbroken);
  const TextLayout& layout();  // in its present rectangle
  // The left end of a letter's place, on the middle of its line, in the rectangle's space. For a cursor.
  vec2 letterPlace(size_t index);

  void arrange() override;

protected:
  std::shared_ptr<const Texture> drawnTexture() const override { return usedFont().atlas(); }
  bool updateLook() override;
  void fill(CanvasVertices& vertices) override;
  mat4 drawnAt() const override;

private:
  Font& usedFont() const;
  const StyledText& styled();
  const TextLayout& layout(float widest);
  std::vector<vec2> lineStarts(const TextLayout& layout) const;
  void fillLine(CanvasVertices& vertices, const TextLayout& layout, const TextLayout::Line& line, vec2 start);

  // What the marks were read from, what the lines were broken for, and what was drawn: each is done again only when
  // something of it changed.
  std::tuple<std::string, std::shared_ptr<Font>, float, bool, bool, bool, float> read_;
  std::tuple<Color, Rect, float, Alignment, bool, std::shared_ptr<Texture>> look_;
  StyledText styled_;
  bool readAnew_ = true;
  std::optional<TextLayout> unbroken_, broken_;
  float brokenAt_ = 0;
};

}  // namespace Ostra
