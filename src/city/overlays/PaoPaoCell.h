#pragma once

#include <string>

#include "objects/Component.h"

namespace Ostra {

// A bubble that opens a screen. It belongs to a fixed place in the player's city, not to a building.
class PaoPaoCell : public Component {
public:
  std::string icon, screen;
  std::string function;  // row of the table Function_unlock; the bubble is hidden until this function is unlocked

  void onStart() override;
  void onDestroyed() override;

private:
  void refresh();
};

}  // namespace Ostra
