#include "Bench.h"
#include "animation/Animator.h"
#include "app/Window.h"
#include "canvas/Image.h"
#include "drawing/MeshBaker.h"
#include "drawing/ParticleSystem.h"
#include "drawing/Shapes.h"
#include "resources/Resources.h"

namespace Ostra::bench {
namespace {

constexpr int kBuildings = 150, kSoldiers = 300, kEffects = 30, kBars = 60;
constexpr int kInterface = 5, kJoints = 5;
constexpr float kFrame = 0.016f;
constexpr float kBlendEvery = 1, kBlendFor = 0.5f;  // seconds
constexpr float kSpeed = 0.5f;

// ---- What walks and waves ----

std::shared_ptr<AnimationClip> makeWalk(const char* name, float swing) {
  auto clip = std::make_shared<AnimationClip>();
  clip->name = name;
  clip->loops = true;
  clip->length = 1;
  for (int joint = 0; joint < kJoints; ++joint) {
    AnimationClip::Track track{fmt::format("Joint{}", joint), AnimationClip::Property::Rotation, {}, {}};
    for (int key = 0; key <= 4; ++key) {
      const float side = joint % 2 ? -1 : 1, angle = swing * side * std::array{0, 1, 0, -1, 0}[key];
      const quat turn = rotationFromAngles({joint ? angle : angle / 6, 0, 0});
      track.times.push_back(0.25f * static_cast<float>(key));
      track.values.push_back({turn.x, turn.y, turn.z, turn.w});
    }
    clip->tracks.push_back(std::move(track));
  }
  return clip;
}

std::shared_ptr<AnimatorController> makeSteps() {
  auto steps =
      AnimatorController::read("Steps", parseJson(R"({"states": [{"name": "Walk"}, {"name": "March"}]})", "Steps"));
  steps->states[0].clip = makeWalk("Walk", 25);
  steps->states[1].clip = makeWalk("March", 40);
  return steps;
}

class Walker : public Component {
public:
  float blended = 0;  // seconds ago
  bool marches = false;

  void onFrame() override {
    const float passed = World::current().clock.delta();
    transform().setLocalPosition(transform().localPosition() + transform().forward() * kSpeed * passed);
    blended += passed;
    if (blended < kBlendEvery) return;
    blended -= kBlendEvery;
    marches = !marches;
    component<Animator>()->crossFade(marches ? "March" : "Walk", kBlendFor);
  }
};

class Flag : public Component {
public:
  float time = 0;
  void onFrame() override {
    time += World::current().clock.delta();
    transform().setLocalAngles({0, 20 * std::sin(time * 3), 0});
  }
};

class HeadBar : public Component {
public:
  Ref<Object> head;
  Ref<Camera> eye, interface;
  void onLate() override {
    const vec3 pixel = eye->worldToScreen(head->transform.position() + vec3(0, 0.7f, 0));
    transform().setPosition(interface->screenToWorld({vec2(pixel), 100}));
  }
};

// ---- The city ----

Ref<Object> addPart(
    Ref<Object> parent, const char* mesh, const char* material, vec3 position = vec3(0), float scale = 1) {
  const Ref<Object> part = makeObject(mesh, parent);
  part->transform.setLocalPosition(position);
  part->transform.setLocalScale(vec3(scale));
  const Ref<MeshRenderer> renderer = part->add<MeshRenderer>();
  renderer->mesh = loadResource<Mesh>(mesh);
  renderer->sharedMaterials = {loadResource<Material>(material)};
  renderer->castsShadow = material == std::string_view("Materials/Town");
  return part;
}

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
  const Ref<MeshBaker> together = makeObject("DrawnTogether")->add<MeshBaker>();
  for (int i = 0; i < kBuildings; ++i) {
    const Building& kind = kKinds[i % std::size(kKinds)];
    const Ref<Object> building = makeObject("Building");
    building->transform.setPosition({(i % 15) * 4 - 28, 0, (i / 15) * 4 - 18});
    addPart(building, kind.mesh, "Materials/Town");
    addPart(building, "Town/Flat", "Materials/Contact", {0, 0.01f, 0}, kind.size * 1.36f);
    addPart(building, "Town/Rock", "Materials/Town", {1.8f, 0, 1.8f}, 0.5f);
    for (int lamp = 0; lamp < kind.lamps; ++lamp)
      addPart(building, "Town/Lamp", "Materials/Town", {1.6f - 3.2f * lamp, 0.2f, -1.8f});
    for (const Ref<MeshRenderer>& part : building->componentsBelow<MeshRenderer>(Search::All)) together->add(part);
    if (!kind.flag) continue;
    const Ref<Object> flag = addPart(building, "Town/Banner", "Materials/Town", {-1.8f, 0, -1.8f});
    flag->component<MeshRenderer>()->castsShadow = false;
    flag->add<Flag>();
  }
}

std::vector<Ref<Object>> addSoldiers() {
  const std::shared_ptr<AnimatorController> steps = makeSteps();
  const std::shared_ptr<Mesh> limb = makeMesh(Shape{.position = {0, -0.12f, 0}, .size = {0.04f, 0.12f, 0.04f}});
  const Ref<Object> first = makeObject("Soldier");
  for (int joint = 0; joint < kJoints; ++joint) {
    const vec3 place(joint ? 0.05f - 0.1f * (joint % 2) : 0, joint ? 0.12f + 0.1f * (joint / 3) : 0, 0);
    const Ref<Object> part = addPart(first, "Town/Guard", "Materials/Town", place);
    part->name = fmt::format("Joint{}", joint);
    part->component<MeshRenderer>()->castsShadow = false;
    if (joint) part->component<MeshRenderer>()->mesh = limb;
  }
  first->add<Animator>()->controller = steps;
  first->add<Walker>();

  std::vector<Ref<Object>> soldiers = {first};
  while (soldiers.size() < kSoldiers) soldiers.push_back(instantiate(*first));
  for (int i = 0; i < kSoldiers; ++i) {
    soldiers[i]->transform.setPosition({i % 30 * 1.9f - 27, 0, i / 30 * 4 - 20});
    soldiers[i]->transform.setAngles({0, i * 37, 0});
    soldiers[i]->component<Walker>()->blended = kBlendEvery * static_cast<float>(i) / kSoldiers;
  }
  return soldiers;
}

void addEffects() {
  for (int i = 0; i < kEffects; ++i) {
    const Ref<Object> smoke = makeObject("Smoke");
    smoke->transform.setPosition({i % 6 * 9 - 25, 2, i / 6 * 7 - 16});
    smoke->transform.setAngles({-90, 0, 0});
    const Ref<ParticleSystem> particles = smoke->add<ParticleSystem>();
    particles->startSpeed = 0.5f;
    particles->startLifetime = 2;
    particles->startColor = {0.95f, 0.93f, 0.9f, 0.5f};
  }
}

void addBars(const std::vector<Ref<Object>>& soldiers, Ref<Camera> eye, Ref<Camera> interface) {
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->layer = kInterface;
  canvas->add<Canvas>()->setCamera(interface);
  for (int i = 0; i < kBars; ++i) {
    const Ref<Object> bar = makeObject("Bar", canvas), fill = makeObject("Fill", bar);
    for (const Ref<Object>& part : {bar, fill}) {
      part->layer = kInterface;
      part->add<Image>()->color = part == bar ? Color{0.1f, 0.1f, 0.1f, 0.8f} : Color{0.3f, 0.8f, 0.3f, 1};
      RectTransform::of(*part).setSizeDelta(part == bar ? vec2(32, 6) : vec2(20, 4));
    }
    const Ref<HeadBar> follows = bar->add<HeadBar>();
    follows->head = soldiers[i * 5];
    follows->eye = eye;
    follows->interface = interface;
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

// ---- The same in plain arrays ----

struct PlainSoldier {
  vec3 position;
  quat turn{1, 0, 0, 0};
  float time = 0, blended = 0;
  bool marches = false;
  vec4 joints[kJoints] = {}, held[kJoints] = {};
};
struct PlainParticle {
  vec3 position{0}, velocity{0, 0.5f, 0};
  float age = 0;
};

class PlainCity {
public:
  PlainCity() : soldiers_(kSoldiers), flags_(kBuildings * 3 / 8), particles_(kEffects * 20), bars_(kBars) {
    for (int i = 0; i < kSoldiers; ++i) soldiers_[i].blended = kBlendEvery * static_cast<float>(i) / kSoldiers;
  }

  void step() {
    for (PlainSoldier& soldier : soldiers_) step(soldier);
    for (quat& flag : flags_) flag = rotationFromAngles({0, 20 * std::sin(soldiers_[0].time * 3), 0});
    for (PlainParticle& particle : particles_) {
      particle.age = std::fmod(particle.age + kFrame, 2.0f);
      particle.position += particle.velocity * kFrame;
    }
    for (size_t i = 0; i < bars_.size(); ++i) {
      const vec4 seen = view_ * vec4(soldiers_[i * 5].position, 1);
      bars_[i] = vec3(seen) / seen.w;
    }
  }

private:
  void step(PlainSoldier& soldier) {
    soldier.position += soldier.turn * vec3(0, 0, 1) * kSpeed * kFrame;
    soldier.time = std::fmod(soldier.time + kFrame, 1.0f);
    soldier.blended += kFrame;
    if (soldier.blended >= kBlendEvery) {
      soldier.blended -= kBlendEvery;
      soldier.marches = !soldier.marches;
      soldier.time = 0;
      std::ranges::copy(soldier.joints, soldier.held);
    }
    const AnimationClip& clip = *clips_[soldier.marches];
    for (int i = 0; i < kJoints; ++i) {
      soldier.joints[i] = clip.tracks[i].at(soldier.time);
      if (soldier.blended < kBlendFor)
        soldier.joints[i] = AnimationClip::mix(
            AnimationClip::Property::Rotation, soldier.held[i], soldier.joints[i], soldier.blended / kBlendFor);
    }
  }

  const std::shared_ptr<AnimationClip> clips_[2] = {makeWalk("Walk", 25), makeWalk("March", 40)};
  std::vector<PlainSoldier> soldiers_;
  std::vector<quat> flags_;
  std::vector<PlainParticle> particles_;
  std::vector<vec3> bars_;
  mat4 view_{1};
};

void aCity() {
  World world;
  service<Resources>().add(std::make_shared<FolderSource>("content/resources"));
  Window window("bench", 1136, 640, Window::Kind::Offscreen);
  const Ref<Camera> eye = addCamera("3DCamera", ~(1 << kInterface), false);
  const Ref<Camera> interface = addCamera("InterfaceCamera", 1 << kInterface, true);
  eye->fieldOfView = 35;
  eye->transform().setAngles({42, 0, 0});
  const Ref<Sun> sun = makeObject("Sun")->add<Sun>();
  sun->transform().setAngles({42, 68, 0});
  sun->color = {0.78f, 0.68f, 0.52f, 1};
  sun->sky = {0.52f, 0.55f, 0.64f, 1};
  sun->ground = {0.44f, 0.4f, 0.38f, 1};
  const Ref<Object> land = makeObject("Land");
  land->add<MeshRenderer>()->mesh =
      makeMesh(Shape{.position = {0, -1, 0}, .size = {200, 1, 200}, .color = {0.56f, 0.69f, 0.37f, 1}});
  land->component<MeshRenderer>()->sharedMaterials = {loadResource<Material>("Materials/Land")};
  land->component<MeshRenderer>()->castsShadow = false;
  addBuildings();
  addBars(addSoldiers(), eye, interface);
  addEffects();

  constexpr int kWarmUp = 150, kFrames = 300;  // the smoke has risen by then
  std::vector<double> milliseconds;
  for (int i = 0; i < kWarmUp + kFrames; ++i) {
    const auto begin = std::chrono::steady_clock::now();
    const float way = std::sin(static_cast<float>(i) * 0.02f) * 5;
    eye->transform().setPosition({way, 40, -42 + way / 2});
    world.step(kFrame);
    window.draw();
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - begin;
    if (i >= kWarmUp) milliseconds.push_back(passed.count());
  }
  figure("city_frame", median(milliseconds), "ms", 25);

  PlainCity plain;
  ratio(
      "city_step_to_plain_arrays", 4, [&] { world.step(kFrame); }, [&] { plain.step(); });
}

const Set kCity("city", aCity);

}  // namespace

const Described<Walker> kWalker = {{"blended", &Walker::blended}};
const Described<Flag> kFlag = {{"time", &Flag::time}};
const Described<HeadBar> kHeadBar = {{"head", &HeadBar::head}};

}  // namespace Ostra::bench
