#include "WorldTest.h"
#include "objects/Scenes.h"

namespace Ostra {
namespace {

// Records its callbacks.
class CallbackRecorder : public Component {
public:
  static std::vector<std::string>& heard() {
    static Global<std::vector<std::string>> heard;
    return *heard;
  }
  static std::vector<std::string> take() { return std::exchange(heard(), {}); }
  void note(const std::string& what) const { heard().push_back(object().name + " " + what); }

  void onCreated() override { note("created"); }
  void onEnabled() override { note("enabled"); }
  void onStart() override { note("start"); }
  void onFixedStep() override { note("step"); }
  void onFrame() override { note("frame"); }
  void onAnimation() override { note("animation"); }
  void onLate() override { note("late"); }
  void onDisabled() override { note("disabled"); }
  void onDestroyed() override { note("destroyed"); }
};

// Calls `act` in each frame.
class FrameActor : public Component {
public:
  std::function<void()> act;
  void onFrame() override {
    if (act) act();
  }
};

using testing::ElementsAre;
using testing::IsEmpty;

class Objects_ : public WorldTest {};

TEST_F(Objects_, CallbacksRunInOrderAndOnlyWhenTheStateChanges) {
  const Ref<Object> a = makeObject("a");
  const Ref<CallbackRecorder> witness = a->add<CallbackRecorder>();
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("a created", "a enabled"));
  frames();
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("a start", "a step", "a frame", "a animation", "a late"));

  witness->setEnabled(false);
  a->setActive(false);
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("a disabled"));
  witness->setEnabled(true);
  frames();
  EXPECT_THAT(CallbackRecorder::take(), IsEmpty());
  a->setActive(true);
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("a enabled"));

  destroy(a);
  EXPECT_THAT(CallbackRecorder::take(), IsEmpty());
  frames();
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("a disabled", "a destroyed"));
}

TEST_F(Objects_, OnCreatedOfAnInactiveObjectRunsAtItsFirstActivation) {
  const Ref<Object> parent = makeObject("parent");
  parent->setActive(false);
  const Ref<Object> child = makeObject("child", parent);
  child->add<CallbackRecorder>();
  const Ref<Object> never = makeObject("never", parent);
  never->setActive(false);
  never->add<CallbackRecorder>();
  EXPECT_THAT(CallbackRecorder::take(), IsEmpty());
  parent->setActive(true);
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("child created", "child enabled"));
  destroyNow(parent);
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("child disabled", "child destroyed"));
}

TEST_F(Objects_, ComponentsRunInTheOrderOfTheirFirstActivation) {
  const Ref<Object> a = makeObject("a"), b = makeObject("b");
  class OnlyFrames : public Component {
  public:
    void onFrame() override { CallbackRecorder::heard().push_back(object().name); }
  };
  a->add<OnlyFrames>();
  b->add<OnlyFrames>();
  a->setActive(false);
  a->setActive(true);
  frames();
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("a", "b"));
}

TEST_F(Objects_, ComponentCreatedDuringAnUpdateIsUpdatedFromTheNextFrameOn) {
  const Ref<FrameActor> maker = makeObject("maker")->add<FrameActor>();
  Ref<Object> made;
  maker->act = [&] {
    if (!made) (made = makeObject("made"))->add<CallbackRecorder>();
  };
  frames();
  EXPECT_THAT(CallbackRecorder::take(),
      ElementsAre("made created", "made enabled", "made start", "made animation", "made late"));
  frames();
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("made step", "made frame", "made animation", "made late"));
}

TEST_F(Objects_, FailingCallbackIsLoggedAndOthersContinue) {
  makeObject("bad", makeObject("top"))->add<FrameActor>()->act = [] { throw Error("no luck"); };
  makeObject("good")->add<CallbackRecorder>();
  CallbackRecorder::take();
  frames();
  EXPECT_THAT(CallbackRecorder::take(), testing::Contains("good frame"));
  EXPECT_TRUE(log.take("onFrame of top/bad (FrameActor): no luck"));
}

TEST_F(Objects_, DestroyedObjectIsNullAtOnceAndFreedAtTheEndOfTheFrame) {
  const Ref<Object> parent = makeObject("parent");
  const Ref<Object> child = makeObject("child", parent);
  const Ref<CallbackRecorder> witness = child->add<CallbackRecorder>();
  const uint64_t id = child.id();
  destroy(child);
  EXPECT_FALSE(child);
  EXPECT_FALSE(witness);
  EXPECT_TRUE(child == nullptr);
  EXPECT_EQ(child, Ref<Object>());
  const Ref<Object> other = makeObject("other");
  destroy(other);
  EXPECT_NE(child, other);
  EXPECT_EQ(parent->childCount(), 0u);
  EXPECT_FALSE(findObject("child"));
  EXPECT_FALSE(findComponent<CallbackRecorder>());
  EXPECT_EQ(child->parent(), parent);  // the object stays complete until the frame ends
  EXPECT_EQ(witness->object().name, "child");

  frames();
  EXPECT_THROW(child->name = "", MissingObject);
  EXPECT_THROW(witness->note("x"), MissingObject);
  EXPECT_EQ(child.id(), id);
  EXPECT_NE(makeObject("next").id(), id);
}

TEST_F(Objects_, DestroyNowRunsTheCallbacksInsideTheCall) {
  const Ref<Object> a = makeObject("a");
  a->add<CallbackRecorder>();
  a->add<FrameActor>()->act = [a] {
    destroyNow(a);
    EXPECT_THROW(a->name = "", MissingObject);
  };
  CallbackRecorder::take();
  frames();
  EXPECT_THAT(CallbackRecorder::take(), ElementsAre("a start", "a step", "a frame", "a disabled", "a destroyed"));
}

TEST_F(Objects_, ChildrenMayBeDestroyedDuringIteration) {
  const Ref<Object> parent = makeObject("parent");
  for (const char* name : {"a", "b", "c"}) makeObject(name, parent);
  for (const Ref<Object>& child : parent->children()) destroyNow(child);
  EXPECT_EQ(parent->childCount(), 0u);
}

TEST_F(Objects_, SearchByNameIncludesInactiveChildren) {
  const Ref<Object> top = make(R"({"name": "top", "children": [
      {"name": "off", "active": false, "children": [{"name": "deep"}]}, {"name": "on"}]})");
  top->child("off/deep")->add<CallbackRecorder>();
  const Ref<CallbackRecorder> on = top->child("on")->add<CallbackRecorder>();
  on->setEnabled(false);
  EXPECT_TRUE(top->child("off"));
  EXPECT_FALSE(top->child("nobody"));
  EXPECT_THROW(top->child(2), Error);
  EXPECT_FALSE(findObject("deep"));
  EXPECT_EQ(top->componentBelow<CallbackRecorder>(Search::Active), on);
  EXPECT_EQ(top->componentsBelow<Component>(Search::All).size(), 2u);
  EXPECT_EQ(top->child("off/deep")->componentAbove<FrameActor>(Search::All), nullptr);
}

TEST_F(Objects_, ComponentIsFoundByItsInterfaces) {
  struct Rings {
    virtual ~Rings() = default;
    virtual int ring() = 0;
  };
  class Bell : public Rings, public Component {  // here, Component isn't the first base class
  public:
    int ring() override { return 7; }
  };
  const Ref<Object> object = makeObject("bell");
  object->add<FrameActor>();
  EXPECT_EQ(object->component<Rings>(), nullptr);
  const Ref<Bell> bell = object->add<Bell>();
  EXPECT_EQ(object->component<Rings>()->ring(), 7);
  EXPECT_EQ(object->component<Bell>(), bell);
}

// Functions that walk a tree call themselves for each level. The limit protects them from scripts that nest objects
// endlessly.
TEST_F(Objects_, NestingDepthIsLimited) {
  const Ref<Object> top = makeObject("top"), above = makeObject("above");
  auto goOn = [deepest = top]() mutable {
    for (int i = 0; i < 100'000; ++i) deepest = makeObject("below", deepest);
  };
  EXPECT_THROW(goOn(), Error);
  EXPECT_THROW(top->setParent(above), Error);
  EXPECT_THROW(instantiate(*top, above), Error);
  EXPECT_EQ(above->childCount(), 0u);
  EXPECT_FALSE(top->parent());
}

TEST_F(Objects_, OnlyKeptObjectsSurviveASceneChange) {
  const Ref<Object> kept = makeObject("kept", makeObject("top"));
  const Ref<Object> gone = makeObject("gone");
  keepAcrossScenes(*kept);
  const auto load = service<Scenes>().load("Nowhere");
  for (int i = 0; i < 5 && !load->done; ++i) frames();
  EXPECT_TRUE(load->done);
  EXPECT_EQ(service<Scenes>().active(), "Nowhere");
  EXPECT_TRUE(kept);
  EXPECT_FALSE(gone);
  EXPECT_TRUE(log.take("No Template 'Scenes/Nowhere'"));
}

TEST(Worlds, WorldDestroysObjectsBeforeServices) {
  static std::vector<std::string> ended;
  struct Old {
    ~Old() { ended.push_back("old service"); }
  };
  struct New {
    ~New() { ended.push_back("new service"); }
  };
  class Last : public Component {
  public:
    void onDestroyed() override {
      service<Old>();
      ended.push_back(World::current().playing() ? "playing" : "object");
    }
  };
  {
    World world;
    service<Old>();
    service<New>();
    makeObject("a")->add<Last>();
  }
  EXPECT_THAT(ended, ElementsAre("object", "new service", "old service"));
}

TEST(Worlds, EachWorldStartsWithFreshGlobals) {
  static Global<int> counter{3};
  for (int i = 0; i < 2; ++i) {
    World world;
    EXPECT_EQ(++*counter, 4);
  }
}

}  // namespace
}  // namespace Ostra
