// The examples of src/engine/README.md, character for character. The last test compares the two files.

#include <fstream>
#include <sstream>

#include "WorldTest.h"
#include "objects/Component.h"
#include "objects/Scope.h"
#include "objects/Template.h"
#include "world/Global.h"

namespace Ostra {

class Gate : public Component {
public:
  float speed = 45;  // degrees per second
  float angle = 0;
  Ref<Object> lamp;

  Event<> onOpened;

  void onCreated() override { lamp->setActive(false); }
  void onFrame() override { lamp->transform.setLocalAngles({0, angle, 0}); }

  Routine open();
  void Open() { start(open()); }
};

Routine Gate::open() {
  while (angle < 90) {
    angle += speed * World::current().clock.delta();
    co_await nextFrame();
  }
  co_await seconds(0.5f);
  lamp->setActive(true);
  onOpened();
}

const MemberTable<Gate> kGate = {
    Members<&Gate::speed, &Gate::lamp, &Gate::Open>{}, {"degrees", &Gate::angle},  // "degrees" in templates and scripts
};

const char* const kGateTemplate = R"(
{
  "name": "Gate",
  "position": [0, 0, 3],
  "Gate": {"speed": 90, "lamp": "Post/Lamp"},
  "children": [{"name": "Post", "children": [{"name": "Lamp"}]}]
}
)";

class Watchman : public Component {
public:
  Ref<Gate> gate;
  int opened = 0;

  void watch(Ref<Gate> next) {
    if (gate) gate->onOpened -= {this, &Watchman::count};
    gate = next;
    gate->onOpened += {this, &Watchman::count};
  }
  void count() { ++opened; }
};

class Toll {
public:
  int coins = 0;
};

class HandbookTest : public WorldTest {};

TEST_F(HandbookTest, OpenedGateNotifiesTheWatchman) {
  const Ref<Object> object = make(kGateTemplate);
  const Ref<Gate> gate = object->component<Gate>();
  const Ref<Watchman> watchman = makeObject("Watchman")->add<Watchman>();
  watchman->watch(gate);

  findObject("Gate")->component<Gate>()->call("Open");
  frames(10, 0.1);  // the gate turns by 90 degrees in a second
  EXPECT_EQ(watchman->opened, 0);
  frames(6, 0.1);  // the gate waits for half a second after it has opened
  EXPECT_EQ(watchman->opened, 1);
  EXPECT_TRUE(gate->lamp->active());
}

TEST_F(HandbookTest, ReferenceToADestroyedGateBecomesNull) {
  const Ref<Gate> gate = make(kGateTemplate)->component<Gate>();
  gate->Open();
  destroy(gate->object());
  EXPECT_FALSE(gate);
  frames();
  EXPECT_THROW(gate->Open(), MissingObject);
}

TEST_F(HandbookTest, ServicesAreCreatedOnFirstUse) {
  service<Toll>().coins += 3;
  EXPECT_EQ(service<Toll>().coins, 3);
}

// Each example of the README must occur in this file.
TEST(Handbook, ReadmeShowsOnlyCodeThatCompiles) {
  const auto read = [](const char* path) {
    std::ifstream file(path);
    EXPECT_TRUE(file) << path;
    std::stringstream text;
    text << file.rdbuf();
    return text.str();
  };
  const std::string here = read("tests/engine/handbook_test.cpp");
  std::istringstream book(read("src/engine/README.md"));
  std::string line, example;
  bool inside = false;
  int examples = 0;
  while (std::getline(book, line)) {
    if (!line.starts_with("```")) {
      if (inside) example += line + "\n";
      continue;
    }
    if (inside) EXPECT_NE(here.find(example), std::string::npos) << example;
    examples += inside;
    inside = !inside && (line == "```cpp" || line == "```json");
    example.clear();
  }
  EXPECT_GT(examples, 0);
}

}  // namespace Ostra
