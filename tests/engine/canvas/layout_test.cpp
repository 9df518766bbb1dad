#include "CanvasTest.h"
#include "canvas/Image.h"
#include "canvas/LayoutGroup.h"
#include "canvas/Text.h"
#include "world/Global.h"

namespace Ostra {
namespace {

class CanvasLayout : public CanvasTest {
protected:
  static vec2 pixelOf(const RectTransform& rect, vec2 part) {
    const Rect own = rect.rect();
    return Camera::find("UICamera")
        ->worldToScreen(rect.transform().toWorld({own.x + own.width * part.x, own.y + own.height * part.y, 0}));
  }
};

MATCHER_P2(IsAt, x, y, "") {
  *result_listener << fmt::format("{}, {}", arg.x, arg.y);
  return std::abs(arg.x - (x)) < 0.01f && std::abs(arg.y - (y)) < 0.01f;
}

TEST_F(CanvasLayout, CanvasFillsTheScreenAndAnchorsFollowIt) {
  struct {
    int width, height;
    float match;
    vec2 size;   // size of the canvas in units
    vec2 badge;  // the middle of a badge 20 units from the top right corner, in pixels
    // Corners of a bar in pixels. The bar is 10 units high and lies at the lower edge, 50 units away from the left and
    // right edges.
    vec2 barFrom, barTo;
  } const screens[] = {
      {1136, 640, 1, {1136, 640}, {1066, 590}, {50, 0}, {1086, 10}},
      {2340, 1080, 1, {1386.667f, 640}, {2221.875f, 995.625f}, {84.375f, 0}, {2255.625f, 16.875f}},
      {1024, 1024, 0, {1136, 1136}, {960.901f, 978.930f}, {45.070f, 0}, {978.930f, 9.014f}},
  };
  for (const auto& screen : screens) {
    SCOPED_TRACE(fmt::format("{} x {}", screen.width, screen.height));
    makeCanvas(screen.width, screen.height, screen.match);
    EXPECT_THAT(RectTransform::of(*canvas).size(), IsAt(screen.size.x, screen.size.y));
    EXPECT_THAT(pixelOf(RectTransform::of(*canvas), {1, 1}), IsAt(screen.width, screen.height));

    RectTransform& badge = RectTransform::of(*makeObject("Badge", canvas));
    badge.setAnchors({1, 1}, {1, 1});
    badge.setPivot({1, 1});
    badge.setSizeDelta({100, 60});
    badge.setAnchoredPosition({-20, -20});
    EXPECT_THAT(pixelOf(badge, {0.5f, 0.5f}), IsAt(screen.badge.x, screen.badge.y));

    RectTransform& bar = RectTransform::of(*makeObject("Bar", canvas));
    bar.setAnchors({0, 0}, {1, 0});
    bar.setOffsetMin({50, 0});
    bar.setOffsetMax({-50, 10});
    EXPECT_THAT(pixelOf(bar, {0, 0}), IsAt(screen.barFrom.x, screen.barFrom.y));
    EXPECT_THAT(pixelOf(bar, {1, 1}), IsAt(screen.barTo.x, screen.barTo.y));
  }
}

TEST_F(CanvasLayout, ChangingTheLocalPositionAlsoChangesTheAnchoredPosition) {
  makeCanvas(1136, 640, 1);
  RectTransform& panel = RectTransform::of(*makeObject("Panel", canvas));
  panel.setSizeDelta({400, 200});
  RectTransform& label = RectTransform::of(*makeObject("Label", panel.object()));
  label.setAnchors({0, 1}, {0, 1});
  EXPECT_EQ(label.transform().localPosition(), vec3(-200, 100, 0));
  label.transform().setLocalPosition({-150, 70, 3});
  EXPECT_EQ(label.anchoredPosition3D(), vec3(50, -30, 3));

  // The panel grows: the label stays at its corner, and its world position follows at once.
  const vec3 before = label.transform().position();
  panel.setSize(Axis::Horizontal, 600);
  EXPECT_EQ(label.transform().localPosition(), vec3(-250, 70, 3));
  EXPECT_NEAR(before.x - label.transform().position().x, 100 * canvas->transform.scale().x, 1e-4f);
  EXPECT_EQ(label.anchoredPosition(), vec2(50, -30));
}

TEST_F(CanvasLayout, BoundsOfAnotherRectangleAreInLocalSpace) {
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  RectTransform& mask = RectTransform::of(*makeObject("Mask", canvas));
  RectTransform& button = RectTransform::of(*makeObject("Button", makeObject("Panel", canvas)));
  mask.setAnchoredPosition({100, 0});
  button.setSizeDelta({40, 20});
  button.object().parent()->transform.setLocalPosition({0, 50, 0});
  button.object().parent()->transform.setLocalAngles({0, 0, 90});
  const auto [least, most] = mask.boundsOf(button);
  EXPECT_LT(glm::distance(least, vec3(-110, 30, 0)), 1e-3f);
  EXPECT_LT(glm::distance(most, vec3(-90, 70, 0)), 1e-3f);
}

TEST_F(CanvasLayout, PropertiesSetByNameApplyAtOnce) {
  makeCanvas(1136, 640, 1);
  RectTransform& panel = RectTransform::of(*makeObject("Panel", canvas));
  EXPECT_EQ(panel.transform().localPosition(), vec3(0));
  panel.set("anchoredPosition", std::make_shared<vec2>(5, 7));
  EXPECT_EQ(panel.transform().localPosition(), vec3(5, 7, 0));
  EXPECT_EQ(*panel.get("anchoredPosition").as<std::shared_ptr<vec2>>(), vec2(5, 7));
  canvas->component<CanvasScaler>()->set("referenceResolution", std::make_shared<vec2>(1136, 1280));
  EXPECT_THAT(RectTransform::of(*canvas).size(), IsAt(2272, 1280));
  EXPECT_THROW(panel.set("rect", 1), Error);
}

TEST_F(CanvasLayout, TemplateSetsPositionAndSizeEvenWhileInactive) {
  const Ref<Object> panel = make(R"({"name": "Panel", "active": false, "position": [0, 0, 5],
      "components": [{"type": "RectTransform", "sizeDelta": [400, 200]}],
      "children": [{"name": "Fill", "components": [
          {"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [0.5, 1], "sizeDelta": [0, -20]}]}]})");
  const Ref<RectTransform> fill = panel->child("Fill")->component<RectTransform>();
  EXPECT_EQ(fill->rect(), (Rect{-100, -90, 200, 180}));
  EXPECT_EQ(fill->transform().position(), vec3(-100, 0, 5));
}

TEST_F(CanvasLayout, TemplateWithoutPositionIsPlacedAtItsAnchor) {
  const Ref<Object> panel = make(R"({"name": "Panel",
      "components": [{"type": "RectTransform", "sizeDelta": [400, 200], "pivot": [0, 1]}],
      "children": [{"name": "Middle", "components": [{"type": "RectTransform"}]},
          {"name": "Placed", "position": [7, 8, 9], "components": [{"type": "RectTransform"}]}]})");
  EXPECT_EQ(panel->child("Middle")->transform.localPosition(), vec3(200, -100, 0));
  EXPECT_EQ(panel->child("Placed")->transform.localPosition(), vec3(7, 8, 9));
}

TEST_F(CanvasLayout, CanvasFollowsANewScreenSizeInTheSameFrame) {
  makeCanvas(1136, 640, 1);
  frames();
  service<ScreenSize>() = {1280, 640};
  frames();
  EXPECT_THAT(RectTransform::of(*canvas).size(), IsAt(1280, 640));
}

class FailingLayout : public Component, public LayoutPart {
public:
  void arrange() override { throw Error("no luck"); }
};

TEST_F(CanvasLayout, LayoutGroupArrangesItsChildrenAlthoughAnotherComponentFails) {
  makeObject("Bad", canvas = makeCanvas())->add<FailingLayout>();
  const Ref<Object> row = put(R"({"name": "Row", "components": [{"type": "HorizontalLayout"}], "children": [
      {"name": "a", "components": [{"type": "RectTransform"}]}, {"name": "b", "components": [{"type": "RectTransform"}]}]})");
  RectTransform& second = RectTransform::of(*row->child("b"));
  frames();
  EXPECT_TRUE(log.take("Updating the layout of Canvas/Bad (FailingLayout): no luck"));
  EXPECT_EQ(second.anchoredPosition().x, 150);

  row->component<HorizontalLayout>()->setEnabled(false);  // other code may move the children now
  second.setAnchoredPosition({7, 0});
  frames();
  EXPECT_EQ(second.anchoredPosition().x, 7);
  log.clear();
}

class ParentDestroyer : public Component, public LayoutPart {
public:
  void arrange() override { destroyNow(object().parent()); }
};

TEST_F(CanvasLayout, LayoutPartMayDestroyItsParent) {
  const Ref<Object> panel = makeObject("Panel", canvas = makeCanvas());
  for (int i = 0; i < 2; ++i) makeObject("Row", panel)->add<ParentDestroyer>();
  const Ref<Image> after = makeObject("After", canvas)->add<Image>();
  frames();
  EXPECT_FALSE(panel);
  EXPECT_EQ(after->place().root, canvas->component<Canvas>());  // the layout continued after the panel was destroyed
}

// Returns the draw items of all active drawables in and below an object.
std::vector<DrawItem> drawn(const Object& top) {
  std::vector<DrawItem> items;
  for (Drawable* each : top.componentsBelow<Drawable>(Search::Active)) each->collect(items);
  return items;
}

TEST_F(CanvasLayout, GraphicsAreRebuiltOnlyAfterChanges) {
  makeCanvas(1136, 640, 1);
  const Ref<Image> image = makeObject("Image", canvas)->add<Image>();
  EXPECT_TRUE(drawn(*canvas).empty());  // the image isn't drawn before its first layout
  frames();
  ASSERT_EQ(drawn(*canvas).size(), 1u);
  const uint32_t version = drawn(*canvas)[0].mesh->version();
  frames();
  EXPECT_EQ(drawn(*canvas)[0].mesh->version(), version);

  image->color = {1, 0, 0, 1};
  EXPECT_EQ(drawn(*canvas)[0].mesh->vertices[0].color.g, 0);
  EXPECT_GT(drawn(*canvas)[0].mesh->version(), version);
  image->color.a = 0;
  EXPECT_TRUE(drawn(*canvas).empty());
}

// Adds a black copy of the mesh behind it and a little lower.
class Shadow : public Component, public MeshEffect {
public:
  float distance = 3;
  void modifyMesh(CanvasVertices& vertices) override {
    CanvasVertices shadow = vertices;
    for (CanvasVertex& vertex : shadow) {
      vertex.position.y -= distance;
      vertex.color = {0, 0, 0, vertex.color.a};
    }
    vertices.insert(vertices.begin(), shadow.begin(), shadow.end());
  }
};

TEST_F(CanvasLayout, MeshEffectIsAppliedWheneverTheMeshIsRebuilt) {
  makeCanvas();
  const Ref<Image> image = makeObject("Image", canvas)->add<Image>();
  const Ref<Shadow> shadow = image->object().add<Shadow>();
  ASSERT_EQ(image->mesh().vertices.size(), 12u);
  EXPECT_EQ(image->mesh().vertices[0].position.y, -53);
  shadow->distance = 5;
  EXPECT_EQ(image->mesh().vertices[0].position.y, -53);
  image->markDirty();
  EXPECT_EQ(image->mesh().vertices[0].position.y, -55);
}

}  // namespace
}  // namespace Ostra
