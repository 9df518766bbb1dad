#pragma once

#include <string>
#include <string_view>

#include "drawing/Texture.h"

namespace Ostra {

// PNG and JPEG. `what` names the picture in errors.
std::shared_ptr<Texture> readPicture(std::string_view bytes, const std::string& what);
std::string writePng(const Texture& texture);
std::string writeJpeg(const Texture& texture, int quality);  // up to 100; nothing is see-through

}  // namespace Ostra
