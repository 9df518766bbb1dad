#pragma once

#include <filesystem>
#include <memory>
#include <unordered_map>

#include "drawing/RectanglePacker.h"
#include "drawing/Texture.h"

namespace Ostra {

// A typeface with the metrics of its letters. Their pictures are drawn into a shared texture at the first use.
class Font : public Asset {
public:
  // `file` is relative to the font folders of the system and the package, e.g. "truetype/wqy/wqy-microhei.ttc". If the
  // file is missing, all letters are boxes.
  explicit Font(const std::string& file);
  Font(std::string name, std::string bytes);  // `bytes` is the content of a font file
  ~Font() override;

  static std::shared_ptr<Font> standard();  // has Chinese and Latin letters

  bool lacks(char32_t letter) const;  // true: the letter is shown as a box, although the font file exists

  // The next three functions return fractions of the font size.
  float ascent() const { return ascent_; }    // from the baseline upwards
  float descent() const { return descent_; }  // from the baseline downwards
  float advance(char32_t letter);

  struct GlyphStyle {
    int pixels = 0;  // font size on the screen
    bool bold = false, italic = false;
  };
  struct Glyph {
    Rect place;  // in pixels, relative to the pen position on the baseline
    Rect uv;     // position of the glyph in the atlas
  };
  const Glyph& glyph(char32_t letter, GlyphStyle style);

  // The texture that contains the glyphs. If it is full, a new texture replaces it, and texts that used the old one
  // request their glyphs again.
  const std::shared_ptr<Texture>& atlas() const { return atlas_; }

private:
  struct Face;
  struct GlyphPicture {
    int width = 0, height = 0, left = 0, top = 0;  // left and top: offset of the top left corner from the pen position
    std::vector<uint8_t> coverage;                 // one byte per pixel, row by row from the top left
  };

  void open(const std::function<int(Face&)>& open);
  bool has(char32_t letter) const;
  GlyphPicture draw(char32_t letter, GlyphStyle style) const;
  static GlyphPicture box(float advance, int pixels);
  ivec2 takePlace(int width, int height);

  std::unique_ptr<Face> face_;
  float ascent_ = 0.88f, descent_ = 0.12f;
  std::unordered_map<char32_t, float> advances_;
  std::unordered_map<uint64_t, Glyph> glyphs_;
  std::shared_ptr<Texture> atlas_;
  RectanglePacker places_;  // free space in the atlas
};

}  // namespace Ostra
