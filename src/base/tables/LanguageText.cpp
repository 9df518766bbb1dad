#include "tables/LanguageText.h"

#include "tables/LanguageManager.h"

namespace Ostra {

void LanguageText::onCreated() {
  text = object().component<Text>();
  UpdateText();
}

void LanguageText::UpdateText() {
  if (text) text->text = words();
}

std::string LanguageText::words() const { return LanguageManager::GetLanguageText(LanguageListID); }
std::string LanguageFirstText::words() const { return LanguageManager::GetLanguageFirstText(LanguageListID); }

const MemberTable<LanguageText> kLanguageText =
    Members<&LanguageText::LanguageListID, &LanguageText::text, &LanguageText::UpdateText>{};
const MemberTable<LanguageFirstText, LanguageText> kLanguageFirstText = {};

}  // namespace Ostra
