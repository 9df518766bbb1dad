#include "drawing/Model.h"

#include <tiny_gltf.h>

#include <cstring>
#include <glm/gtc/type_ptr.hpp>

#include "drawing/PictureFile.h"
#include "drawing/Renderer.h"
#include "drawing/Shader.h"
#include "objects/Objects.h"
#include "resources/Resources.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/World.h"

namespace Ostra {

namespace {

constexpr size_t kMostNumbers = 1 << 24;  // integers up to this limit are exact as floats
constexpr int kDeepest = 100;             // maximum depth of the node tree

// Converts right-handed to left-handed coordinates by mirroring the x axis.
vec3 turned(vec3 place) { return {-place.x, place.y, place.z}; }
quat turned(const quat& turn) { return {turn.w, turn.x, -turn.y, -turn.z}; }
mat4 turned(const mat4& matrix) {
  mat4 mirror(1);
  mirror[0][0] = -1;
  return mirror * matrix * mirror;
}

size_t sizeOf(const JsonObject& object, std::string_view name) {
  const Json* value = object.if_contains(name);
  if (!value) return 0;
  const int64_t* number = value->if_int64();
  if (!number || *number < 0) throw Error("'{}' must be a whole number, 0 or more", name);
  return static_cast<size_t>(*number);
}

// Checks what tinygltf doesn't check: that buffer views lie within their buffers, and that the data isn't nested too
// deeply.
void checkText(std::string_view text) {
  const Json data = parseJson(text, "the description");
  const auto rows = [&](std::string_view name) {
    const Json* list = member(data, name);
    return list && list->is_array() ? list->get_array() : JsonArray();
  };
  const JsonArray buffers = rows("buffers");
  for (const Json& view : rows("bufferViews")) {
    if (!view.is_object()) throw Error("a buffer view isn't an object");
    const size_t buffer = sizeOf(view.get_object(), "buffer");
    if (buffer >= buffers.size() || !buffers[buffer].is_object()) throw Error("there is no buffer {}", buffer);
    const size_t whole = sizeOf(buffers[buffer].get_object(), "byteLength");
    const size_t offset = sizeOf(view.get_object(), "byteOffset"), length = sizeOf(view.get_object(), "byteLength");
    if (offset > whole || length > whole - offset) throw Error("a buffer view exceeds its buffer");
  }
}

std::string_view textOf(const std::string& bytes) {
  constexpr size_t kHeader = 20;
  if (!bytes.starts_with("glTF")) return bytes;
  uint32_t length = 0;
  if (bytes.size() >= kHeader) std::memcpy(&length, &bytes[12], sizeof length);
  if (bytes.size() < kHeader || length > bytes.size() - kHeader) throw Error("the file is incomplete");
  return std::string_view(bytes).substr(kHeader, length);
}

// Keeps the picture encoded. readPicture() decodes it later, like pictures from other files.
bool keepPicture(
    tinygltf::Image* image, int, std::string*, std::string*, int, int, const unsigned char* bytes, int size, void*) {
  image->image.assign(bytes, bytes + size);
  return true;
}

tinygltf::Model readFile(const std::string& bytes) {
  checkText(textOf(bytes));
  tinygltf::TinyGLTF loader;
  loader.SetImageLoader(keepPicture, nullptr);
  loader.SetFsCallbacks(
      {[](const std::string&, void*) { return false; }, [](const std::string& path, void*) { return path; },
          [](std::vector<unsigned char>*, std::string* error, const std::string& path, void*) {
            *error = "it needs the file " + path;
            return false;
          },
          [](std::string*, const std::string&, const std::vector<unsigned char>&, void*) { return false; }, nullptr});

  tinygltf::Model file;
  std::string error, warning;
  const auto size = static_cast<unsigned>(bytes.size());
  const bool read =
      bytes.starts_with("glTF")
          ? loader.LoadBinaryFromMemory(&file, &error, &warning, reinterpret_cast<const uint8_t*>(bytes.data()), size)
          : loader.LoadASCIIFromString(&file, &error, &warning, bytes.data(), size, "");
  if (!read) throw Error("{}", error.empty() ? "it isn't a model" : error.substr(0, error.find('\n')));
  return file;
}

template <class T>
const T& at(const std::vector<T>& list, int index, const char* what) {
  if (index < 0 || static_cast<size_t>(index) >= list.size()) throw Error("there is no {} {}", what, index);
  return list[static_cast<size_t>(index)];
}

class ModelReader {
public:
  ModelReader(const tinygltf::Model& file, const std::string& path)
      : file_(file), path_(path.substr(0, path.rfind('.'))) {}

  std::shared_ptr<Model> read() {
    auto model = std::make_shared<Model>();
    model_ = model.get();
    Object& root = World::current().objects().makePrototype(path_.substr(path_.rfind('/') + 1), nullptr);
    model->tree = std::make_shared<Template>(root);
    model->tree->name = path_;

    nodes_.resize(file_.nodes.size());
    if (!file_.scenes.empty())
      for (const int node : at(file_.scenes, std::max(0, file_.defaultScene), "scene").nodes) addNode(node, root, 0);
    for (size_t i = 0; i < file_.nodes.size(); ++i)
      if (nodes_[i] && file_.nodes[i].mesh >= 0) addMeshes(file_.nodes[i], *nodes_[i]);
    for (const tinygltf::Animation& animation : file_.animations) addClip(animation);
    return model;
  }

private:
  // Returns the elements of an accessor. Each must have `width` numbers, of any type; the rest of its vec4 is 0.
  std::vector<vec4> rows(int accessorIndex, int width) {
    const std::vector<float> numbers = this->numbers(accessorIndex, width);
    std::vector<vec4> rows(numbers.size() / static_cast<size_t>(width), vec4(0));
    for (size_t i = 0; i < numbers.size(); ++i)
      rows[i / static_cast<size_t>(width)][static_cast<int>(i % static_cast<size_t>(width))] = numbers[i];
    return rows;
  }

  std::vector<float> numbers(int accessorIndex, int width) {
    const tinygltf::Accessor& accessor = at(file_.accessors, accessorIndex, "accessor");
    const tinygltf::BufferView& view = at(file_.bufferViews, accessor.bufferView, "buffer view");
    const std::vector<uint8_t>& buffer = at(file_.buffers, view.buffer, "buffer").data;
    const int size = tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(accessor.componentType));
    const int stride = accessor.ByteStride(view);
    if (accessor.sparse.isSparse) throw Error("sparse accessors aren't supported");
    if (size <= 0 || stride <= 0 || tinygltf::GetNumComponentsInType(static_cast<uint32_t>(accessor.type)) != width)
      throw Error("accessor {} must have {} numbers per element", accessorIndex, width);
    const size_t count = accessor.count, row = static_cast<size_t>(size) * static_cast<size_t>(width);
    const size_t step = static_cast<size_t>(stride);
    if (view.byteOffset > buffer.size() || view.byteLength > buffer.size() - view.byteOffset ||
        count > kMostNumbers / static_cast<size_t>(width) || accessor.byteOffset > view.byteLength ||
        (count > 0 && (count - 1) * step + row > view.byteLength - accessor.byteOffset))
      throw Error("accessor {} exceeds its buffer view", accessorIndex);

    std::vector<float> numbers;
    numbers.reserve(count * static_cast<size_t>(width));
    const uint8_t* from = buffer.data() + view.byteOffset + accessor.byteOffset;
    for (size_t i = 0; i < count; ++i)
      for (int k = 0; k < width; ++k)
        numbers.push_back(number(from + i * step + static_cast<size_t>(k * size), accessor));
    return numbers;
  }

  static float number(const uint8_t* from, const tinygltf::Accessor& accessor) {
    const auto as = [&]<class T>(T value) {
      std::memcpy(&value, from, sizeof value);
      const auto number = static_cast<float>(value);
      if constexpr (std::is_integral_v<T>)
        if (accessor.normalized) return std::max(number / static_cast<float>(std::numeric_limits<T>::max()), -1.0f);
      return number;
    };
    switch (accessor.componentType) {
      case TINYGLTF_COMPONENT_TYPE_BYTE: return as(int8_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return as(uint8_t());
      case TINYGLTF_COMPONENT_TYPE_SHORT: return as(int16_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return as(uint16_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return as(uint32_t());
      case TINYGLTF_COMPONENT_TYPE_FLOAT: return as(float());
      default: throw Error("the glTF component type {} isn't supported", accessor.componentType);
    }
  }

  void addNode(int index, Object& parent, int depth) {
    const tinygltf::Node& node = at(file_.nodes, index, "node");
    Object*& object = nodes_[static_cast<size_t>(index)];
    if (object || depth > kDeepest)
      throw Error("node {} has itself as parent, has several parents or is nested too deeply", index);
    object = &World::current().objects().makePrototype(freeName(parent, node.name, index), &parent);

    Transform& transform = object->transform;
    if (node.matrix.size() == 16) {
      const mat4 matrix = turned(mat4(glm::make_mat4(node.matrix.data())));
      const vec3 scale(glm::length(vec3(matrix[0])), glm::length(vec3(matrix[1])), glm::length(vec3(matrix[2])));
      const vec3 whole = glm::max(scale, vec3(1e-6f));
      transform.setLocalPosition(matrix[3]);
      transform.setLocalRotation(
          glm::quat_cast(glm::mat3(vec3(matrix[0]) / whole.x, vec3(matrix[1]) / whole.y, vec3(matrix[2]) / whole.z)));
      transform.setLocalScale(scale);
    } else {
      const auto& [place, turn, scale] = std::tie(node.translation, node.rotation, node.scale);
      if (place.size() == 3) transform.setLocalPosition(turned(vec3(place[0], place[1], place[2])));
      if (turn.size() == 4) transform.setLocalRotation(turned(quatOf(turn)));
      if (scale.size() == 3) transform.setLocalScale({scale[0], scale[1], scale[2]});
    }
    for (const int child : node.children) addNode(child, *nodes_[static_cast<size_t>(index)], depth + 1);
  }

  static quat quatOf(const std::vector<double>& turn) {
    return {static_cast<float>(turn[3]), static_cast<float>(turn[0]), static_cast<float>(turn[1]),
        static_cast<float>(turn[2])};
  }

  // Animations find objects by their paths, so names must be unique among siblings.
  static std::string freeName(const Object& parent, std::string name, int index) {
    if (name.empty()) name = fmt::format("Node {}", index);
    std::replace(name.begin(), name.end(), '/', '_');
    return parent.child(name) ? fmt::format("{} {}", name, index) : name;
  }

  // Adds a renderer for each part of the mesh with its own material. The first renderer is added to the node, the
  // others to new children.
  void addMeshes(const tinygltf::Node& node, Object& object) {
    const tinygltf::Mesh& mesh = at(file_.meshes, node.mesh, "mesh");
    for (size_t i = 0; i < mesh.primitives.size(); ++i) {
      const tinygltf::Primitive& primitive = mesh.primitives[i];
      Object& holder =
          i == 0 ? object : World::current().objects().makePrototype(fmt::format("Part {}", i + 1), &object);
      const Ref<MeshRenderer> renderer = node.skin >= 0 ? addSkinned(holder, node.skin) : holder.add<MeshRenderer>();
      renderer->mesh = meshOf(node.mesh, i, node.skin);
      if (primitive.material >= 0) renderer->sharedMaterials = {materialOf(primitive.material)};
    }
  }

  Ref<MeshRenderer> addSkinned(Object& holder, int skin) {
    const Ref<SkinnedMeshRenderer> renderer = holder.add<SkinnedMeshRenderer>();
    for (const int joint : at(file_.skins, skin, "skin").joints) {
      at(file_.nodes, joint, "node");
      renderer->bones.push_back(nodes_[static_cast<size_t>(joint)]);
    }
    return renderer;
  }

  std::shared_ptr<Mesh> meshOf(int index, size_t part, int skin) {
    const tinygltf::Mesh& file = at(file_.meshes, index, "mesh");
    std::shared_ptr<Mesh>& mesh = meshes_[{index, part, skin}];
    if (mesh) return mesh;
    mesh = readMesh(file.primitives[part]);
    if (skin >= 0) addInfluences(*mesh, file.primitives[part], at(file_.skins, skin, "skin"));
    const std::string name = part == 0 ? file.name : fmt::format("{} {}", file.name, part + 1);
    mesh->name = path_ + "#" + name;
    model_->meshes.insert(name, mesh);
    return mesh;
  }

  std::shared_ptr<Mesh> readMesh(const tinygltf::Primitive& primitive) {
    if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1) throw Error("only triangles can be drawn");
    const auto attribute = [&](const char* name) {
      const auto found = primitive.attributes.find(name);
      return found == primitive.attributes.end() ? -1 : found->second;
    };
    auto mesh = std::make_shared<Mesh>();
    for (const vec4& place : rows(attribute("POSITION"), 3)) mesh->vertices.push_back({turned(vec3(place))});
    const size_t count = mesh->vertices.size();

    const auto fill = [&](const char* name, int width, const auto& set) {
      if (attribute(name) < 0) return;
      const std::vector<vec4> rows = this->rows(attribute(name), width);
      if (rows.size() != count) throw Error("The mesh has {} values of {}, but {} vertices", rows.size(), name, count);
      for (size_t i = 0; i < count; ++i) set(mesh->vertices[i], rows[i]);
    };
    fill("NORMAL", 3, [](Vertex& vertex, vec4 row) { vertex.normal = turned(vec3(row)); });
    fill("TEXCOORD_0", 2, [](Vertex& vertex, vec4 row) { vertex.uv = {row.x, 1 - row.y}; });
    if (const int color = attribute("COLOR_0"); color >= 0) {
      const int width = at(file_.accessors, color, "accessor").type == TINYGLTF_TYPE_VEC3 ? 3 : 4;
      fill("COLOR_0", width,
          [&](Vertex& vertex, vec4 row) { vertex.color = {row.x, row.y, row.z, width == 3 ? 1 : row.w}; });
    }

    if (primitive.indices >= 0)
      for (const float index : numbers(primitive.indices, 1)) {
        if (!(index >= 0 && index < static_cast<float>(count))) throw Error("there is no vertex {}", index);
        mesh->indices.push_back(static_cast<uint32_t>(index));
      }
    else
      for (uint32_t i = 0; i < count; ++i) mesh->indices.push_back(i);
    if (mesh->indices.size() % 3)
      throw Error("the mesh has {} indices, which isn't a multiple of 3", mesh->indices.size());
    for (size_t i = 0; i < mesh->indices.size(); i += 3) std::swap(mesh->indices[i + 1], mesh->indices[i + 2]);
    if (attribute("NORMAL") < 0) addNormals(*mesh);
    return mesh;
  }

  static void addNormals(Mesh& mesh) {
    for (Vertex& vertex : mesh.vertices) vertex.normal = vec3(0);
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
      Vertex* corners[3];
      for (size_t k = 0; k < 3; ++k) corners[k] = &mesh.vertices[mesh.indices[i + k]];
      const vec3 normal =
          glm::cross(corners[1]->position - corners[0]->position, corners[2]->position - corners[0]->position);
      for (Vertex* corner : corners) corner->normal += normal;
    }
  }

  void addInfluences(Mesh& mesh, const tinygltf::Primitive& primitive, const tinygltf::Skin& skin) {
    if (!primitive.attributes.contains("JOINTS_0") || !primitive.attributes.contains("WEIGHTS_0")) return;
    const std::vector<vec4> joints = rows(primitive.attributes.at("JOINTS_0"), 4);
    const std::vector<vec4> weights = rows(primitive.attributes.at("WEIGHTS_0"), 4);
    if (joints.size() != mesh.vertices.size() || weights.size() != mesh.vertices.size())
      throw Error("some vertices have no bones");
    for (size_t i = 0; i < joints.size(); ++i) {
      BoneInfluence& influence = mesh.influences.emplace_back();
      const float sum = weights[i].x + weights[i].y + weights[i].z + weights[i].w;
      for (int k = 0; k < 4; ++k) {
        if (!(joints[i][k] >= 0 && joints[i][k] < static_cast<float>(skin.joints.size())))
          throw Error("there is no bone {}", joints[i][k]);
        influence.bones[k] = static_cast<uint16_t>(joints[i][k]);
        influence.weights[k] = sum > 0 ? weights[i][k] / sum : k == 0;
      }
    }
    mesh.bindings.assign(skin.joints.size(), mat4(1));
    if (skin.inverseBindMatrices < 0) return;
    const std::vector<float> numbers = this->numbers(skin.inverseBindMatrices, 16);
    if (numbers.size() != mesh.bindings.size() * 16) throw Error("some bones have no bind matrix");
    for (size_t i = 0; i < mesh.bindings.size(); ++i) mesh.bindings[i] = turned(glm::make_mat4(&numbers[i * 16]));
  }

  std::shared_ptr<Material> materialOf(int index) {
    const tinygltf::Material& file = at(file_.materials, index, "material");
    std::shared_ptr<Material>& material = materials_[index];
    if (material) return material;
    const char* shader = file.alphaMode == "BLEND"  ? "SeeThrough"
                         : file.alphaMode == "MASK" ? "Cutout"
                         : file.doubleSided         ? "DoubleSided"
                                                    : "Default";
    material = Shader::named(shader)->makeMaterial();
    material->name = path_ + "#" + file.name;
    const auto& surface = file.pbrMetallicRoughness;
    if (const auto& color = surface.baseColorFactor; color.size() == 4)
      material->set("_Color", Color{static_cast<float>(color[0]), static_cast<float>(color[1]),
                                  static_cast<float>(color[2]), static_cast<float>(color[3])});
    if (surface.baseColorTexture.index >= 0)
      material->set("_MainTex", pictureOf(at(file_.textures, surface.baseColorTexture.index, "texture").source));
    return material;
  }

  std::shared_ptr<Texture> pictureOf(int index) {
    const tinygltf::Image& file = at(file_.images, index, "picture");
    std::shared_ptr<Texture>& picture = pictures_[index];
    if (picture) return picture;
    const std::string name = path_ + "#" + file.name;
    picture = readPicture({reinterpret_cast<const char*>(file.image.data()), file.image.size()}, name);
    picture->name = name;
    return picture;
  }

  void addClip(const tinygltf::Animation& animation) {
    auto clip = std::make_shared<AnimationClip>();
    clip->loops = true;
    for (const tinygltf::AnimationChannel& channel : animation.channels) {
      const tinygltf::AnimationSampler& sampler = at(animation.samplers, channel.sampler, "sampler");
      at(file_.nodes, channel.target_node, "node");
      const Object* object = nodes_[static_cast<size_t>(channel.target_node)];
      const bool turns = channel.target_path == "rotation", moves = channel.target_path == "translation";
      if (!object || (!turns && !moves && channel.target_path != "scale")) continue;

      using Property = AnimationClip::Property;
      AnimationClip::Track track{pathOf(*object),
          turns   ? Property::Rotation
          : moves ? Property::Position
                  : Property::Scale,
          numbers(sampler.input, 1), rows(sampler.output, turns ? 4 : 3)};
      if (sampler.interpolation == "CUBICSPLINE") removeTangents(track);
      if (track.times.empty() || track.times.size() != track.values.size() ||
          !std::is_sorted(track.times.begin(), track.times.end()))
        throw Error(
            "in the animation '{}' the times don't match the values or aren't in ascending order", animation.name);
      for (vec4& value : track.values) {
        if (moves) value = vec4(turned(vec3(value)), 0);
        if (turns) value = {value.x, -value.y, -value.z, value.w};
      }
      clip->length = std::max(clip->length, track.times.back());
      clip->tracks.push_back(std::move(track));
    }
    const std::string name = animation.name.empty() ? fmt::format("{}", model_->clips.size() + 1) : animation.name;
    clip->name = path_ + "#" + name;
    model_->clips.insert(name, clip);
  }

  // Cubic tracks have a tangent before and after each value. Removes the tangents.
  static void removeTangents(AnimationClip::Track& track) {
    if (track.values.size() != track.times.size() * 3) return;
    for (size_t i = 0; i < track.times.size(); ++i) track.values[i] = track.values[i * 3 + 1];
    track.values.resize(track.times.size());
  }

  // Returns the path below the root.
  static std::string pathOf(const Object& object) {
    const Ref<Object> parent = object.parent();
    return parent->parent() ? pathOf(*parent) + "/" + object.name : object.name;
  }

  const tinygltf::Model& file_;
  std::string path_;
  Model* model_ = nullptr;
  std::vector<Object*> nodes_;  // by their index in the file; null for nodes outside the scene
  std::map<std::tuple<int, size_t, int>, std::shared_ptr<Mesh>> meshes_;  // by mesh, part and skin
  std::map<int, std::shared_ptr<Material>> materials_;
  std::map<int, std::shared_ptr<Texture>> pictures_;
};

std::shared_ptr<Asset> readModel(const std::string& path, const std::string& bytes) {
  try {
    return ModelReader(readFile(bytes), path).read();
  } catch (const std::exception& error) {
    throw Error("Reading the model {}: {}", path, error.what());
  }
}

}  // namespace

std::shared_ptr<Asset> Model::part(const std::type_info& kind, const std::string& name) {
  if (kind == typeid(Template) && name.empty()) return tree;
  if (kind == typeid(Mesh)) {
    if (name.empty() && !meshes.empty()) return meshes.begin()->second;
    if (const auto* mesh = meshes.find(name)) return *mesh;
  }
  if (kind == typeid(AnimationClip))
    if (const auto* clip = clips.find(name)) return *clip;
  return nullptr;
}

const AssetKindInfo kModels = AssetKindInfo::of<Model>({".glb", ".gltf"}, readModel);

}  // namespace Ostra
