#pragma once

#include <filesystem>
#include <memory>
#include <unordered_map>

#include "drawing/RectanglePacker.h"
#include "drawing/Texture.h"

namespace Ostra {

// A typeface: how wide its letters are, and their pictures, drawn into one texture when they are first needed.
class Font : public Asset {
public:
  // Of "truetype/wqy/wqy-microhei.ttc", say, below the folders where the system and the package keep fonts. Without
  // that file, all letters are boxes.
  explicit Font(const std::string& file);
  Font(std::string name, std::string bytes);  // a font file already read
  ~Font() override;

  static std::shared_ptr<Font> standard();  // Chinese and Latin

  // In parts of the font size.
  float ascent() const { return ascent_; }    // from the baseline up
  float descent() const { return descent_; }  // from the baseline down
  float advance(char32_t letter);

  struct Look {
    int pixels = 0;  // the font size on the screen
    bool bold = false, italic = false;
  };
  struct Glyph {
    Rect place;  // in pixels from the pen's place on the baseline
    Rect uv;     // in the atlas
  };
  const Glyph& glyph(char32_t letter, Look look);

  // When it is full, a new one takes its place, and whoever drew with the old one asks for its glyphs again.
  const std::shared_ptr<Texture>& atlas() const { return atlas_; }

private:
  struct Face;
  struct Picture {
    int width = 0, height = 0, left = 0, top = 0;  // of the corner at the top left, from the pen
    std::vector<uint8_t> coverage;                 // from the top left, row by row
  };

  void open(const std::function<int(Face&)>& open);
  bool has(char32_t letter) const;
  Picture draw(char32_t letter, Look look) const;
  static Picture box(float advance, int pixels);
  ivec2 takePlace(int width, int height);

  std::unique_ptr<Face> face_;
  float ascent_ = 0.88f, descent_ = 0.12f;
  std::unordered_map<char32_t, float> advances_;
  std::unordered_map<uint64_t, Glyph> glyphs_;
  std::shared_ptr<Texture> atlas_;
  RectanglePacker places_;  // in it
};

}  // namespace Ostra
