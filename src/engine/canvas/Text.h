#pragma once

#include "canvas/Graphic.h"
#include "canvas/LayoutPart.h"
#include "canvas/TextLayout.h"
#include "objects/Alignment.h"

namespace Ostra {

// Shows text. The text can contain tags for colour, size, bold and italic: see StyledText.
class Text : public Graphic, public LayoutPart {
public:
  std::string text;
  std::shared_ptr<Font> font;  // null: the standard font
  float fontSize = 14;
  bool bold = false, italic = false;
  bool richText = true;  // false: tags are shown as text
  Alignment alignment = Alignment::UpperLeft;
  float lineSpacing = 1;
  bool wraps = true;   // breaks lines that are too long
  bool clips = false;  // hides lines that don't fit

  bool fitWidth = false, fitHeight = false;  // adapts its rectangle to the text
  float minHeight = 0;                       // minimum height with fitHeight

  // Returns the size of the text, optionally broken into lines of at most the given width.
  vec2 preferredSize(float widest = TextLayout::kUnbroken);
  const TextLayout& layout();  // the text's lines for the current size of the rectangle
  // Returns where the cursor in front of a letter is shown, in the rectangle's space: at the left end of the letter,
  // halfway up its line.
  vec2 letterPlace(size_t index);
  Font& usedFont() const;

  void arrange() override;

protected:
  std::shared_ptr<const Texture> drawnTexture() const override { return usedFont().atlas(); }
  bool updateLook() override;
  void fill(CanvasVertices& vertices) override;
  mat4 drawnAt() const override;

private:
  const StyledText& styled();
  const TextLayout& layout(float widest);
  std::vector<vec2> lineStarts(const TextLayout& layout) const;
  void fillLine(CanvasVertices& vertices, const TextLayout& layout, const TextLayout::Line& line, vec2 start);

  // The values at the last update, to detect changes. If a value in `read_` has changed, the tags are parsed and the
  // lines are broken again; if one in `look_` has changed, the mesh is rebuilt.
  std::tuple<std::string, std::shared_ptr<Font>, float, bool, bool, bool, float> read_;
  std::tuple<Color, Rect, float, Alignment, bool, std::shared_ptr<Texture>> look_;
  StyledText styled_;
  bool layoutChanged_ = true;
  std::optional<TextLayout> unbroken_, broken_;
  float brokenAt_ = 0;
};

}  // namespace Ostra
