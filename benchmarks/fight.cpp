#include "Bench.h"
#include "BenchCity.h"
#include "animation/Animator.h"
#include "canvas/Image.h"
#include "objects/Template.h"
#include "resources/Resources.h"

namespace Ostra::bench {
namespace {

constexpr int kFighters = 300, kInARow = 30;

// Alternates between walking and attacking.
class WalkingAndAttackingUnit : public Component {
public:
  // kEvery: seconds of walking, then of attacking. kMark: seconds for which the visual effect of a hit is shown.
  static constexpr float kEvery = 1.5f, kMark = 0.3f;
  float time = 0;
  bool strikes = false;
  Ref<Object> mark;  // the visual effect of a hit

  void onFrame() override {
    constexpr float kSpeed = 0.5f;  // cells per second
    const float passed = World::current().clock.delta();
    const Ref<Animator> animator = component<Animator>();
    if ((time += passed) >= kEvery) {
      time -= kEvery;
      strikes = !strikes;
      animator->set("isMove", !strikes);
      if (strikes) animator->setTrigger("Attack");
    }
    mark->setActive(strikes && time < kMark);
    if (!strikes) transform().setLocalPosition(transform().localPosition() + transform().forward() * kSpeed * passed);
  }
};

void addFighters(BenchCity& city) {
  constexpr const char* kKinds[] = {"unit_shibing", "unit_changqiang", "unit_daodun", "unit_gongshou", "unit_qibing"};
  const std::shared_ptr<Template> bar = loadResource<Template>("Widgets/LifeBar"),
                                  mark = loadResource<Template>("GameAssets/ParticleForBattle/Skill/Strike");
  for (int i = 0; i < kFighters; ++i) {
    const char* const kind = kKinds[i % std::size(kKinds)];
    const Ref<Object> fighter = instantiate(*loadResource<Template>(fmt::format("GameAssets/UnitModel/{}", kind)));
    fighter->transform.setPosition({i % kInARow * 1.9f - 27, 0, i / kInARow * 4 - 20});
    fighter->transform.setAngles({0, i * 37, 0});
    const Ref<WalkingAndAttackingUnit> brawler = fighter->add<WalkingAndAttackingUnit>();
    brawler->time = WalkingAndAttackingUnit::kEvery * static_cast<float>(i) / kFighters;
    brawler->mark = instantiate(*mark, fighter);
    if (const Ref<Object> armour = fighter->child("Figure/Body/Rank")) armour->setActive(true);
    const Ref<Object> life = instantiate(*bar, city.canvas());
    life->child("Group_Hp")->setActive(true);
    life->child("Group_Hp/Image_HPBar")->component<Image>()->color =
        i % 2 ? Color{0.86f, 0.3f, 0.22f} : Color{0.42f, 0.78f, 0.36f};
    city.follow(life, fighter);
  }
}

const BenchmarkSuite kFight("fight", [] {
  BenchCity city;
  addFighters(city);
  printResult("fight_frame", city.medianFrame(), "ms", 30);
  duration("fight_step", "ms", 0.2, [&] { city.world.step(BenchCity::kFrame); });
});

}  // namespace

const MemberTable<WalkingAndAttackingUnit> kWalkingAndAttackingUnit = {{"time", &WalkingAndAttackingUnit::time}};

}  // namespace Ostra::bench
