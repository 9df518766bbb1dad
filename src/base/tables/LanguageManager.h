#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/GameConfigManager.h"
#include "values/Value.h"

namespace Ostra {

// Every text that the player reads, by its id. An id without a row is the text itself, so that it shows on the screen
// what is missing.
class LanguageManager {
public:
  static LanguageManager& Instance() { return service<LanguageManager>(); }

  static void Init();  // takes the language of the game's configuration
  static Ostra::LanguageType LanguageType() { return Instance().languageType_; }
  static void SetLanguageType(Ostra::LanguageType languageType);  // remembered on this device

  // The arguments stand in the text as {0}, {1} and so on. A text without arguments is taken as it is. Empty before the
  // tables are loaded.
  static std::string GetLanguageText(std::string_view id, const ValueList& arguments = {});
  static std::string GetLanguageText(int32_t id);
  // The few texts that are there from the start: those of the loading, update and login screens.
  static std::string GetLanguageFirstText(std::string_view id, const ValueList& arguments = {});

private:
  Ostra::LanguageType languageType_ = Ostra::LanguageType::None;
};

namespace QDNWDef {

class DefUILanguage {
public:
  // Styles of durations.
  static constexpr std::string_view NORMAL = "[Normal]";    // 1小时5分
  static constexpr std::string_view NORMAL2 = "[Normal2]";  // 01时:05分
  static constexpr std::string_view NORMAL3 = "[Normal3]";  // 01:05:00
  static constexpr std::string_view Pause = "、";

  static std::string GetTimeString(int64_t milliseconds, std::string_view style);
  static std::string GetDayTimeString(int64_t milliseconds, std::string_view style);  // since 1970; 2024.3.7
  static std::string GetMainViewBtnText(int32_t button, bool isTitle);
};

}  // namespace QDNWDef

}  // namespace Ostra
