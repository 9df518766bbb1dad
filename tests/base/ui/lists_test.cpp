#include "CanvasTest.h"
#include "canvas/Text.h"
#include "resources/Resources.h"
#include "ui/ChildComponents.h"
#include "ui/widgets/ListView.h"
#include "ui/widgets/ScrollViewCenterOnChild.h"
#include "ui/widgets/ScrollViewLoop.h"
#include "ui/widgets/ScrollViewPage.h"
#include "ui/widgets/UIExpandableList.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

std::vector<int> range(int first, int last) {
  std::vector<int> numbers;
  for (int i = first; i <= last; ++i) numbers.push_back(i);
  return numbers;
}

auto areNear(std::vector<float> numbers) { return Pointwise(testing::FloatNear(0.01f), numbers); }

// Rows are 100 high in a view of 600. Each cell has the index of its entry as its name.
class LongList : public CanvasTest {
protected:
  Ref<ScrollViewLoop> makeList(int cells, int maxCount, int groupSize = 1) {
    const Ref<Object> made = put(R"({"name": "List", "components": [
        {"type": "RectTransform", "sizeDelta": [300, 600]}, {"type": "Image"}, {"type": "Mask"},
        {"type": "ScrollViewLoop", "content": "Content", "horizontal": false, "verticalScrollbar": "Bar",
         "ChildSize": [90, 90], "Spacing": 10}],
      "children": [
        {"name": "Content", "components": [
          {"type": "RectTransform", "anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0, 1]},
          {"type": "GridLayout", "cellSize": [90, 90], "spacing": [10, 10], "constraint": "FixedColumnCount",
           "constraintCount": 1, "fitWidth": true, "fitHeight": true}]},
        {"name": "Bar", "components": [{"type": "RectTransform"}, {"type": "ScrollBar", "direction": "BottomToTop"}]}]})");
    const Ref<ScrollViewLoop> list = made->component<ScrollViewLoop>();
    list->content->component<GridLayout>()->constraintCount = groupSize;
    for (int i = 0; i < cells; ++i) makeObject("cell", list->content->object())->add<RectTransform>();
    list->MaxCount = maxCount;
    list->GroupSize = groupSize;
    list->OnUpdateItem = [this](int32_t index, Ref<Object> cell) {
      cell->name = std::to_string(index);
      ++fills;
    };
    return list;
  }
  static std::vector<int> shown(const Ref<ScrollViewLoop>& list) {
    std::vector<int> entries;
    for (const Ref<Object>& cell : list->content->object().children()) entries.push_back(std::stoi(cell->name));
    return entries;
  }

  int fills = 0;
};

// Uses the template Widgets/List, as screens do.
TEST_F(LongList, ListCreatesOnlyTheCellsItNeeds) {
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  const Ref<ListView> list = put(R"({"template": "Widgets/List", "size": [300, 600],
      "ListView": {"ChildSize": [0, 90], "Spacing": 10, "GroupSize": 2},
      "children": [{"template": "Widgets/Label", "name": "Content/Cell/Text_Name"}]})")
                                 ->component<ListView>();
  const auto seen = [&] {
    std::vector<std::string> texts;
    for (const Ref<Object>& cell : list->content->object().children())
      if (cell->active()) texts.push_back(childComponent<Text>(cell, "Text_Name")->text);
    return texts;
  };
  const auto write = [](const std::string& name, Ref<Object> cell) {
    childComponent<Text>(cell, "Text_Name")->text = name;
  };
  std::vector<std::string> names;
  for (int i = 0; i < 101; ++i) names.push_back(std::to_string(i));
  list->Show(names, write);
  EXPECT_EQ(seen(), std::vector(names.begin(), names.begin() + 16));
  EXPECT_FLOAT_EQ(RectTransform::of(*list->content->object().child(0)).size().x, (300 - 14 - 10) / 2.0f);

  list->Show(names, write, 100);
  frames(5);
  EXPECT_EQ(seen().back(), "100");
  EXPECT_EQ(seen().size(), 15);  // the last row has an empty cell

  const auto refill = [&](int32_t count, bool stays) {
    list->Fill(count, [&](int32_t i, Ref<Object> cell) { write(names[i], cell); }, stays);
    frames(5);
  };
  refill(99, true);
  EXPECT_EQ(seen().back(), "98");
  refill(99, false);
  EXPECT_EQ(seen().front(), "0");

  list->Show(std::vector<std::string>{"one"}, write);
  frames(5);
  EXPECT_THAT(seen(), ElementsAre("one"));
  EXPECT_FALSE(list->NewScrollbar->object().active());
  list->Show(std::vector<std::string>(), write);
  EXPECT_THAT(seen(), testing::IsEmpty());
}

TEST_F(LongList, ListOpensWithTheRequestedEntryVisible) {
  const Ref<ScrollViewLoop> list = makeList(8, 20);
  const struct {
    int index;
    bool force;
    std::vector<int> shown;
  } cases[] = {
      {0, true, range(0, 7)},
      {4, false, range(0, 7)},  // the entry is already visible
      {4, true, range(4, 11)},
      {15, true, range(12, 19)},  // the list can't scroll further
      {3, false, range(3, 10)},
  };
  for (const auto& each : cases) {
    list->InitScrollView(each.index, each.force);
    EXPECT_EQ(shown(list), each.shown) << each.index;
  }
}

TEST_F(LongList, ListStaysAtTheRequestedEntry) {
  const Ref<ScrollViewLoop> list = makeList(8, 200);
  const auto isInSight = [&](const char* entry) {
    const Ref<Object> cell = list->content->object().child(entry);
    const float place = cell ? list->transform().toLocal(cell->transform.position()).y : 1000;
    return std::abs(place) <= 300 - 45 + 0.1f;
  };
  for (const char* entry : {"198", "0", "199", "100"}) {
    list->velocity = {0, 900};  // the list was still scrolling
    list->InitScrollView(std::stoi(entry), true);
    EXPECT_TRUE(isInSight(entry)) << entry;
    const std::vector<int> before = shown(list);
    frames(20);
    EXPECT_EQ(shown(list), before);
    EXPECT_TRUE(isInSight(entry)) << entry;
  }
}

TEST_F(LongList, CellsThatLeaveTheViewAreReused) {
  const Ref<ScrollViewLoop> list = makeList(8, 20);
  list->InitScrollView(0, true);
  frames();
  const auto scroll = [&](float way) {
    list->ChangePosition(way);
    frames();
  };
  scroll(250);
  EXPECT_EQ(shown(list), range(2, 9));
  EXPECT_FLOAT_EQ(list->position(), 50);
  EXPECT_FLOAT_EQ(list->NewScrollbar->value(), 1 - 250 / 1400.0f);
  scroll(-200);
  EXPECT_EQ(shown(list), range(0, 7));
  EXPECT_FLOAT_EQ(list->position(), 50);

  scroll(1000);
  EXPECT_EQ(shown(list), range(10, 17));
  fills = 0;
  scroll(350);  // the last rows are reached: from here the list scrolls like an ordinary view
  EXPECT_EQ(shown(list), range(12, 19));
  EXPECT_EQ(fills, 2);
}

TEST_F(LongList, CellsOfARowScrollTogether) {
  const Ref<ScrollViewLoop> list = makeList(24, 100, 3);
  list->InitScrollView(0, true);
  frames();
  list->ChangePosition(200);
  frames();
  EXPECT_EQ(shown(list), range(6, 29));
  list->ChangePosition(-100);
  frames();
  EXPECT_EQ(shown(list), range(3, 26));
}

TEST_F(LongList, DraggedListScrollsWithTheFinger) {
  const Ref<ScrollViewLoop> list = makeList(8, 100);
  list->InitScrollView(0, true);
  frames();
  const auto heightOf = [&](const char* entry) { return list->content->object().child(entry)->transform.position().y; };
  Finger finger;
  finger.press(vec2(568, 100));
  finger.moveBy({0, 20});
  const float before = heightOf("5");
  for (int i = 0; i < 9; ++i) finger.moveBy({0, 50});
  EXPECT_EQ(list->UpIndex(), 4);
  EXPECT_NEAR(heightOf("5") - before, 450 * canvas->transform.scale().y, 0.01);
}

// A screen fills its list again when the player's stock changes, also while the player touches the list.
TEST_F(LongList, RefilledListStaysUnderTheFinger) {
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  const Ref<ListView> list = put(R"({"template": "Widgets/List", "size": [300, 600],
      "ListView": {"ChildSize": [0, 90], "Spacing": 10}})")
                                 ->component<ListView>();
  const auto refill = [&](int32_t count) {
    list->Fill(count, [](int32_t i, Ref<Object> cell) { cell->name = std::to_string(i); }, true);
  };
  refill(100);
  frames(3);
  Finger finger;
  finger.press(vec2(568, 100));
  for (int i = 0; i < 10; ++i) finger.moveBy({0, 50});
  const Ref<Object> touched = list->content->object().child(3);
  const std::string entry = touched->name;
  refill(100);
  EXPECT_EQ(touched->name, entry);
  for (const int32_t count : {100, 99}) {
    const auto pulled = [&] { return list->position() + static_cast<float>(list->UpIndex()) * 100; };
    const float before = pulled();
    refill(count);
    finger.moveBy({0, 1});
    EXPECT_NEAR(pulled(), before, 2) << count;
  }
}

TEST_F(LongList, ScrollbarReachesAllEntries) {
  const Ref<ScrollViewLoop> list = makeList(8, 10000);
  list->InitScrollView(0, true);
  frames();
  EXPECT_FLOAT_EQ(list->NewScrollbar->size(), 600 / 1e6f);
  fills = 0;
  list->NewScrollbar->setValue(0.5f);
  frames();
  EXPECT_EQ(list->UpIndex(), 4997);
  EXPECT_LE(fills, 8);  // no cells are filled with the skipped entries
  list->NewScrollbar->setValue(0);
  frames();
  EXPECT_EQ(shown(list), range(9992, 9999));
}

TEST_F(LongList, ShortListDoesntScroll) {
  const Ref<ScrollViewLoop> list = makeList(6, 6);
  list->InitScrollView(5, true);
  frames(2);
  EXPECT_EQ(shown(list), range(0, 5));
  EXPECT_EQ(list->NewScrollbar->value(), 1);
}

TEST_F(LongList, ListWithoutCellsCanBeDragged) {
  const Ref<ScrollViewLoop> list = makeList(0, 20);
  list->ChangePosition(250);
  frames();
  EXPECT_EQ(list->UpIndex(), 0);
}

class CenteredRow : public CanvasTest {
protected:
  Ref<ScrollViewCenterOnChild> makeRow(int cells) {
    const Ref<Object> made = put(R"({"name": "Row", "active": false, "components": [
        {"type": "RectTransform", "sizeDelta": [800, 200]}, {"type": "Image"},
        {"type": "ScrollView", "content": "Content", "vertical": false, "inertia": false},
        {"type": "ScrollViewCenterOnChild", "Content": "Content", "CellWidth": 200, "CellMaxWidth": 200}],
      "children": [{"name": "Content", "components": [
          {"type": "RectTransform", "sizeDelta": [1080, 200]},
          {"type": "HorizontalLayout", "spacing": 20, "childAlignment": "MiddleCenter"}]}]})");
    for (int i = 0; i < cells; ++i)
      makeObject(std::to_string(i), made->child("Content"))->add<RectTransform>()->setSizeDelta({200, 200});
    made->setActive(true);
    const Ref<ScrollViewCenterOnChild> row = made->component<ScrollViewCenterOnChild>();
    row->OnCenter += [this](Ref<Object> cell) { centred = cell->name; };
    return row;
  }
  std::string centred;
};

TEST_F(CenteredRow, CellsShrinkWithTheirDistanceFromTheMiddle) {
  const Ref<ScrollViewCenterOnChild> row = makeRow(5);
  EXPECT_THAT(row->PageArray(), areNear({380, 205, 0, -205, -380}));
  EXPECT_THAT(makeRow(4)->PageArray(), areNear({270, 95, -110, -315}));
  const struct {
    float distance, scale;
  } cases[] = {{0, 1}, {205, 0.85f}, {380, 0.7f}, {524.9f, 0.55f}, {525.1f, 0.5f}, {-1, 0.5f}};
  for (const auto& each : cases) EXPECT_NEAR(row->GetScaleByLenth(each.distance), each.scale, 0.001) << each.distance;
}

TEST_F(CenteredRow, NearestCellMovesToTheMiddleAfterADrag) {
  const Ref<ScrollViewCenterOnChild> row = makeRow(5);
  frames();
  Finger().drag("Row", {-150, 0});
  EXPECT_EQ(centred, "3");
  frames(60);
  EXPECT_NEAR(row->Content->anchoredPosition().x, -205, 0.1);
  EXPECT_NEAR(row->Content->object().child("3")->transform.localScale().x, 1, 0.001);

  row->SetPosition(0, 0);
  row->SetPosition(17, 0);  // no cell has this index
  frames(60);
  EXPECT_NEAR(row->Content->anchoredPosition().x, 380, 0.1);
}

TEST_F(CenteredRow, SelectingTheNextCellMovesTheRowByOneCell) {
  const Ref<ScrollViewCenterOnChild> row = makeRow(5);
  row->TouchPoint = 2;
  row->SetShowIndex(0, 2);
  EXPECT_EQ(centred, "2");
  row->SetShowIndex(0, 3);
  EXPECT_EQ(row->ShiftingValue, 200);
  row->SetShowIndex(0, 4);  // the row doesn't move, because cell 4 is more than one cell away from the centre
  EXPECT_EQ(row->ShiftingValue, 200);
  row->TouchPoint = 0;
  row->SetShowIndex(0, 0);  // selecting the first cell removes the row's offset to the right
  EXPECT_EQ(row->ShiftingValue, 0);
}

TEST_F(CenteredRow, MissingScrollViewIsReported) {
  put(R"({"name": "Row", "components": [{"type": "ScrollViewCenterOnChild"}]})");
  frames();
  EXPECT_TRUE(log.take("CenterOnChild: No ScrollRect"));
}

class Pages : public CanvasTest {
protected:
  Ref<ScrollViewPage> makePages(int items, int pageSize) {
    const Ref<Object> made = put(R"({"name": "Strip", "components": [
        {"type": "RectTransform", "sizeDelta": [400, 100]}, {"type": "Image"},
        {"type": "ScrollView", "content": "Content", "vertical": false, "inertia": false},
        {"type": "ScrollViewPage", "content": "Content"}],
      "children": [{"name": "Content", "components": [
          {"type": "RectTransform", "anchorMin": [0, 0.5], "anchorMax": [0, 0.5], "pivot": [0, 0.5]}]}]})");
    for (int i = 0; i < items; ++i) makeObject("item", made->child("Content"))->add<RectTransform>();
    const Ref<ScrollViewPage> pages = made->component<ScrollViewPage>();
    pages->Init(pageSize, 100, 0.2f);
    pages->OnPageChanged = [this](int32_t page) { turned.push_back(page); };
    return pages;
  }
  static float place(const Ref<ScrollViewPage>& pages) {
    return pages->component<ScrollView>()->normalizedPosition().x;
  }

  std::vector<int> turned;
};

TEST_F(Pages, DragTurnsOnePageOrSpringsBack) {
  const Ref<ScrollViewPage> pages = makePages(10, 4);
  EXPECT_EQ(pages->pageCount(), 3);
  const struct {
    float drag;
    int page;
    float place;
  } cases[] = {{-60, 0, 0}, {-120, 1, 2 / 3.0f}, {60, 1, 2 / 3.0f}, {-120, 2, 1}, {200, 1, 2 / 3.0f}};
  for (const auto& each : cases) {
    Finger().drag("Strip", {each.drag, 0});
    frames(3);
    EXPECT_EQ(pages->currentPageIndex(), each.page) << each.drag;
    EXPECT_NEAR(place(pages), each.place, 0.001) << each.drag;
  }
  EXPECT_THAT(turned, ElementsAre(1, 2, 1));
}

TEST_F(Pages, ChangingThePageCanBeAnimated) {
  const Ref<ScrollViewPage> pages = makePages(10, 4);
  pages->PageTo(2, false);
  EXPECT_FLOAT_EQ(place(pages), 1);
  pages->PageTo(0, true);
  EXPECT_FLOAT_EQ(place(pages), 1);
  frames();
  EXPECT_GT(place(pages), 0);
  frames(2);
  EXPECT_FLOAT_EQ(place(pages), 0);
  pages->PageTo(3, true);
  pages->PageTo(-1, true);
  EXPECT_THAT(turned, ElementsAre(2, 0));
}

TEST_F(Pages, ItemsThatFitTheViewAreOnePage) {
  const Ref<ScrollViewPage> pages = makePages(10, 4);
  pages->PageTo(2, false);
  for (int i = 0; i < 6; ++i) destroyNow(pages->content->object().child(0));
  pages->Init(4, 100, 0.2f);  // a second Init replaces the earlier pages
  EXPECT_EQ(pages->pageCount(), 1);
  EXPECT_EQ(pages->currentPageIndex(), 0);
  Finger().drag("Strip", {-200, 0});
  frames(3);
  EXPECT_TRUE(std::isfinite(pages->content->anchoredPosition().x));
  EXPECT_EQ(pages->currentPageIndex(), 0);
}

TEST_F(Pages, ScrollPageWorksWithoutAScrollView) {
  const Ref<Object> made = put(R"({"name": "Book", "components": [
      {"type": "RectTransform", "sizeDelta": [640, 300]}, {"type": "Image"},
      {"type": "ScrollPage", "Rect_Pages": "Pages", "Rect_Num": "Dots", "MoveSpeed": 1000}],
    "children": [
      {"name": "Pages", "children": [{"name": "0"}, {"name": "1"}, {"name": "2"}]},
      {"name": "Dots", "children": [{"name": "0"}, {"name": "1", "active": false}, {"name": "2", "active": false}]}]})");
  const Ref<ScrollPage> pages = made->component<ScrollPage>();
  const auto places = [&] {
    std::vector<float> x;
    for (const Ref<Object>& page : made->child("Pages")->children()) x.push_back(page->transform.localPosition().x);
    return x;
  };
  frames();
  EXPECT_THAT(places(), ElementsAre(0, 640, 1280));
  Finger().drag("Book", {-100, 0});
  frames(2);
  EXPECT_THAT(places(), ElementsAre(0, 640, 1280));
  Finger().drag("Book", {-300, 0});
  frames(4);
  EXPECT_THAT(places(), ElementsAre(-640, 0, 640));
  EXPECT_EQ(pages->CurPageIndex(), 1);
  EXPECT_FALSE(made->child("Dots/0")->active());
  EXPECT_TRUE(made->child("Dots/1")->active());
}

class DropDown : public CanvasTest {
protected:
  Ref<UIExpandableList> makeList(std::string_view constraint) {
    const Ref<Object> made = put(fmt::format(R"({{"name": "Menu", "components": [
        {{"type": "UIExpandableList", "m_direction": "Down", "m_constraint": "{}", "m_container": "Room",
          "m_boundary": {{"top": 10, "bottom": 20}}}}],
      "children": [
        {{"name": "Room", "components": [{{"type": "RectTransform", "sizeDelta": [300, 400]}}]}},
        {{"name": "List", "components": [
          {{"type": "RectTransform", "sizeDelta": [300, 250]}}, {{"type": "ScrollView", "content": "List/Cells"}}],
         "children": [{{"name": "Cells", "components": [{{"type": "RectTransform"}},
           {{"type": "GridLayout", "cellSize": [100, 100], "spacing": [10, 10], "constraint": "FixedColumnCount",
             "constraintCount": 2}}]}}]}}]}})",
        constraint));
    for (int i = 0; i < 5; ++i) makeObject("cell", made->child("List/Cells"))->add<RectTransform>();
    return made->component<UIExpandableList>();
  }
};

TEST_F(DropDown, OpenListHasAFixedSizeOrFitsItsCellsOrFillsItsContainer) {
  const struct {
    const char* constraint;
    float size;
  } cases[] = {{"Fixed", 250}, {"Adaptive", 320}, {"Contain", 370}};
  for (const auto& each : cases) {
    const Ref<UIExpandableList> list = makeList(each.constraint);
    EXPECT_EQ(list->GetCurSize(), 0);
    EXPECT_EQ(list->GetMaxSize(), each.size) << each.constraint;
  }
  const Ref<UIExpandableList> crowded = makeList("Adaptive");
  for (int i = 0; i < 5; ++i) makeObject("cell", crowded->m_gridLayout->object())->add<RectTransform>();
  EXPECT_EQ(crowded->GetMaxSize(), 370);
}

TEST_F(DropDown, ListGrowsFromItsFixedEdge) {
  const Ref<UIExpandableList> list = makeList("Adaptive");
  const auto upperEdge = [&] {
    return list->ScrollRectTran()->transform().localPosition().y + list->ScrollRectTran()->size().y / 2;
  };
  int finished = 0;
  list->Expand(0.5f, [&] { ++finished; });
  frames(3);
  EXPECT_TRUE(list->IsExpanding());
  EXPECT_FALSE(list->IsExpanded());
  EXPECT_NEAR(list->GetCurSize(), 192, 0.01);
  EXPECT_NEAR(upperEdge(), -10, 0.01);
  frames(5);
  EXPECT_TRUE(list->IsExpanded());
  EXPECT_NEAR(upperEdge(), -10, 0.01);
  EXPECT_EQ(finished, 1);

  list->Contract(0, [&] { ++finished; });  // 0: takes as long as the previous animation
  frames(4);
  EXPECT_TRUE(list->IsContracting());
  frames(2);
  EXPECT_EQ(list->GetCurSize(), 0);
  EXPECT_EQ(finished, 2);

  makeObject()->add<UIExpandableListTest>()->list = list;
  frames();
  Finger().click("UIExpandableListTest/Max");
  EXPECT_TRUE(list->IsExpanded());
}

}  // namespace
}  // namespace Ostra
