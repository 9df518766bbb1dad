#include "animation/Tween.h"
#include "WorldTest.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Tweens_ : public WorldTest {
protected:
  float x() const { return object->transform.position().x; }
  const Ref<Object> object = makeObject("panel");
  std::vector<std::string> heard;
  Callback<> note(const char* what) {
    return [this, what] { heard.emplace_back(what); };
  }
};

TEST_F(Tweens_, TweenOfZeroSecondsEndsInTheNextFrame) {
  moveTo(*object, {1, 0, 0}, 0).then(note("at once"));
  moveTo(*object, {3, 0, 0}, 0.3f).then([this] {
    heard.emplace_back("moved");
    moveTo(*object, {9, 0, 0}, 0).then(note("again"));
  });
  EXPECT_EQ(x(), 0);
  EXPECT_THAT(heard, IsEmpty());
  frames();
  EXPECT_THAT(heard, ElementsAre("at once"));
  frames();
  EXPECT_FLOAT_EQ(x(), 1 + 2 * 2 / 3.0f);  // starts at the position that the first tween has reached
  frames();
  EXPECT_THAT(heard, ElementsAre("at once", "moved"));
  EXPECT_EQ(x(), 3);
  frames();
  EXPECT_THAT(heard, ElementsAre("at once", "moved", "again"));
  EXPECT_EQ(x(), 9);
}

TEST_F(Tweens_, TweenFollowsTheScaledClockUnlessUnscaled) {
  const Ref<Object> menu = makeObject("menu");
  moveTo(*object, {10, 0, 0}, 1).after(0.5f);
  moveTo(*menu, {10, 0, 0}, 1).unscaled();
  World::current().clock.setTimeScale(2);
  frames(5);
  EXPECT_NEAR(x(), 5, 1e-4);
  EXPECT_NEAR(menu->transform.position().x, 5, 1e-4);
  World::current().clock.setTimeScale(0);
  frames(5);
  EXPECT_NEAR(x(), 5, 1e-4);
  EXPECT_EQ(menu->transform.position().x, 10);
}

TEST_F(Tweens_, TweenCanBePausedSampledAndRestarted) {
  Tween way = moveTo(*object, {10, 0, 0}, 1).then(note("there"));
  frames(4);
  way.pause();
  frames(20);
  EXPECT_NEAR(x(), 4, 1e-4);
  way.sample(0.8f);
  EXPECT_NEAR(x(), 8, 1e-4);
  way.pause(false);
  frames(3);
  EXPECT_THAT(heard, ElementsAre("there"));
  way.restart();
  frames(3);
  EXPECT_NEAR(x(), 3, 1e-4);
  frames(10);
  EXPECT_THAT(heard, ElementsAre("there", "there"));
}

TEST_F(Tweens_, TweenEndsSilentlyWithItsTargetOrWhenStopped) {
  scaleTo(*object, vec3(0), 0.1f).then(note("shrunk"));
  const Ref<Object> other = makeObject("other");
  Tween stopped = moveTo(*other, {5, 0, 0}, 1).then(note("moved"));
  tween(other, 0.2f, [&](float part) {
    if (part == 1) destroy(other);
  }).then(note("ended itself"));
  destroy(object);
  frames();
  EXPECT_TRUE(stopped.running());
  stopped.stop();
  EXPECT_FALSE(stopped.running());
  frames(20);
  EXPECT_THAT(heard, IsEmpty());
}

TEST_F(Tweens_, FailingTweenEndsAndOthersContinue) {
  tween(object, 1, [](float) { throw Error("no such panel"); }).then(note("done"));
  moveTo(*object, {5, 0, 0}, 0.2f);
  frames(20);
  EXPECT_EQ(x(), 5);
  EXPECT_THAT(heard, IsEmpty());
  EXPECT_TRUE(log.take("A tween of panel: no such panel"));
}

TEST_F(Tweens_, PathTweenMovesAtConstantSpeed) {
  std::vector<int> reached;
  moveAlong(*object, {{1, 0, 0}, {2, 0, 0}, {2, 0, 0}, {2, 0, 3}}, 0.8f, [&](int point) { reached.push_back(point); });
  frames();
  EXPECT_NEAR(object->transform.position().x, 1.5, 1e-4);
  EXPECT_THAT(reached, ElementsAre(0));
  frames(3);
  EXPECT_NEAR(object->transform.position().z, 1, 1e-4);
  EXPECT_THAT(reached, ElementsAre(0, 1, 2));
  frames(4);
  EXPECT_EQ(object->transform.position(), vec3(2, 0, 3));
  EXPECT_THAT(reached, ElementsAre(0, 1, 2, 3));
}

TEST_F(Tweens_, ShakesAddToOtherMovementAndLeaveNoOffset) {
  shake(*object, {1, 0, 1}, 0.2f);
  shake(*object, {1, 0, 0}, 0.3f);
  frames(3, 0.03);
  EXPECT_GT(std::abs(object->transform.localPosition().z), 0.01f);
  object->transform.setLocalPosition(object->transform.localPosition() + vec3(4, 0, 0));
  frames(10, 0.03);
  EXPECT_LT(glm::distance(object->transform.localPosition(), {4, 0, 0}), 1e-5f);
}

TEST(Easings, EasingsRunFromZeroToOne) {
  for (const Easing easing : {ease::linear, ease::inQuad, ease::outQuad, ease::inOutQuad, ease::outCubic, ease::inBack,
           ease::outBack, ease::outBounce}) {
    EXPECT_NEAR(easing(0), 0, 1e-6);
    EXPECT_NEAR(easing(1), 1, 1e-6);
    for (float time = 0; time < 1; time += 0.01f)  // the values have no jumps
      EXPECT_LT(std::abs(easing(time + 0.01f) - easing(time)), 0.08f) << time;
  }
  EXPECT_GT(ease::outBack(0.6f), 1);
  EXPECT_NEAR(ease::outBounce(0.5f), 0.765625f, 1e-6);
}

}  // namespace
}  // namespace Ostra
