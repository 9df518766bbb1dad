#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// The dialog that appears if a search has found no opponent. The player can search again among opponents with more or
// less honour.
class Dialog_MatchTipUIScript : public KvLib::BaseWidget {
public:
  Ref<Object> Button_MatchUp, Button_MatchDown;

  void Open() override;
  void OnClickButton_Close();  // also takes the player home from an opponent's city
  void OnClickUpFloat() { search(1); }
  void OnClickDownFloat() { search(-1); }

private:
  static void search(int32_t direction);
};

}  // namespace Ostra
