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

// The same for texts that are available from the start.
class LanguageFirstText : public LanguageText {
protected:
  std::string words() const override;
};

}  // namespace Ostra
