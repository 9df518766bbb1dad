#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Appears if a search has found no opponent. The player can search again in the next higher or lower honour section.
// The argument tells whether the player is in their own city; if not, closing the dialog leads there.
class Dialog_MatchTipUIScript : public KvLib::BaseWidget {
public:
  Ref<Object> Button_MatchUp, Button_MatchDown;

  void Open() override;
  void OnClickButton_Close();
  void OnClickUpFloat() { search(1); }
  void OnClickDownFloat() { search(-1); }

private:
  static void search(int32_t direction);
};

}  // namespace Ostra
