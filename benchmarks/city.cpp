#include "Bench.h"
#include "BenchCity.h"
#include "animation/Animator.h"
#include "canvas/Image.h"
#include "drawing/Renderer.h"
#include "drawing/Shapes.h"
#include "resources/Resources.h"

namespace Ostra::bench {
namespace {

constexpr int kSoldiers = 300, kBars = 60, kJoints = 5;
constexpr float kFrame = BenchCity::kFrame;
constexpr float kBlendEvery = 1, kBlendFor = 0.5f;  // seconds between changes of the animation; seconds of each blend
constexpr float kSpeed = 0.5f;

// --- Walking soldiers.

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

class WalkingSoldier : public Component {
public:
  float blended = 0;  // seconds since the last change between the animations "Walk" and "March"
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

std::vector<Ref<Object>> addSoldiers() {
  const std::shared_ptr<AnimatorController> steps = makeSteps();
  const std::shared_ptr<Mesh> limb = makeMesh(Shape{.position = {0, -0.12f, 0}, .size = {0.04f, 0.12f, 0.04f}});
  const Ref<Object> first = makeObject("Soldier");
  for (int joint = 0; joint < kJoints; ++joint) {
    const vec3 place(joint ? 0.05f - 0.1f * (joint % 2) : 0, joint ? 0.12f + 0.1f * (joint / 3) : 0, 0);
    const Ref<Object> part = BenchCity::addPart(first, "Town/Guard", "Materials/Town", place);
    part->name = fmt::format("Joint{}", joint);
    part->component<MeshRenderer>()->castsShadow = false;
    if (joint) part->component<MeshRenderer>()->mesh = limb;
  }
  first->add<Animator>()->controller = steps;
  first->add<WalkingSoldier>();

  std::vector<Ref<Object>> soldiers = {first};
  while (soldiers.size() < kSoldiers) soldiers.push_back(instantiate(*first));
  for (int i = 0; i < kSoldiers; ++i) {
    soldiers[i]->transform.setPosition({i % 30 * 1.9f - 27, 0, i / 30 * 4 - 20});
    soldiers[i]->transform.setAngles({0, i * 37, 0});
    soldiers[i]->component<WalkingSoldier>()->blended = kBlendEvery * static_cast<float>(i) / kSoldiers;
  }
  return soldiers;
}

void addBars(BenchCity& city, const std::vector<Ref<Object>>& soldiers) {
  for (int i = 0; i < kBars; ++i) {
    const Ref<Object> bar = makeObject("Bar", city.canvas()), fill = makeObject("Fill", bar);
    for (const Ref<Object>& part : {bar, fill}) {
      part->add<Image>()->color = part == bar ? Color{0.1f, 0.1f, 0.1f, 0.8f} : Color{0.3f, 0.8f, 0.3f, 1};
      RectTransform::of(*part).setSizeDelta(part == bar ? vec2(32, 6) : vec2(20, 4));
    }
    city.follow(bar, soldiers[i * 5]);
  }
}

// --- The same soldiers in plain arrays.

struct BaselineSoldier {
  vec3 position;
  quat turn{1, 0, 0, 0};
  float time = 0, blended = 0;
  bool marches = false;
  vec4 joints[kJoints] = {}, held[kJoints] = {};
};
struct BaselineParticle {
  vec3 position{0}, velocity{0, 0.5f, 0};
  float age = 0;
};

class BaselineCity {
public:
  BaselineCity()
      : soldiers_(kSoldiers),
        flags_(BenchCity::kBuildings * 3 / 8),
        particles_(BenchCity::kEffects * 20),
        bars_(kBars) {
    for (int i = 0; i < kSoldiers; ++i) soldiers_[i].blended = kBlendEvery * static_cast<float>(i) / kSoldiers;
  }

  void step() {
    for (BaselineSoldier& soldier : soldiers_) step(soldier);
    for (quat& flag : flags_) flag = rotationFromAngles({0, 20 * std::sin(soldiers_[0].time * 3), 0});
    for (BaselineParticle& particle : particles_) {
      particle.age = std::fmod(particle.age + kFrame, 2.0f);
      particle.position += particle.velocity * kFrame;
    }
    for (size_t i = 0; i < bars_.size(); ++i) {
      const vec4 seen = view_ * vec4(soldiers_[i * 5].position, 1);
      bars_[i] = vec3(seen) / seen.w;
    }
  }

private:
  void step(BaselineSoldier& soldier) {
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
  std::vector<BaselineSoldier> soldiers_;
  std::vector<quat> flags_;
  std::vector<BaselineParticle> particles_;
  std::vector<vec3> bars_;
  mat4 view_{1};
};

const BenchmarkSuite kCity("city", [] {
  BenchCity city;
  addBars(city, addSoldiers());
  double dearest = 0;
  for (const float hour : {9.0f, 13.0f, 18.0f, 21.0f, 2.0f}) {
    city.shineAt(hour);
    dearest = std::max(dearest, city.medianFrame());
  }
  printResult("city_frame", dearest, "ms", 20);

  BaselineCity plain;
  ratio(
      "city_step_to_plain_arrays", 4, [&] { city.world.step(kFrame); }, [&] { plain.step(); });
});

}  // namespace

const MemberTable<WalkingSoldier> kWalkingSoldier = {{"blended", &WalkingSoldier::blended}};

}  // namespace Ostra::bench
