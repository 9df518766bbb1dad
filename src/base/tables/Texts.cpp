#include "tables/Texts.h"

#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"

namespace Ostra {

// While the client updates itself, only the texts for the start are available.
std::string textOf(std::string_view id, const ValueList& arguments) {
  return ExcelData::GetLanguageDic() ? LanguageManager::GetLanguageText(id, arguments)
                                     : LanguageManager::GetLanguageFirstText(id, arguments);
}

}  // namespace Ostra
