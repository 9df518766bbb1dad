#include "ModelGallery.h"

#include <cmath>
#include <filesystem>
#include <set>

#include "../../tools/pack/Packing.h"
#include "animation/Animator.h"
#include "canvas/Canvas.h"
#include "canvas/Text.h"
#include "drawing/Renderer.h"
#include "objects/RectTransform.h"
#include "resources/Resources.h"
#include "ui/Screens.h"
#include "units/UnitVisual.h"
#include "world/Log.h"

namespace Ostra {

namespace {

namespace fs = std::filesystem;

constexpr int kInterface = 5;
constexpr int kFramesOfAnEffect = 70;
constexpr vec2 kPlace{1.8f, 2.2f};    // space for each animated model in units: to the side and away from the camera
constexpr float kRoomForEffects = 2;  // factor for this space: effects and buildings need more

// Converts a place to world space. The camera looks along x, as in the game, so that the light has the same direction.
vec3 placeAt(float right, float away) { return {away, 0, -right}; }

struct Pose {
  const char* parameter;
  bool isFoe;
};
constexpr Pose kPoses[] = {{"", false}, {"isFire", true}, {"isMove", false}, {"Win", true}, {"Die", false}};

// The models that packing makes from content/models.tsv.
class GeneratedModels : public AssetSource {
public:
  GeneratedModels() {
    packModels(packing_);
    for (const std::string& fault : packing_.faults) Log::error("{}", fault);
  }
  const std::map<fs::path, std::string>& files() const { return packing_.files; }
  std::optional<std::string> read(const std::string& path) override {
    const auto found = packing_.files.find(path);
    return found == packing_.files.end() ? std::nullopt : std::optional(found->second);
  }

private:
  Packing packing_{"content"};
};

// Returns the templates in GameAssets/ with a path that begins with a text, such as "BuildModel" or
// "BuildModel/build_GoldMine". Generated models are included.
std::set<std::string> templatesOf(const std::string& beginning) {
  std::set<std::string> names;
  const auto add = [&](const std::string& path) {
    const size_t end = path.find(".template.json");
    if (end != path.npos && path.starts_with("GameAssets/" + beginning)) names.insert(path.substr(0, end));
  };
  for (const auto& file : fs::recursive_directory_iterator("content/GameAssets"))
    add(fs::relative(file.path(), "content").generic_string());
  const auto made = std::make_shared<GeneratedModels>();
  for (const auto& [path, text] : made->files()) add(path.generic_string());
  service<Resources>().add(made);
  if (names.empty()) throw Error("There is no model {} in content/GameAssets/ or content/models.tsv", beginning);
  return names;
}

}  // namespace

ModelGallery::ModelGallery(const std::string& beginning) : field_(makeObject("Models")), names_(makeObject("Names")) {
  const std::set<std::string> all = templatesOf(beginning);
  instantiate(*loadResource<Template>("City/Sun"), field_);
  const Ref<MeshRenderer> land = makeObject("Land", field_)->add<MeshRenderer>();
  land->mesh = loadResource<Mesh>("Maps/Land");
  land->sharedMaterials = {loadResource<Material>("Materials/Land")};
  land->castsShadow = false;
  land->transform().setPosition({200, 0, 0});

  const Ref<Camera> eye = makeObject("3DCamera", field_)->add<Camera>();
  eye->layers = ~(1 << kInterface);
  eye->fieldOfView = 30;
  names_->layer = kInterface;
  names_->add<Canvas>()->setCamera(screens().UICamera());

  const std::shared_ptr<Template> first = loadResource<Template>(*all.begin());
  const bool haveLimbs = first && instantiate(*first, field_)->component<Animator>();
  destroyNow(field_->children().back());
  constexpr size_t kRow = 4;  // number of variants of a building
  const size_t columns =
      haveLimbs || all.size() <= kRow ? all.size() : static_cast<size_t>(std::ceil(std::sqrt(all.size() * 1.6)));
  const size_t rows = haveLimbs ? std::size(kPoses) : (all.size() + columns - 1) / columns;
  const vec2 place = haveLimbs ? kPlace : kPlace * kRoomForEffects;
  const float width = place.x * static_cast<float>(columns), depth = place.y * static_cast<float>(rows);
  const float far = std::max(width * 1.35f, depth * 1.9f);
  eye->transform().setAngles({45, 90, 0});
  eye->transform().setPosition(placeAt(0, depth * 0.42f) - eye->transform().forward() * far);

  size_t number = 0;
  for (const std::string& name : all) {
    const auto look = loadResource<Template>(name);
    const float x = place.x * (static_cast<float>(number % columns) + 0.5f) - width / 2;
    const float away = haveLimbs ? 0 : place.y * static_cast<float>(rows - 1 - number / columns);
    if (look) show(look, name.substr(name.rfind('/') + 1), x, away);
    ++number;
  }
}

void ModelGallery::show(const std::shared_ptr<Template>& look, const std::string& name, float x, float away) {
  for (const Pose& pose : kPoses) {
    const Ref<Object> model = shown_.emplace_back(instantiate(*look, field_));
    model->transform.setPosition(placeAt(x, away));
    const Ref<Animator> animator = model->component<Animator>();
    if (!animator) break;
    model->transform.setAngles({0, -110, 0});
    UnitVisual::showSide(*model, pose.isFoe);
    if (*pose.parameter) animator->set(pose.parameter, 1);
    away += kPlace.y;
  }
  write(name, placeAt(x, shown_.back()->component<Animator>() ? -0.9f : away - 1.4f));
}

void ModelGallery::write(const std::string& name, vec3 place) {
  const Ref<Object> label = makeObject(name, names_);
  label->layer = kInterface;
  const Ref<Text> text = label->add<Text>();
  text->text = name;
  text->fontSize = 12;
  text->alignment = Alignment::MiddleCenter;
  text->color = {0.05f, 0.07f, 0.1f, 1};
  RectTransform::of(*label).setSizeDelta({200, 20});
  const vec2 pixel(Camera::find("3DCamera")->worldToScreen(place));
  names_->component<Canvas>()->refresh();
  label->transform.setPosition(screens().UICamera()->screenToWorld({pixel, 100}));
}

void ModelGallery::step() {
  if (++frame_ % kFramesOfAnEffect) return;
  for (const Ref<Object>& each : shown_) {
    if (each->component<Animator>()) continue;
    each->setActive(false);
    each->setActive(true);
  }
}

}  // namespace Ostra
