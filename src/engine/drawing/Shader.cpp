#include "drawing/Shader.h"

#include "reflection/Type.h"
#include "resources/Resources.h"
#include "values/Json.h"

namespace Ostra {

namespace {

struct BuiltInShader {
  const char* name;
  bool lit = true;
  int queue = 2000;
  bool doubleSided = true;
  Shader::Blend blend = Shader::Blend::SeeThrough;
  const char* surface = "";
};

constexpr BuiltInShader kBuiltIn[] = {
    {.name = "Default", .doubleSided = false},
    {.name = "Cutout", .queue = 2450, .surface = "if (color.a < 0.5) discard;"},
    {.name = "DoubleSided"},
    {.name = "SeeThrough", .queue = 3000},
    {.name = "Unlit", .lit = false},
    {.name = "Plain", .lit = false, .queue = 3000},
    {.name = "Glow", .lit = false, .queue = 3000, .blend = Shader::Blend::Add},
};

using BuiltInShaders = OrderedMap<std::string, std::shared_ptr<const Shader>>;

BuiltInShaders makeBuiltIn() {
  BuiltInShaders shaders;
  for (const BuiltInShader& row : kBuiltIn) {
    auto shader = std::make_shared<Shader>();
    shader->name = row.name;
    shader->lit = row.lit;
    shader->queue = row.queue;
    shader->doubleSided = row.doubleSided;
    shader->blend = row.blend;
    shader->surface = row.surface;
    shaders[row.name] = shader;
  }
  return shaders;
}

void joinLines(Json& surface) {
  if (!surface.is_array()) return;
  std::string lines;
  for (const Json& line : surface.as_array()) lines += jsonText(line) + "\n";
  surface = lines;
}

std::shared_ptr<Asset> readShader(const std::string& path, const std::string& bytes) {
  auto shader = std::make_shared<Shader>();
  ReadContext reading(path);
  Json data = parseJson(bytes, path);
  if (data.is_object() && data.as_object().contains("surface")) joinLines(data.as_object()["surface"]);
  TypeConverter<Shader>::read(data, *shader, reading);
  return shader;
}

}  // namespace

std::shared_ptr<const Shader> Shader::named(const std::string& name) {
  static const BuiltInShaders builtIn = makeBuiltIn();
  if (const auto* found = builtIn.find(name)) return *found;
  if (auto loaded = loadResource<Shader>(name)) return loaded;
  return builtIn.at(std::string("Default"));
}

std::shared_ptr<Material> Shader::makeMaterial() const {
  auto material = std::make_shared<Material>();
  material->shader = name;
  material->renderQueue = queue;
  for (const auto& [property, value] : properties) material->set(property, value);
  return material;
}

const AssetKindInfo kShaders = AssetKindInfo::of<Shader>({".shader.json"}, readShader);

const EnumTable<Shader::Blend> kBlend = Members<Shader::Blend::SeeThrough, Shader::Blend::Add>{};

const MemberTable<Shader> kShader = Members<&Shader::lit, &Shader::queue, &Shader::doubleSided, &Shader::blend,
    &Shader::hidesItself, &Shader::isLamplight, &Shader::properties, &Shader::textures, &Shader::surface>{};

}  // namespace Ostra
