#include "WorldTest.h"
#include "core/Hooks.h"
#include "core/IconType.h"
#include "core/Session.h"
#include "drawing/Texture.h"
#include "tables/ContentTables.h"
#include "tables/ExcelDataHelper.h"
#include "tables/LanguageManager.h"
#include "tables/MasteryTableItem.h"
#include "tables/MatchTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class TableHelperTest : public WorldTest {};

TEST_F(TableHelperTest, IconDependsOnTheCategoryOfACostOrReward) {
  loadTable("Item", "ListID Icon\npotion icon_potion");
  loadTable("unit", "ListID Icon\narcher icon_archer");
  loadTable("hero", "ListID Icon\narcher icon_hero");
  loadTable("Fragment", "ListID FragmentType\narcher 2\nodd 9");
  std::vector<std::string> asked;
  hooks().iconSprite = [&](IconType set, const std::string& name) {
    asked.push_back(fmt::format("{} {}", static_cast<int>(set), name));
    return std::make_shared<Sprite>();
  };
  EXPECT_TRUE(TableHelper::GetSpriteByResCatalogAndResType("Ite", "potion"));
  EXPECT_TRUE(TableHelper::GetSpriteByResCatalogAndResType("Fra", "archer"));
  EXPECT_FALSE(TableHelper::GetSpriteByResCatalogAndResType("Arm", "potion"));
  EXPECT_THAT(asked, ElementsAre("11 icon_potion", "14 icon_archer"));

  EXPECT_FALSE(TableHelper::GetSpriteByResCatalogAndResType("Fra", "odd"));
  EXPECT_TRUE(log.take("未处理的类型:9"));
  EXPECT_TRUE(log.take("hero表未找到ListID:odd"));
  EXPECT_EQ(TableHelper::ToShowItemType("Pnt"), ShowItemType::Token);
  EXPECT_EQ(TableHelper::ToShowItemType(""), ShowItemType::None);
  EXPECT_EQ(TableHelper::ToShowItemType("ite"), ShowItemType::None);
  EXPECT_TRUE(log.take("ToShowItemType 转换失败:ite"));
}

TEST_F(TableHelperTest, IconFrameDependsOnTheQualityOfTheItem) {
  loadTable("Quality", "ListID heroquality_bottom heroquality_top frame_item ItemBoxQuality\n3 bottom top frame box");
  EXPECT_EQ(TableHelper::GetFrameSpriteByQualityAndType(3, "Equ"), "top");
  EXPECT_EQ(TableHelper::GetFrameSpriteByQualityAndType(3, "Gem"), "frame");
  EXPECT_EQ(TableHelper::GetFrameSpriteByQualityAndType(3, {}), "frame");
  EXPECT_EQ(TableHelper::GetQualityTopSpriteNameById(3), "box");
  EXPECT_EQ(TableHelper::GetQualityBottomSpriteNameById(9), "");
  EXPECT_TRUE(log.take("Quality表未找到ListID:9"));
}

TEST_F(TableHelperTest, BuildingsAreFoundByLevel) {
  loadTable("buildings",
      "ListID BuildingCodenameClient TID Level\nA3 A TID_A 3\nB9 B TID_B 9\nA1 A TID_A 1\nA2 A TID_A 2\nA3x A TID_A 3");
  EXPECT_EQ(TableHelper::GetBuildByTID("TID_A")->ListID, "A3");
  EXPECT_EQ(TableHelper::GetBuildByTIDLevel("TID_A", 2)->ListID, "A2");
  EXPECT_EQ(TableHelper::GetMaxLevelBuildByTID("TID_A")->ListID, "A3x");
  EXPECT_EQ(TableHelper::GetBuildByCodeNameAndLevel("A", 9), nullptr);
  std::vector<std::string> ids;
  for (const buildingsTableItem* row : TableHelper::GetBuildListByCodeName("A")) ids.push_back(row->ListID);
  EXPECT_THAT(ids, ElementsAre("A1", "A2", "A3", "A3x"));
}

TEST_F(TableHelperTest, RowsAreFoundByHonourLevelAndGrade) {
  loadTable("Match", "ListID Cup_min\na 100\nb 200\nc 300");
  const struct {
    int honor, section;
    const char* row;
  } kCases[] = {{50, 1, nullptr}, {100, 1, "a"}, {299, 2, "b"}, {9999, 3, "c"}};
  for (const auto& each : kCases) {
    EXPECT_EQ(TableHelper::GetHonorSection(each.honor), each.section);
    const auto row = TableHelper::GetMatchTableItem(each.honor);
    EXPECT_EQ(row != nullptr, each.row != nullptr);
    if (row && each.row) EXPECT_EQ(row->ListID, each.row);
  }

  loadTable("hero_levels", "ListID ID CityLevel QualityExp1 QualityExp2\n1 1 1 5 50\n2 2 3 6 60\n3 3 9 7 70");
  session().setLevel(5);
  EXPECT_EQ(TableHelper::GetHeroLevelMaxByUserLv(), 2);
  EXPECT_THAT(TableHelper::GetHeroLevelupExp(1), ElementsAre(50, 60, 70));
  loadTable("townhall_levels", "ListID SpellNum\n1 0\n2 1\n5 2");
  EXPECT_EQ(TableHelper::GetSkillLockLevelByIndex(1), 5);
  EXPECT_EQ(TableHelper::GetSkillLockLevelByIndex(7), 0);
  loadTable("UserShenqi", "ListID Grade Level\na 1 0\nb 1 1\nc 2 1\nd 2 0");
  EXPECT_EQ(TableHelper::GetNextGradeShenqiListID("b"), "d");
  EXPECT_EQ(TableHelper::GetNextGradeShenqiListID("d"), "");
  loadTable("Mastery", "ListID Technique\nm 2.5");
  const auto mastery = ExcelData::GetMasteryTableItem("m");
  EXPECT_EQ(TableHelper::GetMasteryAddPropertyName(*mastery), "Technique");
  EXPECT_EQ(TableHelper::GetMasteryAddPropertyValue(*mastery), 2.5f);
}

TEST_F(TableHelperTest, BannedWordsAreMasked) {
  loadTable("SetNameBan", "ListID\tName\n1\t坏人\n2\t\n3\tabcd");
  EXPECT_EQ(TableHelper::ShieldText("坏人坏人xabcdABCD"), "****x**ABCD");
  EXPECT_TRUE(TableHelper::HasBanChar("一个坏人"));
  EXPECT_FALSE(TableHelper::HasBanChar("好人"));
}

TEST_F(TableHelperTest, CloneCopiesRowsDeeply) {
  loadTable("hero", "ListID Model\na horse");
  const std::vector<std::shared_ptr<heroTableItem>> heroes = {
      std::make_shared<heroTableItem>(*ExcelData::GetheroTableItem("a")), nullptr};
  const auto copy = TableHelper::Clone(heroes);
  (*copy)[0]->Model = "tower";
  EXPECT_EQ(heroes[0]->Model, "horse");
  EXPECT_FALSE((*copy)[1]);
}

TEST_F(TableHelperTest, DerivedValuesAreComputedOncePerLogin) {
  loadTable("obstacles", "ListID ClearCondition\nrock a;;b;\ntree");
  EXPECT_THAT(ExcelDataHelper::GetObstaclesClearCondition("rock"), ElementsAre("a", "b"));
  EXPECT_TRUE(ExcelDataHelper::GetObstaclesClearCondition("tree").empty());

  loadTable("MasteryGongming", "ListID\n10\n5\nx\n20\n010");
  const struct {
    int mastery, level;
  } kCases[] = {{4, 0}, {5, 5}, {19, 10}, {1000, 20}};
  for (const auto& each : kCases)
    EXPECT_EQ(ExcelDataHelper::GetMasteryGongmingLevelByMasteryLevel(each.mastery), each.level);
  EXPECT_TRUE(log.take("专精共鸣 该ListID转int失败!!:+x"));
  EXPECT_TRUE(log.take("'010' is the same level as '10'"));
  EXPECT_EQ(ExcelDataHelper::GetMasteryGongmingListIDByMasteryLevel(12), "10");
  const struct {
    int level, offset, reached;
  } kSteps[] = {{10, 1, 20}, {20, 1, 0}, {5, -1, 0}, {7, 0, 0}, {20, -2, 5}, {20, 9, 0}};
  for (const auto& each : kSteps)
    EXPECT_EQ(
        ExcelDataHelper::GetMasteryGongmingLevelByMasteryGongmingLevelAndOffset(each.level, each.offset), each.reached);

  loadTable("MasteryGongming", "ListID\n7");
  ExcelData::UnloadAllLocalData();
  EXPECT_EQ(ExcelDataHelper::GetMasteryGongmingLevelByMasteryLevel(1000), 7);
}

TEST_F(TableHelperTest, ExtraSkillIdIncludesItsLevel) {
  EXPECT_EQ(SkillBasicHelper::GetSkillBasicTableListID("abc", 12), "abc12");
  for (const auto& [name, level] : {std::pair("", 3), std::pair("-1", 3), std::pair("abc", 0)})
    EXPECT_EQ(SkillBasicHelper::GetSkillBasicTableListID(name, level), "");
}

}  // namespace
}  // namespace Ostra
