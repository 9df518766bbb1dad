#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "resources/Asset.h"
#include "values/Geometry.h"

namespace Ostra {

// A picture in memory, row by row from the bottom left. It is uploaded to the graphics card when it is first drawn, and
// again after each change.
class Texture : public Asset {
public:
  Texture(int width, int height, Color fill = {0, 0, 0, 0});
  // A white picture with an alpha channel only, for letters.
  static std::shared_ptr<Texture> stencil(int width, int height);

  int width() const { return width_; }
  int height() const { return height_; }
  int bytesPerPixel() const { return bytesPerPixel_; }  // 4 (red, green, blue, alpha), or 1 for a stencil
  Color pixel(int x, int y) const;                      // outside the picture: the nearest pixel
  void setPixel(int x, int y, Color color);
  const std::vector<uint8_t>& bytes() const { return bytes_; }
  std::vector<uint8_t>& edit();  // returns all bytes for changing them

  uint64_t id() const { return id_; }            // never reused
  uint32_t version() const { return version_; }  // increases with each change

private:
  Texture(int width, int height, int bytesPerPixel);

  int width_, height_, bytesPerPixel_;
  std::vector<uint8_t> bytes_;
  uint64_t id_;
  uint32_t version_ = 0;
};

// A part of a texture that is drawn as a picture.
class Sprite : public Asset {
public:
  std::shared_ptr<Texture> texture;
  Rect rect;               // in pixels of the texture
  vec2 pivot{0.5f, 0.5f};  // as a fraction of the rectangle
  vec4 border{0};          // left, bottom, right, top: the border isn't stretched
  bool isHollow = false;   // only the border is drawn
  float pixelsPerUnit = 100;

  static std::shared_ptr<Sprite> of(std::shared_ptr<Texture> texture);  // the whole texture
};

}  // namespace Ostra
