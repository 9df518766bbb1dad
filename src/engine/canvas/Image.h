#pragma once

#include "canvas/Graphic.h"

namespace Ostra {

// Shows a sprite stretched to the rectangle. The sprite's border keeps its size, unless `fillAmount` is below 1.
// Without a sprite, shows a plain colour.
class Image : public Graphic {
public:
  enum class Fill { Horizontal, Vertical, Radial };  // Radial: clockwise from the top

  std::shared_ptr<Sprite> sprite;
  float fillAmount = 1;  // visible fraction of the image, 0 to 1
  Fill fillMethod = Fill::Horizontal;
  bool fillBackwards = false;  // true: fills from the right, from the top or anticlockwise

  vec2 nativeSize() const;
  void setNativeSize();

protected:
  std::shared_ptr<const Texture> drawnTexture() const override;
  bool updateLook() override;
  void fill(CanvasVertices& vertices) override;

private:
  std::tuple<Color, Rect, std::shared_ptr<Sprite>, float, Fill, bool> look_;
};

// Shows a texture, or a part of it.
class RawImage : public Graphic {
public:
  std::shared_ptr<Texture> texture;
  Rect uvRect{0, 0, 1, 1};

  void setNativeSize();

protected:
  std::shared_ptr<const Texture> drawnTexture() const override { return texture; }
  bool updateLook() override { return update(look_, {color, rect(), uvRect}); }
  void fill(CanvasVertices& vertices) override { addQuad(vertices, rect(), uvRect, color); }

private:
  std::tuple<Color, Rect, Rect> look_;
};

}  // namespace Ostra
