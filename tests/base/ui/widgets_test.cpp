#include "CanvasTest.h"
#include "app/Input.h"
#include "canvas/Text.h"
#include "drawing/ParticleSystem.h"
#include "resources/Resources.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "ui/widgets/AutoCarouselImage.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/TabControl.h"
#include "ui/widgets/UIDragPanelItems.h"
#include "ui/widgets/UIMask.h"
#include "ui/widgets/UIToggle.h"
#include "ui/widgets/UIUtils.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

class Buttons : public CanvasTest {
protected:
  Buttons() {
    service<Resources>().add(std::make_shared<FolderSource>("content/GameAssets/FirstLoad/Shader.archive"));
    makeCanvas();
    frames(10);  // buttons don't react right after the start
  }
  Ref<GameButton> makeButton(const char* name, float x = 0) {
    const Ref<Object> made =
        put(R"({"components": [{"type": "RectTransform", "sizeDelta": [100, 50]}, {"type": "Image"},
        {"type": "GameButton", "PlaySoundNameIndex": 0}],
        "children": [{"name": "Label", "components": [
          {"type": "RectTransform", "anchoredPosition": [0, 60], "sizeDelta": [100, 50]}, {"type": "Image"}]}]})");
    made->name = name;
    RectTransform::of(*made).setAnchoredPosition({x, 0});
    const Ref<GameButton> button = made->component<GameButton>();
    button->onEnableClick += [=, this] { heard.emplace_back(name); };
    button->onUnEnableClick += [=, this] { heard.push_back(std::string("not ") + name); };
    return button;
  }
  std::vector<std::string> heard;
};

TEST_F(Buttons, ClickBlocksOtherButtonsForAMoment) {
  makeButton("a", -200);
  makeButton("b", 200)->SetButtonEnable(false);
  const Ref<GameButton> always = makeButton("c");
  always->IsCheckCD = false;
  Finger finger;
  finger.click("a");
  finger.click("b");
  finger.click("c");
  EXPECT_THAT(heard, ElementsAre("a", "c"));
  frames(3);
  finger.click("b");
  finger.click("a");
  EXPECT_THAT(heard, ElementsAre("a", "c", "not b"));
  frames(3);
  finger.click("a/Label");  // children belong to the button
  EXPECT_EQ(heard.back(), "a");
}

TEST_F(Buttons, ReleaseOutsideTheButtonIsntAClick) {
  const Ref<GameButton> button = makeButton("a");
  put(R"({"name": "Cover", "components": [{"type": "RectTransform", "sizeDelta": [30, 30]}, {"type": "Image"}]})")
      ->transform.setLocalPosition({30, 0, 0});
  int down = 0, up = 0;
  button->OnButtonPointerDown = [&] {
    ++down;
    throw Error("a faulty listener");
  };
  button->OnButtonPointerUp = [&] { ++up; };
  Finger finger;
  const vec2 middle = Finger::middleOf("a");
  finger.press(middle);
  EXPECT_TRUE(button->GetButtonIsClick());
  finger.moveTo(middle + vec2(0, 200));
  finger.release();
  EXPECT_THAT(heard, IsEmpty());
  EXPECT_FALSE(button->GetButtonIsClick());
  finger.press(middle);
  finger.moveTo(middle + vec2(30, 0));  // `Cover` lies above the button here
  finger.release();
  EXPECT_THAT(heard, ElementsAre("a"));
  EXPECT_EQ(down, 2);
  EXPECT_EQ(up, 2);
  EXPECT_TRUE(log.take("a faulty listener") && log.take("a faulty listener"));
}

TEST_F(Buttons, ButtonShrinksWhilePressedEvenIfTheGameIsPaused) {
  const Ref<GameButton> button = makeButton("a");
  const auto scale = [&] { return button->transform().localScale().x; };
  button->ResetButton();  // has no effect before the first press
  EXPECT_EQ(scale(), 1);
  World::current().clock.setTimeScale(0);
  Finger finger;
  finger.press("a");
  EXPECT_LT(scale(), 1);
  frames(3, 0.02);
  EXPECT_FLOAT_EQ(scale(), 0.8f);
  finger.moveBy({45, 0});  // outside of the shrunk button, but inside of its original size
  finger.release();
  EXPECT_THAT(heard, ElementsAre("a"));
  frames(3, 0.02);
  EXPECT_FLOAT_EQ(scale(), 1);
}

TEST_F(Buttons, CopiedButtonHasItsOwnListeners) {
  const Ref<GameButton> button = makeButton("a", -200);
  const Ref<Object> copy = instantiate(button->object(), canvas);
  copy->name = "copy";
  RectTransform::of(*copy).setAnchoredPosition({200, 0});
  Finger().click("copy");
  EXPECT_THAT(heard, IsEmpty());
}

TEST_F(Buttons, DisabledButtonIsGray) {
  const Ref<GameButton> button = makeButton("a");
  const Ref<Image> image = button->component<Image>();
  button->SetButtonEnable(false);
  ASSERT_TRUE(image->material);
  EXPECT_EQ(image->material->shader, "WEFT/ImageGray");
  button->SetButtonEnable(true);
  EXPECT_FALSE(image->material);
}

TEST_F(Buttons, HeldButtonRepeatsItsEvent) {
  const Ref<ButtonState> held =
      put(R"({"name": "plus", "components": [{"type": "Image"}, {"type": "ButtonState"}]})")->component<ButtonState>();
  int told = 0;
  held->m_OnLongpress += [&] { ++told; };
  Finger finger;
  finger.press("plus");
  EXPECT_EQ(told, 1);
  frames(50, 0.02);
  EXPECT_GE(told, 9);
  EXPECT_LE(told, 11);
  finger.release();
  const int before = told;
  frames(10);
  EXPECT_EQ(told, before);
}

TEST(ButtonSounds, AllButtonSoundsArePreloaded) {
  EXPECT_EQ(GameButton::NeedLoadSoundNames().size(), 23u);
  EXPECT_EQ(GameButton::NeedLoadSoundNames().front(), "SOUND_OPERATE_BUTTON_COMMON");
  EXPECT_EQ(GameButton::ClickSoundNames().at(23), "SOUND_OPERATE_BUTTON_FEAT_LEVELUP");
}

TEST_F(Buttons, TabShowsItsPanel) {
  const Ref<Object> made = put(R"({"name": "Shop", "components": [
      {"type": "KvUI::TabControl", "TabBars": "Tabs", "TabContents": "Panels", "IsSwitchTabButton": true}],
    "children": [{"name": "Tabs"}, {"name": "Panels", "children": [{"name": "0"}, {"name": "1"}, {"name": "2"}]}]})");
  for (int i = 0; i < 3; ++i) {
    const Ref<Object> tab = makeButton("tab", static_cast<float>(i) * 120)->object();
    tab->setParent(made->child("Tabs"), Object::Keep::LocalPlace);
    makeObject("Normal", tab);
    makeObject("Active", tab);
  }
  const Ref<KvUI::TabControl> tabs = made->component<KvUI::TabControl>();
  std::vector<int32_t> selected;
  tabs->SelectItemChanged += [&](Ref<Object>, int32_t index) { selected.push_back(index); };
  const auto shown = [](Ref<Object> parent, const char* below) {
    std::string shown;
    for (const Ref<Object>& child : parent->children())
      shown += (*below ? child->child(below) : child)->active() ? '1' : '0';
    return shown;
  };
  tabs->Init();
  EXPECT_EQ(shown(made->child("Panels"), ""), "100");
  Finger().click(vec2(568 + 240, 320));
  EXPECT_EQ(shown(made->child("Panels"), ""), "001");
  EXPECT_EQ(shown(made->child("Tabs"), "Active"), "001");
  EXPECT_EQ(shown(made->child("Tabs"), "Normal"), "110");
  tabs->IsContentChange = false;
  tabs->SelectItem(1);
  EXPECT_EQ(tabs->SelectIndex, 1);
  EXPECT_EQ(shown(made->child("Panels"), ""), "001");
  EXPECT_THAT(selected, ElementsAre(-1, 2, 1));
}

TEST_F(CanvasTest, ToggleChangesItsColourAndShowsOrHidesObjects) {
  const Ref<Object> made = put(R"({"name": "Sound", "components": [{"type": "Image"},
        {"type": "WEFT::UIToggle", "toggleId": 7, "isOn": true, "targetGraphic": "."},
        {"type": "WEFT::UIToggleColor", "m_inactiveColor": [0.2, 0.2, 0.2]},
        {"type": "WEFT::UIToggleObjects", "m_activeObjs": ["on"], "m_inactiveObjs": ["off", "mute"]}],
      "children": [{"name": "on"}, {"name": "off"}, {"name": "mute"}]})");
  const auto expect = [&](bool isOn) {
    EXPECT_EQ(made->component<Image>()->color.r, isOn ? 1 : 0.2f);
    EXPECT_EQ(made->child("on")->active(), isOn);
    EXPECT_EQ(made->child("off")->active(), !isOn);
    EXPECT_EQ(made->child("mute")->active(), !isOn);
  };
  expect(true);
  std::vector<std::pair<int, bool>> told;
  made->component<WEFT::UIToggle>()->onToggleChanged +=
      [&](Ref<WEFT::UIToggle> toggle, bool isOn) { told.emplace_back(toggle->toggleId, isOn); };
  Finger().click("Sound");
  expect(false);
  Finger().click("Sound");
  expect(true);
  EXPECT_THAT(told, ElementsAre(std::pair(7, false), std::pair(7, true)));
}

TEST_F(CanvasTest, MaskPassesItsEdgesToParticles) {
  const Ref<Object> made = put(R"({"components": [{"type": "RectTransform", "sizeDelta": [200, 100]},
        {"type": "WEFT::UIMask", "rightTop": "Corner"}],
      "children": [{"name": "Corner", "components": [{"type": "RectTransform", "anchorMin": [1, 1], "anchorMax": [1, 1]}]},
        {"name": "Fire", "active": false, "components": [{"type": "ParticleSystem"}]}]})");
  const auto material = std::make_shared<Material>();
  material->set("_MinX", 0.0f);
  made->child("Fire")->component<ParticleSystem>()->sharedMaterials = {material};
  frames();
  const auto expectWidth = [&](float width) {
    const float unit = made->transform.scale().x;
    EXPECT_NEAR((material->get<float>("_MaxX") - material->get<float>("_MinX")) / unit, width, 0.01);
  };
  expectWidth(200);
  EXPECT_TRUE(made->child("_leftBottom"));
  EXPECT_FALSE(made->child("_rightTop"));
  RectTransform::of(*made).setSizeDelta({300, 100});
  frames(2);
  expectWidth(300);
}

TEST_F(CanvasTest, SceneryScrollsEndlessly) {
  const Ref<Object> made = put(R"({"components": [{"type": "AutoCarouselImage", "AutoCarouseObj": [
        {"CarouselImage": "Hills", "CarouselSpped": 1}]}],
      "children": [{"name": "Hills", "components": [{"type": "RectTransform", "sizeDelta": [720, 100],
        "anchoredPosition": [0, 5]}, {"type": "RawImage"}]}, {"name": "Trees"}]})");
  const Ref<AutoCarouselImage> scenery = made->component<AutoCarouselImage>();
  frames(10);  // the images scroll faster during the first second
  const auto places = [&] {
    std::vector<int> x;
    for (const Ref<Object>& image : made->children())
      x.push_back(toInt(std::round(RectTransform::of(*image).anchoredPosition().x)));
    return x;
  };
  const int start = places()[0];
  EXPECT_EQ(places()[1], start - 720);
  frames(10);
  EXPECT_NEAR(places()[0], start + 100, 1);
  // The scrolling images never leave a gap.
  for (int i = 0; i < 100; ++i) {
    frames(2);
    EXPECT_EQ(std::abs(places()[0] - places()[1]), 720);
    EXPECT_LE(std::min(std::abs(places()[0]), std::abs(places()[1])), 360);
  }

  const auto speed = [&] {
    const RectTransform& hills = RectTransform::of(*made->child("Hills"));
    const float before = hills.anchoredPosition().x;
    frames(1, 0.01);
    return (hills.anchoredPosition().x - before) * 100;
  };
  // The speed doubles and falls again. That takes one second, because shorter times count as one second.
  scenery->SetLerp(2, 0.5f);
  frames(5);
  EXPECT_NEAR(speed(), 200, 2);
  frames(5);
  EXPECT_NEAR(speed(), 100, 2);
  scenery->SetSpeed({-1, 3});
  EXPECT_EQ(scenery->AutoCarouseObj[0].CarouselSpped, -1);
  const auto texture = std::make_shared<Texture>(1, 1);
  scenery->SetCraouseImage({texture, nullptr});
  EXPECT_EQ(scenery->AutoCarouseObj[0].CopyImage->texture, texture);
}

class DragCard : public Component {
public:
  int number = 0;
};
const MemberTable<DragCard> kDragCard = Members<&DragCard::number>{};

// A list out of which cards can be dragged upwards or downwards.
class DragBar : public UIDragPanelItems<DragCard, DragBar> {
public:
  std::vector<std::string> told;

  void onCreated() override {
    UIDragPanelItems::onCreated();
    items_ = object().componentsBelow<DragCard>(Search::All);
  }

protected:
  Ref<Camera> GetUICamera() override { return Canvas::cameraOf(object()); }
  void OnPress(bool press) override { told.emplace_back(press ? "down" : "up"); }
  void OnClickItem(Ref<DragCard> item) override { told.push_back("tap " + item->object().name); }
  bool IsItemDraggable(Ref<DragCard>, vec2 delta) override { return std::abs(delta.y) > std::abs(delta.x); }
  void BeginDragItem(Ref<DragCard> item) override { told.push_back("take " + item->object().name); }
  void EndDragItem(Ref<DragCard> item) override { told.push_back("drop " + item->object().name); }
};
const MemberTable<DragBar> kDragBar = Members<&DragBar::m_scrollRect>{};

TEST_F(CanvasTest, ItemsAreTappedOrDraggedOutOfAList) {
  const Ref<Object> made = put(R"({"name": "Bar", "components": [{"type": "DragBar", "m_scrollRect": "List"}],
      "children": [{"name": "List", "components": [
          {"type": "RectTransform", "sizeDelta": [600, 120]}, {"type": "Image"},
          {"type": "ScrollView", "content": "List/Cards", "vertical": false, "movementType": "Unrestricted"}],
        "children": [{"name": "Cards", "components": [{"type": "RectTransform", "sizeDelta": [600, 100]}],
          "children": [
            {"name": "a", "components": [{"type": "RectTransform", "anchoredPosition": [-200, 0]}, {"type": "Image"},
              {"type": "DragCard"}]},
            {"name": "b", "components": [{"type": "RectTransform"}, {"type": "Image"}, {"type": "DragCard"}]}]}]}]})");
  const Ref<DragBar> bar = made->component<DragBar>();
  const auto expect = [&](std::vector<std::string> told) {
    EXPECT_THAT(bar->told, ElementsAreArray(told));
    bar->told.clear();
  };
  frames();
  Finger finger;
  finger.click("a");
  expect({"down", "tap a"});

  const vec2 to = Finger::middleOf("b") + vec2(10, 150);
  finger.press("b");
  finger.moveBy({0, 50});
  finger.moveTo(to);
  EXPECT_NEAR(glm::distance(Finger::middleOf("b"), to), 0, 0.1);
  finger.release();
  expect({"down", "take b", "up", "drop b"});

  const float before = bar->m_scrollRect->content->anchoredPosition().x;
  finger.drag("a", {100, 0});  // a horizontal drag scrolls the list
  expect({"down", "up"});
  EXPECT_GT(bar->m_scrollRect->content->anchoredPosition().x, before + 50);
}

TEST_F(WorldTest, HeroAndEquipmentTypesHaveNames) {
  EXPECT_EQ(UIUtils::GetHeroTypeText(3), "火属性");
  EXPECT_EQ(UIUtils::GetEquipmentTypeText(4), "书籍");
  EXPECT_EQ(UIUtils::GetHeroTypeText(0) + UIUtils::GetEquipmentTypeText(5), "");
  loadTables();
  EXPECT_EQ(UIUtils::GetHeroCareerText(1), LanguageManager::GetLanguageText("Career_Name_1"));
  EXPECT_NE(UIUtils::GetHeroCareerText(1), "Career_Name_1");
  EXPECT_FALSE(UIUtils::LoadHeroCareerSprite(11));
  EXPECT_FALSE(UIUtils::LoadSprite("Icons/none"));
  EXPECT_TRUE(log.take("Sprite not found: Icons/none") && log.take("No Sprite 'Icons/none'"));
}

}  // namespace
}  // namespace Ostra
