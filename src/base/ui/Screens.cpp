#include "ui/Screens.h"

namespace Ostra {

// While the client still updates itself, there are only the texts that it starts with.
std::string text(std::string_view id, const ValueList& arguments) {
  const std::string text = LanguageManager::GetLanguageText(id, arguments);
  return text.empty() ? LanguageManager::GetLanguageFirstText(id, arguments) : text;
}

}  // namespace Ostra
