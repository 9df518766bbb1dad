#include "objects/Template.h"

#include "WorldTest.h"
#include "objects/RectTransform.h"
#include "resources/Resources.h"
#include "world/Files.h"

namespace Ostra {
namespace {

struct Link {
  Ref<Object> to;
};
const MemberTable<Link> kLink = Members<&Link::to>{};

class Hinge : public Component {
public:
  float angle = 10;
  Ref<Hinge> other;
  std::vector<Link> links;
  std::shared_ptr<Link> shared;
  std::shared_ptr<TextAsset> note;
  float angleWhenCreated = 0;
  Event<> swung;
  void onCreated() override { angleWhenCreated = angle; }
};
const MemberTable<Hinge> kHinge = Members<&Hinge::angle, &Hinge::other, &Hinge::links, &Hinge::shared, &Hinge::note>{};

class Templates : public WorldTest {
protected:
  std::shared_ptr<Template> read(std::string_view json, int* faults = nullptr) {
    return Template::read("gate", parseJson(json, "gate"), faults);
  }
};

constexpr std::string_view kGate = R"({
  "name": "Gate", "layer": 5, "tag": "Wall", "position": [1, 2, 3], "angles": [0, -90, 0],
  "components": [{"type": "Hinge", "angle": 45, "other": "leaf", "links": [{"to": "Leaf"}, {"to": "Leaf/Handle"}],
                  "shared": {"to": "Leaf"}}],
  "children": [{"name": "Leaf", "id": "leaf", "components": [{"type": "Hinge", "other": ".", "enabled": false}],
                "children": [{"name": "Handle", "active": false}]}]})";

TEST_F(Templates, CopyHasItsValuesWhenItIsCreatedAndRefersToItsOwnObjects) {
  const auto gate = read(kGate);
  const Ref<Object> copy = instantiate(*gate);
  const Ref<Hinge> hinge = copy->component<Hinge>();
  EXPECT_EQ(copy->name, "Gate");
  EXPECT_EQ(copy->layer, 5);
  EXPECT_EQ(copy->transform.localAngles(), vec3(0, 270, 0));
  EXPECT_EQ(hinge->angleWhenCreated, 45);
  EXPECT_EQ(hinge->other, copy->child("Leaf")->component<Hinge>());
  EXPECT_EQ(hinge->links.at(1).to, copy->child("Leaf/Handle"));
  EXPECT_EQ(hinge->shared->to, copy->child("Leaf"));
  EXPECT_EQ(hinge->other->other, hinge);
  EXPECT_FALSE(hinge->other->enabled());
  EXPECT_FALSE(copy->child("Leaf/Handle")->active());
  EXPECT_EQ(gate->root().component<Hinge>()->angleWhenCreated, 0);  // callbacks of a prototype never run
}

TEST_F(Templates, TemplatesAndObjectsOfTheWorldCanBeCopied) {
  const auto gate = read(kGate);
  gate->root().component<Hinge>()->angle = 60;
  const Ref<Object> first = instantiate(*gate);
  const Ref<Object> parent = makeObject("parent");
  const Ref<Object> second = instantiate(*first, parent);
  EXPECT_EQ(second->component<Hinge>()->angle, 60);
  EXPECT_EQ(second->component<Hinge>()->other, second->child("Leaf")->component<Hinge>());
  EXPECT_EQ(second->transform.localPosition(), vec3(1, 2, 3));
  EXPECT_EQ(second->parent(), parent);
}

TEST_F(Templates, FaultsAreReportedAndTheRestIsLoaded) {
  int faults = 0;
  const auto gate =
      read(R"({"name": "Gate", "components": [{"type": "Window"}, {"type": "Hinge", "angle": "wide", "other": "Roof"},
      {"type": "Hinge", "other": "Twin"}], "children": [{"name": "Twin"}, {"name": "Twin"}]})",
          &faults);
  EXPECT_EQ(faults, 4);
  EXPECT_TRUE(log.take("gate: components.0: 'Window' is neither a component nor a property of objects"));
  EXPECT_TRUE(log.take("gate: components.1.angle: the value must be a number"));
  EXPECT_TRUE(log.take("gate: components.1.other: there is no object 'Roof'"));
  EXPECT_TRUE(log.take("gate: components.2.other: there are several objects 'Twin'"));
  EXPECT_EQ(instantiate(*gate)->component<Hinge>()->angle, 10);
}

TEST_F(Templates, UnsetReferencesFindObjectsByFieldName) {
  const Ref<Object> gate = make(R"({"name": "Gate", "layer": 3, "Hinge": {"angle": 45},
      "children": [{"name": "Leaf", "Hinge": {"other": "bolt", "enabled": false}},
                   {"name": "Roof", "layer": 4, "children": [{"name": "other", "Hinge": {"other": ""}}, {"name": "bolt", "Hinge": {}}]}]})");
  EXPECT_EQ(gate->component<Hinge>()->angle, 45);
  EXPECT_EQ(gate->component<Hinge>()->other, gate->child("Roof/other")->component<Hinge>());
  EXPECT_EQ(gate->child("Leaf")->component<Hinge>()->other, gate->child("Roof/bolt")->component<Hinge>());
  EXPECT_FALSE(gate->child("Leaf")->component<Hinge>()->enabled());
  EXPECT_FALSE(gate->child("Roof/other")->component<Hinge>()->other);
  EXPECT_EQ(gate->child("Leaf")->layer, 3);
  EXPECT_EQ(gate->child("Roof/bolt")->layer, 4);
}

class House : public Component, public NeedsAllReferences {
public:
  Ref<Object> door, cellar;
};
const MemberTable<House> kHouse = Members<&House::door, &House::cellar>{};

TEST_F(Templates, MisspeltNamesAndMissingReferencesAreFaults) {
  int faults = 0;
  read(R"({"name": "Gate", "colour": 1, "House": {}, "Hinge": {"angel": 45, "links": [{"too": "Gate"}]},
      "children": [{"name": "door"}, {"name": "door"}, {"name": "Wall/Stone"}]})",
      &faults);
  EXPECT_EQ(faults, 6);
  EXPECT_TRUE(log.take("gate: colour: 'colour' is neither a component"));
  EXPECT_TRUE(log.take("gate: Hinge.angel: Hinge has no field of that name"));
  EXPECT_TRUE(log.take("gate: Hinge.links.too: Link has no field of that name"));
  EXPECT_TRUE(log.take("gate: House.door: it isn't set, and there are several objects 'door'"));
  EXPECT_TRUE(log.take("gate: House.cellar: it isn't set, and there is no object 'cellar'"));
  EXPECT_TRUE(log.take("gate: children.2: its name refers to the parent 'Wall', which doesn't exist"));
}

TEST_F(Templates, RectanglesAreAnchoredToCornersAndEdges) {
  const Ref<Object> box = make(R"({"name": "Box", "size": [400, 200], "children": [
      {"name": "Close", "anchor": "UpperRight", "at": [-10, -8], "size": [40, 20]},
      {"name": "Title", "anchor": "Top", "at": [0, -5], "size": [-100, 50]},
      {"name": "List", "anchor": "Bottom", "pivot": [0.5, 0], "size": [0, 30]},
      {"name": "Back", "anchor": "Fill"}]})");
  const auto middleAndSize = [&](const char* name) {
    const RectTransform& rect = RectTransform::of(*box->child(name));
    const vec2 middle = vec2(rect.transform().localPosition()) + (0.5f - rect.pivot()) * rect.size();
    return vec4(middle, rect.size());
  };
  EXPECT_EQ(middleAndSize("Close"), vec4(170, 82, 40, 20));
  EXPECT_EQ(middleAndSize("Title"), vec4(0, 70, 300, 50));
  EXPECT_EQ(middleAndSize("List"), vec4(0, -85, 400, 30));
  EXPECT_EQ(middleAndSize("Back"), vec4(0, 0, 400, 200));
}

TEST_F(Templates, TemplatesShareAssetsAndMissingOnesAreLoggedOnce) {
  replaceFile(dataFolder() / "City/Gate.template.json",
      R"({"name": "Gate", "components": [{"type": "Hinge", "note": "City/Note"}]})");
  replaceFile(dataFolder() / "City/Note.txt", "closed at night");
  replaceFile(dataFolder() / "City/Torn.template.json", R"({"name": )");
  service<Resources>().add(std::make_unique<FolderSource>(dataFolder()));
  const auto gate = loadResource<Template>("City/Gate");
  ASSERT_TRUE(gate);
  EXPECT_EQ(instantiate(*gate)->component<Hinge>()->note->text(), "closed at night");
  EXPECT_EQ(instantiate(*gate)->component<Hinge>()->note, loadResource<TextAsset>("City/Note"));

  EXPECT_FALSE(loadResource<Template>("City/Torn"));
  EXPECT_TRUE(log.take("City/Torn.template.json: Reading City/Torn.template.json: line 1"));
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(loadResource<TextAsset>("../secret"));
  EXPECT_TRUE(log.take("No TextAsset '../secret'"));
}

TEST_F(Templates, TemplateMayExtendAnotherTemplate) {
  replaceFile(dataFolder() / "Gate.template.json", std::string(kGate));
  replaceFile(dataFolder() / "Loop.template.json", R"({"children": [{"template": "Loop"}]})");
  replaceFile(dataFolder() / "Layers.json", R"({"Default": 0, "Interface": 5, "Building": 8})");
  service<Resources>().add(std::make_unique<FolderSource>(dataFolder()));
  const Ref<Object> wall = make(R"({"name": "Wall", "children": [{
      "template": "Gate", "name": "North", "layer": "Building", "components": [{"type": "Hinge", "angle": 5}],
      "children": [{"name": "Leaf/Sign"}, {"name": "Lamp"}]}]})");
  const Ref<Object> north = wall->child("North");
  EXPECT_EQ(north->layer, 8);
  EXPECT_EQ(north->tag, "Wall");
  EXPECT_EQ(north->transform.localPosition(), vec3(1, 2, 3));
  EXPECT_EQ(north->components<Hinge>().size(), 1);
  EXPECT_EQ(north->component<Hinge>()->angle, 5);
  EXPECT_EQ(north->component<Hinge>()->other, north->child("Leaf")->component<Hinge>());
  EXPECT_EQ(north->childCount(), 2);
  EXPECT_TRUE(north->child("Leaf/Sign"));
  EXPECT_TRUE(north->child("Leaf/Handle"));

  EXPECT_FALSE(make(R"({"template": "Gate", "Hinge": {"other": ""}})")->component<Hinge>()->other);

  // The root of the template Gate has one Hinge. The first entry changes this Hinge, and the second entry adds another
  // Hinge.
  const Ref<Object> pair = make(R"({"template": "Gate", "components": [
      {"type": "Hinge", "links": [{"to": "Leaf"}]}, {"type": "Hinge", "links": [{"to": "."}, {"to": "."}]}],
      "children": [{"name": "Lamp"}, {"name": "Lamp"}]})");
  EXPECT_EQ(pair->childCount(), 3);
  const auto hinges = pair->components<Hinge>();
  ASSERT_EQ(hinges.size(), 2);
  EXPECT_EQ(hinges[0]->links.at(0).to, pair->child("Leaf"));
  EXPECT_EQ(hinges[1]->links.at(1).to, pair);

  loadResource<Template>("Loop");
  EXPECT_TRUE(log.take("Loop.template.json refers to itself"));
  log.clear();
}

}  // namespace
}  // namespace Ostra
