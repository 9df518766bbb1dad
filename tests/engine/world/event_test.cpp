#include "world/Event.h"

#include "WorldTest.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class Listener : public Component {
public:
  int heard = 0;
  void hear(int value) { heard += value; }
  void also(int) {}
};

struct Service : CallbackReceiver {
  int heard = 0;
  void hear(int value) { heard += value; }
};

class Events : public WorldTest {
protected:
  Event<int> event;
  std::vector<std::string> order;
  Callback<int> note(const char* name) {
    return [this, name](int) { order.push_back(name); };
  }
};

TEST_F(Events, RemoveFindsTheLastCallbackWithTheSameObjectAndMethod) {
  const Ref<Listener> a = makeObject()->add<Listener>(), b = makeObject()->add<Listener>();
  for (const auto& each : {a, b, a}) event += {each.get(), &Listener::hear};
  EXPECT_FALSE(event.remove({a.get(), &Listener::also}));
  EXPECT_TRUE(event.remove({a.get(), &Listener::hear}));
  event(1);
  EXPECT_EQ(a->heard, 1);
  EXPECT_EQ(b->heard, 1);
}

TEST_F(Events, ListenersOfDestroyedObjectsAreSkipped) {
  const Ref<Listener> component = makeObject()->add<Listener>();
  auto plain = std::make_unique<Service>();
  const auto shared = std::make_shared<Service>();
  event += {component.get(), &Listener::hear};
  event += {plain.get(), &Service::hear};
  event += {shared, &Service::hear};
  event(1);
  EXPECT_EQ(component->heard + plain->heard + shared->heard, 3);
  destroy(component);
  plain.reset();
  event(1);
  EXPECT_EQ(shared->heard, 2);
}

TEST_F(Events, ListenersChangedDuringACallTakeEffectAtTheNextCall) {
  Callback<int> second = note("second");
  event += [&](int) {
    order.push_back("first");
    event.remove(second);
    event += note("late");
  };
  event += second;
  event(0);
  EXPECT_THAT(order, ElementsAre("first", "second"));
  order.clear();
  event(0);
  EXPECT_THAT(order, ElementsAre("first", "late"));
}

TEST_F(Events, EventMayBeChangedOrDestroyedWhileItIsRaised) {
  auto own = std::make_unique<Event<int>>();
  *own += [&](int) { own.reset(); };
  *own += note("after the end");
  (*own)(0);
  EXPECT_THAT(order, ElementsAre("after the end"));

  event += note("a");
  event = note("b");
  event(0);
  event.clear();
  event(0);
  EXPECT_THAT(order, ElementsAre("after the end", "b"));
}

TEST_F(Events, ExceptionReachesTheCallerAndSkipsLaterListeners) {
  event += [](int) { throw Error("no"); };
  event += note("never");
  EXPECT_THROW(event(0), Error);
  EXPECT_TRUE(order.empty());
  event.clear();
  event += note("again");
  event(0);
  EXPECT_THAT(order, ElementsAre("again"));
}

TEST_F(Events, DestroyedSubscriptionEndsEvenAfterTheEventWasMoved) {
  Subscription kept = event.add(note("kept"));
  {
    const Subscription dropped = event.add(note("dropped"));
  }
  Event<int> between = std::move(event), moved;
  moved = std::move(between);
  moved(0);
  EXPECT_THAT(order, ElementsAre("kept"));
  kept.drop();
  moved(0);
  EXPECT_EQ(order.size(), 1u);
  kept = moved.add(note("x"));
  moved = Event<int>();
}

TEST(Callbacks, CallbackMayReplaceItselfWhileItRuns) {
  Callback<> callback;
  std::string said;
  callback = [&, words = std::string("too long for a short text to hold")] {
    callback = nullptr;
    said = words;
  };
  callback();
  EXPECT_EQ(said, "too long for a short text to hold");
  EXPECT_FALSE(callback);
}

}  // namespace
}  // namespace Ostra
