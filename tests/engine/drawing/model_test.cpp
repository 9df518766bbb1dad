#include "drawing/Model.h"

#include "WorldTest.h"
#include "drawing/Renderer.h"
#include "resources/Archive.h"

namespace Ostra {
namespace {

// A flag on a pole of two bones. The upper bone moves one triangle, and an animation raises this bone by 2.
constexpr std::string_view kFlag = R"({
  "asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0, 2]}],
  "nodes": [{"name": "Pole", "translation": [1, 0, 0], "children": [1]}, {"name": "Top", "translation": [0, 3, 0]},
            {"name": "Cloth", "mesh": 0, "skin": 0}],
  "meshes": [{"name": "Cloth", "primitives": [{"attributes": {"POSITION": 0, "NORMAL": 1, "JOINTS_0": 2, "WEIGHTS_0": 3},
              "indices": 4, "material": 0}]}],
  "materials": [{"name": "Silk", "pbrMetallicRoughness": {"baseColorFactor": [1, 0.5, 0, 1]}}],
  "skins": [{"joints": [0, 1]}],
  "animations": [{"name": "Rise", "channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}}],
                  "samplers": [{"input": 5, "output": 6}]}],
  "accessors": [
    {"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0, 0, 0], "max": [1, 1, 0]},
    {"bufferView": 1, "componentType": 5126, "count": 3, "type": "VEC3"},
    {"bufferView": 2, "componentType": 5121, "count": 3, "type": "VEC4"},
    {"bufferView": 3, "componentType": 5126, "count": 3, "type": "VEC4"},
    {"bufferView": 4, "componentType": 5123, "count": 3, "type": "SCALAR"},
    {"bufferView": 5, "componentType": 5126, "count": 2, "type": "SCALAR", "min": [0], "max": [1]},
    {"bufferView": 6, "componentType": 5126, "count": 2, "type": "VEC3"}],
  "bufferViews": [
    {"buffer": 0, "byteOffset": 0, "byteLength": 36}, {"buffer": 0, "byteOffset": 36, "byteLength": 36},
    {"buffer": 0, "byteOffset": 72, "byteLength": 12}, {"buffer": 0, "byteOffset": 84, "byteLength": 48},
    {"buffer": 0, "byteOffset": 132, "byteLength": 6}, {"buffer": 0, "byteOffset": 140, "byteLength": 8},
    {"buffer": 0, "byteOffset": 148, "byteLength": 24}, {"buffer": 0, "byteOffset": 172, "byteLength": 6}],
  "buffers": [{"byteLength": 180}]})";

template <class T>
void append(std::string& bytes, std::initializer_list<T> values) {
  for (const T value : values) bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

std::string flagFile(std::string text) {
  std::string data;
  append<float>(data, {0, 0, 0, 1, 0, 0, 0, 1, 0});  // counter-clockwise as seen from +z
  append<float>(data, {0, 0, 1, 0, 0, 1, 0, 0, 1});
  append<uint8_t>(data, {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0});
  append<float>(data, {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0});
  append<uint16_t>(data, {0, 1, 2, 0});
  append<float>(data, {0, 1});
  append<float>(data, {0, 3, 0, 0, 5, 0});
  append<int16_t>(data, {0, -1, 2, 0});
  while (text.size() % 4) text += ' ';
  std::string file = "glTF";
  append<uint32_t>(
      file, {2, static_cast<uint32_t>(28 + text.size() + data.size()), static_cast<uint32_t>(text.size()), 0x4E4F534A});
  file += text;
  append<uint32_t>(file, {static_cast<uint32_t>(data.size()), 0x004E4942});
  return file + data;
}

std::string with(std::string_view from, std::string_view to) {
  std::string text(kFlag);
  return text.replace(text.find(from), from.size(), to);
}

class ModelTest : public WorldTest {
protected:
  std::shared_ptr<Archive> archiveOf(const std::string& file) {
    return Archive::of(Archive::write({{"Flag.glb", file}}), "models");
  }
};

TEST_F(ModelTest, ModelBecomesATemplateWithSkinnedMeshes) {
  const auto archive = archiveOf(flagFile(std::string(kFlag)));
  const Ref<Object> flag = instantiate(*archive->load<Template>("Flag"));
  EXPECT_EQ(flag->child("Pole")->transform.localPosition(), vec3(-1, 0, 0));

  const Ref<SkinnedMeshRenderer> cloth = flag->child("Cloth")->component<SkinnedMeshRenderer>();
  EXPECT_EQ(cloth->material()->get<Color>("_Color"), (Color{1, 0.5f, 0, 1}));
  const auto corner = [&](size_t index) {
    std::vector<DrawItem> items;
    cloth->collect(items);
    return vec3(items.at(0).matrix * vec4(items.at(0).mesh->vertices.at(index).position, 1));
  };
  EXPECT_EQ(corner(0), vec3(-1, 3, 0));
  flag->child("Pole/Top")->transform.setLocalPosition({0, 5, 0});
  EXPECT_EQ(corner(1), vec3(-2, 5, 0));

  // Triangles are clockwise, seen from the side to which their normal points.
  const Mesh& mesh = *archive->load<Mesh>("Flag#Cloth");
  const auto place = [&](size_t i) { return mesh.vertices[mesh.indices[i]].position; };
  EXPECT_GT(glm::dot(glm::cross(place(1) - place(0), place(2) - place(0)), mesh.vertices[0].normal), 0);
}

TEST_F(ModelTest, AnimationsAreFoundByName) {
  const auto clip = archiveOf(flagFile(std::string(kFlag)))->load<AnimationClip>("Flag#Rise");
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->length, 1);
  EXPECT_EQ(clip->tracks.at(0).path, "Pole/Top");
  EXPECT_EQ(clip->tracks.at(0).at(0.5f), vec4(0, 4, 0, 0));
}

TEST_F(ModelTest, DamagedModelIsRefusedWithNameAndReason) {
  const std::string whole = flagFile(std::string(kFlag));
  const struct {
    std::string file;
    const char* reason;
  } cases[] = {
      {whole.substr(0, 400), "incomplete"},
      {flagFile(with(R"("byteOffset": 148, "byteLength": 24)", R"("byteOffset": 148, "byteLength": 99)")),
          "exceeds its buffer"},
      {flagFile(with(R"("componentType": 5123, "count": 3)", R"("componentType": 5123, "count": 3000000000)")),
          "exceeds its buffer view"},
      {flagFile(with(R"("bufferView": 4, "componentType": 5123)", R"("bufferView": 3, "componentType": 5123)")),
          "no vertex"},
      {flagFile(with(R"("bufferView": 4, "componentType": 5123)", R"("bufferView": 7, "componentType": 5122)")),
          "no vertex -1"},
      {flagFile(with(R"("children": [1])", R"("children": [0])")), "has itself"},
      {flagFile(with(R"("joints": [0, 1])", R"("joints": [0, 9])")), "no node 9"},
      {flagFile(with(R"("joints": [0, 1])", R"("joints": [0])")), "no bone 1"},
      {flagFile(
           with(R"("buffers": [{"byteLength": 180}])", R"("buffers": [{"byteLength": 180, "uri": "/etc/passwd"}])")),
          "Flag.glb"},
      {"nonsense", "Flag.glb"},
  };
  for (const auto& [file, reason] : cases) {
    restart();
    log.clear();
    EXPECT_EQ(archiveOf(file)->load<Template>("Flag"), nullptr) << reason;
    ASSERT_EQ(log.faults().size(), 1) << reason;
    EXPECT_THAT(
        log.faults()[0], testing::AllOf(testing::HasSubstr("Reading the model Flag.glb"), testing::HasSubstr(reason)));
  }
  log.clear();
}

}  // namespace
}  // namespace Ostra
