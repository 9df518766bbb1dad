#include "drawing/Material.h"

#include "drawing/Shader.h"
#include "reflection/Type.h"
#include "resources/Resources.h"
#include "values/Json.h"

namespace Ostra {

namespace {

// { "shader": "Default", "renderQueue": 2000, "properties": { "_Power": 2, "_Color": [1, 0, 0], "_MainTex": "Wall" } }
std::shared_ptr<Asset> readMaterial(const std::string& path, const std::string& bytes) {
  const Json data = parseJson(bytes, path);
  ReadContext reading(path);
  std::string shader = "Default";
  if (const Json* name = member(data, "shader")) TypeConverter<std::string>::read(*name, shader, reading);
  auto material = Shader::named(shader)->makeMaterial();
  material->shader = shader;
  if (const Json* queue = member(data, "renderQueue")) TypeConverter<int>::read(*queue, material->renderQueue, reading);

  const Json* properties = member(data, "properties");
  if (!properties || !properties->is_object()) return material;
  for (const auto& [key, value] : properties->get_object()) {
    const ReadContext::KeyScope step(reading, key);
    if (value.is_string()) {
      std::shared_ptr<Texture> texture;
      TypeConverter<std::shared_ptr<Texture>>::read(value, texture, reading);
      material->set(key, texture);
    } else if (value.is_array()) {
      Color color;
      TypeConverter<Color>::read(value, color, reading);
      material->set(key, color);
    } else {
      float number = 0;
      TypeConverter<float>::read(value, number, reading);
      material->set(key, number);
    }
  }
  return material;
}

}  // namespace

const AssetKindInfo kMaterials = AssetKindInfo::of<Material>({".material.json"}, readMaterial);

}  // namespace Ostra
