#pragma once

#include <cstdint>
#include <string_view>

namespace Ostra {

// Returns the number of a layer. The resource "Layers.json" lists names and numbers. If the name is unknown, logs that
// and returns 0, the layer Default.
int32_t layerNamed(std::string_view name);
int32_t interfaceLayer();  // "Interface": the default layer of templates for screens and widgets

}  // namespace Ostra
