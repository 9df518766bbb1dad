#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/GameConfigManager.h"
#include "values/Value.h"

namespace Ostra {

// Returns texts for the player by id. If an id has no row, the id itself is returned, so that missing texts are visible
// on the screen.
class LanguageManager {
public:
  static LanguageManager& Instance() { return service<LanguageManager>(); }

  static void Init();  // sets the language from the game's configuration
  static Ostra::LanguageType LanguageType() { return Instance().languageType_; }
  static void SetLanguageType(Ostra::LanguageType languageType);  // also stores it on this device

  // Arguments replace {0}, {1} and so on in the text. Without arguments, the text is returned as it is. Returns an
  // empty text before the tables are loaded.
  static std::string GetLanguageText(std::string_view id, const ValueList& arguments = {});
  static std::string GetLanguageText(int32_t id);
  // Returns a text that may be needed before the other tables are loaded, for example on the login screen or in an
  // error message.
  static std::string GetLanguageFirstText(std::string_view id, const ValueList& arguments = {});

private:
  Ostra::LanguageType languageType_ = Ostra::LanguageType::None;
};

namespace QDNWDef {

class DefUILanguage {
public:
  // Formats of durations.
  static constexpr std::string_view NORMAL = "[Normal]";    // for example 1小时5分 for 65 minutes
  static constexpr std::string_view NORMAL2 = "[Normal2]";  // for example 01时:05分 for 65 minutes
  static constexpr std::string_view NORMAL3 = "[Normal3]";  // for example 01:05:00 for 65 minutes
  static constexpr std::string_view Pause = "、";

  static std::string GetTimeString(int64_t milliseconds, std::string_view style);
  // Formats a date, in milliseconds since 1970, as 2024.3.7. Returns an empty text for any style but NORMAL.
  static std::string GetDayTimeString(int64_t milliseconds, std::string_view style);
  static std::string GetMainViewBtnText(int32_t button, bool isTitle);
};

}  // namespace QDNWDef

}  // namespace Ostra
