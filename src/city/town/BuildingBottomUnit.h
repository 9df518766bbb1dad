#pragma once

#include "ui/widgets/GameButton.h"

namespace Ostra {

// A button below a building that leads to its upgrade. Scripts show it, by BuildingInfo::BuildBottomPanel, where the
// player should raise something; it goes when the work begins.
class BuildingBottomUnit : public Component {
public:
  Ref<GameButton> Button_LevelUp;
  int64_t Guid = 0;  // of the building

  bool GetCurState() const { return curState_; }  // whether it is shown
  void RefreshButton_LevelState(bool state, int64_t guid);
  void OnClickButton_LevelUp();

  void onCreated() override;

private:
  bool curState_ = false;
};

}  // namespace Ostra
