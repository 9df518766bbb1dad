#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// The dialog that appears if a search has found no opponent. The player can search again among opponents with more or
// less honour. The argument is true if the player is in their own city. If it is false, closing the dialog returns the
// player to their city.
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
