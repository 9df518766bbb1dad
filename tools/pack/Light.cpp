// content/GameAssets/MapPrefab/NAME.template.json -> the same file, with light maps for its ground
//
//   "PrefabLightmapData": {"m_RendererInfo": [{"renderer": "Terraces"}, {"renderer": "Land"}]}
//
// The file or its base template lists the parts of the ground. Each variant of a map, such as Map2Snow, has light maps
// of its own. For each texel of the ground, packing computes how much of the sky is hidden by the objects around it
// (ambient occlusion): the ground is darker at walls, in corners, and below trees and eaves. Objects that disappear
// when the player builds there don't count.
//
// The light maps also contain what would be slow to compute in each frame: the spots of meadows, and, on ground with
// "receivesShadow": false, the shadows of the noon sun. Indoors it is always noon.

#include <algorithm>
#include <bit>
#include <glm/gtc/constants.hpp>
#include <limits>
#include <utility>

#include "Packing.h"
#include "drawing/GraphicsCard.h"
#include "drawing/PictureFile.h"
#include "drawing/Shader.h"
#include "ground/PrefabLightmapData.h"
#include "ground/SceneryProps.h"
#include "objects/Template.h"
#include "resources/Resources.h"
#include "scenes/Daylight.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Files.h"

using namespace Ostra;

namespace {

constexpr float kTexelsPerUnit = 7.5f;        // texels of the light map per cell of the map
constexpr int kMostTexels = 1024;             // maximum width of the light map in texels
constexpr float kMargin = 5;                  // cells around all objects, in which the light map fades out
constexpr int kDirections = 24;               // directions in which the sky is checked
constexpr float kFarthest = 9;                // distance in cells up to which objects hide the sky
constexpr float kLies = 0.02f;                // objects up to this height count as flat
constexpr float kStands = 0.2f;               // lower gaps below objects, and lower steps of the ground, are ignored
constexpr float kEdge = 0.5f;                 // neighbouring texels that differ more in height are an edge of a terrace
constexpr vec3 kDarkest{0.3f, 0.34f, 0.42f};  // light where no sky is visible
constexpr int kQuality = 88;                  // quality of the JPEG files, 1 to 100
constexpr float kNone = std::numeric_limits<float>::max();
constexpr const char *kMaps = "GameAssets/MapPrefab/", *kField = "PrefabLightmapData", *kSpots = "_Spots";

struct PlacedMesh {
  const MeshRenderer* shown;
  mat4 place;  // transform from the mesh to the map
};

// The light and dark spots of a meadow, as bright as in the shader "Materials/Land" with its properties.
class MeadowBrightness {
public:
  explicit MeadowBrightness(const MeshRenderer& ground) {
    const auto& materials = ground.sharedMaterials;
    if (materials.empty() || !materials[0]) return;
    shader_ = Shader::named(materials[0]->shader);
    if (const auto* found = shader_->textures.find(kSpots)) picture_ = *found;
  }
  explicit operator bool() const { return picture_ != nullptr; }
  float at(vec2 place) const {
    return number("_Spotless") + number("_WideDepth") * pixel(place / number("_Wide")) +
           number("_SmallDepth") * pixel(vec2(place.y, place.x) / number("_Small"));
  }

private:
  float number(const char* name) const { return shader_->properties.at(name); }
  float pixel(vec2 uv) const {
    const vec2 at = glm::fract(uv) * vec2(picture_->width(), picture_->height());
    return picture_->pixel(toInt(at.x), toInt(at.y)).r;
  }
  std::shared_ptr<const Shader> shader_;
  std::shared_ptr<Texture> picture_;
};

// The sun of the city at noon.
class NoonSun {
public:
  NoonSun() {
    const auto file = loadResource<Template>("City/Sun");
    if (!file) throw Error("the resource City/Sun is missing");
    for (const Daylight::Light& light : file->root().component<Daylight>()->lights)
      if (light.hour <= 12) light_ = light;
    shadows_ = file->root().component<Sun>()->shadows;
  }
  // Returns the direction to the sun, turned by `aside`: pitch and yaw in degrees.
  vec3 direction(vec2 aside) const { return rotationFromAngles(light_.angles + vec3(aside, 0)) * vec3(0, 0, -1); }

  // Returns the light on flat ground, as a fraction of the full light. `open`: visible fraction of the sky; `shade`:
  // hidden fraction of the sun.
  vec3 light(float open, float shade) const {
    const vec3 sky = rgb(light_.sky), sun = rgb(light_.color) * direction(vec2(0)).y;
    return (glm::mix(kDarkest, vec3(1), open) * sky + sun * (1 - shadows_ * shade)) / (sky + sun);
  }

private:
  static vec3 rgb(const Color& color) { return {color.r, color.g, color.b}; }
  Daylight::Light light_;
  float shadows_ = 0;
};

// The light map for the ground of a map, seen from above.
class LightMap {
public:
  LightMap(const std::vector<PlacedMesh>& ground, const std::vector<PlacedMesh>& things) {
    measure(things);
    for (const PlacedMesh& part : ground) {
      spots_.emplace_back(*part.shown);
      hasShadows_.push_back(part.shown->receivesShadow);
      eachTexel(part, false, [&](Texel& texel, float height) {
        if (height >= texel.ground) texel.ground = height, texel.part = spots_.size() - 1;
      });
    }
    for (const PlacedMesh& part : things)
      eachTexel(part, true, [](Texel& texel, float height) {
        texel.from = std::min(texel.from, height);
        texel.to = std::max(texel.to, height);
      });
    computeVisibleSky();
    fillBelowThings();
  }

  // Returns how x and z of the map are converted to texture coordinates of the light map. x, y: scale; z, w: offset.
  vec4 place() const { return vec4(1, 1, -corner_) / (size_ * static_cast<float>(side_)); }

  std::shared_ptr<Texture> picture(bool onWalls) const {
    auto picture = std::make_shared<Texture>(side_, side_);
    eachPlace([&](int x, int y) {
      const float toEdge = static_cast<float>(std::min({x, y, side_ - 1 - x, side_ - 1 - y})) * size_;
      const vec3 light =
          glm::mix(vec3(1), lightAt(x, y, onWalls), glm::smoothstep(0.0f, kMargin, toEdge)) / GraphicsCard::kBakedWhite;
      picture->setPixel(x, y, {light.r, light.g, light.b, 1});
    });
    return picture;
  }

private:
  struct Texel {
    float ground = -kNone;
    float from = kNone, to = -kNone;  // lowest and highest point of the objects at this texel
    size_t part = 0;                  // index of the highest part of the ground at this texel
    float open = kNone;               // visible fraction of the sky, 0 to 1; kNone: unknown, as below large objects

    bool isFree() const { return ground > -kNone && (from > ground + kStands || to < ground + kLies); }
  };

  Texel& at(int x, int y) {
    return texels_[static_cast<size_t>(y) * static_cast<size_t>(side_) + static_cast<size_t>(x)];
  }
  const Texel& at(int x, int y) const { return const_cast<LightMap&>(*this).at(x, y); }

  template <class Visit>
  void eachPlace(const Visit& visit) const {
    for (int y = 0; y < side_; ++y)
      for (int x = 0; x < side_; ++x) visit(x, y);
  }
  // Calls `visit` for a texel and its neighbours.
  template <class Visit>
  void eachNear(int x, int y, const Visit& visit) const {
    for (int row = std::max(y - 1, 0); row <= std::min(y + 1, side_ - 1); ++row)
      for (int column = std::max(x - 1, 0); column <= std::min(x + 1, side_ - 1); ++column) visit(at(column, row));
  }

  void measure(const std::vector<PlacedMesh>& things) {
    vec2 least(kNone), most(-kNone);
    for (const PlacedMesh& part : things)
      for (const Vertex& vertex : part.shown->mesh->vertices) {
        const vec3 at = part.place * vec4(vertex.position, 1);
        least = glm::min(least, vec2(at.x, at.z));
        most = glm::max(most, vec2(at.x, at.z));
      }
    if (least.x > most.x) throw Error("the ground has no opaque, fixed objects that cast shadows");
    const float width = std::max(most.x - least.x, most.y - least.y) + 2 * kMargin;
    side_ = std::min(toInt(width * kTexelsPerUnit), kMostTexels);
    size_ = width / static_cast<float>(side_);
    corner_ = (least + most - width) / 2.0f;
    texels_.resize(static_cast<size_t>(side_) * static_cast<size_t>(side_));
  }

  // Calls visit(texel, height) for each texel with its centre inside a triangle of the mesh, seen from above. If
  // `withEdges` is true, also calls it for the texels along the triangles' edges: otherwise vertical triangles would be
  // missing, because they have no area from above.
  template <class Visit>
  void eachTexel(const PlacedMesh& part, bool withEdges, const Visit& visit) {
    std::vector<vec3> corners;
    for (const Vertex& vertex : part.shown->mesh->vertices) {
      const vec3 at = part.place * vec4(vertex.position, 1);
      corners.emplace_back((vec2(at.x, at.z) - corner_) / size_ - 0.5f, at.y);
    }
    const std::vector<uint32_t>& indices = part.shown->mesh->indices;
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
      fill(corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]], visit);
      for (size_t side = 0; withEdges && side < 3; ++side)
        eachTexelOnEdge(corners[indices[i + side]], corners[indices[i + (side + 1) % 3]], visit);
    }
  }

  template <class Visit>
  void fill(vec3 a, vec3 b, vec3 c, const Visit& visit) {
    const vec2 ab = b - a, ac = c - a;
    const float area = ab.x * ac.y - ab.y * ac.x;
    if (std::abs(area) < 1e-6f) return;
    const auto last = static_cast<float>(side_ - 1);
    const vec2 least = glm::ceil(glm::max(glm::min(vec2(a), glm::min(vec2(b), vec2(c))), vec2(0)));
    const vec2 most = glm::min(glm::max(vec2(a), glm::max(vec2(b), vec2(c))), vec2(last));
    for (float y = least.y; y <= most.y; ++y)
      for (float x = least.x; x <= most.x; ++x) {
        const vec2 direction = vec2(x, y) - vec2(a);
        const float ofB = (direction.x * ac.y - direction.y * ac.x) / area,
                    ofC = (ab.x * direction.y - ab.y * direction.x) / area;
        if (ofB >= 0 && ofC >= 0 && ofB + ofC <= 1)
          visit(at(toInt(x), toInt(y)), a.z + ofB * (b.z - a.z) + ofC * (c.z - a.z));
      }
  }

  template <class Visit>
  void eachTexelOnEdge(vec3 from, vec3 to, const Visit& visit) {
    const int steps = toInt(glm::length(vec2(to) - vec2(from))) + 1;
    for (int i = 0; i <= steps; ++i) {
      const vec3 place = glm::mix(from, to, static_cast<float>(i) / static_cast<float>(steps));
      const int x = toInt(std::lround(place.x)), y = toInt(std::lround(place.y));
      if (x >= 0 && y >= 0 && x < side_ && y < side_) visit(at(x, y), place.z);
    }
  }

  // Position of a texel relative to another one: x and y in texels; far: their distance in cells.
  struct Offset {
    int x, y;
    float far;
  };
  using Direction = std::vector<Offset>;

  void computeVisibleSky() {
    std::vector<Direction> directions(kDirections);
    for (int i = 0; i < kDirections; ++i) {
      const float turn = (static_cast<float>(i) + 0.5f) * 2 * glm::pi<float>() / kDirections;
      for (float far = size_; far < kFarthest; far = std::max(far + size_, far * 1.06f))
        directions[static_cast<size_t>(i)].push_back(
            {toInt(std::lround(std::cos(turn) * far / size_)), toInt(std::lround(std::sin(turn) * far / size_)), far});
    }
    // First computes every second texel in both directions. A texel between them gets the average of its neighbours if
    // the ground there is free and has the same height. Otherwise it is computed, too.
    for (const bool isBetween : {false, true})
      eachPlace([&](int x, int y) {
        if ((x % 2 == 1 || y % 2 == 1) != isBetween || !at(x, y).isFree()) return;
        const float around = isBetween ? openAround(x, y) : kNone;
        at(x, y).open = around == kNone ? openAlong(directions, x, y) : around;
      });
  }

  float openAround(int x, int y) const {
    float sum = 0;
    for (const int row : {y - y % 2, y + y % 2})
      for (const int column : {x - x % 2, x + x % 2}) {
        if (column >= side_ || row >= side_) return kNone;
        const Texel& near = at(column, row);
        if (near.open == kNone || std::abs(near.ground - at(x, y).ground) > kStands) return kNone;
        sum += near.open;
      }
    return sum / 4;
  }

  float openAlong(const std::vector<Direction>& directions, int x, int y) const {
    int hidden = 0;
    for (const Direction& direction : directions) hidden += hiddenAlong(direction, x, y);
    return 1 - static_cast<float>(hidden) / (64 * kDirections);
  }

  // Divides the sky in this direction into 64 equally bright parts. Returns how many of them are hidden from the texel
  // at x, y.
  int hiddenAlong(const Direction& direction, int x, int y) const {
    const float ground = at(x, y).ground;
    uint64_t hidden = 0;
    for (const Offset& step : direction) {
      const int column = x + step.x, row = y + step.y;
      if (column < 0 || row < 0 || column >= side_ || row >= side_) break;
      const Texel& there = at(column, row);
      // Returns how many of the 64 parts of the sky an object of this height hides from the texel at x, y.
      const auto below = [&](float height) {
        const float up = std::max(height - ground, 0.0f) * (1 - step.far / kFarthest);
        return static_cast<int>(64 * up * up / (up * up + step.far * step.far) + 0.5f);
      };
      const auto hide = [&](int from, int to) {
        if (to > from) hidden |= (~uint64_t(0) >> (64 - (to - from))) << from;
      };
      if (there.ground > ground) hide(0, below(there.ground));
      if (there.to > ground) hide(there.isFree() ? below(there.from) : 0, below(there.to));
    }
    return std::popcount(hidden);
  }

  // Texels below the edge of an object get the light of the texels beside it. Otherwise the light map would be wrong at
  // the edges of objects.
  void fillBelowThings() {
    constexpr int kRounds = 4;
    for (int round = 0; round < kRounds; ++round) {
      std::vector<std::pair<Texel*, float>> filled;
      eachPlace([&](int x, int y) {
        if (at(x, y).open != kNone) return;
        float sum = 0, count = 0;
        eachNear(x, y, [&](const Texel& near) {
          if (near.open != kNone) sum += near.open, ++count;
        });
        if (count > 0) filled.emplace_back(&at(x, y), sum / count);
      });
      for (const auto& [texel, open] : filled) texel->open = open;
    }
  }

  // Returns the visible fraction of the sky at a texel. At the edge of a terrace, returns the fraction at the foot of
  // the wall, if that is less. Otherwise texture filtering would make the foot of the wall too bright.
  float openBelow(int x, int y) const {
    const Texel& texel = at(x, y);
    float open = texel.open;
    eachNear(x, y, [&](const Texel& near) {
      if (near.ground < texel.ground - kEdge) open = std::min(open, near.open);
    });
    return open;
  }

  // Returns the hidden fraction of the sun, 0 to 1. The sun is a disc, so shadows have soft edges.
  float shadeAt(int x, int y) const {
    constexpr int kPoints = 4;  // points on the sun's disc in each direction
    constexpr float kWide = 3, kHighest = 8;
    int hidden = 0;
    for (int i = 0; i < kPoints * kPoints; ++i) {
      const vec3 direction = noon_.direction(kWide * (vec2(i % kPoints, i / kPoints) / (kPoints - 1.0f) - 0.5f));
      const vec3 step(direction.x, direction.z, direction.y * size_);
      vec3 place(x, y, at(x, y).ground);
      for (const float end = place.z + kHighest; place.z < end;) {
        place += step;
        const int column = toInt(std::lround(place.x)), row = toInt(std::lround(place.y));
        if (column < 0 || row < 0 || column >= side_ || row >= side_) break;
        const Texel& there = at(column, row);
        if (there.ground < place.z && (there.to < place.z || (there.isFree() && there.from > place.z))) continue;
        ++hidden;
        break;
      }
    }
    return static_cast<float>(hidden) / (kPoints * kPoints);
  }

  vec3 lightAt(int x, int y, bool onWalls) const {
    const Texel& texel = at(x, y);
    const vec3 light = glm::mix(kDarkest, vec3(1), std::min(onWalls ? texel.open : openBelow(x, y), 1.0f));
    if (!hasShadows_[texel.part]) return noon_.light(std::min(texel.open, 1.0f), shadeAt(x, y));
    const MeadowBrightness& spots = spots_[texel.part];
    if (onWalls || !spots) return light;
    constexpr int kSamples = 3;  // samples in each direction, because the spots of the meadow are smaller than a texel
    float sum = 0;
    for (int i = 0; i < kSamples * kSamples; ++i)
      sum += spots.at(
          corner_ + size_ * (vec2(x, y) + (vec2(i % kSamples, i / kSamples) + 0.5f) / static_cast<float>(kSamples)));
    return light * sum / static_cast<float>(kSamples * kSamples);
  }

  int side_ = 0;    // number of texels in a row
  float size_ = 1;  // width of a texel in cells of the map
  vec2 corner_{0};  // corner of the light map with the lowest x and z, in cells of the map
  std::vector<Texel> texels_;
  std::vector<MeadowBrightness> spots_;  // one for each part of the ground
  std::vector<bool> hasShadows_;
  NoonSun noon_;
};

// Collects the opaque objects that cast shadows, except for the ground and for SceneryProps, which buildings can hide.
void findThings(
    const Object& object, const std::vector<PlacedMesh>& ground, const mat4& toMap, std::vector<PlacedMesh>& things) {
  if (!object.active() || object.component<SceneryProps>()) return;
  for (const Ref<MeshRenderer>& each : object.components<MeshRenderer>())
    if (each->mesh && each->castsShadow && !std::ranges::count(ground, each.get(), &PlacedMesh::shown) &&
        !each->sharedMaterials.empty() && each->sharedMaterials[0] && !each->sharedMaterials[0]->isSeeThrough())
      things.push_back({each.get(), toMap * object.transform.matrix()});
  for (const Ref<Object>& child : object.children()) findThings(*child, ground, toMap, things);
}

// Returns the path of a part in the map, such as "Ground/Land".
std::string nameIn(const Object& map, const Object& part) {
  const Ref<Object> above = part.parent();
  return above.get() == &map ? part.name : nameIn(map, *above) + "/" + part.name;
}

// Adds the light maps. For each part of the ground, the map's file gets the index of its light map, and the scale and
// offset of the texture coordinates. Flat ground and ground with walls have separate light maps. Returns false if the
// map has no PrefabLightmapData, or if that lists no ground.
bool addLight(Packing& packing, Json& file, const std::string& name) {
  const std::shared_ptr<Template> map = Template::read(name + ".template.json", file);  // its name in its archive
  const Ref<PrefabLightmapData> light = map->root().component<PrefabLightmapData>();
  if (!light || light->m_RendererInfo.empty()) return false;
  const mat4 toMap = glm::inverse(map->root().transform.matrix());
  std::vector<PlacedMesh> ground, things;
  for (const auto& info : light->m_RendererInfo) {
    if (!info.renderer || !info.renderer->mesh) throw Error("a renderer of the ground doesn't exist or has no mesh");
    ground.push_back({info.renderer.get(), toMap * info.renderer->transform().matrix()});
  }
  findThings(map->root(), ground, toMap, things);
  const LightMap seen(ground, things);

  JsonArray rows, pictures;
  const vec4 whole = seen.place();
  for (size_t i = 0; i < ground.size(); ++i) {
    const auto& [shown, place] = ground[i];
    if (place[0][2] != 0 || place[2][0] != 0) throw Error("the ground can't be rotated");
    const Json picture(shown->castsShadow ? name + ".walls" : name);
    const auto index = std::ranges::find(pictures, picture) - pictures.begin();
    if (index == std::ssize(pictures)) {
      pictures.push_back(picture);
      packing.files[fmt::format("{}{}.jpg", kMaps, jsonText(picture))] =
          writeJpeg(*seen.picture(shown->castsShadow), kQuality);
    }
    rows.push_back(JsonObject{{"renderer", nameIn(map->root(), shown->object())}, {"lightmapIndex", index},
        {"lightmapOffsetScale", JsonArray{whole.x * place[0][0], whole.y * place[2][2], whole.x * place[3][0] + whole.z,
                                    whole.y * place[3][2] + whole.w}}});
  }
  file.as_object()[kField] = JsonObject{{"m_RendererInfo", std::move(rows)}, {"m_Lightmaps", std::move(pictures)}};
  return true;
}

// Makes generated resources available in the same way as those in content/resources/.
class GeneratedAssetSource : public AssetSource {
public:
  explicit GeneratedAssetSource(const Packing& packing) : packing_(packing) {}
  std::optional<std::string> read(const std::string& path) override {
    const auto found = packing_.files.find("resources/" + path);
    return found == packing_.files.end() ? std::nullopt : std::optional(found->second);
  }

private:
  const Packing& packing_;
};

}  // namespace

void packLight(Packing& packing) {
  service<Resources>().add(std::make_shared<GeneratedAssetSource>(packing));
  for (const auto& entry : std::filesystem::directory_iterator(packing.content / kMaps)) {
    const std::string path = kMaps + entry.path().filename().string();
    const auto listening = packing.listen(path);
    try {
      Json file = parseJson(readFile(entry.path()).value_or(""), path);
      if (addLight(packing, file, entry.path().stem().stem().string())) packing.files[path] = writeJson(file);
    } catch (const std::exception& error) {
      packing.fault(fmt::format("{}: {}", path, error.what()));
    }
  }
}
