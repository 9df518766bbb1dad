#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "canvas/Font.h"

namespace Ostra {

struct TextStyle {
  float size = 14;
  std::optional<Color> color;  // none: the colour of the whole text
  bool bold = false, italic = false;
  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text with parsed tags for colour, size, bold and italic. The tags are <color=#FF0000>, <color=red>, <size=30>, <b>
// and <i>, each closed by </color> and so on. Unknown tags are shown as text.
struct StyledText {
  struct Letter {
    char32_t code;
    uint32_t style;  // index in the list of styles
  };
  std::vector<Letter> letters;
  std::vector<TextStyle> styles;

  StyledText() = default;
  StyledText(std::string_view text, const TextStyle& style, bool hasMarkup);
};

// The positions of a text's letters, in canvas units.
struct TextLayout {
  struct Line {
    size_t begin = 0, end = 0;  // letter indices, without spaces at the end of a wrapped line
    float width = 0;
    // Height above the baseline, and height of the whole line; the largest letter determines both.
    float ascent = 0, height = 0;
  };
  std::vector<Line> lines;
  std::vector<float> advances;  // for each letter: the distance to the next letter
  float width = 0, height = 0;

  static constexpr float kUnbroken = std::numeric_limits<float>::infinity();
  TextLayout() = default;
  TextLayout(const StyledText& text, Font& font, float lineSpacing, float widest = kUnbroken);
};

}  // namespace Ostra
