#include "WorldTest.h"
#include "world/Random.h"

namespace Ostra {
namespace {

// Calls `act` in each of its callbacks.
class CallbackActor : public Component {
public:
  std::function<void(CallbackActor&)> act;

  void onCreated() override { run(); }
  void onEnabled() override { run(); }
  void onStart() override { run(); }
  void onFrame() override { run(); }
  void onDisabled() override { run(); }
  void onDestroyed() override { run(); }
  void run() {
    if (const auto held = act) held(*this);  // `act` may clear itself
  }
  Routine wait() {
    while (true) {
      run();
      co_await nextFrame();
    }
  }
};

class CallbacksTest : public WorldTest {
protected:
  void endAll() {
    for (const Ref<Object>& root : rootObjects()) destroyNow(root);
    frames();
  }
};

TEST_F(CallbacksTest, ComponentMovedOrDestroyedByItsCallbackDoesntAffectOthers) {
  struct {
    const char* what;
    void (*leave)(CallbackActor&);
  } const kWays[] = {
      {"destroys its object", [](CallbackActor& agent) { destroy(agent.object()); }},
      {"destroys itself", [](CallbackActor& agent) { destroyNow(agent); }},
      {"moves to the end", [](CallbackActor& agent) { agent.object().setPlaceAmongSiblings(99); }},
      {"moves away", [](CallbackActor& agent) { agent.object().setParent(nullptr); }},
  };
  for (const auto& [what, leave] : kWays)
    for (const bool activated : {true, false}) {
      const Ref<Object> parent = makeObject("parent");
      parent->setActive(!activated);
      int told = 0;
      for (int i = 0; i < 4; ++i) {
        const Ref<Object> child = makeObject("child", parent);
        for (int k = 0; k < 2; ++k)
          child->add<CallbackActor>()->act = [&, leave](CallbackActor& agent) {
            agent.act = nullptr;
            ++told;
            leave(agent);
          };
      }
      parent->setActive(activated);
      EXPECT_GE(told, 4) << what;
      for (const Ref<Object>& child : parent->children()) EXPECT_EQ(child->activeInTree(), activated) << what;
      endAll();
    }
}

// Creates components with callbacks that change the object tree at random.
class RandomTreeChanges {
public:
  explicit RandomTreeChanges(uint64_t seed) : random_(seed) {}

  void frame(const std::function<void()>& step) {
    while (objects_.size() < 30) add(any());
    actions_ = 60;
    step();
    actions_ = 0;
    std::erase_if(objects_, [](const Ref<Object>& object) { return !object; });
    for (size_t i = 200; i < objects_.size(); ++i) destroy(objects_[i]);
  }

  // Checks that an object is active and a component is running if, and only if, they and all their ancestors are
  // switched on.
  void check() const {
    for (const Ref<Object>& object : objects_) {
      if (!object) continue;
      const bool active = object->active() && (!object->parent() || object->parent()->activeInTree());
      ASSERT_EQ(object->activeInTree(), active) << object->path();
      for (const Ref<Component>& component : object->components<Component>())
        ASSERT_EQ(component->running(), component->enabled() && active) << component->path();
    }
  }

private:
  Ref<Object> any() {
    return objects_.empty() ? nullptr : objects_[static_cast<size_t>(random_.whole(0, int(objects_.size())))];
  }

  void add(const Ref<Object>& parent) {
    const Ref<Object> object = makeObject("o", parent ? parent : nullptr);
    objects_.push_back(object);
    for (int i = random_.whole(0, 3); i > 0 && object; --i) {
      const Ref<CallbackActor> agent = object->add<CallbackActor>();
      if (agent) agent->act = [this](CallbackActor& each) { act(each); };
    }
  }

  void act(CallbackActor& agent) {
    if (--actions_ < 0) return;
    const Ref<Object> other = any(), own = agent.object(), parent = own->parent();
    try {
      switch (random_.whole(0, 14)) {
        case 0: return destroy(agent);
        case 1: return destroyNow(agent);
        case 2: return destroy(own);
        case 3: return destroyNow(own);
        case 4: return destroyNow(other);
        case 5: return destroyNow(parent);
        case 6: return agent.setEnabled(!agent.enabled());
        case 7: return add(other);
        case 8: return objects_.push_back(instantiate(*other, any()));
        case 9: return other->setActive(!other->active());
        case 10: return other->setParent(parent);
        case 11: return other->setPlaceAmongSiblings(0);
        case 12: return void(agent.start(agent.wait()));
        case 13: throw Error("no luck");
      }
    } catch (const MissingObject&) {  // another callback has destroyed the object
    }
  }

  Random random_;
  int actions_ = 0;
  std::vector<Ref<Object>> objects_;
};

TEST_F(CallbacksTest, TreeStaysConsistentWhateverCallbacksDo) {
  for (uint64_t seed = 1; seed <= 10; ++seed) {
    RandomTreeChanges chaos(seed);
    for (int i = 0; i < 200 && !HasFatalFailure(); ++i) {
      chaos.frame([&] { frames(); });
      chaos.check();
    }
    endAll();
  }
  log.clear();
}

}  // namespace
}  // namespace Ostra
