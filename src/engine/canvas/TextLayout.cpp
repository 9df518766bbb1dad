#include "canvas/TextLayout.h"

#include <charconv>

#include "canvas/Unicode.h"

namespace Ostra {

namespace {

struct NamedColor {
  std::string_view name;
  Color32 color;
};
const NamedColor kColors[] = {
    {"black", {0, 0, 0}},
    {"blue", {0, 0, 255}},
    {"brown", {165, 42, 42}},
    {"cyan", {0, 255, 255}},
    {"gray", {128, 128, 128}},
    {"green", {0, 128, 0}},
    {"grey", {128, 128, 128}},
    {"lime", {0, 255, 0}},
    {"magenta", {255, 0, 255}},
    {"orange", {255, 165, 0}},
    {"purple", {128, 0, 128}},
    {"red", {255, 0, 0}},
    {"white", {255, 255, 255}},
    {"yellow", {255, 255, 0}},
};

// Parses #RGB, #RRGGBB, #RRGGBBAA or a colour name.
std::optional<Color> colorNamed(std::string_view name) {
  for (const NamedColor& known : kColors)
    if (known.name == name) return known.color;
  if (!name.starts_with('#')) return std::nullopt;
  name.remove_prefix(1);
  uint32_t bits = 0;
  const auto read = std::from_chars(name.data(), name.data() + name.size(), bits, 16);
  if (read.ec != std::errc() || read.ptr != name.data() + name.size()) return std::nullopt;
  const auto part = [&](int shift) { return static_cast<int>(bits >> shift & 0xFF); };
  const auto digit = [&](int shift) { return static_cast<int>(bits >> shift & 0xF) * 17; };
  switch (name.size()) {
    case 3: return Color32(digit(8), digit(4), digit(0));
    case 6: return Color32(part(16), part(8), part(0));
    case 8: return Color32(part(24), part(16), part(8), part(0));
    default: return std::nullopt;
  }
}

std::optional<float> sizeNamed(std::string_view text) {
  float size = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), size);
  if (read.ec != std::errc() || read.ptr != text.data() + text.size() || !(size > 0) || size > 1000)
    return std::nullopt;
  return size;
}

// The open tags at a position of the text, in the order in which they were opened. They may be closed in any order.
class OpenTags {
public:
  explicit OpenTags(const TextStyle& plain) : plain_(plain) {}

  TextStyle style() const {
    TextStyle style = plain_;
    for (const Tag& tag : open_) {
      style.bold = style.bold || tag.name == "b";
      style.italic = style.italic || tag.name == "i";
      if (tag.color) style.color = tag.color;
      if (tag.size) style.size = *tag.size;
    }
    return style;
  }

  // Reads the text between "<" and ">". Returns false if it isn't a tag, e.g. if it closes a tag that isn't open.
  bool read(std::string_view text) {
    if (text.starts_with('/')) return end(text.substr(1));
    const size_t equals = text.find('=');
    std::string_view value = equals == std::string_view::npos ? "" : text.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    Tag tag{std::string(text.substr(0, equals)), {}, {}};
    if (tag.name == "color") tag.color = colorNamed(value);
    if (tag.name == "size") tag.size = sizeNamed(value);
    if (!tag.color && !tag.size && text != "b" && text != "i") return false;
    open_.push_back(std::move(tag));
    return true;
  }

private:
  struct Tag {
    std::string name;
    std::optional<Color> color;
    std::optional<float> size;
  };

  bool end(std::string_view name) {
    const auto last = std::find_if(open_.rbegin(), open_.rend(), [&](const Tag& tag) { return tag.name == name; });
    if (last == open_.rend()) return false;
    open_.erase(std::next(last).base());
    return true;
  }

  TextStyle plain_;
  std::vector<Tag> open_;
};

}  // namespace

StyledText::StyledText(std::string_view text, const TextStyle& style, bool hasMarkup) : styles{style} {
  const auto add = [&](std::string_view part) {
    for (const char32_t letter : toCodePoints(part))
      letters.push_back({letter, static_cast<uint32_t>(styles.size() - 1)});
  };
  letters.reserve(text.size());
  OpenTags tags(style);
  while (hasMarkup) {
    const size_t begin = text.find('<');
    const size_t end = begin == std::string_view::npos ? begin : text.find('>', begin);
    if (end == std::string_view::npos) break;
    add(text.substr(0, begin));
    std::string tag(text.substr(begin + 1, end - begin - 1));
    std::transform(tag.begin(), tag.end(), tag.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
    if (tags.read(tag)) {
      if (!(styles.back() == tags.style())) styles.push_back(tags.style());
      text.remove_prefix(end + 1);
    } else {
      add("<");  // no tag starts here, so "<" is shown as text
      text.remove_prefix(begin + 1);
    }
  }
  add(text);
}

TextLayout::TextLayout(const StyledText& text, Font& font, float lineSpacing, float widest) {
  const std::vector<StyledText::Letter>& letters = text.letters;
  advances.reserve(letters.size());
  for (const auto& letter : letters) advances.push_back(font.advance(letter.code) * text.styles[letter.style].size);

  const float lineHeight = font.ascent() + font.descent();
  const auto sizeAt = [&](size_t i) {
    return i < letters.size() ? text.styles[letters[i].style].size : text.styles.back().size;
  };
  const auto endLine = [&](size_t begin, size_t end) {
    Line line{begin, end, 0, 0, 0};
    float size = begin == end ? sizeAt(end) : 0;  // an empty line has the height of its line break
    for (size_t i = begin; i < end; ++i) {
      line.width += advances[i];
      size = std::max(size, sizeAt(i));
    }
    line.ascent = size * font.ascent();
    line.height = size * lineHeight * lineSpacing;
    width = std::max(width, line.width);
    height += line.height;
    lines.push_back(line);
  };

  // Tolerance for rounding: a width that preferredSize() returned must be enough for the same text.
  const float limit = widest + 0.01f;
  size_t begin = 0, lastBreak = 0;
  float used = 0;
  for (size_t i = 0; i < letters.size(); ++i) {
    if (letters[i].code == U'\n') {
      endLine(begin, i);
      begin = lastBreak = i + 1;
      used = 0;
      continue;
    }
    if (i > begin && mayBreakBetween(letters[i - 1].code, letters[i].code)) lastBreak = i;
    used += advances[i];
    if (used <= limit || letters[i].code == U' ' || i == begin) continue;
    const size_t next = lastBreak > begin ? lastBreak : i;  // a word that is wider than the line is split
    size_t end = next;
    while (end > begin && letters[end - 1].code == U' ') --end;
    endLine(begin, end);
    begin = lastBreak = next;
    used = 0;
    for (size_t j = begin; j <= i; ++j) used += advances[j];
  }
  endLine(begin, letters.size());
}

}  // namespace Ostra
