#pragma once

#include <string>

#include "canvas/Text.h"

namespace Ostra {

// Fills the Text beside it with a text of the tables. Templates set the id.
class LanguageText : public Component {
public:
  std::string LanguageListID;
  Ref<Text> text;

  void onCreated() override;
  void UpdateText();  // again, when the language has changed

protected:
  virtual std::string words() const;
};

// The same with the texts that are there before all others.
class LanguageFirstText : public LanguageText {
protected:
  std::string words() const override;
};

}  // namespace Ostra
