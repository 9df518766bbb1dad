#include "tables/LanguageManager.h"

#include "app/Preferences.h"
#include "core/FormatText.h"
#include "tables/ExcelData.h"
#include "tables/LanguageFirstTableItem.h"
#include "tables/LanguageTableItem.h"
#include "tables/TimeHelper.h"

namespace Ostra {

namespace {

constexpr const char* kSaveLanguageTypeName = "SaveLanguageType";
constexpr std::string_view kNotSupported = "未支持";

std::string_view pattern(const LanguageTableItem& row, LanguageType language) {
  return language == LanguageType::CN ? row.CN.view() : kNotSupported;
}

std::string_view pattern(const LanguageFirstTableItem& row, LanguageType language) {
  switch (language) {
    case LanguageType::CN: return row.CN;
    case LanguageType::VELMAR: return row.VELMAR;
    case LanguageType::TW: return row.TW;
    default: return kNotSupported;
  }
}

template <class Row>
std::string text(
    const Table<Row>& table, const Row* (*find)(std::string_view), std::string_view id, const ValueList& arguments) {
  if (id.empty() || !table) return {};
  const Row* row = find(id);
  if (!row) return std::string(id);
  const std::string_view found = pattern(*row, LanguageManager::LanguageType());
  if (arguments.empty()) return std::string(found);
  try {
    return formatText(found, arguments);
  } catch (const std::exception& error) {
    Log::error("{}表 文本{}Error:{}", Row::TableName, id, error.what());
    return {};
  }
}

std::string withoutLastLetter(std::string text) {
  while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();  // the last character may have several bytes
  if (!text.empty()) text.pop_back();
  return text;
}

}  // namespace

void LanguageManager::Init() { Instance().languageType_ = GameConfigManager::Instance().LanguageType; }

void LanguageManager::SetLanguageType(Ostra::LanguageType languageType) {
  Instance().languageType_ = languageType;
  service<Preferences>().setInt(kSaveLanguageTypeName, static_cast<int>(languageType));
}

std::string LanguageManager::GetLanguageText(std::string_view id, const ValueList& arguments) {
  return text(ExcelData::GetLanguageDic(), ExcelData::GetLanguageTableItem, id, arguments);
}

std::string LanguageManager::GetLanguageText(int32_t id) { return GetLanguageText(std::to_string(id)); }

std::string LanguageManager::GetLanguageFirstText(std::string_view id, const ValueList& arguments) {
  return text(ExcelData::GetLanguageFirstDic(), ExcelData::GetLanguageFirstTableItem, id, arguments);
}

namespace QDNWDef {

std::string DefUILanguage::GetTimeString(int64_t milliseconds, std::string_view style) {
  const int64_t seconds = milliseconds / 1000;
  const int64_t d = seconds / 86400, h = seconds % 86400 / 3600, m = seconds % 3600 / 60, s = seconds % 60;
  const auto word = [](const char* id) { return LanguageManager::GetLanguageText(id); };

  if (style == NORMAL3) {
    if (d >= 1) return fmt::format("{}:{:02}:{:02}", d, h, m);
    return h >= 1 ? fmt::format("{:02}:{:02}:{:02}", h, m, s) : fmt::format("{:02}:{:02}", m, s);
  }
  if (style == NORMAL2) {
    const std::string hours = word("UI_Text_6"), minutes = word("UI_Text_7");
    if (d >= 1) return fmt::format("{}{}:{:02}{}", d, word("UI_Text_5"), h, hours);
    if (h >= 1) return fmt::format("{:02}{}:{:02}{}", h, hours, m, minutes);
    if (m >= 1) return fmt::format("{:02}{}:{:02}{}", m, minutes, s, word("UI_Text_8"));
    return fmt::format("{:02}{}", s, word("UI_Text_8"));
  }
  if (style.find("[Normal") == std::string_view::npos) return {};

  const std::string hours = word("UI_Text_2"), minutes = word("UI_Text_3");
  if (d >= 1) return fmt::format("{}{}{}{}", d, word("UI_Dialog_Shield_05"), h, hours);
  if (h >= 1) return withoutLastLetter(fmt::format("{}{}{}{}", h, hours, m, minutes));
  if (m >= 1) return fmt::format("{}{}{}{}", m, minutes, s, word("UI_Text_4"));
  return fmt::format("{}{}", s, word("UI_Text_4"));
}

std::string DefUILanguage::GetDayTimeString(int64_t milliseconds, std::string_view style) {
  if (style != NORMAL) return {};
  return TimeHelper::FormatDate(TimeHelper::JavaLongTimeToDateTime(milliseconds), "yyyy.M.d");
}

std::string DefUILanguage::GetMainViewBtnText(int32_t button, bool isTitle) {
  static constexpr const char* kTexts[][2] = {{"UI_Text_37", "94"}, {"UI_Panel_PlayerMainView_53", "95"},
      {"UI_Text_38", "name_button_tansuo"}, {"UI_Panel_PlayerMainView_53", "UI_Panel_PlayerMainView_63"}};
  if (button < 0 || std::cmp_greater_equal(button, std::size(kTexts))) return {};
  return LanguageManager::GetLanguageText(kTexts[button][isTitle]);
}

const MemberTable<DefUILanguage> kDefUILanguage =
    Members<&DefUILanguage::NORMAL, &DefUILanguage::NORMAL2, &DefUILanguage::NORMAL3, &DefUILanguage::Pause,
        &DefUILanguage::GetTimeString, &DefUILanguage::GetDayTimeString, &DefUILanguage::GetMainViewBtnText>{};

}  // namespace QDNWDef

}  // namespace Ostra
