#pragma once

#include <string>

#include "canvas/Text.h"

namespace Ostra {

// Sets the Text component beside it to a text of the tables. Templates set the id.
class LanguageText : public Component {
public:
  std::string LanguageListID;
  Ref<Text> text;

  void onCreated() override;
  void UpdateText();  // call it after a change of the language

protected:
  virtual std::string words() const;
};

// Sets the Text component beside it to a text that is available before the tables are loaded.
class LanguageFirstText : public LanguageText {
protected:
  std::string words() const override;
};

}  // namespace Ostra
