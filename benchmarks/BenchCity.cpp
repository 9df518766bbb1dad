#include "BenchCity.h"

#include "Bench.h"
#include "canvas/Canvas.h"
#include "drawing/MeshBatcher.h"
#include "drawing/ParticleSystem.h"
#include "drawing/Renderer.h"
#include "drawing/Shapes.h"
#include "objects/ObjectSearch.h"
#include "objects/Template.h"
#include "resources/Resources.h"
#include "scenes/Daylight.h"

namespace Ostra::bench {

namespace {

constexpr int kInterface = 5;

class Flag : public Component {
public:
  float time = 0;
  void onFrame() override {
    time += World::current().clock.delta();
    transform().setLocalAngles({0, 20 * std::sin(time * 3), 0});
  }
};

class BarAboveHead : public Component {
public:
  Ref<Object> head;
  Ref<Camera> eye, interface;
  void onLate() override {
    const vec3 pixel = eye->worldToScreen(head->transform.position() + vec3(0, 0.7f, 0));
    transform().setPosition(interface->screenToWorld({vec2(pixel), 100}));
  }
};

struct Building {
  const char* mesh;
  float size;
  int lamps;
  bool flag;
};
constexpr Building kKinds[] = {{"Town/House", 1.7f, 0, false}, {"Town/Hall#3", 3.4f, 2, true},
    {"Town/Cottage", 1.7f, 1, false}, {"Town/Barracks#3", 2.85f, 1, true}, {"Town/Tower#2", 1.7f, 0, true},
    {"Town/Store#3", 2.8f, 1, false}, {"Town/House", 1.7f, 1, false}, {"Town/Workshop", 2.8f, 0, false}};

void addBuildings() {
  const Ref<MeshBatcher> together = makeObject("DrawnTogether")->add<MeshBatcher>();
  for (int i = 0; i < BenchCity::kBuildings; ++i) {
    const Building& kind = kKinds[i % std::size(kKinds)];
    const Ref<Object> building = makeObject("Building");
    building->transform.setPosition({(i % 15) * 4 - 28, 0, (i / 15) * 4 - 18});
    BenchCity::addPart(building, kind.mesh, "Materials/Town");
    BenchCity::addPart(building, "Town/Flat", "Materials/Contact", {0, 0.01f, 0}, kind.size * 1.36f);
    BenchCity::addPart(building, "Town/Rock", "Materials/Town", {1.8f, 0, 1.8f}, 0.5f);
    for (int lamp = 0; lamp < kind.lamps; ++lamp) {
      const vec3 place(1.6f - 3.2f * lamp, 0.2f, -1.8f);
      BenchCity::addPart(building, "Town/Lamp", "Materials/Town", place);
      BenchCity::addPart(building, "Town/Flat", "Materials/Pool", {place.x, 0.03f, place.z}, 4.4f);
    }
    for (const Ref<MeshRenderer>& part : building->componentsBelow<MeshRenderer>(Search::All)) together->add(part);
    if (!kind.flag) continue;
    const Ref<Object> flag = BenchCity::addPart(building, "Town/Banner", "Materials/Town", {-1.8f, 0, -1.8f});
    flag->component<MeshRenderer>()->castsShadow = false;
    flag->add<Flag>();
  }
}

void addEffects() {
  for (int i = 0; i < BenchCity::kEffects; ++i) {
    const Ref<Object> smoke = makeObject("Smoke");
    smoke->transform.setPosition({i % 6 * 9 - 25, 2, i / 6 * 7 - 16});
    smoke->transform.setAngles({-90, 0, 0});
    const Ref<ParticleSystem> particles = smoke->add<ParticleSystem>();
    particles->startSpeed = 0.5f;
    particles->startLifetime = 2;
    particles->startColor = {0.95f, 0.93f, 0.9f, 0.5f};
  }
}

Ref<Camera> addCamera(const char* name, int32_t layers, bool isInterface) {
  const Ref<Camera> camera = makeObject(name)->add<Camera>();
  camera->layers = layers;
  camera->orthographic = isInterface;
  camera->clearsColor = !isInterface;
  camera->depth = isInterface ? 1 : 0;
  return camera;
}

void addLand() {
  instantiate(*loadResource<Template>("City/Sun"));
  const Ref<Object> land = makeObject("Land");
  land->add<MeshRenderer>()->mesh =
      makeMesh(Shape{.position = {0, -1, 0}, .size = {200, 1, 200}, .color = {0.56f, 0.69f, 0.37f, 1}});
  land->component<MeshRenderer>()->sharedMaterials = {loadResource<Material>("Materials/Land")};
  land->component<MeshRenderer>()->castsShadow = false;
}

}  // namespace

BenchCity::BenchCity() : window_("bench", 1136, 640, Window::Kind::Offscreen) {
  for (const char* folder : {"content/resources", "content"})
    service<Resources>().add(std::make_shared<FolderSource>(folder));
  eye_ = addCamera("3DCamera", ~(1 << kInterface), false);
  interface_ = addCamera("InterfaceCamera", 1 << kInterface, true);
  eye_->fieldOfView = 35;
  eye_->transform().setAngles({42, 0, 0});
  canvas_ = makeObject("Canvas");
  canvas_->layer = kInterface;
  canvas_->add<Canvas>()->setCamera(interface_);
  addLand();
  addBuildings();
  addEffects();
  shineAt(13);
}

void BenchCity::shineAt(float hour) {
  *Daylight::Hour = hour;
  findComponent<Daylight>()->shineAt(hour);
}

Ref<Object> BenchCity::addPart(Ref<Object> parent, const char* mesh, const char* material, vec3 position, float scale) {
  const Ref<Object> part = makeObject(mesh, parent);
  part->transform.setLocalPosition(position);
  part->transform.setLocalScale(vec3(scale));
  const Ref<MeshRenderer> renderer = part->add<MeshRenderer>();
  renderer->mesh = loadResource<Mesh>(mesh);
  renderer->sharedMaterials = {loadResource<Material>(material)};
  renderer->castsShadow = material == std::string_view("Materials/Town");
  return part;
}

void BenchCity::follow(Ref<Object> bar, Ref<Object> head) {
  bar->walk([](const Object& part) { return const_cast<Object&>(part).layer = kInterface; });
  const Ref<BarAboveHead> follows = bar->add<BarAboveHead>();
  follows->head = head;
  follows->eye = eye_;
  follows->interface = interface_;
}

double BenchCity::frame() {
  const auto begin = std::chrono::steady_clock::now();
  const float way = std::sin(static_cast<float>(frames_++) * 0.02f) * 5;
  eye_->transform().setPosition({way, 40, -42 + way / 2});
  world.step(kFrame);
  window_.draw();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

double BenchCity::medianFrame() {
  constexpr int kWarmUp = 150, kFrames = 300;  // frames; the smoke reaches its full amount during the warm-up
  while (frames_ < repetitions(kWarmUp)) frame();
  std::vector<double> milliseconds;
  for (int i = 0; i < repetitions(kFrames); ++i) milliseconds.push_back(frame());
  return median(milliseconds);
}

const MemberTable<Flag> kFlag = {{"time", &Flag::time}};
const MemberTable<BarAboveHead> kBarAboveHead = {{"head", &BarAboveHead::head}};

}  // namespace Ostra::bench
