#include "overlays/PaoPaoManager.h"

#include "overlays/PaoPaoCell.h"
#include "state/PlayerData.h"
#include "state/UnlockFunctionHelper.h"
#include "ui/Screens.h"

namespace Ostra {

void PaoPaoManager::Init() {
  PaoPaoList.at(0)->Init({this, &PaoPaoManager::showCityBattleTitleMain});
  SetPaoPaoData(0, iconOf(IconType::MapBubbleIcon, "CityBattleTitleMain"));
  onLevelup();
  player().OnLevelup += {this, &PaoPaoManager::onLevelup};
}

void PaoPaoManager::onDestroyed() { player().OnLevelup -= {this, &PaoPaoManager::onLevelup}; }

void PaoPaoManager::onLevelup() { SetPaoPaoIsActive(UnlockFunctionHelper::IsUnlock("Button_Palace")); }

void PaoPaoManager::SetPaoPaoData(int32_t i, const std::shared_ptr<Sprite>& sprite) {
  PaoPaoList.at(i)->object().setActive(bool(sprite));
  if (sprite) PaoPaoList[i]->SetSprite(sprite);
}

void PaoPaoManager::SetPaoPaoIsActive(bool isActive) { PaoPaoList.at(0)->object().setActive(isActive); }

void PaoPaoManager::showCityBattleTitleMain(const std::string&) { screens().Show("Panel_CityBattleTitleMain"); }

const MemberTable<PaoPaoManager> kPaoPaoManager = Members<&PaoPaoManager::PaoPaoList, &PaoPaoManager::SetPaoPaoData,
    &PaoPaoManager::SetPaoPaoIsActive, &PaoPaoManager::showCityBattleTitleMain>{};

}  // namespace Ostra
