#include "overlays/Panel_FloatTextScript.h"

#include "ui/ScreenTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using ShowType = Panel_FloatTextScript::ShowType;

class FloatTextTest : public ScreenTest {
protected:
  FloatTextTest() {
    screens["Panel_FloatText"] = *readFile("content/GameAssets/GameUI/Panel_FloatText.template.json");
    eye = makeObject("3DCamera")->add<Camera>();
    eye->transform().setPosition({0, 0, -20});
    manager().Show("Panel_FloatText");
    for (int i = 0; i < 20 && !Panel_FloatTextScript::Instance(); ++i) frames(1, 0.02);
    frames(5, 0.02);
    panel = Panel_FloatTextScript::Instance();
  }

  std::string shown() const {  // visible texts, in the order in which they appeared
    std::string texts;
    for (const auto& item : panel->object().componentsBelow<Panel_FloatTextItem>(Search::Active))
      texts += item->Text_Item->text + " ";
    return texts;
  }
  void hit(Ref<Object> unit, int32_t hp, bool isCrit = false) {
    panel->ShowHp(ShowType::Normal, hp, isCrit, unit, {0, 3, 0});
  }

  Ref<Camera> eye;
  Ref<Panel_FloatTextScript> panel;
};

TEST_F(FloatTextTest, SimultaneousHitsAreShownOneAfterAnother) {
  const Ref<Object> unit = makeObject("Unit"), other = makeObject("Other");
  hit(unit, -1);
  hit(unit, -2);
  hit(unit, -3, true);
  hit(other, -9);
  frames(1, 0.02);
  EXPECT_EQ(shown(), "!-3 -9 ");
  frames(1, 0.02);
  EXPECT_EQ(shown(), "!-3 -9 ") << "the next text must wait";
  frames(13, 0.02);
  EXPECT_EQ(shown(), "!-3 -9 -1 ");
  frames(13, 0.02);
  EXPECT_EQ(shown(), "!-3 -9 -1 -2 ");
  panel->Clear(unit);
  EXPECT_EQ(shown(), "-9 ");
  destroyNow(other);
  frames(1, 0.02);
  EXPECT_EQ(shown(), "");
}

TEST_F(FloatTextTest, FloatingTextsAreReused) {
  const auto count = [&] { return panel->object().componentsBelow<Panel_FloatTextItem>(Search::All).size(); };
  ASSERT_EQ(count(), 51u);
  std::vector<Ref<Object>> units;
  for (int i = 0; i < 60; ++i) hit(units.emplace_back(makeObject("Unit")), -i);
  frames(1, 0.02);
  EXPECT_THAT(shown(), testing::EndsWith("-50 "));
  frames(60, 0.02);
  EXPECT_EQ(shown(), "");
  for (const Ref<Object>& unit : units) hit(unit, -1);
  for (const Ref<Object>& unit : units) destroyNow(unit);  // before the damage numbers of these units are shown
  frames(1, 0.02);
  hit(makeObject("Unit"), -7);
  panel->SetActive(false);
  panel->SetActive(true);
  frames(2, 0.02);
  EXPECT_EQ(shown(), "-7 ");
  EXPECT_EQ(count(), 51u);
}

TEST_F(FloatTextTest, TextStaysOverItsUnitAtEveryScreenSize) {
  const Ref<Object> unit = makeObject("Unit");
  for (const ivec2 size : {ivec2(1136, 640), ivec2(1024, 768), ivec2(2520, 1080)}) {
    service<ScreenSize>() = {size.x, size.y};
    frames(2, 0.02);
    hit(unit, -5);
    for (const float x : {-2.0f, 3.0f}) {
      unit->transform.setPosition({x, 1, 0});
      frames(1, 0.02);
      const auto items = panel->object().componentsBelow<Panel_FloatTextItem>(Search::Active);
      ASSERT_EQ(items.size(), 1u);
      const vec2 expected(eye->worldToScreen(unit->transform.position() + vec3(0, 3, 0)));
      EXPECT_LT(glm::distance(Finger::middleOf(items[0]->object()), expected), 1) << size.x;
    }
    panel->Clear();
  }
}

}  // namespace
}  // namespace Ostra
