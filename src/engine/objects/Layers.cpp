/*
 * Maps layer names to numbers, with a table that the LayerNumbers service reads once from the
 * resources, in its constructor.
 */
#include "objects/Layers.h"

#include "reflection/Type.h"
#include "resources/Resources.h"
#include "values/OrderedMap.h"
#include "world/Log.h"

namespace Ostra {

namespace {

struct LayerNumbers {
  OrderedMap<std::string, int32_t> numbers;

  LayerNumbers() {
    const auto table = service<Resources>().read("Layers.json");
    // Without the resource the map stays empty, and each lookup gives 0.
    if (!table) return;
    ReadContext reading("Layers.json");
    TypeConverter<OrderedMap<std::string, int32_t>>::read(parseJson(*table, "Layers.json"), numbers, reading);
  }
};

}  // namespace

int32_t layerNamed(std::string_view name) {
  const int32_t* number = service<LayerNumbers>().numbers.find(name);
  // 31 is returned, while 32 and -1 are handled like an unknown name.
  if (number && *number >= 0 && *number < 32) return *number;
  Log::errorOnce("Unknown layer '{}'. Layers.json lists all layers.", name);
  return 0;
}

int32_t interfaceLayer() {
  const int32_t* number = service<LayerNumbers>().numbers.find("Interface");
  return number ? *number : 0;
}

}  // namespace Ostra
