#include "CanvasTest.h"
#include "canvas/Text.h"
#include "core/GameColors.h"
#include "ui/widgets/NumDynamicChange.h"
#include "ui/widgets/NumHelper.h"
#include "ui/widgets/ScrollNumberAnim.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

TEST(Numbers, NumbersAreShortened) {
  const struct {
    float number;
    const char* text;
  } cases[] = {{0, "0"}, {500, "500"}, {0.25f, "0.3"}, {1234.56f, "1234.6"}, {1234567.75f, "1234568"}, {-0.25f, "-0.3"},
      {9'999'999, "9999999"}, {10'000'000, "10M"}, {12'345'678, "12.3M"}};
  for (const auto& each : cases) EXPECT_EQ(NumHelper::ToNumberString(each.number), each.text);
}

TEST(Numbers, ShortNumbersAreParsed) {
  const struct {
    const char* text;
    std::optional<int32_t> number;
  } cases[] = {{"500", 500}, {"-7", -7}, {"12.3M", 12'300'000}, {"", {}}, {"12 000", {}}, {"1.5", {}}, {"xM", {}},
      {"3000000000", {}}};
  for (const auto& each : cases) EXPECT_EQ(NumHelper::ToNumberInt(each.text), each.number) << each.text;
  EXPECT_EQ(NumHelper::ToRome(4), "Ⅳ");
  EXPECT_EQ(NumHelper::ToRome(0) + NumHelper::ToRome(11), "");
}

class CountingText : public CanvasTest {
protected:
  Ref<Text> makeText(const std::string& name, const std::string& text) {
    const Ref<Object> made = put(R"({"components": [{"type": "RectTransform"}, {"type": "Text"},
        {"type": "NumDynamicChange", "Image_Icon": "Icon"}],
        "children": [{"name": "Icon", "components": [{"type": "Image"}]}]})");
    made->name = name;
    made->component<Text>()->text = text;
    return made->component<Text>();
  }
  // Returns the text that the player sees. During an animation, this is the text of a copy that counts up or down.
  static std::string seen(const Ref<Text>& text) {
    for (const Ref<Text>& each : text->object().componentsBelow<Text>(Search::Active))
      if (each->color.a > 0) return each->text;
    return "";
  }
};

TEST_F(CountingText, TextCountsToANewNumber) {
  const Ref<Text> text = makeText("Text_CurGold", "100");
  frames(1);
  text->text = "90";
  frames(1);
  EXPECT_EQ(seen(text), "90");  // changes in the first two seconds aren't animated
  frames(20);

  text->text = "240";
  frames(1, 0.01);
  EXPECT_EQ(seen(text), "90");
  EXPECT_GT(text->object().child("Icon")->transform.localScale().x, 1);
  frames(1, 0.07);
  EXPECT_EQ(seen(text), "100");
  text->text = "300";  // the text counts to 300 after it has reached 240
  frames(1, 0.07);
  EXPECT_EQ(seen(text), "110");
  frames(9);
  EXPECT_EQ(seen(text), "240");
  frames(15);
  EXPECT_EQ(seen(text), "300");
  EXPECT_EQ(text->object().child("Icon")->transform.localScale(), vec3(1));

  text->text = "30.5M";
  frames(6);
  EXPECT_EQ(seen(text).back(), 'M');
}

TEST_F(CountingText, TextCountsAfterBeingReenabled) {
  const Ref<Text> text = makeText("Level", "100");
  frames(5);
  const Ref<NumDynamicChange> counting = text->object().component<NumDynamicChange>();
  counting->setEnabled(false);
  counting->setEnabled(true);
  frames(16);
  text->text = "200";
  frames(20);
  EXPECT_EQ(seen(text), "200");
}

TEST_F(CountingText, TextWithoutANumberAppearsAtOnce) {
  const Ref<Text> text = makeText("Level", "100");
  frames(25);
  for (const char* shown : {"已满级", "7"}) {
    text->text = shown;
    frames(2);
    EXPECT_EQ(seen(text), shown);
  }
  text->text = "22";
  frames(5);
  EXPECT_NE(seen(text), "22");
  frames(10);
  EXPECT_EQ(seen(text), "22");
}

TEST_F(CanvasTest, BarFillsUpAndRestartsWhenItsValueDecreases) {
  const Ref<Object> made = put(R"({"components": [{"type": "Image", "fillAmount": 0.8}, {"type": "CanvasGroup"},
      {"type": "SliderDynamicChange", "Image_Bar": ".", "HideUnit": ".", "JustRise": true}]})");
  const Ref<Image> bar = made->component<Image>();
  frames(25);
  bar->fillAmount = 0.3f;
  frames(1, 0.01);
  std::vector<float> seen;
  for (int i = 0; i < 15; ++i) {
    seen.push_back(bar->fillAmount);
    EXPECT_EQ(made->component<CanvasGroup>()->alpha, 0);
    frames(1, 1 / 15.0);
  }
  EXPECT_FLOAT_EQ(seen[0], 0.8f);
  EXPECT_NEAR(seen[5], 0.967, 0.001);
  EXPECT_NEAR(seen[9], 0.1, 0.001);
  EXPECT_FLOAT_EQ(bar->fillAmount, 0.3f);
  EXPECT_EQ(made->component<CanvasGroup>()->alpha, 1);
}

TEST_F(CanvasTest, NumberReachesItsEndValueInTheGivenTime) {
  const Ref<Object> made = put(R"({"components": [{"type": "Text"}]})");
  const Ref<ScrollNumberAnim> number = made->add<ScrollNumberAnim>();
  std::vector<float> steps;
  int ended = 0;
  number->Begin(0, 100, 1, "%", [&] { ++ended; }, [&](float at) { steps.push_back(at); }, true);
  frames(4, 0.25);
  EXPECT_THAT(steps, ElementsAre(25, 50, 75, 100));
  EXPECT_EQ(made->component<Text>()->text, "100%");
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(number);

  const Ref<ScrollNumberAnim> tenths = made->add<ScrollNumberAnim>();
  tenths->NumberDecimal = 10;
  tenths->NumberModFn = [](float at) { return numberText(at); };
  tenths->StartPlay(-1, 1);
  frames(2, 0.25);
  EXPECT_EQ(made->component<Text>()->text, "-0.4");
  World::current().clock.setTimeScale(0);
  frames(3);
  EXPECT_EQ(made->component<Text>()->text, "-0.4");
}

TEST_F(CanvasTest, NumberShowsTheDifferenceToThePreviousNumber) {
  const Ref<Object> made = put(R"({"components": [{"type": "Text"},
        {"type": "ScrollNumberChangeAnim", "Text_Change": "Change", "StrExt": "分"}],
      "children": [{"name": "Change", "active": false, "components": [{"type": "Text"},
        {"type": "UTweenAlpha", "m_playMoment": "OnEnable", "to": 0}]}]})");
  const Ref<ScrollNumberChangeAnim> number = made->component<ScrollNumberChangeAnim>();
  const Ref<Text> change = number->Text_Change;
  number->SetCurNumber(50);
  EXPECT_EQ(made->component<Text>()->text, "50分");
  number->StartPlayAnim(70, 0.5f);
  EXPECT_EQ(change->text, "+20");
  EXPECT_EQ(change->color.g, GameUtility::ColorGreen->g);
  frames(12);
  EXPECT_FALSE(change->object().active());
  EXPECT_EQ(made->component<Text>()->text, "70分");
  number->StartPlayAnim(65, 0.5f);
  EXPECT_EQ(change->text, "-5分");
  EXPECT_EQ(change->color.r, GameUtility::ColorRed->r);

  made->setActive(false);
  number->StartPlayAnimPercent(0.5f, 1);
  EXPECT_EQ(made->component<Text>()->text, "50.0%分");
  EXPECT_FALSE(change->object().active());
}

}  // namespace
}  // namespace Ostra
