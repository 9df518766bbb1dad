#pragma once

#include <string>

#include "canvas/Text.h"

namespace Ostra {

// Shows a text of the tables in the Text component of the same object. Templates set the id.
class LanguageText : public Component {
public:
  std::string LanguageListID;
  Ref<Text> text;

  void onCreated() override;
  void UpdateText();  // call it after a change of LanguageListID or of the language

protected:
  virtual std::string words() const;
};

// Shows a text that is available before the tables are loaded. The text appears in the Text component of the same
// object.
class LanguageFirstText : public LanguageText {
protected:
  std::string words() const override;
};

}  // namespace Ostra
