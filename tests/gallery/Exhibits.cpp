#include "Gallery.h"
#include "canvas/Text.h"
#include "tables/ExcelData.h"
#include "tables/heroTableItem.h"
#include "ui/ChildComponents.h"
#include "ui/Screens.h"
#include "ui/SortingOrders.h"
#include "ui/effects/InterfaceAnimations.h"
#include "ui/effects/SpriteAnim.h"
#include "ui/effects/TypeWriter.h"
#include "ui/widgets/AutoCarouselImage.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/ListView.h"
#include "ui/widgets/ModelPlayer.h"
#include "ui/widgets/NumHelper.h"
#include "ui/widgets/ScrollNumberAnim.h"
#include "ui/widgets/ScrollViewCenterOnChild.h"
#include "ui/widgets/ScrollViewPage.h"
#include "ui/widgets/TabControl.h"
#include "ui/widgets/UIDragPanelItems.h"
#include "ui/widgets/UIExpandableList.h"
#include "ui/widgets/UIToggle.h"
#include "widgets/RecruitReveals.h"

namespace Ostra {

// Cards that can be dragged out of their list and return to it.
class GalleryCard : public Component {};
class GalleryCards : public UIDragPanelItems<GalleryCard, GalleryCards> {
public:
  void onCreated() override {
    UIDragPanelItems::onCreated();
    items_ = object().componentsBelow<GalleryCard>(Search::All);
  }

protected:
  Ref<Camera> GetUICamera() override { return Canvas::cameraOf(object()); }
  bool IsItemDraggable(Ref<GalleryCard>, vec2 delta) override { return std::abs(delta.y) > std::abs(delta.x); }
  void BeginDragItem(Ref<GalleryCard> item) override { home_ = item->transform().localPosition(); }
  void EndDragItem(Ref<GalleryCard> item) override { item->transform().setLocalPosition(home_); }

private:
  vec3 home_{0};
};
const MemberTable<GalleryCard> kGalleryCard = {};
const MemberTable<GalleryCards, KvLib::BaseWidget> kGalleryCards = Members<&GalleryCards::m_scrollRect>{};

namespace {

template <class T>
Ref<T> find(const Object& exhibit) {
  return exhibit.componentBelow<T>(Search::All);
}
Ref<Text> textOf(const Object& exhibit, std::string_view path) { return exhibit.child(path)->component<Text>(); }

// Repeats an action, so that a widget moves without input. `round` counts from 0.
Routine each(float pause, std::function<void(int round)> act) {
  for (int round = 0;; ++round) {
    act(round);
    co_await seconds(pause);
  }
}

void startButtons(Object& exhibit) {
  const auto count = [text = textOf(exhibit, "Count"), clicks = std::make_shared<int>(0)] {
    text->text = fmt::format("点击 {} 次", ++*clicks);
  };
  exhibit.child("Confirm")->component<GameButton>()->onEnableClick += count;
  exhibit.child("Hold")->component<ButtonState>()->m_OnLongpress += count;
}

void startLongList(Object& exhibit) {
  const Ref<ListView> list = find<ListView>(exhibit);
  list->Show(10000, [](int32_t index, Ref<Object> row) {
    childComponent<Text>(row, "Text_Name")->text = fmt::format("第 {} 名", index + 1);
  });
  list->start(each(0, [list](int) { list->ChangePosition(0.7f); }));
}

void startCenteredRow(Object& exhibit) {
  const Ref<ScrollViewCenterOnChild> row = find<ScrollViewCenterOnChild>(exhibit);
  row->start(each(1.5f, [row](int round) { row->SetPosition(1 + round % 3, 0); }));
}

void startPages(Object& exhibit) {
  const Ref<ScrollViewPage> strip = find<ScrollViewPage>(exhibit);
  strip->Init(3, 52, 0.2f);
  strip->start(each(2, [strip](int round) { strip->PageTo(round % strip->pageCount(), true); }));
  const Ref<ScrollPage> book = find<ScrollPage>(exhibit);
  book->start(each(2, [book](int round) {
    if (round == 0) return;
    book->OnDragDelta({}, {round % 4 == 1 || round % 4 == 2 ? -60 : 60, 0});
    book->OnEndDragGo({});
  }));
}

void startDropDown(Object& exhibit) {
  const Ref<UIExpandableList> menu = find<UIExpandableList>(exhibit);
  menu->start(each(4, [menu](int round) {
    if (round % 2 == 0)
      menu->Expand(0);
    else
      menu->Contract(0);
  }));
}

void startNumbers(Object& exhibit) {
  const Ref<Text> gold = textOf(exhibit, "Text_CurGold"), rome = textOf(exhibit, "Rome");
  const Ref<Image> bar = exhibit.child("Lane/Bar")->component<Image>();
  const Ref<ScrollNumberChangeAnim> power = find<ScrollNumberChangeAnim>(exhibit);
  gold->start(each(2.5f, [=](int round) {
    rome->text = NumHelper::ToRome(round % 10 + 1);
    if (round == 0) return;
    gold->text = round % 2 ? "12800000" : "9000000";
    bar->fillAmount = round % 2 ? 0.4f : 0.7f;
    power->StartPlayAnim(round % 2 ? 1350 : 1200, 1);
  }));
}

void startTabs(Object& exhibit) {
  const Ref<KvUI::TabControl> tabs = find<KvUI::TabControl>(exhibit);
  tabs->start(each(2, [tabs](int round) { tabs->SelectItem(round % 3); }));
}

void startToggles(Object& exhibit) {
  const Ref<WEFT::UIToggle> voice = exhibit.child("Voice")->component<WEFT::UIToggle>();
  voice->start(each(1.5f, [voice](int round) { voice->setIsOn(round % 2 == 0); }));
}

// Returns a picture of hills. Its left and right edges fit together, so that it can scroll without a gap.
std::shared_ptr<Texture> paintHills(int count) {
  constexpr int kWidth = 156, kHeight = 80;
  auto hills = std::make_shared<Texture>(kWidth, kHeight);
  for (int x = 0; x < kWidth; ++x) {
    const float way = static_cast<float>(x) / kWidth * 6.2831855f * static_cast<float>(count);
    const int top = toInt(kHeight * (0.6f + 0.25f * std::sin(way) + 0.1f * std::sin(way * 3)));
    for (int y = 0; y < top; ++y) hills->setPixel(x, y, {1, 1, 1});
  }
  return hills;
}

void startCarousel(Object& exhibit) {
  find<AutoCarouselImage>(exhibit)->SetCraouseImage({paintHills(1), paintHills(2)});
}

Routine typeAgainAndAgain(Ref<Text> text) {
  for (TypeWriter writer;;) {
    co_await writer.TypeWriterString(
        "探马来报：<color=#FFCC55>敌军三千</color>已过<b>青石岭</b>，明日便到城下。请主公<size=17>早作定夺</size>！",
        0.06f, [text](const std::string& shown) { text->text = shown; });
    co_await seconds(2);
  }
}

void startTyping(Object& exhibit) {
  const Ref<Text> text = textOf(exhibit, "Text");
  text->start(typeAgainAndAgain(text));
}

// Returns a picture of a ring of dots, for a loading animation. The dot with the number `bright` is the brightest.
std::shared_ptr<Sprite> paintWheel(int bright) {
  constexpr int kDots = 8, kSize = 72;
  const auto wheel = std::make_shared<Texture>(kSize, kSize);
  for (int dot = 0; dot < kDots; ++dot) {
    const float turn = static_cast<float>(dot) / kDots * 6.2831855f;
    const vec2 middle = vec2(kSize / 2.0f) + vec2(std::sin(turn), std::cos(turn)) * 26.0f;
    const float light = 1 - static_cast<float>((bright - dot + kDots) % kDots) / kDots;
    for (int y = 0; y < kSize; ++y)
      for (int x = 0; x < kSize; ++x)
        if (const float edge = 8 - glm::distance(vec2(x, y), middle); edge > 0)
          wheel->setPixel(x, y, {0.97f, 0.8f, 0.45f, std::min(edge, 1.0f) * light});
  }
  return Sprite::of(wheel);
}

void startFlipbook(Object& exhibit) {
  const Ref<SpriteAnim> wheel = find<SpriteAnim>(exhibit);
  for (int i = 0; i < 8; ++i) wheel->m_sprites.push_back(paintWheel(i));
  wheel->Play();
  const Ref<CSSUIFade> fade = find<CSSUIFade>(exhibit);
  fade->start(each(1.5f, [fade](int round) {
    if (round % 2 == 0)
      fade->FadeIn();
    else
      fade->FadeOut();
  }));
}

void startSparks(Object& exhibit) {
  const Ref<ParticleDepthAdjuster> order = find<ParticleDepthAdjuster>(exhibit);
  order->m_baseBg = exhibit.componentAbove<Canvas>(Search::All);
  order->RefreshDepth();
}

void startModel(Object& exhibit) {
  find<ModelPlayer>(exhibit)->InitInfo(AssetType::BuildModel, "Hall", vec3(0), vec3(9), {0, 150, 0}, true);
}

void startReveal(Object& exhibit) {
  const Ref<EffectRecruitCard> card = find<EffectRecruitCard>(exhibit);
  card->start(each(1.5f, [card](int round) {
    const auto& heroes = ExcelData::GetheroDic();
    card->Init(heroes.begin()[static_cast<size_t>(round) % heroes.size()]);
    card->ResetAim();
  }));
}

void startScreens(Object& exhibit) {
  for (const char* id : {"Panel_Ranking", "Panel_HotRanking", "Panel_Things", "Panel_Cards"})
    childComponent<GameButton>(exhibit, id)->onEnableClick += [id] { screens().Show(id); };
}

}  // namespace

const std::vector<Exhibit>& exhibits() {
  static const std::vector<Exhibit> all = {
      {"界面", "Screens", startScreens},
      {"按钮", "Buttons", startButtons},
      {"标签页", "Tabs", startTabs},
      {"开关", "Toggles", startToggles},
      {"一万项的列表", "LongList", startLongList},
      {"居中选择", "CenteredRow", startCenteredRow},
      {"翻页", "Pages", startPages},
      {"展开列表", "DropDown", startDropDown},
      {"拖出列表", "Cards"},
      {"数字与进度", "Numbers", startNumbers},
      {"打字", "Typing", startTyping},
      {"文字效果", "TextEffects"},
      {"画面动画", "Flipbook", startFlipbook},
      {"缓动", "Tweens"},
      {"轮播", "Carousel", startCarousel},
      {"粒子与遮罩", "Sparks", startSparks},
      {"模型", "Model", startModel},
      {"翻牌", "Reveal", startReveal},
  };
  return all;
}

}  // namespace Ostra
