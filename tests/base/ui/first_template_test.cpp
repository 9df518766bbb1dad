#include "../../../tools/template/FirstTemplate.h"
#include "CanvasTest.h"
#include "resources/Resources.h"

namespace Ostra {
namespace {

class FirstTemplateTest : public CanvasTest {
protected:
  FirstTemplateTest() { service<Resources>().add(std::make_unique<FolderSource>("content/resources")); }
};

// Whatever refers to others, of all components that there are.
TEST_F(FirstTemplateTest, EveryWidgetGetsATemplateThatFits) {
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
const Described<Panel_Sample> kPanel_Sample = {{"Content", &Panel_Sample::Content}, {"Stars", &Panel_Sample::Stars}};

TEST_F(FirstTemplateTest, FieldsFindTheObjectsMadeForThem) {
  const auto made = Template::read("made", firstTemplate(typeOf<Panel_Sample>()));
  const Ref<Panel_Sample> sample = made->root().component<Panel_Sample>();
  EXPECT_EQ(sample->Content, made->root().child("Content"));
  ASSERT_EQ(sample->Stars.size(), 2u);
  EXPECT_EQ(sample->Stars[1]->name, "Stars2");
}

}  // namespace
}  // namespace Ostra
