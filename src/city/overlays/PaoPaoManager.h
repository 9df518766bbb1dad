#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"

namespace Ostra {

class PaoPaoCell;
class Sprite;

// The bubbles at fixed places of the player's city, which don't belong to buildings. Bubble 0 is the crown over the
// palace. It appears when the function "Button_Palace" is unlocked.
class PaoPaoManager : public SingleTon<PaoPaoManager> {
public:
  std::vector<Ref<PaoPaoCell>> PaoPaoList;

  void Init();                                                           // call it when the overlays exist
  void SetPaoPaoData(int32_t i, const std::shared_ptr<Sprite>& sprite);  // null: hides the bubble
  void SetPaoPaoIsActive(bool isActive);                                 // shows or hides bubble 0
  void showCityBattleTitleMain(const std::string& bubble);               // opens the screen of the player's titles

  void onDestroyed() override;

private:
  void onLevelup();
};

}  // namespace Ostra
