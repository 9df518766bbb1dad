#include <memory>
#include <random>

#include "Bench.h"
#include "objects/Component.h"
#include "objects/Objects.h"
#include "objects/Template.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

using benchmark::DoNotOptimize;

void measureEvents() {
  int sum = 0;
  const auto listener = [&sum](int value) { sum += value; };
  Event<int> event;
  event += listener;
  const std::function<void(int)> function = listener;
  ratio(
      "event_to_function", 1.5,
      [&] {
        for (int i = 0; i < 1000; ++i) event(i), DoNotOptimize(sum);
      },
      [&] {
        for (int i = 0; i < 1000; ++i) function(i), DoNotOptimize(sum);
      });
}

// Compares reading objects through handles (`Ref`) and through pointers. Both sides read the same objects in the same
// random order.
void measureHandles() {
  std::vector<Ref<Object>> handles;
  for (int i = 0; i < 1000; ++i) handles.push_back(makeObject());
  std::shuffle(handles.begin(), handles.end(), std::mt19937(1));
  std::vector<Object*> pointers;
  for (const Ref<Object>& handle : handles) pointers.push_back(handle.get());
  int sum = 0;
  ratio(
      "handle_to_pointer", 2,
      [&] {
        for (const Ref<Object>& handle : handles) sum += handle->layer;
        DoNotOptimize(sum);
      },
      [&] {
        for (const Object* pointer : pointers) sum += pointer->layer;
        DoNotOptimize(sum);
      });
}

class OnFrameCounter : public Component {
public:
  int count = 0;
  void onFrame() override { ++count; }
};

// The same counter without the engine. It is as large as a component, so that both need the same memory.
struct BaselineOnFrameCounter {
  virtual ~BaselineOnFrameCounter() = default;
  virtual void step() { ++count; }
  char rest[sizeof(OnFrameCounter) - sizeof(void*) - sizeof(int)] = {};
  int count = 0;
};
static_assert(sizeof(BaselineOnFrameCounter) == sizeof(OnFrameCounter));

void measureComponents() {
  constexpr int kCount = 10'000;
  std::vector<std::unique_ptr<BaselineOnFrameCounter>> plain;
  for (int i = 0; i < kCount; ++i) {
    makeObject()->add<OnFrameCounter>();
    plain.push_back(std::make_unique<BaselineOnFrameCounter>());
  }
  ratio(
      "frame_to_virtual_calls", 1.3, [] { World::current().step(0.01); },
      [&] {
        for (const auto& each : plain) each->step();
      });
}

// The data that a program without an engine would need for the tree of objects.
struct BaselineComponent {
  virtual ~BaselineComponent() = default;
  char fields[sizeof(OnFrameCounter) - sizeof(void*)] = {};
};
struct BaselineObject {
  std::string name, tag;
  float placement[12] = {};
  glm::mat4 matrix{1};
  std::vector<std::unique_ptr<BaselineComponent>> parts;
  std::vector<std::unique_ptr<BaselineObject>> children;
};

void measureTemplates() {
  JsonArray children;
  const Json components =
      parseJson(R"([{"type": "bench::OnFrameCounter"}, {"type": "bench::OnFrameCounter"}])", "components");
  for (int i = 0; i < 39; ++i) children.push_back(JsonObject{{"name", "child"}, {"components", components}});
  const auto original =
      Template::read("bench", JsonObject{{"name", "root"}, {"components", components}, {"children", children}});

  const auto makePlain = [](const char* name) {
    auto object = std::make_unique<BaselineObject>();
    object->name = name;
    object->parts.reserve(2);
    for (int i = 0; i < 2; ++i) object->parts.push_back(std::make_unique<BaselineComponent>());
    return object;
  };
  // The measured time includes freeing the objects. In the engine, endDestroyed frees them.
  ratio(
      "instantiate_to_plain_objects", 3,
      [&] {
        destroyNow(instantiate(*original));
        World::current().objects().endDestroyed();
      },
      [&] {
        const auto root = makePlain("root");
        root->children.reserve(39);
        for (int i = 0; i < 39; ++i) root->children.push_back(makePlain("child"));
        DoNotOptimize(root.get());
      });
}

const BenchmarkSuite kEngine("engine", [] {
  const World world;
  measureEvents();
  measureHandles();
  measureTemplates();
  measureComponents();
});

}  // namespace

const MemberTable<OnFrameCounter> kOnFrameCounter = {{"count", &OnFrameCounter::count}};

}  // namespace Ostra::bench
