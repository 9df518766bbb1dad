#include "drawing/Drawing.h"

#include "WorldTest.h"
#include "app/Window.h"
#include "canvas/CanvasGroup.h"
#include "canvas/EventSystem.h"
#include "canvas/Image.h"
#include "drawing/MeshBatcher.h"
#include "drawing/ParticleSystem.h"
#include "drawing/Shader.h"
#include "drawing/Shapes.h"
#include "objects/Scenes.h"
#include "resources/Archive.h"

namespace Ostra {
namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kBlack{0, 0, 0, 1};

// The camera is at z = -10. At z = 0, it shows 10 units of height on 200 x 100 pixels: the origin is at pixel (100,
// 50), and a unit has 10 pixels.
class DrawingTest : public WorldTest {
protected:
  DrawingTest() { camera = addCamera("Camera", 1); }

  Ref<Camera> addCamera(const std::string& name, int32_t layers) {
    const Ref<Object> object = makeObject(name);
    object->transform.setPosition({0, 0, -10});
    const Ref<Camera> camera = object->add<Camera>();
    camera->fieldOfView = glm::degrees(2 * std::atan(0.5f));
    camera->layers = layers;
    camera->background = kBlack;
    return camera;
  }
  void setFlat(Camera& camera) {
    camera.orthographic = true;
    camera.orthographicSize = 5;
  }

  // Adds a cube. By default it is unlit, so that its pixels have exactly the given colour.
  Ref<MeshRenderer> box(vec3 position, Color color, const char* shader = "Unlit") {
    const Ref<MeshRenderer> renderer = makeObject("Box")->add<MeshRenderer>();
    renderer->transform().setPosition(position - vec3(0, 1, 0));
    renderer->mesh = makeMesh(Shape{.size = vec3(2)});
    renderer->color = color;
    renderer->setMaterial(Shader::named(shader)->makeMaterial());
    return renderer;
  }

  Color pixel(int x, int y) {
    frames();
    return window.picture()->pixel(x, y);
  }

  Window window{"test", 200, 100, Window::Kind::Offscreen};
  Ref<Camera> camera;
};

TEST_F(DrawingTest, NearerObjectHidesFartherOnesInAnyOrder) {
  box({0, 0, 0}, kRed);
  box({1, 0, 5}, kGreen);
  EXPECT_EQ(pixel(100, 50), kRed);
  EXPECT_EQ(pixel(112, 50), kGreen);
  EXPECT_EQ(pixel(150, 50), kBlack);
  EXPECT_EQ(pixel(100, 80), kBlack);
}

TEST_F(DrawingTest, CamerasDrawTheirLayersInOrderOfDepth) {
  box({0, 0, 0}, kRed);
  box({0, 0, 3}, kGreen)->object().layer = 5;
  const Ref<Camera> second = addCamera("Second", 1 << 5);
  second->clearsColor = false;
  second->depth = 1;
  EXPECT_EQ(pixel(100, 50), kGreen);
  second->depth = -1;
  EXPECT_EQ(pixel(100, 50), kRed);  // the first camera draws last and clears the picture
}

TEST_F(DrawingTest, MeshesGraphicsAndParticlesShareOneDrawOrderInTheUserInterface) {
  setFlat(*camera);
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  const Ref<Image> image = makeObject("Image", canvas)->add<Image>();
  image->color = kGreen;
  RectTransform::of(image->object()).setSizeDelta({40, 40});
  const Ref<MeshRenderer> after = box({0, 0, 3000}, kRed);  // far behind, but later in the tree
  EXPECT_EQ(pixel(100, 50), kRed);
  EXPECT_EQ(pixel(115, 50), kGreen);
  after->setSortingOrder(-1);
  EXPECT_EQ(pixel(100, 50), kGreen);

  const Ref<ParticleSystem> spark = makeObject("Spark")->add<ParticleSystem>();
  spark->rate = spark->startSpeed = 0;
  spark->burst = 1;
  spark->startSize = 2;
  spark->startColor = spark->endColor = kBlue;
  EXPECT_EQ(pixel(100, 50), kBlue);
  EXPECT_EQ(pixel(115, 50), kGreen);
}

TEST_F(DrawingTest, CanvasIsDrawnAtAnyPlaneDistance) {
  setFlat(*camera);
  const Ref<Object> screen = make(R"({"components": [{"type": "Canvas"}], "children": [
      {"components": [{"type": "RectTransform"}, {"type": "Image", "color": [0, 0, 1]}]}]})");
  for (const float distance : {-60000.0f, 60000.0f}) {
    screen->component<Canvas>()->setPlaneDistance(distance);
    EXPECT_EQ(pixel(100, 50), kBlue);
  }
}

TEST_F(DrawingTest, NearerCanvasIsDrawnInFrontAndReceivesInput) {
  setFlat(*camera);
  std::vector<Ref<Object>> screens;
  for (const char* color : {"[0, 0, 1]", "[0, 1, 0]"})
    screens.push_back(make(fmt::format(R"({{"components": [{{"type": "Canvas"}}], "children": [
        {{"components": [{{"type": "RectTransform"}}, {{"type": "Image", "color": {}}}]}}]}})",
        color)));
  EXPECT_EQ(pixel(100, 50), kGreen);
  screens[0]->component<Canvas>()->setPlaneDistance(90);
  EXPECT_EQ(pixel(100, 50), kBlue);
  EXPECT_EQ(service<EventSystem>().under({100, 50}).front()->object().parent(), screens[0]);
}

TEST_F(DrawingTest, MaskClipsItsChildren) {
  setFlat(*camera);
  make(R"({"components": [{"type": "Canvas"}], "children": [
      {"components": [{"type": "RectTransform", "sizeDelta": [20, 100]}, {"type": "Mask"}], "children": [
        {"components": [{"type": "RectTransform", "sizeDelta": [100, 20]}, {"type": "Image", "color": [0, 0, 1]}]}]}]})");
  EXPECT_EQ(pixel(108, 50), kBlue);
  EXPECT_EQ(pixel(112, 50), kBlack);
}

TEST_F(DrawingTest, ModelsInTheInterfaceAreAlwaysBright) {
  make(R"({"components": [{"type": "Sun", "sky": [0, 0, 0], "ground": [0, 0, 0], "color": [0, 0, 0]}]})");
  box({0, 0, 0}, Color(), "Default");
  EXPECT_EQ(pixel(100, 50), kBlack);
  setFlat(*camera);
  EXPECT_GT(pixel(100, 50).r, 0.7f);
}

TEST_F(DrawingTest, StillPictureOfTheWorldIsRedrawnWhenACameraMoves) {
  Drawing drawing;
  const auto middle = [&] {
    frames();
    drawing.draw();
    return drawing.card().picture()->pixel(100, 50);
  };
  const Ref<MeshRenderer> thing = box({0, 0, 0}, kRed);
  EXPECT_EQ(middle(), kRed);
  service<DrawingQuality>().worldRests = true;
  EXPECT_EQ(middle(), kRed);
  thing->color = kGreen;
  EXPECT_EQ(middle(), kRed);
  EXPECT_EQ(pixel(100, 50), kGreen);  // Drawing::picture() always draws the world again
  EXPECT_EQ(middle(), kRed);
  camera->transform().setPosition({0.2f, 0, -10});
  EXPECT_EQ(middle(), kGreen);
  EXPECT_EQ(middle(), kGreen);  // a saved picture of the world is shown again
}

// Most graphics are translucent, so that the colour shows whether one is missing or drawn twice.
TEST_F(DrawingTest, InterfaceChangesAreDrawnInFrontOfAStillPictureOfTheWorld) {
  constexpr int kInterface = 1;
  const Ref<Camera> eye = addCamera("Eye", 1 << kInterface);
  setFlat(*eye);
  eye->clearsColor = false;
  eye->depth = 1;
  box({0, 0, 0}, kGreen);
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  std::vector<Ref<Image>> images;
  for (const float red : {0.2f, 0.5f, 0.8f}) {
    images.push_back(makeObject("Image", canvas)->add<Image>());
    images.back()->object().layer = kInterface;
    images.back()->color = {red, 0, 0.5f, 0.3f};
  }
  service<DrawingQuality>().worldRests = true;

  Drawing drawing;
  const std::function<void()> kChanges[] = {[] {}, [&] { images[2]->color = kRed; }, [&] { images[0]->color = kBlue; },
      [&] { images[2]->object().setActive(false); }, [&] { images[1]->object().setActive(false); },
      [&] { images[2]->object().setActive(true); }, [&] { images[2]->color = {1, 0, 0, 0.5f}; }};
  for (const auto& change : kChanges) {
    change();
    const Color expected = pixel(100, 50);
    for (int frame = 0; frame < 4; ++frame) {
      frames();
      drawing.draw();
      const Color seen = drawing.card().picture()->pixel(100, 50);
      EXPECT_NEAR(seen.r, expected.r, 0.01f) << &change - kChanges << " in frame " << frame;
      EXPECT_NEAR(seen.g, expected.g, 0.01f) << &change - kChanges << " in frame " << frame;
    }
  }
}

TEST_F(DrawingTest, ShaderWarmUpDrawsAllMaterialsInvisibly) {
  const Ref<ShaderWarmUp> warmUp = makeObject()->add<ShaderWarmUp>();
  for (const char* shader : {"Default", "Unlit"})
    warmUp->sharedMaterials.push_back(Shader::named(shader)->makeMaterial());
  EXPECT_EQ(pixel(100, 50), kBlack);
  std::set<std::shared_ptr<const Material>> drawn;
  for (std::vector<DrawItem> items; warmUp->collect(items), !items.empty(); items.clear())
    drawn.insert(items[0].material);
  EXPECT_EQ(drawn.size(), 2u);
  EXPECT_EQ(pixel(100, 50), kBlack);
}

TEST_F(DrawingTest, HollowSpriteDrawsOnlyItsBorder) {
  setFlat(*camera);
  const Ref<Object> frame = make(
      R"({"components": [{"type": "Canvas"}], "children": [
        {"name": "Inner", "components": [{"type": "RectTransform", "sizeDelta": [60, 60]}, {"type": "Image"}]}]})");
  const Ref<Image> image = frame->child("Inner")->component<Image>();
  image->sprite = Sprite::of(std::make_shared<Texture>(12, 12, kRed));
  image->sprite->border = vec4(4);
  EXPECT_EQ(pixel(100, 50), kRed);
  image->sprite = std::make_shared<Sprite>(*image->sprite);
  image->sprite->isHollow = true;
  EXPECT_EQ(pixel(100, 50), kBlack);
  EXPECT_EQ(pixel(72, 50), kRed);
}

TEST_F(DrawingTest, NearerPartOfAModelInTheInterfaceHidesOthers) {
  setFlat(*camera);
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  makeObject("Image", canvas)->add<Image>();  // an image, which is drawn without a depth test, unlike the boxes
  box({0, 0, -3}, kRed);
  box({0, 0, 3}, kGreen);
  box({0, 0, 0}, kGreen);
  EXPECT_EQ(pixel(100, 50), kRed);
}

TEST_F(DrawingTest, SunLightsSurfacesAndCastsShadows) {
  const Ref<Sun> sun = make(R"({"angles": [60, 90, 0], "components": [{"type": "Sun"}]})")->component<Sun>();
  const Ref<MeshRenderer> ground = makeObject("Ground")->add<MeshRenderer>();
  ground->mesh = makeMesh(Shape{.position = {0, -2, 0}, .size = {100, 1, 100}});
  ground->castsShadow = false;
  const Ref<MeshRenderer> house = box({0, 0, 0}, {0.5f, 0.5f, 0.5f, 1}, "Default");
  camera->transform().setPosition({0, 10, -10});
  camera->transform().lookAt({0, -1, 0});
  frames();
  auto picture = window.picture();
  const auto brightnessAt = [&](vec3 place) {
    const vec3 pixel = camera->worldToScreen(place);
    return picture->pixel(toInt(pixel.x), toInt(pixel.y)).r;
  };
  EXPECT_LT(brightnessAt({1.3f, -1, 0}), brightnessAt({-1.8f, -1, 0}) * 0.8f);  // the light comes from -x
  EXPECT_GT(brightnessAt({0, 1, 0}), brightnessAt({0, 0, -1}) * 1.1f);          // the top is brighter than the front

  // Objects that only the second camera sees still cast shadows.
  const Ref<Camera> selection = addCamera("Selection", 1 << 5);
  selection->object().setParent(camera->object());
  selection->transform().reset();
  selection->clearsColor = false;
  selection->depth = 1;
  house->object().layer = 5;
  frames();
  picture = window.picture();
  EXPECT_LT(brightnessAt({1.3f, -1, 0}), brightnessAt({-1.8f, -1, 0}) * 0.8f);

  sun->setEnabled(false);
  EXPECT_FALSE(Sun::shining());
  sun->setEnabled(true);

  ground->receivesShadow = false;
  frames();
  picture = window.picture();
  EXPECT_NEAR(brightnessAt({1.3f, -1, 0}), brightnessAt({-1.8f, -1, 0}), 0.02f);
}

TEST_F(DrawingTest, LongWallCastsItsShadowWhenItsMiddleIsOffscreen) {
  make(R"({"angles": [45, 90, 0], "components": [{"type": "Sun"}]})");
  const Ref<MeshRenderer> ground = makeObject("Ground")->add<MeshRenderer>();
  ground->mesh = makeMesh(Shape{.position = {0, -2, 0}, .size = {100, 1, 100}});
  ground->castsShadow = false;
  box({0, 0, 0}, {0.5f, 0.5f, 0.5f, 1}, "Default")->mesh =
      makeMesh(Shape{.position = {-3, 0, -16}, .size = {0.5f, 2, 50}});
  camera->transform().setPosition({0, 10, -10});
  camera->transform().lookAt({0, -1, 0});
  frames();
  const auto picture = window.picture();
  const auto brightnessAt = [&](vec3 place) {
    const vec3 pixel = camera->worldToScreen(place);
    return picture->pixel(toInt(pixel.x), toInt(pixel.y)).r;
  };
  EXPECT_LT(brightnessAt({-2, -1, 6}), brightnessAt({2, -1, 6}) * 0.8f);
}

TEST_F(DrawingTest, LightmapDarkensTheGround) {
  make(R"({"components": [{"type": "Sun", "sky": [1, 1, 1], "ground": [1, 1, 1], "color": [0, 0, 0], "shadows": 0}]})");
  camera->transform().setPosition({0, 10, 0});
  camera->transform().setAngles({90, 0, 0});
  const Ref<MeshRenderer> ground = box({0, 0, 0}, kRed, "Default");
  const auto light = std::make_shared<Texture>(2, 1, Color());
  light->setPixel(0, 0, {0.4f, 0.4f, 0.4f, 1});
  service<Scenes>().lightmaps = {std::make_shared<Texture>(1, 1, kBlack), light};
  EXPECT_EQ(pixel(93, 50), kRed);
  ground->lightmapIndex = 1;
  ground->lightmapScaleOffset = {0.5f, 0.5f, 0.5f, 0.5f};  // the ground covers x and z from -1 to 1
  EXPECT_NEAR(pixel(93, 50).r, 0.4f * GraphicsCard::kBakedWhite, 0.01f);
  EXPECT_EQ(pixel(107, 50), kRed);
  ground->lightmapIndex = 2;  // a lightmap of a scene that has ended
  EXPECT_EQ(pixel(93, 50), kRed);
}

TEST_F(DrawingTest, DisabledShadowsLeaveTheGroundEvenlyLit) {
  service<DrawingQuality>().shadows = false;
  make(R"({"angles": [60, 90, 0], "components": [{"type": "Sun"}]})");
  const Ref<MeshRenderer> ground = makeObject("Ground")->add<MeshRenderer>();
  ground->mesh = makeMesh(Shape{.position = {0, -2, 0}, .size = {100, 1, 100}});
  camera->transform().setPosition({0, 10, -10});
  camera->transform().lookAt({0, -1, 0});
  EXPECT_EQ(pixel(100, 20), pixel(100, 80));
}

TEST_F(DrawingTest, DoubleSidedSurfaceIsLitOnTheVisibleSide) {
  make(R"({"components": [{"type": "Sun", "sky": [0, 0, 0], "ground": [0, 0, 0], "color": [1, 1, 1], "shadows": 0}]})");
  const auto sheet = std::make_shared<Mesh>();
  for (const vec2 corner : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)})
    sheet->vertices.push_back({vec3(corner, 0), {0, 0, -1}});
  sheet->indices = {0, 1, 2, 0, 2, 3};
  const Ref<MeshRenderer> renderer = box({0, 1, 0}, Color(), "DoubleSided");
  renderer->mesh = sheet;
  EXPECT_EQ(pixel(100, 50), Color());
  renderer->transform().setLocalAngles({0, 180, 0});
  EXPECT_EQ(pixel(100, 50), Color());
}

TEST_F(DrawingTest, MaterialsUseTheirOwnShadersAndFaultyOnesAreLoggedOnce) {
  const Ref<MeshRenderer> red = box({0, 0, 0}, kRed);
  const Ref<MeshRenderer> copy = instantiate(red->object())->component<MeshRenderer>();
  copy->transform().setPosition({5, -1, 0});
  copy->material()->set("_Color", kBlack);  // changes only the material of the copy
  EXPECT_EQ(pixel(100, 50), kRed);
  EXPECT_EQ(pixel(150, 50), kBlack);

  const auto shaders = Archive::of(
      Archive::write(
          {{"Gray.shader.json",
               R"({"lit": false, "properties": {"_Power": 1}, "surface": "color.rgb = vec3(color.r * _Power);"})"},
              {"Two.shader.json", R"({"lit": false, "textures": {"_MainTex2": null},
                                      "surface": ["color = texture(_MainTex2, uv);", "color.b = 0.0;"]})"},
              {"Torn.shader.json", R"({"surface": "colour = nothing;"})"}}),
      "shaders");
  red->setMaterial(Shader::named("Gray")->makeMaterial());
  EXPECT_EQ(pixel(100, 50), (Color{1, 1, 1, 1}));
  red->material()->set("_Power", 0.0f);
  EXPECT_EQ(pixel(100, 50), kBlack);

  red->setMaterial(Shader::named("Two")->makeMaterial());
  EXPECT_EQ(pixel(100, 50), (Color{1, 1, 0, 1}));  // a missing texture is white
  red->material()->set("_MainTex2", std::make_shared<Texture>(1, 1, kGreen));
  EXPECT_EQ(pixel(100, 50), kGreen);

  red->material()->shader = "Torn";
  for (int i = 0; i < 3; ++i) window.draw();
  EXPECT_TRUE(log.take("The shader 'Torn' can't be used"));
  red->material()->shader = "Nowhere";
  for (int i = 0; i < 3; ++i) window.draw();
  EXPECT_TRUE(log.take("No Shader 'Nowhere'"));
}

TEST_F(DrawingTest, BatchedMeshesLookLikeSeparateOnes) {
  const Ref<MeshBatcher> batcher = makeObject("Batcher")->add<MeshBatcher>();
  const Ref<MeshRenderer> left = box({-5, 0, 0}, kRed), right = box({5, 0, 0}, kGreen);
  right->mesh = left->mesh;
  right->sharedMaterials = left->sharedMaterials;
  for (const auto& thing : {left, right}) batcher->add(thing);
  EXPECT_EQ(pixel(50, 50), kRed);
  EXPECT_EQ(pixel(150, 50), kGreen);
  EXPECT_FALSE(left->enabled());

  left->transform().setPosition({0, -1, 0});
  left->color = kBlue;
  EXPECT_EQ(pixel(50, 50), kBlack);
  EXPECT_EQ(pixel(100, 50), kBlue);
  left->object().setActive(false);
  EXPECT_EQ(pixel(100, 50), kBlack);
  left->object().setActive(true);

  const Ref<Camera> second = addCamera("Second", 1 << 5);
  second->depth = 1;
  left->object().layer = 5;
  EXPECT_EQ(pixel(100, 50), kBlue);
  EXPECT_EQ(pixel(150, 50), kBlack);  // the second camera clears the picture of the first
  left->object().layer = 0;
  second->setEnabled(false);

  const auto glass = Shader::named("Unlit")->makeMaterial();
  glass->renderQueue = 3000;
  left->setMaterial(glass);
  left->color = {0, 0, 1, 0.5f};  // the front and the back of the box are both drawn, so they mix to a blue of 0.75
  EXPECT_NEAR(pixel(100, 50).b, 0.75f, 0.01f);
  left->transform().setPosition({-5, -1, 0});
  EXPECT_NEAR(pixel(50, 50).b, 0.75f, 0.01f);

  batcher->remove(left);
  EXPECT_TRUE(left->enabled());
  destroy(&right->object());
  EXPECT_EQ(pixel(150, 50), kBlack);
  destroy(batcher);
  EXPECT_NEAR(pixel(50, 50).b, 0.75f, 0.01f);
}

TEST_F(DrawingTest, SwayingShapeMovesItsTopButNotItsBottom) {
  const Ref<MeshRenderer> flag = box({0, 1, 0}, kRed);
  // At rest, it covers about the pixels from (90, 50) to (110, 90).
  flag->mesh = makeMesh(Shape{.size = {2, 4, 2}, .sway = {0.5f, 0}});
  int atTop = 0, atFoot = 0;
  constexpr int kFrames = 50;
  for (int i = 0; i < kFrames; ++i) {
    frames();
    const auto picture = window.picture();
    atTop += picture->pixel(112, 88) == kRed;
    atFoot += picture->pixel(109, 51) == kRed;
  }
  EXPECT_GT(atTop, 5);
  EXPECT_LT(atTop, kFrames - 5);
  EXPECT_EQ(atFoot, kFrames);
}

TEST_F(DrawingTest, LamplightIsVisibleOnlyWhileLampsAreOn) {
  const Ref<Sun> sun = makeObject("Sun")->add<Sun>();
  const auto shaders = Archive::of(
      Archive::write({{"Pool.shader.json", R"({"lit": false, "queue": 3000, "isLamplight": true})"}}), "shaders");
  box({0, 0, 0}, kRed, "Pool");
  EXPECT_EQ(pixel(100, 50), kBlack);
  sun->lamps = 1;
  EXPECT_EQ(pixel(100, 50), kRed);
}

class Emitters : public WorldTest {};

TEST_F(Emitters, LineRendererKeepsItsMeshBetweenFrames) {
  const Ref<LineRenderer> line = makeObject("Line")->add<LineRenderer>();
  line->points = {{0, 0, 0}, {1, 0, 0}};
  const Ref<LineRenderer> copy = instantiate(line->object())->component<LineRenderer>();
  std::vector<DrawItem> items;
  for (const Ref<LineRenderer>& each : {line, line, copy}) each->collect(items);
  EXPECT_EQ(items[0].mesh, items[1].mesh);
  EXPECT_EQ(items[0].mesh->vertices.size(), 4);
  EXPECT_NE(items[0].mesh, items[2].mesh);
}

TEST_F(Emitters, TrailFollowsItsObjectForAWhile) {
  const Ref<TrailRenderer> trail = makeObject("Arrow")->add<TrailRenderer>();
  trail->time = 0.3f;
  const auto length = [&] {
    std::vector<DrawItem> items;
    trail->collect(items);
    return items.empty()
               ? 0
               : glm::distance(items[0].mesh->vertices.front().position, items[0].mesh->vertices.back().position);
  };
  for (int i = 0; i < 10; ++i) {
    trail->transform().setPosition({i, 0, 0});
    frames();
  }
  EXPECT_NEAR(length(), 3, 0.5f);
  frames(5);
  EXPECT_EQ(length(), 0);
}

TEST_F(Emitters, ParticlesLieFlatOrStretchAlongTheirPath) {
  const Ref<ParticleSystem> sparks = makeObject("Sparks")->add<ParticleSystem>();
  sparks->rate = sparks->startSpeed = sparks->spread = 0;
  sparks->burst = 1;
  sparks->startSize = 2;
  const auto size = [&] {
    service<CameraPose>() = {{0, 9, 0}, {1, 0, 0}, {0, 0, 1}, {0, -1, 0}, false};
    std::vector<DrawItem> items;
    sparks->collect(items);
    const std::vector<Vertex>& corners = items.at(0).mesh->vertices;
    return glm::abs(corners[2].position - corners[0].position);
  };
  sparks->flat = true;
  frames();
  EXPECT_EQ(size(), vec3(2, 0, 2));
  sparks->clear();
  sparks->stop();
  sparks->flat = false;
  sparks->startSpeed = 4;
  sparks->stretch = 2;
  sparks->play();
  frames();
  EXPECT_NEAR(size().x, 2, 1e-4);
  EXPECT_NEAR(size().z, 8, 1e-4);
}

TEST_F(Emitters, GroundDoesntHideTheLowerHalfOfAParticle) {
  const Ref<ParticleSystem> smoke = makeObject("Smoke")->add<ParticleSystem>();
  smoke->rate = smoke->startSpeed = 0;
  smoke->burst = 1;
  smoke->startSize = 2;
  frames();
  const vec3 eye(0, 10, -10), forward = glm::normalize(-eye);
  service<CameraPose>() = {eye, {1, 0, 0}, glm::cross(forward, vec3(1, 0, 0)), forward, false};
  std::vector<DrawItem> items;
  smoke->collect(items);
  float lowest = 1, widest = 0;
  for (const Vertex& corner : items.at(0).mesh->vertices) {
    const vec3 seen = corner.position - eye;
    lowest = std::min(lowest, corner.position.y);
    widest = std::max(widest, seen.x / glm::dot(seen, forward) * glm::length(eye));
  }
  EXPECT_GT(lowest, -0.2f);
  EXPECT_NEAR(widest, 1, 0.01f) << "the visible size must not change";
}

TEST_F(Emitters, ParticleCountIsLimitedForExtremeValues) {
  const Ref<ParticleSystem> sparks = makeObject("Sparks")->add<ParticleSystem>();
  sparks->rate = std::numeric_limits<float>::infinity();
  sparks->burst = std::numeric_limits<int>::max();
  sparks->duration = 0;
  frames(3);
  EXPECT_GT(sparks->count(), 0);
  EXPECT_LE(sparks->count(), 1000);
}

}  // namespace
}  // namespace Ostra
