#include "overlays/PaoPaoCell.h"

#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/Panel_BuildTopInfo.h"
#include "state/PlayerData.h"
#include "state/UnlockFunctionHelper.h"

namespace Ostra {

using GameData::PlayerData;

void PaoPaoCell::onStart() {
  PlayerData::Instance().OnLevelup += {this, &PaoPaoCell::refresh};
  refresh();
}

void PaoPaoCell::onDestroyed() { PlayerData::Instance().OnLevelup -= {this, &PaoPaoCell::refresh}; }

void PaoPaoCell::refresh() {
  const Ref<Panel_BloodControllerScript> panel = Panel_BloodControllerScript::Instance();
  if (!panel || !UIIDAttributeManager::Instance().IsDeclared(screen) || !UnlockFunctionHelper::IsUnlock(function))
    return;
  panel->AddFollowObject(object(), GameLib::KvUnit::ObjType::Building, GameLib::KvUnit::UnitCamp::Self);
  const Ref<Panel_FollowObjectBase> item = panel->GetFollowObjectByObj(object());
  static_cast<Panel_BuildingFollowObject&>(*item).BuildTopInfo->RefreshBubbleShortcut(
      1, {IconType::MapBubbleIcon, icon}, screen);
}

const MemberTable<PaoPaoCell> kPaoPaoCell = Members<&PaoPaoCell::icon, &PaoPaoCell::screen, &PaoPaoCell::function>{};

}  // namespace Ostra
