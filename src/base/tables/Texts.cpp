#include "tables/Texts.h"

#include "tables/LanguageManager.h"

namespace Ostra {

// While the client updates itself, only the texts for the start are available.
std::string textOf(std::string_view id, const ValueList& arguments) {
  std::string text = LanguageManager::GetLanguageText(id, arguments);
  if (text.empty()) text = LanguageManager::GetLanguageFirstText(id, arguments);
  return text.empty() ? std::string(id) : text;
}

}  // namespace Ostra
