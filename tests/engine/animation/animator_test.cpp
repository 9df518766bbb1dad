#include "animation/Animator.h"
#include "WorldTest.h"
#include "animation/Animation.h"
#include "resources/Resources.h"

namespace Ostra {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TestFiles : public AssetSource {
public:
  std::map<std::string, std::string> files;
  std::optional<std::string> read(const std::string& path) override {
    const auto found = files.find(path);
    return found == files.end() ? std::nullopt : std::optional(found->second);
  }
};

// Has methods that the events of animations call. Records the calls of finish() and step().
class AnimationEventRecorder : public Component {
public:
  static std::vector<std::string> take() { return std::exchange(*heard, {}); }
  void finish() { heard->emplace_back("finish"); }
  void step(const std::string& foot) { heard->push_back("step " + foot); }
  void leave() { destroyNow(object()); }
  inline static const Global<std::vector<std::string>> heard;
};

class AnimationTest : public WorldTest {
protected:
  AnimationTest() {
    auto source = std::make_unique<TestFiles>();
    source->files = {
        {"Idle.clip.json", R"({"length": 2, "loops": true, "tracks": [
            {"path": "Arm", "property": "Rotation", "times": [0, 2], "values": [[0, 0, 0], [0, 90, 0]]}]})"},
        {"Unit/Run.clip.json", R"({"length": 0.5, "loops": true, "tracks": [
            {"path": "Arm", "property": "Position", "times": [0, 0.5], "values": [[0, 0, 0], [5, 0, 0]]}],
            "events": [{"time": 0.5, "method": "step", "argument": "right"},
                       {"time": 0.2, "method": "step", "argument": "left"}]})"},
        {"Attack.clip.json", R"({"events": [{"time": 1, "method": "finish"}]})"},
        {"Unit.animator.json", R"({
            "parameters": [
              {"name": "isMove"}, {"name": "Attack", "kind": "Trigger"}, {"name": "AnimSpeed", "value": 1}],
            "states": [
              {"name": "Idle", "clip": "Idle", "transitions": [{"to": "Run", "when": [{"parameter": "isMove"}]}]},
              {"name": "Run", "clip": "Unit/Run", "transitions": [
                 {"to": "Idle", "when": [{"parameter": "isMove", "test": "Off"}], "fade": 0.4}]},
              {"name": "Attack", "clip": "Attack", "speedParameter": "AnimSpeed", "transitions": [{"to": "Idle"}]}],
            "always": [{"to": "Attack", "when": [{"parameter": "Attack"}]}]})"},
        {"Quick.animator.json", R"({"like": "Unit", "clips": {"Idle": "Unit/Run"}})"},
        {"Broken.animator.json", R"({"states": [{"name": "Idle", "transitions": [{"to": "Fly"}]}]})"},
        {"Broken.clip.json", R"({"tracks": [{"times": [0, 1], "values": [[0, 0, 0]]}]})"},
    };
    service<Resources>().add(std::move(source));
    unit = make(R"({"name": "unit", "components": [{"type": "AnimationEventRecorder"}],
        "children": [{"name": "Arm", "position": [1, 2, 3]}]})");
  }

  Ref<Animator> animate() const {
    const Ref<Animator> animator = unit->add<Animator>();
    animator->controller = loadResource<AnimatorController>("Unit");
    return animator;
  }
  const Transform& arm() const { return unit->child("Arm")->transform; }

  Ref<Object> unit;
};

using Animators = AnimationTest;

TEST_F(Animators, AnimatorChangesStatesAndUsesScaledTime) {
  const Ref<Animator> animator = animate();
  frames();
  EXPECT_TRUE(animator->state().is("Idle"));
  frames(10);
  EXPECT_NEAR(animator->state().time, 0.5, 1e-5);
  EXPECT_NEAR(arm().localAngles().y, 45, 1e-3);
  World::current().clock.setTimeScale(0);
  frames(10);
  EXPECT_NEAR(arm().localAngles().y, 45, 1e-3);
  World::current().clock.setTimeScale(1);

  animator->set("isMove", true);
  frames();
  EXPECT_TRUE(animator->state().is("Run"));
  EXPECT_EQ(animator->state().length, 0.5f);
  EXPECT_NEAR(arm().localAngles().y, 0, 1e-3);  // what a state doesn't animate returns to its rest pose
  animator->speed = 2;
  frames(4);
  EXPECT_NEAR(animator->state().time, 1.6, 1e-5);
  EXPECT_NEAR(arm().localPosition().x, 3, 1e-4);

  // The animation fades back to Idle over 0.4 s. A frame at double speed takes 0.2 s, half of that.
  animator->set("isMove", false);
  frames();
  EXPECT_TRUE(animator->state().is("Idle"));
  frames();
  EXPECT_NEAR(arm().localPosition().x, (3 + 1) / 2.0f, 1e-4);
  frames(2);
  EXPECT_EQ(arm().localPosition(), vec3(1, 2, 3));
}

// Between two steps of a battle, pictures are drawn without game time. How many of them there are must not matter.
TEST_F(Animators, TransitionWaitsUntilTimePasses) {
  const Ref<Animator> animator = animate();
  frames();
  animator->set("isMove", true);
  frames(3, 0);
  EXPECT_TRUE(animator->state().is("Idle"));
  frames();
  EXPECT_TRUE(animator->state().is("Run"));
  EXPECT_EQ(animator->state().time, 0);
}

TEST_F(Animators, ControllerMayCopyAnotherOneAndReplaceSomeClips) {
  const auto quick = loadResource<AnimatorController>("Quick"), unit = loadResource<AnimatorController>("Unit");
  ASSERT_EQ(quick->states.size(), 3);
  EXPECT_EQ(quick->states[0].clip, unit->states[1].clip);
  EXPECT_EQ(quick->states[2].clip, unit->states[2].clip);
  EXPECT_NE(unit->states[0].clip, unit->states[1].clip);
}

TEST_F(Animators, TriggerIsUsedOnceAndParameterScalesTheSpeed) {
  const Ref<Animator> animator = animate();
  frames();
  animator->setTrigger("Attack");
  animator->set("AnimSpeed", 2);
  frames(4);
  EXPECT_TRUE(animator->state().is(HashedAnimatorName::idOf("Attack")));
  EXPECT_NEAR(animator->state().time, 0.6, 1e-5);
  EXPECT_EQ(animator->get("Attack"), 0);
  EXPECT_THAT(AnimationEventRecorder::take(), IsEmpty());
  frames(2);
  EXPECT_THAT(AnimationEventRecorder::take(), ElementsAre("finish"));
  EXPECT_TRUE(animator->state().is("Idle"));  // the transition happened at the end of the clip
  animator->setTrigger("Attack");
  animator->resetTrigger("Attack");
  frames();
  EXPECT_TRUE(animator->state().is("Idle"));
}

TEST_F(Animators, AnimatorPlaysFadesStopsAndRebinds) {
  const Ref<Animator> animator = animate();
  animator->set("isMove", true);
  animator->play("Run", 4.4f);
  EXPECT_NEAR(animator->state().time, 4.4, 1e-5);
  frames();
  EXPECT_NEAR(arm().localPosition().x, 3, 1e-4);
  EXPECT_THAT(AnimationEventRecorder::take(), IsEmpty());  // events before the start position aren't raised

  animator->set("isMove", false);
  // The transition lasts 0.4 s: 0.8 times the length of the state Run, which is 0.5 s.
  animator->crossFade("Idle", 0.8f);
  frames(3);
  EXPECT_NEAR(arm().localPosition().x, 1.5, 1e-4);
  animator->stop();
  frames(5);
  EXPECT_NEAR(arm().localPosition().x, 1.5, 1e-4);

  animator->set("isMove", 1);
  animator->rebind();
  EXPECT_EQ(arm().localPosition(), vec3(1, 2, 3));
  EXPECT_EQ(animator->get("isMove"), 0);
  frames(2);
  EXPECT_NEAR(animator->state().time, 0.1, 1e-5);
}

TEST_F(Animators, DisabledAnimatorPausesAndReactivatedObjectRestarts) {
  const Ref<Animator> animator = animate();
  animator->set("isMove", true);
  animator->play("Run");
  frames(3);
  animator->setEnabled(false);
  frames(5);
  EXPECT_NEAR(animator->state().time, 0.6, 1e-5);
  animator->setEnabled(true);
  unit->setActive(false);
  unit->setActive(true);
  EXPECT_TRUE(animator->state().is("Idle"));
  EXPECT_EQ(arm().localPosition(), vec3(1, 2, 3));

  // A copy of a running animator moves its own objects.
  animator->set("isMove", true);
  frames(3);
  const Ref<Object> copy = instantiate(*unit);
  EXPECT_TRUE(copy->component<Animator>()->state().is("Idle"));
  copy->component<Animator>()->set("isMove", true);
  copy->component<Animator>()->play("Run", 0.5f);
  destroyNow(unit);
  frames();
  EXPECT_NEAR(copy->child("Arm")->transform.localPosition().x, 3.5, 1e-4);
}

TEST_F(Animators, AnimatorReportsEachFaultOnce) {
  EXPECT_EQ(loadResource<AnimatorController>("Broken"), nullptr);
  EXPECT_TRUE(log.take("Broken.animator.json: there is no state 'Fly'"));
  EXPECT_EQ(loadResource<AnimationClip>("Broken"), nullptr);
  EXPECT_TRUE(log.take("Broken.clip.json: the track of '' has 2 times and 1 values"));
  const Ref<Animator> animator = animate();
  animator->set("isFlying", 1);
  animator->set("isFlying", 1);
  EXPECT_TRUE(log.take("no parameter 'isFlying'"));
  animator->logsUnknownNames = false;
  animator->play("Fly");
  unit->add<Animator>()->logsUnknownNames = false;  // an animator without a controller does nothing
  frames();
}

using Animations = AnimationTest;

TEST_F(Animations, AnimationPlaysByNameAndRaisesEventsInEachLoop) {
  const Ref<Animation> animation = unit->add<Animation>();
  animation->clips = {loadResource<AnimationClip>("Attack"), loadResource<AnimationClip>("Unit/Run")};
  animation->play("Run");
  frames(3);
  EXPECT_THAT(AnimationEventRecorder::take(), ElementsAre("step left"));
  animation->play("Run");  // does nothing, because this clip is already playing
  frames(1, 1);            // the clip repeats twice within this frame
  EXPECT_THAT(AnimationEventRecorder::take(), ElementsAre("step right", "step left", "step right", "step left"));
  EXPECT_TRUE(animation->isPlaying());

  animation->play();
  frames(9);
  EXPECT_THAT(AnimationEventRecorder::take(), IsEmpty());
  EXPECT_TRUE(animation->isPlaying());
  frames();
  EXPECT_THAT(AnimationEventRecorder::take(), ElementsAre("finish"));
  EXPECT_FALSE(animation->isPlaying());
  animation->play("Fly");
  EXPECT_TRUE(log.take("no clip 'Fly'"));
}

TEST_F(Animations, LoopingClipWithoutLengthRaisesItsEventOnce) {
  const Ref<Animation> animation = unit->add<Animation>();
  const auto clip = std::make_shared<AnimationClip>();
  clip->length = 1e-30f;
  clip->loops = true;
  clip->events.push_back({0, "finish"});
  animation->clips = {clip};
  animation->play();
  frames(3);
  EXPECT_THAT(AnimationEventRecorder::take(), ElementsAre("finish"));
}

TEST_F(Animations, EventsAddedWhilePlayingAreRaised) {
  const Ref<Animation> animation = unit->add<Animation>();
  const auto clip = std::make_shared<AnimationClip>();
  clip->length = 2;
  animation->clips = {clip};
  animation->play();
  frames(5);
  clip->events.push_back({1.8f, "finish"});
  clip->events.push_back({2.3f, "leave"});  // an event beyond the end of the clip is raised at the end
  clip->events.push_back({2, "fly"});
  frames(14);
  EXPECT_THAT(AnimationEventRecorder::take(), ElementsAre("finish"));
  EXPECT_TRUE(unit);
  frames(2);
  EXPECT_FALSE(unit);
}

}  // namespace

const MemberTable<AnimationEventRecorder> kAnimationEventRecorder =
    Members<&AnimationEventRecorder::finish, &AnimationEventRecorder::step, &AnimationEventRecorder::leave>{};

}  // namespace Ostra
