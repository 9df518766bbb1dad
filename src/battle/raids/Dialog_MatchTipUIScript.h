#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Nobody was found: the player may look for stronger or weaker ones, a section of honour above or below. Opened with
// whether he is in his own city; else closing it leads there.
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
