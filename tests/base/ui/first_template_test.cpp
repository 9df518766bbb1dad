#include "../../../tools/template/FirstTemplate.h"
#include "ReadmeExamples.h"
#include "canvas/Text.h"
#include "ui/DriftMessageItem.h"
#include "ui/ScreenTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using FirstTemplateTest = ScreenTest;

// Generates a template for each component that refers to other objects, and checks that it can be read.
TEST_F(FirstTemplateTest, EachWidgetGetsAValidTemplate) {
  int widgets = 0;
  for (const Type* type : Type::all()) {
    if (!type->component() || !type->component()->make || !type->anyFieldHoldsHandles()) continue;
    SCOPED_TRACE(type->name());
    int faults = 0;
    const auto made = Template::read(type->name(), parseJson(templateText(firstTemplate(*type)), "made"), &faults);
    EXPECT_EQ(faults, 0) << templateText(firstTemplate(*type));
    ++widgets;
  }
  EXPECT_GT(widgets, 10);
}

class Panel_Sample : public Component {
public:
  Ref<Object> Content;
  std::vector<Ref<Object>> Stars;
};
const MemberTable<Panel_Sample> kPanel_Sample = Members<&Panel_Sample::Content, &Panel_Sample::Stars>{};

TEST_F(FirstTemplateTest, FieldsReferToObjectsWithTheirNames) {
  const auto made = Template::read("made", firstTemplate(typeOf<Panel_Sample>()));
  const Ref<Panel_Sample> sample = made->root().component<Panel_Sample>();
  EXPECT_EQ(sample->Content, made->root().child("Content"));
  ASSERT_EQ(sample->Stars.size(), 2u);
  EXPECT_EQ(sample->Stars[1]->name, "Stars2");
}

// The examples in src/base/ui/README.md are those of the gallery.
TEST(UiReadme, ReadmeShowsTheGalleryExamples) {
  const std::vector<ReadmeExample> examples = examplesOf("src/base/ui/README.md");
  EXPECT_EQ(examples.size(), 2u);
  for (const ReadmeExample& each : examples)
    expectShown(each, {"tests/gallery/content/Exhibits/Ranking.template.json", "tests/gallery/Ranking.cpp"});
}

class Dialog_Greeting : public KvLib::BaseWidget {
public:
  Ref<Text> Text_Words;
  void Open() override { Text_Words->text = "欢迎，" + args[0].as<std::string>(); }
};
const MemberTable<Dialog_Greeting, KvLib::BaseWidget> kDialog_Greeting = Members<&Dialog_Greeting::Text_Words>{};

TEST_F(FirstTemplateTest, ScreenOpensWithItsFirstTemplate) {
  declare("Dialog_Greeting", {.isClickMaskClose = true});
  screens["Dialog_Greeting"] = templateText(firstTemplate(typeOf<Dialog_Greeting>()));
  const Ref<Dialog_Greeting> dialog = manager().Show<Dialog_Greeting>("Dialog_Greeting", "城主");
  frames(1);
  EXPECT_EQ(dialog->Text_Words->text, "欢迎，城主");
}

TEST_F(FirstTemplateTest, DriftingMessagesMoveUpAndFade) {
  const Ref<DriftMessageItem> line =
      instantiate(*Template::read("line", firstTemplate(typeOf<DriftMessageItem>())))->component<DriftMessageItem>();
  line->Alpha->m_graphics = {line->Text_MessageInfo};
  line->InitInfo("粮食不足");
  for (int row = 1; row <= 3; ++row) {
    line->MoveToNextLine();
    frames(5);
    EXPECT_EQ(line->transform().localPosition().y, 30 * row);
    EXPECT_FLOAT_EQ(line->Text_MessageInfo->color.a, 1 - 0.25f * row);
  }
  line->MoveToEnd();
  frames(5);
  EXPECT_FALSE(line);
}

}  // namespace
}  // namespace Ostra
