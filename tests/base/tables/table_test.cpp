#include "WorldTest.h"
#include "tables/ContentTables.h"
#include "tables/EffectTableItem.h"
#include "tables/MasteryTableItem.h"
#include "tables/QualityTableItem.h"
#include "tables/TableHelper.h"
#include "tables/TreasureHuntRefreshTableItem.h"
#include "tables/channel_configTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_levelsTableItem.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class TableTest : public WorldTest {
protected:
  static TableFile bytes(std::string_view text) { return std::make_shared<const std::string>(text); }
};

TEST_F(TableTest, EachColumnTypeIsRead) {
  // The binary data below is one row of the table channel_config. Its columns are ListID, channel_Name, five flags,
  // Charge_Exhange and PrivacyAgreement.
  using namespace std::string_view_literals;
  ExcelData::Readchannel_configTableItem(
      bytes("\0\0\0\1\0\0\0\x09"
            "\0\2ab\0\6\xE4\xB8\xAD\xE6\x96\x87\2\0\1\0\0\x3F\x80\0\0\0\0 and more"sv));
  const auto row = ExcelData::Getchannel_configTableItem("ab");
  ASSERT_TRUE(row);
  EXPECT_EQ(row->channel_Name, "中文");
  EXPECT_TRUE(row->Button_Account);
  EXPECT_FALSE(row->Button_Personal);
  EXPECT_TRUE(row->Button_BingUsername);
  EXPECT_EQ(row->Charge_Exhange, 1.0f);
  EXPECT_TRUE(row->PrivacyAgreement.empty());
  EXPECT_FALSE(row->PrivacyAgreement.isNull());
  EXPECT_TRUE(channel_configTableItem().PrivacyAgreement.isNull());
}

TEST_F(TableTest, RowsKeepFileOrderAndDuplicateKeysAreIgnored) {
  loadTable("SetNameBan", "ListID Name\nb one\na two\nc three");
  EXPECT_THAT(ExcelData::GetSetNameBanDataKeys(), ElementsAre("b", "a", "c"));

  std::string twice = *tableFile("Quality", "ListID Name\n5 first\n7 second\n6 third");
  twice.replace(twice.find('7'), 1, "5");
  ExcelData::ReadQualityTableItem(bytes(twice));
  EXPECT_TRUE(log.take("Quality表,相同的Key:5"));
  EXPECT_THAT(ExcelData::GetQualityDataKeys(), ElementsAre("5", "6"));
  EXPECT_EQ(ExcelData::GetQualityTableItem(QualityType::SSR)->Name, "first");
}

TEST_F(TableTest, FileWithOtherColumnsEmptiesItsTable) {
  loadTable("hero", "ListID\nguanyu");
  std::string other = *tableFile("hero", "ListID\nguanyu");
  other[7] = '\x01';
  ExcelData::ReadheroTableItem(bytes(other));
  EXPECT_TRUE(log.take("hero的数据列数和代码记录列数不匹配"));
  EXPECT_TRUE(ExcelData::GetheroDic());
  EXPECT_TRUE(ExcelData::GetheroDic().empty());
}

TEST_F(TableTest, TruncatedFileIsRefused) {
  const std::string whole = *tableFile("Quality", "ListID Name R frame_item\n0 a 1 x\n1 b 2 y");
  loadTable("Quality", "ListID\nold");
  for (size_t size = 0; size < whole.size(); ++size)
    EXPECT_THROW(ExcelData::ReadQualityTableItem(bytes(whole.substr(0, size))), Error) << size;
  std::string tooMany = whole;
  tooMany[0] = '\x7F';
  EXPECT_THROW(ExcelData::ReadQualityTableItem(bytes(tooMany)), Error);
  EXPECT_TRUE(ExcelData::HasQualityListID("old"));
}

TEST_F(TableTest, UnknownRowsAreReported) {
  EXPECT_FALSE(ExcelData::GetheroTableItem("nobody"));  // the table isn't loaded yet
  EXPECT_TRUE(log.take("hero表未找到ListID:nobody"));
  loadTable("hero", "ListID\nguanyu");
  EXPECT_FALSE(ExcelData::GetheroTableItem("Guanyu"));
  EXPECT_TRUE(log.take("hero表未找到ListID:Guanyu"));
  EXPECT_FALSE(ExcelData::GetheroTableItem({}));
  EXPECT_TRUE(log.take("hero表 GetTableItem 参数id == null"));
  EXPECT_FALSE(ExcelData::HasheroListID({}));
  EXPECT_FALSE(ExcelData::HasheroListID("nobody"));
}

TEST_F(TableTest, RowsRemainValidAfterATableReload) {
  loadTable("hero", "ListID Icon MaxHP\nguanyu red 5");
  const auto before = ExcelData::GetheroTableItem("guanyu");
  heroTableItem own = *before;
  const TableText icon = before->Icon;
  loadTable("Quality", "ListID Name\n1 blue");
  own.Icon = ExcelData::GetQualityTableItem("1")->Name;
  own.Model = "horse" + std::to_string(3);

  loadTable("hero", "ListID Icon MaxHP\nguanyu green 6");
  loadTable("Quality", "ListID\n1");
  EXPECT_EQ(before->Icon, "red");
  EXPECT_EQ(before->MaxHP, 5);
  EXPECT_EQ(icon, "red");
  EXPECT_EQ(own.Icon + own.Model, "bluehorse3");
  EXPECT_EQ(own.ListID, before->ListID);
  EXPECT_EQ(ExcelData::GetheroTableItem("guanyu")->Icon, "green");
}

TEST_F(TableTest, ColumnsAreFoundByName) {
  loadTable("Quality", "ListID Name R\n3 rare 200");
  const auto quality = ExcelData::GetQualityTableItem("3");
  EXPECT_EQ(quality->GetValue("ListID"), Value(quality->ListID));
  EXPECT_EQ(quality->GetValue("R"), Value(uint8_t{200}));
  EXPECT_EQ(quality->GetValue("name"), Value());
  EXPECT_EQ(quality->GetValue(""), Value());

  loadTable("hero", "ListID IsAwaken MinAttackRange Quality\na 1 2.5 4");
  const auto hero = ExcelData::GetheroTableItem("a");
  EXPECT_EQ(hero->GetValue("IsAwaken"), Value(true));
  EXPECT_EQ(hero->GetValue("MinAttackRange"), Value(2.5f));
  EXPECT_EQ(hero->GetValue("Quality"), Value(4));
}

TEST_F(TableTest, NumberedColumnsAreReadByIndex) {
  EXPECT_EQ(hero_levelsTableItem::PotentialCount(), 28);
  EXPECT_EQ(MasteryTableItem::RateCount(), 2);
  loadTable("hero_levels", "ListID Potential10 Potential11 Potential46\n1 5 6 7");
  const auto level = ExcelData::Gethero_levelsTableItem("1");
  EXPECT_EQ(level->GetPotentialByIndex(0), 5);
  EXPECT_EQ(level->GetPotentialByIndex(4), 6);
  EXPECT_EQ(level->GetPotentialByIndex(27), 7);

  loadTable("TreasureHuntRefresh", "ListID Weight_Star_6 Weight_Star_1\na 60 10");
  const auto refresh = ExcelData::GetTreasureHuntRefreshTableItem("a");
  EXPECT_EQ(refresh->GetWeight_Star_ByIndex(0), 60);
  EXPECT_EQ(refresh->GetWeight_Star_ByIndex(5), 10);
  for (const int index : {6, -1}) {
    EXPECT_EQ(refresh->GetWeight_Star_ByIndex(index), 60);
    EXPECT_TRUE(log.take(fmt::format("属性Weight_Star_的下标{}未找到", index)));
  }

  loadTable("Mastery", "ListID Rate1_0 Rate2 Rate3 CostReq2\na 1 2 3 later");
  const auto mastery = ExcelData::GetMasteryTableItem("a");
  EXPECT_EQ(mastery->GetRateByIndex(0), 2);
  EXPECT_EQ(mastery->GetRateByIndex(1), 3);
  EXPECT_EQ(mastery->GetCostReqByIndex(1), "later");

  loadTable("Effect", "ListID AttId2 Value2\na MaxHP 3");
  EXPECT_EQ(ExcelData::GetEffectTableItem("a")->GetAttIdByIndex(1), "MaxHP");
  EXPECT_EQ(ExcelData::GetEffectTableItem("a")->GetValueByIndex(1), 3);
}

}  // namespace
}  // namespace Ostra
