#pragma once

#include <string>

#include "objects/Component.h"

namespace Ostra {

// A bubble over a place of the player's own city where no building stands: the way to a screen.
class PaoPaoCell : public Component {
public:
  std::string icon, screen;
  std::string function;  // a row of Function_unlock: nothing is there before

  void onStart() override;
  void onDestroyed() override;

private:
  void refresh();
};

}  // namespace Ostra
