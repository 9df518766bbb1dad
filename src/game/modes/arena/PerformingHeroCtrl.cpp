#include "modes/arena/PerformingHeroCtrl.h"

#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/KvEventManager.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PerformingData.h"
#include "modes/arena/ArenaViewModel.h"
#include "modes/arena/PerformingHelper.h"
#include "ui/Screens.h"
#include "units/CityUnitFactory.h"

namespace Ostra {

using GameData::PerformingData;

void PerformingHeroCtrl::onStart() {
  LineupEditor::onStart();
  listening_ = KvEventManager::Inst().Listen({
      {"PerformingHeroCtrl.OnSelectBattleCard", {this, &PerformingHeroCtrl::OnSelectBattleCard}},
      {"PerformingHeroCtrl.RefreshHeroInfo", {this, &PerformingHeroCtrl::OnRefreshHeroInfo}},
      {"PerformingHeroCtrl.OnShowEnemyHeros", {this, &PerformingHeroCtrl::OnShowEnemyHeros}},
      {"InternalHeroCtrl.OnChangeClickPos", {this, &PerformingHeroCtrl::OnChangeClickPos}},
  });
  ArenaViewModel::Instance().OnChange += {this, &PerformingHeroCtrl::handleOnChange};
  showEnemies();
}

void PerformingHeroCtrl::onDestroyed() {
  ArenaViewModel::Instance().OnChange -= {this, &PerformingHeroCtrl::handleOnChange};
  LineupEditor::onDestroyed();
}

void PerformingHeroCtrl::refreshHeros() {
  EventHelper::Do(PerformingData::Instance().OnUpdateUI);
  LineupEditor::refreshHeros();
}

void PerformingHeroCtrl::handleOnChange() {
  refreshHeros();
  showEnemies();
}

// --- The player's heroes.

void PerformingHeroCtrl::tapFree(int32_t) {
  constexpr int32_t kForDrill = 3;
  if (PerformingHelper::Instance().isComplete()) return screens().DriftAlertName("Panel_PerformingScript_24");
  screens().Show("Dialog_HeroListUI", kForDrill);
}

void PerformingHeroCtrl::exchange(const HeroData& hero, const HeroData* other, int32_t place) {
  PerformingHelper::Instance().HeroReplace(hero.GUID, other ? other->GUID : -1, place + 1);
}

// The chosen hero takes the slot that the player tapped. A hero in that slot leaves the lineup.
void PerformingHeroCtrl::OnSelectBattleCard(const ValueList& id) {
  constexpr float kTwoFrames = 2.f / 30;
  if (!std::exchange(IsCanLineUp, false)) return;
  callLater("AllowLineUp", kTwoFrames);
  screens().Close("Dialog_HeroListUI");
  const int64_t chosen = id.at(0).whole();
  PerformingHelper& lineup = PerformingHelper::Instance();
  const bool fits = std::ranges::count(lineup.heroesFor(clickHeroIndex + 1), chosen, &HeroData::GUID) > 0;
  if (!fits || GameConfigManager::IsGameEditor()) return;
  if (const Hero there = heroAt(clickHeroIndex))
    lineup.HeroReplace(chosen, there->GUID, clickHeroIndex + 1);
  else
    lineup.HeroPlaying({.attackIndex = clickHeroIndex + 1, .heroId = chosen});
}

// --- The opponent's heroes.

void PerformingHeroCtrl::showEnemies() {
  for (const Ref<Object>& enemy : std::exchange(enemies_, {}))
    if (enemy) destroy(enemy);
  const auto opponent = PerformingData::Instance().OppArenaSimVO;
  if (!opponent) return;
  for (const HeroSimVO& told : opponent->heros) {
    const auto place = static_cast<size_t>(told.attackIndex - 1);
    if (place >= EnemyHeroPos.size()) continue;
    const auto hero = HeroDataHelper::FillFromBattleVO(told);
    const auto unit = CityUnitFactory::CreateDefencePlayer(EnemyHeroPos[place]->transform.position(), true, hero);
    if (!unit) continue;
    enemies_.emplace_back(&unit->object());
    unit->InitBloodUI(GameBattle::BaseObject::Kind::Hero, unit->groupType);
    unit->ShowBloodUI(true);
    unit->RefreshUIInfo(hero, told.might);
  }
}

const MemberTable<PerformingHeroPos, InternalHeroPos> kPerformingHeroPos = {};
const MemberTable<PerformingHeroCtrl, LineupEditor> kPerformingHeroCtrl =
    Members<&PerformingHeroCtrl::EnemyHeroPos, &PerformingHeroCtrl::AllowLineUp>{};

}  // namespace Ostra
