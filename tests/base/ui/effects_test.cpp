#include <fstream>

#include "CanvasTest.h"
#include "core/Hooks.h"
#include "resources/Resources.h"
#include "ui/effects/GraphicEffects.h"
#include "ui/effects/InterfaceAnimations.h"
#include "ui/effects/RenderColorFlicker.h"
#include "ui/effects/SceneEffects.h"
#include "ui/effects/SpriteAnim.h"
#include "ui/effects/TypeWriter.h"
#include "ui/effects/UIAnima.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

CanvasVertices square(float low, float high) {
  CanvasVertices vertices;
  addQuad(vertices, {low, low, high - low, high - low}, {0, 0, 1, 1}, {10, 20, 30, 100});
  return vertices;
}

TEST_F(CanvasTest, GradientRunsFromTopToBottom) {
  const Ref<WEFT::UIGradient> gradient = makeObject("Title")->add<WEFT::UIGradient>();
  gradient->topColor = {200, 100, 0};
  gradient->bottomColor = {0, 100, 200, 55};
  gradient->BGColor = {0.5f, 1, 1};
  CanvasVertices vertices = square(0, 10);
  vertices[0].position.y = 5;
  gradient->modifyMesh(vertices);
  EXPECT_EQ(vertices[0].color, Color32(50, 100, 100, 155));
  EXPECT_EQ(vertices[1].color, Color32(100, 100, 0));

  CanvasVertices flat = square(3, 3);  // an empty square: all vertices are at the same point
  gradient->modifyMesh(flat);
  EXPECT_EQ(flat[0].color, Color32(0, 100, 200, 55));
  CanvasVertices none;
  gradient->modifyMesh(none);
  EXPECT_TRUE(log.take("UIGradient error obj: Title"));
  gradient->setEnabled(false);
  gradient->modifyMesh(none);
}

TEST_F(CanvasTest, OutlineIsDrawnBehindTheShadowAndTheText) {
  const Ref<Object> made =
      put(R"({"components": [{"type": "Image", "color": [1, 1, 1, 0.5]}, {"type": "OutlineAndShadow"}]})");
  const Ref<OutlineAndShadow> effect = made->component<OutlineAndShadow>();
  effect->setOutlineDistance({700, -800});
  EXPECT_EQ(effect->outlineDistance(), vec2(600, -600));
  effect->setOutlineDistance({2, 3});
  effect->setOutlineColor({1, 0, 0});
  const Mesh& mesh = made->component<Image>()->mesh();
  ASSERT_EQ(mesh.vertices.size(), 36u);
  const vec3 corner = mesh.vertices[30].position;
  std::vector<vec2> offsets;
  for (size_t i = 0; i < 36; i += 6) offsets.emplace_back(mesh.vertices[i].position - corner);
  EXPECT_THAT(offsets, ElementsAre(vec2(2, 3), vec2(2, -3), vec2(-2, 3), vec2(-2, -3), vec2(0, -1), vec2(0)));
  EXPECT_EQ(Color32(mesh.vertices[0].color), Color32(255, 0, 0, 128));
  EXPECT_EQ(Color32(mesh.vertices[24].color), Color32(0, 0, 0, 205 * 128 / 255));
  effect->setUseGraphicAlpha(false);
  EXPECT_EQ(made->component<Image>()->mesh().vertices[0].color.a, 1);
}

class Flipbook : public CanvasTest {
protected:
  std::vector<int> play(AutoRun::Style style, int frameCount, bool reverse = false) {
    const Ref<SpriteAnim> anim =
        put(R"({"components": [{"type": "SpriteAnim", "m_frameRate": 4}]})")->component<SpriteAnim>();
    for (int i = 0; i < 4; ++i) anim->m_sprites.push_back(std::make_shared<Sprite>());
    anim->m_style = style;
    anim->m_reverse = reverse;
    anim->Play();
    std::vector<int> seen;
    for (int i = 0; i < frameCount; ++i) {
      seen.push_back(anim->CurFrameIndex());
      EXPECT_EQ(anim->component<Image>()->sprite, anim->m_sprites[static_cast<size_t>(seen.back())]);
      frames(1, 0.25);
    }
    return seen;
  }
};

TEST_F(Flipbook, EachPictureIsShownForTheSameTime) {
  EXPECT_THAT(play(AutoRun::Style::PingPong, 9), ElementsAre(0, 1, 2, 3, 2, 1, 0, 1, 2));
  EXPECT_THAT(play(AutoRun::Style::Loop, 6), ElementsAre(0, 1, 2, 3, 0, 1));
  EXPECT_THAT(play(AutoRun::Style::Once, 10), ElementsAre(0, 1, 2, 3, 3, 3, 3, 3, 3, 3));
}

// Returns the same picture for each PNG file, and records the requested paths.
class AnyPicture : public AssetSource {
public:
  explicit AnyPicture(std::vector<std::string>& asked) : asked_(asked) {
    std::ifstream file("content/resources/Widgets/Round.png", std::ios::binary);
    bytes_.assign(std::istreambuf_iterator<char>(file), {});
  }
  std::optional<std::string> read(const std::string& path) override {
    if (!path.ends_with(".png")) return std::nullopt;
    if (asked_.empty() || asked_.back() != path) asked_.push_back(path);
    return bytes_;
  }

private:
  std::vector<std::string>& asked_;
  std::string bytes_;
};

TEST_F(CanvasTest, NumberedPicturesPlayInOrder) {
  std::vector<std::string> asked;
  service<Resources>().add(std::make_shared<AnyPicture>(asked));
  const Ref<UIAnima> anima =
      put(R"({"components": [{"type": "UIAnima", "frameCount": 11, "effectName": "star", "fps": 12}]})")
          ->component<UIAnima>();
  ASSERT_EQ(asked.size(), 11u);
  EXPECT_EQ(asked[9], "effect/ui/star09.png");
  EXPECT_EQ(asked[10], "effect/ui/star10.png");
  int over = 0;
  anima->onPlayOverEvent = [&] { ++over; };
  frames(10);  // the animation has 11 pictures and shows at most one per frame
  EXPECT_EQ(over, 0);
  frames(10);
  EXPECT_EQ(over, 1);

  asked.clear();
  put(R"({"components": [{"type": "UIAnima", "frameList": [3, 20, 3], "effectName": "moon", "isloop": true}]})");
  EXPECT_THAT(asked, ElementsAre("effect/ui/moon3.png", "effect/ui/moon20.png"));
}

class TypeWriterTest : public CanvasTest {
protected:
  std::vector<std::string> write(const std::string& text, bool fast = false,
      decltype(&TypeWriter::TypeWriterString) type = &TypeWriter::TypeWriterString) {
    std::vector<std::string> shown;
    TypeWriter writer;
    const Ref<Component> page = makeObject()->add<RectTransform>();
    page->start((writer.*type)(text, 0.05f, [&](const std::string& now) { shown.push_back(now); }));
    if (fast) writer.SetIsFastTyper(true);
    EXPECT_LE(shown.size(), 1u);
    frames(fast ? 1 : 20);
    EXPECT_FALSE(writer.IsTyping());
    return shown;
  }
};

TEST_F(TypeWriterTest, TextAppearsLetterByLetterWithClosedTags) {
  const struct {
    const char* text;
    std::vector<std::string> shown;
  } cases[] = {
      {"a<color=#FF0000>bc</color>d",
          {"a", "a<color=#FF0000>b</color>", "a<color=#FF0000>bc</color>", "a<color=#FF0000>bc</color>d"}},
      {"<b><size=20>x</size></b>", {"<b><size=20>x</size></b>"}},
      {"攻城<", {"攻", "攻城", "攻城<"}},
      {"1<2", {"1", "1<", "1<2"}},
      {"</b>x", {"</b>x"}},
      {"", {}},
  };
  for (const auto& each : cases) EXPECT_THAT(write(each.text), ElementsAreArray(each.shown)) << each.text;
  EXPECT_EQ(write("abcdefgh", true).size(), 8u);
}

TEST_F(TypeWriterTest, LettersCanHaveTheirOwnTagsForColourAndSize) {
  EXPECT_THAT(write("a<color=red>bc</color>d<b>e</b>", false, &TypeWriter::TypeTaggedLetters),
      ElementsAre("a", "a<color=red>b</color>", "a<color=red>b</color><color=red>c</color>",
          "a<color=red>b</color><color=red>c</color>d", "a<color=red>b</color><color=red>c</color>d<b>e"));
}

TEST_F(CanvasTest, PanelSlidesInAndOut) {
  const Ref<Object> made = put(R"({"components": [{"type": "CSSUIFade", "FadeUI": "Panel", "FadeInTarget": "In",
        "FadeOutTarget": "Out"}],
      "children": [{"name": "Panel"}, {"name": "In", "position": [0, 0, 0]}, {"name": "Out", "position": [500, 0, 0]}]})");
  const Ref<CSSUIFade> fade = made->component<CSSUIFade>();
  const auto x = [&] { return made->child("Panel")->transform.localPosition().x; };
  fade->ResetOut();
  EXPECT_NEAR(x(), 500, 0.01);
  fade->FadeIn();
  EXPECT_TRUE(fade->CheckShow());  // without a callback, the panel counts as shown at once
  EXPECT_FALSE(fade->CheckFade());
  frames(5);
  EXPECT_NEAR(x(), 0, 0.01);
  fade->SetFadeFunc();
  fade->FadeOut(0.5f);
  frames(3);
  EXPECT_TRUE(fade->CheckShow());
  frames(4);
  EXPECT_FALSE(fade->CheckShow());
  EXPECT_NEAR(x(), 500, 0.01);
}

TEST_F(CanvasTest, IconPulsesUntilItIsDisabled) {
  const Ref<Object> row =
      put(R"({"children": [{"name": "Icon", "components": [{"type": "Image"}, {"type": "FlashIcon"}]},
      {"name": "Frame", "components": [{"type": "Image"}]}]})");
  const Ref<FlashIcon> icon = row->child("Icon")->component<FlashIcon>();
  std::vector<float> alphas;
  for (int i = 0; i < 5; ++i) {
    frames(1, 0.5);
    alphas.push_back(icon->component<Image>()->color.a);
  }
  EXPECT_THAT(alphas, ElementsAre(0.5f, 0.75f, 1, 0.75f, 0.5f));
  icon->SetDisable(true);
  EXPECT_EQ(row->child("Frame")->component<Image>()->color, (Color{0.3f, 0.3f, 0.3f}));
}

TEST_F(WorldTest, UnitFlashesAndFadesBack) {
  const Ref<Object> unit = makeObject("unit");
  std::vector<Ref<MeshRenderer>> parts;
  for (const Color color : {Color{0.5f, 0.5f, 0.5f}, Color{0, 0, 1}}) {
    parts.push_back(makeObject("part", unit)->add<MeshRenderer>());
    parts.back()->sharedMaterials = {std::make_shared<Material>()};
    parts.back()->sharedMaterials[0]->set("_Color", color);
  }
  const auto colorOf = [&](size_t part) { return parts[part]->material()->get<Color>("_Color"); };
  const Ref<RenderColorFlicker> flicker = unit->add<RenderColorFlicker>();
  flicker->StartFlicker({}, {1, 1, 1}, 1);
  EXPECT_EQ(colorOf(0), Color());
  EXPECT_EQ(colorOf(1), Color());
  frames();
  flicker->StartFlicker({}, {1, 0, 0}, 1);  // ignored so soon after the first call
  frames(4);
  EXPECT_NEAR(colorOf(0).r, 0.75, 0.001);
  frames(6);
  EXPECT_EQ(colorOf(0).r, 0.5f);
  EXPECT_EQ(colorOf(1), (Color{0, 0, 1}));
}

TEST_F(WorldTest, LaserFollowsItsTwoObjectsWhileTheyExist) {
  const Ref<Object> made = makeObject();
  const Ref<LineRenderer> line = made->add<LineRenderer>();
  const Ref<LaserEffect> laser = made->add<LaserEffect>();
  const Ref<Object> tower = makeObject("tower"), target = makeObject("target");
  tower->transform.setPosition({1, 2, 3});
  target->transform.setPosition({4, 5, 6});
  laser->SetTarget(tower, {7, 7, 7}, target, {8, 8, 8});
  frames();
  EXPECT_THAT(line->points, ElementsAre(vec3(1, 2, 3), vec3(4, 5, 6)));
  destroy(tower);
  frames();
  EXPECT_THAT(line->points, ElementsAre(vec3(7, 7, 7), vec3(4, 5, 6)));
}

TEST_F(WorldTest, HitEffectReportsItsEnd) {
  std::vector<std::string> ended;
  hooks().hitEffectEnded = [&](Ref<Object> unit) { ended.push_back(unit->name); };
  const Ref<Object> unit = makeObject("archer");
  const Ref<ParticalDestory> effect = makeObject("hit")->add<ParticalDestory>();
  effect->parent = unit;
  effect->DestorySelf(0.5f);
  frames(4);
  EXPECT_TRUE(ended.empty());
  frames(3);
  EXPECT_THAT(ended, ElementsAre("archer"));
  EXPECT_FALSE(effect);
}

TEST_F(WorldTest, LoopScriptReactivatesItsTargetAtIntervals) {
  class Firework : public Component {
  public:
    int fired = 0;
    void onEnabled() override { ++fired; }
  };
  const Ref<Firework> firework = makeObject()->add<Firework>();
  const Ref<GameObjectSetActiveLoopScript> loop = makeObject()->add<GameObjectSetActiveLoopScript>();
  loop->TargetGo = firework->object();
  loop->LoopDelayTime = 0.5f;
  frames(13);
  EXPECT_EQ(firework->fired, 3);
  destroy(loop);
  frames(10);
  EXPECT_EQ(firework->fired, 3);
}

TEST_F(CanvasTest, HudElementFollowsItsUnit) {
  makeCanvas();
  const Ref<Camera> camera = makeObject("3DCamera")->add<Camera>();
  camera->layers = 1 << 1;
  const Ref<Object> unit = makeObject("unit"),
                    sign = put(R"({"name": "Sign", "components": [{"type": "RectTransform"}]})");
  sign->add<HudUI>()->SetFollowTransform(unit);
  for (const vec3 place : {vec3(0, 0, 10), vec3(2, 1, 20)}) {
    unit->transform.setPosition(place);
    frames();
    const vec2 pixel = vec2(camera->worldToScreen(place)) + vec2(0, 60);
    EXPECT_NEAR(glm::distance(Finger::middleOf("Sign"), pixel), 0, 0.1);
  }
}

}  // namespace
}  // namespace Ostra
