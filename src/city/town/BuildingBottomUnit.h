#pragma once

#include "ui/widgets/GameButton.h"

namespace Ostra {

// A button below a building that opens its upgrade dialog. Only scripts can show it, through
// BuildingInfo::BuildBottomPanel. It disappears when work on the building begins.
class BuildingBottomUnit : public Component {
public:
  Ref<GameButton> Button_LevelUp;
  int64_t Guid = 0;  // id of the building

  bool GetCurState() const { return curState_; }  // true: the button is visible
  void RefreshButton_LevelState(bool state, int64_t guid);
  void OnClickButton_LevelUp();

  void onCreated() override;

private:
  bool curState_ = false;
};

}  // namespace Ostra
