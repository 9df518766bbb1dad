#include "widgets/BattleSkillIconItem.h"

#include "account/PlayerInfo.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "heroes/BattleSkillData.h"
#include "tables/SpellTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

void BattleSkillIconItem::onCreated() {
  component<GameButton>()->onEnableClick += {this, &BattleSkillIconItem::OnClickItem};
}

void BattleSkillIconItem::InitInfo(int32_t nIndex, int32_t nlevel, const std::shared_ptr<BattleSkillData>& data) {
  skillIndex_ = nIndex;
  unlockLevel_ = nlevel;
  tactic_ = data;
  Refresh();
}

void BattleSkillIconItem::Refresh() {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  const auto townHall = city ? city->GetTownHall() : nullptr;
  const bool isLocked = !townHall || townHall->level < unlockLevel_;
  const SpellTableItem* const tactic = !isLocked && tactic_ ? tactic_->StaticSpellTable() : nullptr;
  LockGO->setActive(isLocked);
  NeedLV->text = fmt::format("{}{}", townHall ? townHall->Name : "", unlockLevel_);
  IconGO->object().setActive(!isLocked);
  IconGO->sprite =
      tactic ? iconOf(IconType::SpellIcon, std::string(tactic->Icon)) : iconOf(IconType::TipsIcon, "AddSign");
  IconFrame->object().setActive(tactic != nullptr);
  NoNum->setActive(!tactic);
  CostNum->object().parent()->setActive(tactic != nullptr);
  if (tactic) CostNum->text = std::to_string(tactic_->GetStrategyPointByCount(0));
}

void BattleSkillIconItem::OnClickItem() {
  if (!LockGO->active()) screens().ShowOrSetParam("Dialog_BattleSkillUI", skillIndex_);
}

const MemberTable<BattleSkillIconItem> kBattleSkillIconItem =
    Members<&BattleSkillIconItem::LockGO, &BattleSkillIconItem::NeedLV, &BattleSkillIconItem::IconGO,
        &BattleSkillIconItem::IconFrame, &BattleSkillIconItem::NoNum, &BattleSkillIconItem::CostNum,
        &BattleSkillIconItem::Chosen, &BattleSkillIconItem::InitInfo, &BattleSkillIconItem::ShowChosen>{};

}  // namespace Ostra
