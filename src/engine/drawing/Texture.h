#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "resources/Asset.h"
#include "values/Geometry.h"

namespace Ostra {

// A picture in memory, from the bottom left row by row. The card gets it when it is first drawn, and again after it
// changed.
class Texture : public Asset {
public:
  Texture(int width, int height, Color fill = {0, 0, 0, 0});
  static std::shared_ptr<Texture> stencil(int width, int height);  // white, as far as it isn't see-through: letters

  int width() const { return width_; }
  int height() const { return height_; }
  int bytesAPixel() const { return bytesAPixel_; }  // red, green, blue, alpha; of a stencil only alpha
  Color pixel(int x, int y) const;                  // outside: the nearest one
  void setPixel(int x, int y, Color color);
  const std::vector<uint8_t>& bytes() const { return bytes_; }
  std::vector<uint8_t>& edit();  // the whole picture, to be changed in place

  uint64_t id() const { return id_; }            // never used twice
  uint32_t version() const { return version_; }  // grows with each change

private:
  Texture(int width, int height, int bytesAPixel);

  int width_, height_, bytesAPixel_;
  std::vector<uint8_t> bytes_;
  uint64_t id_;
  uint32_t version_ = 0;
};

// A part of a texture that is drawn as a picture.
class Sprite : public Asset {
public:
  std::shared_ptr<Texture> texture;
  Rect rect;               // in pixels of the texture
  vec2 pivot{0.5f, 0.5f};  // as a part of the rectangle
  vec4 border{0};          // left, bottom, right, top: these keep their size when the sprite is stretched
  bool isHollow = false;   // only its border is drawn: within it, nothing is to be seen
  float pixelsPerUnit = 100;

  static std::shared_ptr<Sprite> of(std::shared_ptr<Texture> texture);  // the whole of it
};

}  // namespace Ostra
