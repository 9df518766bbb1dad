#pragma once

#include <cstdint>
#include <string_view>

namespace Ostra {

// The layers that objects lie on have names too: the resource "Layers.json" is the table of them, name and number. An
// unknown name is logged and counts as Default, 0.
int32_t layerNamed(std::string_view name);
int32_t interfaceLayer();  // "Interface": where templates of screens and widgets lie unless they say otherwise

}  // namespace Ostra
