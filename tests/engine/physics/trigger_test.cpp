#include "physics/Trigger.h"
#include "WorldTest.h"
#include "physics/Collider.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Unit : public Component, public TriggerVolumeListener {
public:
  static std::vector<std::string> take() { return std::exchange(*heard, {}); }
  void onTriggerEntered(Collider& other) override {
    heard->push_back(object().name + " met " + other.object().name);
    if (then) then();
  }
  std::function<void()> then;
  inline static const Global<std::vector<std::string>> heard;
};

struct Body {
  bool isTrigger = false, moves = false;
};

class Triggers : public WorldTest {
protected:
  // Creates a unit with a box of size 1.
  static Ref<Unit> place(const char* name, float x, const Body& body = {}) {
    const Ref<Object> object = makeObject(name);
    object->transform.setPosition({x, 0, 0});
    if (body.moves) object->add<MovingColliderMarker>();
    object->add<BoxCollider>()->setTrigger(body.isTrigger);
    return object->add<Unit>();
  }
};

TEST_F(Triggers, BothCollidersAreNotifiedOncePerContact) {
  place("hero", 0, {.isTrigger = true, .moves = true});
  const auto bullet = place("bullet", 3);
  frames(2);
  EXPECT_THAT(Unit::take(), IsEmpty());

  bullet->transform().setPosition({1.01f, 0, 0});  // the bullet almost touches the hero
  frames();
  EXPECT_THAT(Unit::take(), IsEmpty());
  bullet->transform().setPosition({0.9f, 0, 0});
  frames();
  EXPECT_THAT(Unit::take(), ElementsAre("hero met bullet", "bullet met hero"));
  bullet->transform().setPosition({0.1f, 0, 0});
  frames(3);
  EXPECT_THAT(Unit::take(), IsEmpty());

  bullet->transform().setPosition({3, 0, 0});
  frames();
  bullet->transform().setPosition({0, 0, 0});
  frames();
  EXPECT_THAT(Unit::take(), ElementsAre("hero met bullet", "bullet met hero"));

  // An object that returns from a pool within a frame makes a new contact.
  bullet->object().setActive(false);
  bullet->object().setActive(true);
  frames();
  EXPECT_THAT(Unit::take(), ElementsAre("hero met bullet", "bullet met hero"));
}

// Between two steps of a battle, pictures are drawn without game time. How many of them there are must not matter.
TEST_F(Triggers, ContactWaitsUntilTimePasses) {
  place("hero", 0, {.isTrigger = true, .moves = true});
  place("bullet", 0);
  frames(3, 0);
  EXPECT_THAT(Unit::take(), IsEmpty());
  frames();
  EXPECT_THAT(Unit::take(), ElementsAre("hero met bullet", "bullet met hero"));
}

TEST_F(Triggers, ContactNeedsATriggerAndAMovingBody) {
  constexpr Body kWall{}, kTrigger{.isTrigger = true}, kMoving{.moves = true}, kBoth{.isTrigger = true, .moves = true};
  struct Case {
    const char* name;
    Body first, second;
    bool meet;
  };
  for (const Case& each : std::vector<Case>{
           {"two walls", kWall, kWall, false},
           {"two triggers", kTrigger, kTrigger, false},
           {"two moving bodies", kMoving, kMoving, false},
           {"a trigger and a moving body", kTrigger, kMoving, true},
           {"a moving trigger and a wall", kBoth, kWall, true},
           {"two moving triggers", kBoth, kBoth, true},
       }) {
    const auto first = place("a", 0, each.first);
    const auto second = place("b", 0.5f, each.second);
    frames();
    EXPECT_EQ(!Unit::take().empty(), each.meet) << each.name;
    destroyNow(Ref(first->object()));
    destroyNow(Ref(second->object()));
  }

  // A MovingColliderMarker can be added after the colliders, even to their parent. A collider can become a trigger
  // later.
  const auto area = place("area", 0);
  const auto child = place("child", 0);
  const Ref<Object> ship = makeObject("ship");
  child->object().setParent(ship);
  frames();
  ship->add<MovingColliderMarker>();
  frames();
  EXPECT_THAT(Unit::take(), IsEmpty());
  area->component<Collider>()->setTrigger(true);
  frames();
  EXPECT_THAT(Unit::take(), ElementsAre("area met child", "child met area"));
}

TEST_F(Triggers, CollidersOfOneBodyDontCollide) {
  const auto hero = place("hero", 0, {.isTrigger = true, .moves = true});
  hero->object().add<CapsuleCollider>();
  const auto sword = place("sword", 0);
  sword->object().setParent(hero->object());
  frames();
  EXPECT_THAT(Unit::take(), IsEmpty());
  sword->object().setParent({});
  frames();
  EXPECT_THAT(Unit::take(), ElementsAre("hero met sword", "sword met hero"));
}

TEST_F(Triggers, DestroyingTheOtherColliderEndsTheContact) {
  const auto hero = place("hero", 0, {.isTrigger = true, .moves = true});
  const auto bullet = place("bullet", 0);
  hero->then = [&] { destroy(Ref(bullet->object())); };
  frames(2);
  EXPECT_THAT(Unit::take(), ElementsAre("hero met bullet"));

  place("arrow", 0);
  hero->then = [] { throw Error("hero fell over"); };
  frames();
  EXPECT_THAT(Unit::take(), ElementsAre("hero met arrow", "arrow met hero"));
  EXPECT_TRUE(log.take("hero fell over"));
}

}  // namespace
}  // namespace Ostra
