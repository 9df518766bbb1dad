#include "modes/arena/ArenaHeroCtrl.h"

#include "core/KvEventManager.h"
#include "heroes/LineupHelper.h"
#include "heroes/LineupServerMessage.h"
#include "heroes/PlayerHeroData.h"
#include "hotscript/ScreenParams.h"
#include "modes/arena/ArenaViewModel.h"
#include "ui/Screens.h"

namespace Ostra {

void ArenaHeroCtrl::onStart() {
  LineupEditor::onStart();
  listening_ = KvEventManager::Inst().Listen({
      {"ArenaHeroCtrl.OnSelectBattleCard", {this, &ArenaHeroCtrl::OnSelectBattleCard}},
      {"ArenaHeroCtrl.OnRemoveBattleCard", {this, &ArenaHeroCtrl::OnRemoveBattleCard}},
      {"InternalHeroCtrl.RefreshHeroInfo", {this, &ArenaHeroCtrl::OnRefreshHeroInfo}},
      {"InternalHeroCtrl.OnChangeClickPos", {this, &ArenaHeroCtrl::OnChangeClickPos}},
  });
}

void ArenaHeroCtrl::tapFree(int32_t) {
  constexpr int32_t kHeroes = 3, kForArena = 2;
  using HotScript::UI::Param::Panel_ShopParam;
  screens().Show("Panel_Shop", std::make_shared<Panel_ShopParam>(Panel_ShopParam{.Page = kHeroes}), kForArena);
}

void ArenaHeroCtrl::describe(Details& hero) const {
  hero.ShowChangeBtn = hero.sortedList.size() >= LineupHelper::GetHeroDataList(BattleLineupType::Attack).size();
  hero.ShowLinedownBtn = true;
}

// The chosen hero takes the slot clickHeroIndex. A hero in that slot leaves the lineup. If the chosen hero is already
// in the lineup, nothing changes.
void ArenaHeroCtrl::OnSelectBattleCard(const ValueList& id) {
  const int64_t chosen = id.at(0).whole();
  screens().Close("Dialog_HeroListUI");
  if (GameData::LineupData::Instance().IsInLineup(targetLineupType, chosen)) return;
  LineupServerMessage& server = LineupServerMessage::Instance();
  if (const Hero there = heroAt(clickHeroIndex))
    server.SendC2S_Hanger_Update_Lineup(targetLineupType, chosen, there->GUID, 0, 0, clickHeroIndex + 1);
  else if (std::ssize(LineupHelper::GetHeroDataList(targetLineupType)) >= ArenaViewModel::places())
    screens().DriftAlertName("Panel_PerformingScript_24");
  else
    server.SendC2S_Hanger_Add_Lineup(targetLineupType, chosen, 0, 0, clickHeroIndex + 1);
}

void ArenaHeroCtrl::OnRemoveBattleCard(const ValueList& id) {
  const int64_t hero = id.at(0).whole();
  if (!GameData::PlayerHeroData::Instance().ContainsKey(hero)) return;
  LineupServerMessage::Instance().SendC2S_Hanger_Remove_Lineup(targetLineupType, hero);
  screens().Close("Dialog_HeroDetailInfoUI");
}

const MemberTable<ArenaHeroPos, InternalHeroPos> kArenaHeroPos = {};
const MemberTable<ArenaHeroCtrl, LineupEditor> kArenaHeroCtrl = {};

}  // namespace Ostra
