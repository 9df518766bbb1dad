#pragma once

#include <memory>
#include <string>
#include <variant>

#include "drawing/Texture.h"
#include "resources/Asset.h"
#include "values/OrderedMap.h"

namespace Ostra {

// How a surface is drawn. A material consists of the name of a shader and the values of the shader's properties, such
// as "_Color", "_MainTex" and "_MinX".
class Material : public Asset {
public:
  using Property = std::variant<float, vec4, Color, std::shared_ptr<Texture>>;

  std::string shader = "Default";
  OrderedMap<std::string, Property> properties;
  int renderQueue = 2000;  // below 2500: opaque; from 2500 on: transparent, and lower queues are drawn first

  bool isSeeThrough() const { return renderQueue >= 2500; }
  bool has(const std::string& property) const { return properties.contains(property); }
  template <class T>
  T get(const std::string& property, T fallback = {}) const {
    const Property* held = properties.find(property);
    const T* value = held ? std::get_if<T>(held) : nullptr;
    return value ? *value : fallback;
  }
  void set(const std::string& property, Property value) { properties[property] = std::move(value); }
};

}  // namespace Ostra
