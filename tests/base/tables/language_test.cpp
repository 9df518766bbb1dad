#include "WorldTest.h"
#include "app/Preferences.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "tables/LanguageText.h"

namespace Ostra {
namespace {

using QDNWDef::DefUILanguage;

class LanguageTest : public WorldTest {
protected:
  LanguageTest() { LanguageManager::SetLanguageType(LanguageType::CN); }
};

TEST_F(LanguageTest, TextsAreFilledWithArguments) {
  EXPECT_EQ(LanguageManager::GetLanguageText("hello"), "");  // texts are empty until the tables are loaded
  loadTable("Language", "ListID\tCN\nhello\t你好 {0}\nbroken\t{1}\n7\t七");
  EXPECT_EQ(LanguageManager::GetLanguageText("hello", {"阿青"}), "你好 阿青");
  EXPECT_EQ(LanguageManager::GetLanguageText("hello"), "你好 {0}");
  EXPECT_EQ(LanguageManager::GetLanguageText(7), "七");
  EXPECT_EQ(LanguageManager::GetLanguageText(""), "");
  EXPECT_EQ(LanguageManager::GetLanguageText("nothing"), "nothing");
  EXPECT_TRUE(log.take("Language表未找到ListID:nothing"));
  EXPECT_EQ(LanguageManager::GetLanguageText("broken", {1}), "");
  EXPECT_TRUE(log.take("Language表 文本brokenError:"));
}

TEST_F(LanguageTest, LanguageSelectsTheColumn) {
  loadTable("Language", "ListID CN TW\na cn tw");
  loadTable("LanguageFirst", "ListID CN VELMAR TW ORISTELLA\na cn velmar tw oristella");
  const struct {
    LanguageType language;
    const char *text, *first;
  } kCases[] = {{LanguageType::None, "未支持", "未支持"}, {LanguageType::CN, "cn", "cn"},
      {LanguageType::VELMAR, "未支持", "velmar"}, {LanguageType::TW, "未支持", "tw"}};
  for (const auto& each : kCases) {
    LanguageManager::SetLanguageType(each.language);
    EXPECT_EQ(LanguageManager::GetLanguageText("a"), each.text);
    EXPECT_EQ(LanguageManager::GetLanguageFirstText("a"), each.first);
    EXPECT_EQ(service<Preferences>().getInt("SaveLanguageType", -1), static_cast<int>(each.language));
  }
}

TEST_F(LanguageTest, LabelsLoadTheirText) {
  loadTable("Language", "ListID CN\nhello 你好");
  loadTable("LanguageFirst", "ListID CN\nhello 您好");
  const Ref<Object> panel = make(R"({"name": "panel", "children": [
      {"name": "a", "components": [{"type": "LanguageText", "LanguageListID": "hello"}, {"type": "Text"}]},
      {"name": "b", "components": [{"type": "Text"}, {"type": "LanguageFirstText", "LanguageListID": "hello"}]},
      {"name": "c", "components": [{"type": "LanguageText", "LanguageListID": "hello"}]}]})");
  EXPECT_EQ(panel->child("a")->component<Text>()->text, "你好");
  EXPECT_EQ(panel->child("b")->component<Text>()->text, "您好");
  loadTable("Language", "ListID CN\nhello 再见");
  panel->child("a")->component<LanguageText>()->UpdateText();
  EXPECT_EQ(panel->child("a")->component<Text>()->text, "再见");
}

TEST_F(LanguageTest, DurationsAreFormattedInThreeStyles) {
  loadTable("Language",
      "ListID CN\nUI_Dialog_Shield_05 天\nUI_Text_2 小时\nUI_Text_3 分钟\nUI_Text_4 秒\n"
      "UI_Text_5 日\nUI_Text_6 时\nUI_Text_7 分\nUI_Text_8 秒");
  constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;
  const struct {
    int64_t time;
    const char *normal, *normal2, *normal3;
  } kCases[] = {
      {0, "0秒", "00秒", "00:00"},
      {59 * kSecond + 999, "59秒", "59秒", "00:59"},
      {3 * kMinute + 4 * kSecond, "3分钟4秒", "03分:04秒", "03:04"},
      {kHour, "1小时0分", "01时:00分", "01:00:00"},
      {2 * kDay + 3 * kHour + 4 * kMinute, "2天3小时", "2日:03时", "2:03:04"},
      {3000 * kDay, "3000天0小时", "3000日:00时", "3000:00:00"},
  };
  for (const auto& each : kCases) {
    EXPECT_EQ(DefUILanguage::GetTimeString(each.time, DefUILanguage::NORMAL), each.normal);
    EXPECT_EQ(DefUILanguage::GetTimeString(each.time, DefUILanguage::NORMAL2), each.normal2);
    EXPECT_EQ(DefUILanguage::GetTimeString(each.time, DefUILanguage::NORMAL3), each.normal3);
  }
  EXPECT_EQ(DefUILanguage::GetTimeString(kHour, "Normal"), "");
  EXPECT_EQ(DefUILanguage::GetDayTimeString(1709740800000, DefUILanguage::NORMAL), "2024.3.7");  // 0:00 in Shanghai
  EXPECT_EQ(DefUILanguage::GetDayTimeString(1709740799000, DefUILanguage::NORMAL), "2024.3.6");
  EXPECT_EQ(DefUILanguage::GetMainViewBtnText(4, true), "");
}

}  // namespace
}  // namespace Ostra
