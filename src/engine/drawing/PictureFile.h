#pragma once

#include <string>
#include <string_view>

#include "drawing/Texture.h"

namespace Ostra {

// Reads and writes PNG and JPEG. `what` names the picture in errors.
std::shared_ptr<Texture> readPicture(std::string_view bytes, const std::string& what);
std::string writePng(const Texture& texture);
std::string writeJpeg(const Texture& texture, int quality);  // quality: up to 100; transparency is lost

}  // namespace Ostra
