#include "town/BuildingBottomUnit.h"

#include "ground/BuildingLookup.h"
#include "ui/Screens.h"

namespace Ostra {

void BuildingBottomUnit::onCreated() {
  Button_LevelUp->onEnableClick += {this, &BuildingBottomUnit::OnClickButton_LevelUp};
  Button_LevelUp->object().setActive(false);
}

void BuildingBottomUnit::RefreshButton_LevelState(bool state, int64_t guid) {
  if (state == curState_) return;
  curState_ = state;
  Guid = guid;
  Button_LevelUp->object().setActive(state);
}

void BuildingBottomUnit::OnClickButton_LevelUp() {
  if (const auto record = BuildingLookup::GetBuildingDataByGuid(Guid)) screens().Show("Dialog_BuildingUpgrade", record);
}

const MemberTable<BuildingBottomUnit> kBuildingBottomUnit =
    Members<&BuildingBottomUnit::Button_LevelUp, &BuildingBottomUnit::Guid, &BuildingBottomUnit::GetCurState,
        &BuildingBottomUnit::RefreshButton_LevelState, &BuildingBottomUnit::OnClickButton_LevelUp>{};

}  // namespace Ostra
