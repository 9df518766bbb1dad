#pragma once

#include <memory>
#include <string>

#include "drawing/Texture.h"
#include "values/OrderedMap.h"

namespace Ostra {

// Comes with a model, so that many copies can be drawn as one mesh: the pictures of its materials in one texture.
class TextureBakeResults : public Asset {
public:
  std::shared_ptr<Texture> texture;
  OrderedMap<std::string, Rect> places;  // in pixels, by the name of the picture
};

}  // namespace Ostra
