#include "units/TextureBakerManager.h"

#include <algorithm>
#include <cstring>

#include "core/EventHelper.h"
#include "core/Persistent.h"
#include "core/Stopwatch.h"
#include "drawing/RectanglePacker.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr const char* kPicture = "_MainTex";
constexpr int kSmallest = 64, kLargest = 4096;

using Picture = std::shared_ptr<Texture>;

Picture pictureOf(const MeshRenderer& thing) {
  const auto& materials = thing.sharedMaterials;
  return materials.empty() || !materials.front() ? nullptr : materials.front()->get<Picture>(kPicture);
}

// Returns the positions of the textures in an atlas of this size. Expects the highest texture first. Empty: the
// textures don't fit.
std::vector<ivec2> arrange(const std::vector<Picture>& pictures, int size) {
  RectanglePacker packer(size);
  std::vector<ivec2> places;
  for (const Picture& picture : pictures) {
    const auto place = packer.take(picture->width(), picture->height());
    if (!place) return {};
    places.push_back(*place);
  }
  return places;
}

void copy(const Texture& from, Texture& to, ivec2 place) {
  std::vector<uint8_t>& bytes = to.edit();
  const size_t row = static_cast<size_t>(from.width()) * 4;
  for (int y = 0; y < from.height(); ++y)
    std::memcpy(&bytes[static_cast<size_t>((place.y + y) * to.width() + place.x) * 4],
        &from.bytes()[static_cast<size_t>(y) * row], row);
}

}  // namespace

std::vector<Ref<Object>> MeshTextureAtlas::texturedObjects(const Ref<Object>& thing) {
  std::vector<Ref<Object>> different;
  std::vector<Picture> pictures;
  if (thing)
    for (const Ref<MeshRenderer>& each : thing->componentsBelow<MeshRenderer>(Search::Active)) {
      const Picture picture = pictureOf(*each);
      if (!picture || std::ranges::find(pictures, picture) != pictures.end()) continue;
      pictures.push_back(picture);
      different.emplace_back(each->object());
    }
  return different;
}

// Combines the textures in one atlas. All other settings of the new material are taken from the first material.
Routine MeshTextureAtlas::CreateAtlases(std::vector<Ref<Object>> objsToMesh, Callback<> onSuccess) {
  std::vector<Picture> pictures;
  for (const Ref<Object>& each : objsToMesh) pictures.push_back(pictureOf(*each->component<MeshRenderer>()));
  resultMaterial_ = std::make_shared<Material>(*objsToMesh.at(0)->component<MeshRenderer>()->sharedMaterials.front());
  std::ranges::stable_sort(pictures, std::greater(), [](const Picture& each) { return each->height(); });

  int size = kSmallest;
  std::vector<ivec2> places = arrange(pictures, size);
  while (places.empty() && size < kLargest) places = arrange(pictures, size *= 2);
  if (places.empty())
    Log::error("{}: the textures don't fit into an atlas of {} pixels on each side", object().name, kLargest);

  const auto atlas = std::make_shared<Texture>(size, size);
  StopwatchItem budget(StopwatchUseType::HalfTheFrame, true);
  for (size_t i = 0; i < places.size(); ++i) {
    copy(*pictures[i], *atlas, places[i]);
    const vec2 from = vec2(places[i]) / static_cast<float>(size),
               extent = vec2(pictures[i]->width(), pictures[i]->height()) / static_cast<float>(size);
    areas_[pictures[i]->id()] = {from.x, from.y, extent.x, extent.y};
    if (!budget.CheckTimeOver()) continue;
    co_await nextFrame();
    budget.ResetAndStart();
  }
  resultMaterial_->set(kPicture, atlas);
  EventHelper::Do(onSuccess);
}

void MeshTextureAtlas::useAtlas(MeshRenderer& thing) {
  const Picture picture = pictureOf(thing);
  if (!thing.mesh || !picture || !areas_.contains(picture->id())) return;
  const std::shared_ptr<Mesh>& mesh = atlasMeshOf(*thing.mesh, picture->id());
  if (!mesh) return;
  thing.mesh = mesh;
  thing.sharedMaterials = {resultMaterial_};
}

const std::shared_ptr<Mesh>& MeshTextureAtlas::atlasMeshOf(const Mesh& mesh, uint64_t picture) {
  const auto [known, isNew] = meshes_.try_emplace({mesh.id(), picture});
  const auto isWithin = [](const Vertex& vertex) { return vertex.uv == glm::clamp(vertex.uv, 0.0f, 1.0f); };
  if (!isNew || !std::ranges::all_of(mesh.vertices, isWithin)) return known->second;
  const Rect& place = areas_.at(picture);
  const auto made = std::make_shared<Mesh>();
  made->indices = mesh.indices;
  made->vertices = mesh.vertices;
  for (Vertex& vertex : made->vertices)
    vertex.uv = vec2(place.x, place.y) + vertex.uv * vec2(place.width, place.height);
  return known->second = made;
}

TextureBakerManager& TextureBakerManager::Instance() {
  static Global<Ref<TextureBakerManager>> instance;
  return persistent(*instance, [] {
    const Ref<Object> made = makeObject("TextureBakerManager");
    keepAcrossScenes(*made);
    return made->add<TextureBakerManager>();
  });
}

void TextureBakerManager::GetFreeTextureBaker(
    const std::string& model, const std::vector<Ref<Object>>& needAdd, const OnFinished& onFinished) {
  if (const auto waiting = creating_.find(model); waiting != creating_.end()) {
    waiting->second.push_back(onFinished);
    return;
  }
  if (const auto known = finished_.find(model); known != finished_.end())
    return EventHelper::Do(onFinished, known->second);

  creating_[model] = {onFinished};
  const Ref<MeshTextureAtlas> baker = makeObject("TextureBaker_" + model, object())->add<MeshTextureAtlas>();
  baker->start(baker->CreateAtlases(needAdd, [this, model, baker] {
    finished_[model] = baker;
    const auto waiting = creating_.extract(model);
    for (const OnFinished& each : waiting.mapped()) EventHelper::Do(each, baker);
  }));
}

const MemberTable<MeshTextureAtlas> kMeshTextureAtlas = {};
const MemberTable<TextureBakerManager> kTextureBakerManager = {};

}  // namespace Ostra
