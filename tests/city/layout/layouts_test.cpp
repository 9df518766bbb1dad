#include "layout/Layouts.h"

#include "../ground/GroundTest.h"
#include "account/PlayerInfo.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "layout/EditModelBuildItem.h"
#include "state/LocalGameData.h"
#include "tables/ContentTables.h"

namespace Ostra {
namespace {

using GameData::EditBuildData, GameData::EditHeroData;
using testing::ElementsAre, testing::IsEmpty;

constexpr int64_t kMine = 11, kTower = 12, kTree = 13, kHero = 5;

// A mine of 3 x 3 cells, a tower of 2 x 2, a hero and a tree, on a ground with a rock.
class LayoutsTest : public GroundTest {
protected:
  LayoutsTest() {
    loadTables();
    draw({"............", "............", "............", "............", "............", "............",
        "............", "............", "............", "...........#"});
    const auto hero = HeroDataHelper::NewHeroData(kHero, "Her_yunque", 3);
    std::vector<MapRawData::Building> things = {thing(BuildingDataType::Normal, "GoldMine1", kMine, 0, 0),
        thing(BuildingDataType::Normal, "Tower1", kTower, 0, 4),
        thing(BuildingDataType::Obstacles, "Tree1", kTree, 6, 6)};
    PlayerInfo::Instance().MapRawData(MapRawData::ParseFromLoginJsonData(things, {hero}, {}));
  }

  static MapRawData::Building thing(BuildingDataType kind, const char* listID, int64_t id, int32_t x, int32_t y) {
    const auto made = std::make_shared<BuildingData>();
    made->FillFromShortData(kind, listID, x, y, id, 0, "");
    return made;
  }

  static EditBuildData at(int64_t id, int32_t x, int32_t y) { return {.instanceId = id, .x = x, .y = y}; }

  // Returns the faults of a layout with the ids of the buildings, such as "illegal 11, missing 12, old 99".
  static std::string faultsOf(const Layouts::Layout& layout) {
    const Layouts::Problems problems = Layouts::CheckBuildListCouldUse(layout);
    std::vector<std::string> faults;
    const auto add = [&](const char* what, int64_t id) { faults.push_back(fmt::format("{} {}", what, id)); };
    for (const auto& each : problems.illegalList) add("illegal", each->AssocHeroData ? kHero : each->Guid);
    for (const auto& each : problems.lackList) add("missing", each->AssocHeroData ? kHero : each->Guid);
    for (const auto& each : problems.oldList) add("old", each.instanceId);
    for (const auto& each : problems.oldHeroList) add("old hero", each.instanceId);
    return fmt::format("{}", fmt::join(faults, ", "));
  }
};

TEST_F(LayoutsTest, InvalidAndMissingBuildingsOfALayoutAreFound) {
  const struct {
    const char* name;
    std::vector<EditBuildData> buildings;
    std::vector<EditHeroData> heroes;
    std::string faults;
  } cases[] = {
      {"the current layout", {at(kMine, 0, 0), at(kTower, 0, 4)}, {{kHero, 9, 0}}, ""},
      {"side by side", {at(kMine, 3, 0), at(kTower, 3, 3)}, {{kHero, 2, 0}}, ""},
      {"a new tower", {at(kMine, 0, 0)}, {{kHero, 9, 0}}, "missing 12"},
      {"an empty layout", {}, {}, "missing 11, missing 12, missing 5"},
      {"sold buildings", {at(kMine, 0, 0), at(99, 6, 0), at(kTower, 0, 4)}, {{kHero, 9, 0}, {7, 8, 0}},
          "old 99, old hero 7"},
      {"a duplicate", {at(kMine, 0, 0), at(kMine, 3, 0), at(kTower, 0, 4)}, {{kHero, 9, 0}}, "old 11"},
      {"an obstacle, which can't be moved", {at(kMine, 0, 0), at(kTower, 0, 4), at(kTree, 0, 8)}, {{kHero, 9, 0}},
          "old 13"},
      {"on a tree", {at(kMine, 4, 4), at(kTower, 0, 4)}, {{kHero, 6, 6}}, "illegal 11, illegal 5"},
      {"overlapping, which the service refuses", {at(kMine, 0, 0), at(kTower, 2, 2)}, {{kHero, 0, 0}}, ""},
      {"on a rock", {at(kMine, 7, 9), at(kTower, 0, 4)}, {{kHero, 9, 0}}, "illegal 11"},
      {"outside the map", {at(kMine, 8, 0), at(kTower, -1, 4)}, {{kHero, 1000, 1000}}, "illegal 11, illegal 12"},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.name);
    EXPECT_EQ(faultsOf({.EditBuildList = each.buildings, .EditHeroList = each.heroes}), each.faults);
  }
}

TEST_F(LayoutsTest, DuplicateEntryOfALayoutIsRemoved) {
  const Layouts::Layout layout{.EditBuildList = {at(kMine, 0, 0), at(99, 1, 1), at(kMine, 0, 0)}};
  const auto left = Layouts::WithoutOutdated(layout, Layouts::CheckBuildListCouldUse(layout)).EditBuildList;
  ASSERT_EQ(left.size(), 1u);
  EXPECT_EQ(left[0].instanceId, kMine);
}

// Unsaved changes are still there when a layout is edited again, except in the layout that is in use.
TEST_F(LayoutsTest, UnsavedChangesAreKeptExceptInTheLayoutInUse) {
  const auto mine = PlayerInfo::Instance().MapRawData()->GetByBuildID(kMine);
  GameData::EditModelData::Instance().Load(1);
  for (const int32_t index : {0, 1}) {
    PlayerInfo::Instance().EditBuildGroupList[std::to_string(index)] = {
        at(kMine, 3, 3), at(kTower, 6, 6), at(99, 0, 0)};
    Layouts::BeginEditing(index);
    EXPECT_EQ(Layouts::PositionIn(Layouts::Edited(index), *mine), ivec2(3, 3));
    // The layout loses the tower, because a tree stands at the position of the tower.
    EXPECT_EQ(Layouts::Edited(index).EditBuildList.size(), 1u);
    EXPECT_FALSE(Layouts::Edited(index).IsEdit);
    Layouts::Put(index, *mine);
    Layouts::BeginEditing(index);
    EXPECT_EQ(Layouts::PositionIn(Layouts::Edited(index), *mine), index == 0 ? ivec2(3, 3) : ivec2(0, 0));
    EXPECT_TRUE(Layouts::Edited(index).IsEdit);
  }
}

// --- Drags in the list of unplaced buildings.

class TrayTouchTest : public CanvasTest {
protected:
  TrayTouchTest() {
    makeCanvas();
    const auto touch = put(R"({"name": "Item", "size": [100, 100], "Image": {}, "EditModelItemTouch": {}})")
                           ->component<EditModelItemTouch>();
    touch->OnDragUpOutItem += [this](const PointerEvent&) { events += "out "; };
    touch->OnStartDragHorizontal += [this](const PointerEvent&) { events += "scroll "; };
    touch->OnDragEvent += [this](const PointerEvent&) { events += "lift "; };
  }

  std::string eventsOf(const std::vector<vec2>& way) {
    events.clear();
    Finger finger;
    finger.press("Item");
    for (const vec2 step : way) finger.moveTo(Finger::middleOf("Item") + step);
    finger.release();
    return events;
  }
  std::string events;
};

TEST_F(TrayTouchTest, DragOnTheTrayPullsAnItemOutOrScrolls) {
  EXPECT_EQ(eventsOf({{0, 20}, {0, 40}, {0, 60}, {200, 10}}), "lift lift out out ");
  EXPECT_EQ(eventsOf({{30, 10}, {-60, 10}, {-20, 0}, {0, 200}}), "lift scroll scroll scroll ");
  // A diagonal movement pulls the item out, but doesn't decide about later movements.
  EXPECT_EQ(eventsOf({{60, 60}, {0, 200}, {60, 0}}), "out lift lift ");
  EXPECT_EQ(eventsOf({{60, 0}, {60, 60}, {0, 60}}), "scroll out scroll ");
  // Only an upward movement pulls the item out of the list.
  EXPECT_EQ(eventsOf({{0, -60}, {-60, -60}, {0, 60}}), "lift lift out ");
}

// An empty slot scrolls the list, too. The list springs back when the finger is lifted.
TEST_F(TrayTouchTest, ListSpringsBackAfterADragOnAnEmptySlot) {
  const Ref<Object> list = put(R"({
    "name": "List", "at": [300, 0], "size": [100, 100], "ScrollView": {"vertical": false, "content": "Content"},
    "children": [{"name": "Content", "size": [100, 100], "children": [{
      "name": "Slot", "size": [100, 100], "Image": {}, "EditModelItemTouch": {}, "EditModelBuildItem": {},
      "children": [{"name": "ObjectBG", "size": [100, 100]}]
    }]}]
  })");
  EditModelBuildItem& slot = *list->child("Content/Slot")->component<EditModelBuildItem>();
  slot.ParentScrollView = list->component<ScrollView>();
  slot.OnButton_ItemClickUp = [](auto...) { FAIL() << "an empty slot reports nothing"; };
  slot.initEmpyInfo();
  const auto place = [&] { return list->child("Content")->transform.localPosition().x; };
  const float before = place();
  Finger finger;
  finger.press("Slot");
  finger.moveBy({60, 0});
  finger.moveBy({60, 0});
  EXPECT_GT(place(), before + 10);
  finger.release();
  frames(120, 0.02);
  EXPECT_NEAR(place(), before, 1);
}

TEST_F(TrayTouchTest, LargeScreensNeedLongerDrags) {
  service<ScreenSize>() = {2272, 1280};  // two pixels for each unit of the canvas
  frames(1);
  EXPECT_EQ(eventsOf({{0, 60}, {0, 110}}), "lift out ");
}

}  // namespace
}  // namespace Ostra
