#include "CanvasTest.h"
#include "ui/EaseAnimationHelper.h"
#include "ui/UTweener.h"

namespace Ostra {
namespace {

class TweenTest : public CanvasTest {
protected:
  template <class T>
  Ref<T> tween() {
    const Ref<T> made = makeObject("Thing")->add<T>();
    made->m_duration = 1;
    return made;
  }
};

TEST_F(TweenTest, TweenCallsBackAtItsStartAndEnd) {
  const Ref<AutoExecute> run = makeObject("Timer")->add<AutoExecute>();
  int started = 0, finished = 0;
  run->m_delay = 0.5f;
  run->m_duration = 1;
  run->Play([&] { ++started; }, [&] { ++finished; });
  frames(4, 0.1);
  EXPECT_EQ(started, 0);
  frames(1, 0.15);
  EXPECT_EQ(started, 1);
  frames(9, 0.1);
  EXPECT_EQ(finished, 0);
  frames(1, 0.1);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(run->enabled());

  run->m_delay = 0;
  run->Play([&] { ++started; }, {});
  EXPECT_EQ(started, 2);  // without a delay, the start callback runs inside the call
  World::current().clock.setTimeScale(0);
  frames(20);
  EXPECT_TRUE(run->enabled());
  EXPECT_EQ(finished, 1);
}

TEST_F(TweenTest, TweenReplaysWheneverItsObjectIsShown) {
  const Ref<Object> object = make(R"({"name": "Glow", "components": [
      {"type": "UTweenScale", "m_playMoment": "OnEnable", "from": [0, 0, 0], "to": [2, 2, 2]}]})");
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(object->transform.localScale().x, 0);
    frames(5);
    EXPECT_NEAR(object->transform.localScale().x, 1, 1e-5);
    frames(6);
    EXPECT_EQ(object->transform.localScale().x, 2);
    object->setActive(false);
    object->setActive(true);
  }
}

TEST_F(TweenTest, PingPongWaitsBeforeEachDirection) {
  const Ref<UTweenPosition> tween = this->tween<UTweenPosition>();
  tween->m_style = AutoRun::Style::PingPong;
  tween->m_delay = 0.5f;
  tween->to = {10, 0, 0};
  tween->Play();
  const auto x = [&] { return tween->transform().position().x; };
  frames(10);
  EXPECT_NEAR(x(), 5, 1e-4);
  frames(6);  // the tween reaches its end and waits before it turns back
  EXPECT_GE(x(), 10 - 1e-4);
  const float end = x();
  frames(3);
  EXPECT_EQ(x(), end);
  frames(7);
  EXPECT_NEAR(x(), 5, 1.1);
}

// A reversed alpha tween ends with a jump to `to`. A reversed position tween ends at `from`.
TEST_F(TweenTest, ReversedAlphaTweenJumpsToItsEndValue) {
  const Ref<UTweenPosition> position = tween<UTweenPosition>();
  position->to = {10, 0, 0};
  position->SetReverse(true);
  position->Play();
  EXPECT_EQ(position->transform().position().x, 10);
  frames(12);
  EXPECT_EQ(position->transform().position().x, 0);

  const Ref<Image> image =
      put(R"({"name": "Image", "components": [{"type": "Image"}, {"type": "UTweenAlpha"}]})")->component<Image>();
  const Ref<UTweenAlpha> alpha = image->component<UTweenAlpha>();
  alpha->from = 0.2f;
  alpha->to = 0.8f;
  alpha->SetReverse(true);
  alpha->Play();
  frames(9);
  EXPECT_NEAR(image->color.a, 0.26f, 1e-4);
  frames(3);
  EXPECT_EQ(image->color.a, 0.8f);
}

TEST_F(TweenTest, TweenDoesntSetItsEndValueIfOnFinishedIsReplaced) {
  const Ref<UTweenScale> tween = this->tween<UTweenScale>();
  tween->to = vec3(1);
  tween->curve.keys = {{0, 0, 0, 0}, {1, 1.5f, 0, 0}};  // this curve ends at a scale of 1.5, not at `to`
  int finished = 0;
  tween->onFinished += [&] { ++finished; };
  tween->Play();
  frames(11);
  EXPECT_EQ(tween->transform().localScale(), vec3(1));
  tween->onFinished = [&] { ++finished; };
  tween->Play();
  frames(11);
  EXPECT_NEAR(tween->transform().localScale().x, 1.5f, 1e-5);
  EXPECT_EQ(finished, 2);
}

TEST_F(TweenTest, CopyOfATweenDoesntCallTheListenersOfItsOriginal) {
  const Ref<UTweenScale> original = tween<UTweenScale>();
  original->to = vec3(3);
  int finished = 0;
  original->onFinished += [&] { ++finished; };
  const Ref<UTweenScale> copy = instantiate(original->object())->component<UTweenScale>();
  copy->Play();
  frames(12);
  EXPECT_EQ(copy->transform().localScale(), vec3(3));
  EXPECT_EQ(original->transform().localScale(), vec3(1));
  EXPECT_EQ(finished, 0);
}

TEST_F(TweenTest, ZeroDurationEndsAtOnce) {
  const Ref<UTweenWidth> tween = put(R"({"name": "Bar", "components": [{"type": "RectTransform"},
      {"type": "UTweenWidth", "m_duration": 0, "from": 10, "to": 50}]})")
                                     ->component<UTweenWidth>();
  tween->Play();
  frames(1);
  EXPECT_EQ(tween->component<RectTransform>()->size(), vec2(50, 100));
}

TEST_F(TweenTest, GroupSynchronisesItsTweens) {
  const Ref<UTweenGroup> group = tween<UTweenGroup>();
  const Ref<UTweenScale> shown = tween<UTweenScale>(), hidden = tween<UTweenScale>();
  group->AddTweener(shown);
  group->AddTweener(hidden);
  hidden->object().setActive(false);
  group->Play(false);
  frames(3);
  EXPECT_EQ(shown->GetTime(), group->GetTime());
  EXPECT_EQ(hidden->GetTime(), 0);
  EXPECT_EQ(UTweener::MaxTweener({shown, group, hidden}), Ref<UTweener>(shown));
  hidden->m_delay = 1;
  EXPECT_EQ(UTweener::MaxTweener({shown, group, hidden}), Ref<UTweener>(hidden));
  EXPECT_FALSE(UTweener::MaxTweener({}));
}

TEST(Easings, EasingsRunFromStartToEnd) {
  using Ease = EaseAnimationHelper;
  struct Case {
    const char* name;
    float (*ease)(float, float, float);
    float middle;  // value at half the time, for an easing from 0 to 1
  };
  for (const Case& each : {Case{"linear", Ease::linear, 0.5f}, {"spring", Ease::spring, 1.051016f},
           {"inQuad", Ease::easeInQuad, 0.25f}, {"outQuad", Ease::easeOutQuad, 0.75f},
           {"inOutQuad", Ease::easeInOutQuad, 0.5f}, {"inCubic", Ease::easeInCubic, 0.125f},
           {"outCubic", Ease::easeOutCubic, 0.875f}, {"inOutCubic", Ease::easeInOutCubic, 0.5f},
           {"inQuart", Ease::easeInQuart, 0.0625f}, {"outQuart", Ease::easeOutQuart, 0.9375f},
           {"inOutQuart", Ease::easeInOutQuart, 0.5f}, {"inQuint", Ease::easeInQuint, 0.03125f},
           {"outQuint", Ease::easeOutQuint, 0.96875f}, {"inOutQuint", Ease::easeInOutQuint, 0.5f},
           {"inSine", Ease::easeInSine, 0.292893f}, {"outSine", Ease::easeOutSine, 0.707107f},
           {"inOutSine", Ease::easeInOutSine, 0.5f}, {"inExpo", Ease::easeInExpo, 0.03125f},
           {"outExpo", Ease::easeOutExpo, 0.96875f}, {"inOutExpo", Ease::easeInOutExpo, 0.5f},
           {"inCirc", Ease::easeInCirc, 0.133975f}, {"outCirc", Ease::easeOutCirc, 0.866025f},
           {"inOutCirc", Ease::easeInOutCirc, 0.5f}, {"inBounce", Ease::easeInBounce, 0.234375f},
           {"outBounce", Ease::easeOutBounce, 0.765625f}, {"inOutBounce", Ease::easeInOutBounce, 0.5f},
           {"inBack", Ease::easeInBack, -0.087698f}, {"outBack", Ease::easeOutBack, 1.087698f},
           {"inOutBack", Ease::easeInOutBack, 0.5f}, {"inElastic", Ease::easeInElastic, -0.015625f},
           {"outElastic", Ease::easeOutElastic, 1.015625f}, {"inOutElastic", Ease::easeInOutElastic, 0.5f}}) {
    SCOPED_TRACE(each.name);
    EXPECT_NEAR(each.ease(3, 8, 0), 3, 0.005);
    EXPECT_NEAR(each.ease(3, 8, 1), 8, 0.005);
    EXPECT_NEAR(each.ease(0, 1, 0.5f), each.middle, 1e-3);
  }
  EXPECT_EQ(Ease::clerp(350, 10, 0.5f), 360);
  EXPECT_EQ(Ease::clerp(10, 350, 0.5f), 0);
  EXPECT_EQ(Ease::linear(0, 10, 1.5f), 10);
  EXPECT_EQ(Ease::easeInQuad(0, 10, 2), 40);
  EXPECT_EQ(Ease::punch(5, 1), 0);
  EXPECT_NEAR(Ease::punch(1, 0.075f), 0.594604f, 1e-5);
}

}  // namespace
}  // namespace Ostra
