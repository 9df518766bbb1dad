#include "assets/PoolManager.h"
#include "assets/SoundManager.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "field/BattleManager.h"
#include "field/BattleScene.h"
#include "fighters/FighterDamageVisuals.h"
#include "fighters/FighterPart.h"
#include "fighters/Health.h"
#include "ground/CurrentScene.h"
#include "match/BattleData.h"
#include "match/BattleItems.h"
#include "match/BattleScreenHooks.h"
#include "record/Recorder.h"
#include "rules/Loot.h"
#include "tables/Globals.h"
#include "tables/LanguageManager.h"
#include "town/BuildingInfo.h"
#include "units/UnitVisual.h"

// Effects of deaths and hits: victory, stars, loot and the statistics of the heroes.
namespace Ostra::GameBattle {

using Kind = BaseObject::Kind;
using Camp = BaseObject::Camp;

// --- Deaths.

void BattleManager::handleOnDying(Fighter& dying, Ref<GameLib::KvUnit::Unit>) {
  BattleState& state = battleState();
  if (dying.groupType == Camp::Self && !dying.IsBuilding()) ++state.OwnLosses;
  if (dying.groupType == Camp::Enemy) {
    if (dying.ObjType == Kind::Hero) ++state.KillHeroNumber;
    if (dying.ObjType == Kind::Zabing) ++state.KillSoliderNumber;
    if (dying.ObjType == Kind::Building && (!dying.BuildData || dying.BuildData->tid != BuildTID::GATEWALL))
      ++state.DestoryBuildNumber;
  }
  if (dying.IsBuilding()) plunderBuilding(dying, 1);  // also takes the loot that rounding has left in the building
  Remove(dying);
}

void BattleManager::Remove(Fighter& dying) {
  if (CurrentScene::CurBattleStage() == BattleStage::OutCastle && dying.groupType == Camp::Enemy)
    removeBeforeGate(dying);
  else if (dying.groupType == Camp::Self)
    removeOwn(dying);
  else
    removeOfCity(dying);
}

void BattleManager::removeOwn(Fighter& dying) {
  BattleUnits::List& players = battleUnits().Players;
  if (std::erase(players, Ref(dying)) == 0 || RecordFactory::IsRecording()) return;
  if (CurrentScene::CurBattleStage() == BattleStage::Castle) {
    if (!players.empty() || scene_->CanDropUnit()) return;
    is_die_over = true;
    relive_time = 0;
    return CaculateStars(false);
  }
  outCitySelfHeroDieNum += dying.ObjType == Kind::Hero;
  const auto heroes = static_cast<int32_t>(BattleData::Instance().Attacker->BattleHeroDatas.size());
  if (outCitySelfHeroDieNum < std::min(heroes, scene_->sceneParam->MaxHeroNumber) || !players.empty()) return;
  CaculateStars(false);
  OutCityOver(false);
}

namespace {

// If there are hidden units, and `left` doesn't contain more units than that, makes all hidden units appear and returns
// true.
bool revealHiddenUnits(const BattleUnits::List& left) {
  BattleUnits& all = battleUnits();
  if (all.HideObjects.empty() || left.size() > all.HideObjects.size()) return false;
  all.RemoveAllHideObject();
  return true;
}

}  // namespace

void BattleManager::removeBeforeGate(Fighter& dying) {
  BattleUnits::List& enemies = battleUnits().OutBattleEnemeys;
  if (std::erase(enemies, Ref(dying)) == 0) return;
  if (revealHiddenUnits(enemies) || !enemies.empty() || battleState().isBattleOver || scene_->summonReinforcements())
    return;
  win();
  fixStarsOfVictory();
  OutCityOver(true);
}

void BattleManager::removeOfCity(Fighter& dying) {
  BattleUnits& all = battleUnits();
  if (std::erase(all.Enemys, Ref(dying)) > 0) {
    if (dying.BuildData && dying.BuildData->ScoreBuilding) ++HitLifeNew;
    CaculateStars(false);
  }
  if (std::erase(all.DefArmy, Ref(dying)) > 0 && all.DefArmy.empty()) CaculateStars(false);
  std::erase(all.DefHeroAndSoldier, Ref(dying));
  std::erase(all.AllEnemys, Ref(dying));
  if (const Ref<BuildingInfo> building = dying.buildInfo) {
    destroyedBuildings.push_back(building);
    if (building->GetTID() == BuildTID::TownHall) onTownHallDestroyed();
  }
  scene_->UpdateBuildingDestoryPercent();  // this also updates the star for the town hall on the screen
  revealHiddenUnits(all.Enemys) || revealHiddenUnits(all.AllEnemys);

  const bool isBeaten = all.AllEnemys.empty() || (all.Enemys.empty() && buildings > 0);
  if (!isBeaten || battleState().isBattleOver || IsOver || scene_->summonReinforcements()) return;
  constexpr float kToEnjoy = 2;
  fixStarsOfVictory();
  // Nothing is left to plunder, because a victory gives the attacker all the loot.
  battleState().PlunderGold = battleState().PlunderFood = 0;
  PlunderResChange();
  later(kToEnjoy, [this] { scene_->BattleOver(true, BattleEndStyle::BattleEnd); });
}

void BattleManager::onTownHallDestroyed() {
  isMainBuildBreak = true;
  CaculateStars(false);
  battleScreen().ShowTips(
      {.text = LanguageManager::GetLanguageText("Panel_BattleTip_Destory_TownHall"), .type = BattleTip::Type::Qizi});
  SoundManager::Instance().PlaySound(AssetType::Sound, "SOUND_PROMPT_DESTORY_PALACE");
}

// Called in each step after the player's last unit in the city has died, if no other unit can be deployed. If the
// player has the item that revives a hero, and hasn't used it in this battle, they get some time to use it. Otherwise
// the battle ends. Raids on players also wait, although heroes can't be revived there.
void BattleManager::CheckCityBattleDieFailOver() {
  if (!HasRelive) {
    relive_time += World::current().clock.delta() * static_cast<float>(scene_->aiUpdatesPerStep());
    const bool isThinking = relive_time < static_cast<float>(Globals::number("PVE_REVIVE_COUNTDOWN"));
    if (isThinking && BattleItem(BattleItem::kRevive).isAvailable()) return;
  }
  scene_->BattleOver(battleState().BattleStar > 0, BattleEndStyle::BattleEnd);
}

// --- Stars.

int32_t BattleManager::DestoryPercent() const {
  return MaxLifeNew > 0 ? (100 * HitLifeNew + MaxLifeNew - 1) / MaxLifeNew : 0;  // rounded up to a whole percentage
}

void BattleManager::setStars(int32_t stars) {
  if (std::exchange(battleState().BattleStar, stars) != stars) EventHelper::Do(OnBattleStarChange);
}

// Called when the attacker has won. A victory has at least one star, even if the attacker's last hero on the field has
// died before the last enemy. Without a star, the service would count the battle as lost.
void BattleManager::fixStarsOfVictory() {
  CaculateStars(false);
  setStars(std::max(battleState().BattleStar, 1));
  IsOver = true;
}

void BattleManager::CaculateStars(bool isPullout) {
  if (IsOver) return;  // the stars don't change after a victory
  const BattleSceneParam& rules = *scene_->sceneParam;
  int32_t stars = 0;
  if (rules.BattleSort == BattleSort::AttackCity) {
    const int32_t percent = DestoryPercent();
    stars = isMainBuildBreak + (percent >= Globals::number("BATTLE_SUCCESSFUL_1")) +
            (percent >= Globals::number("BATTLE_SUCCESSFUL_3"));
  } else {
    const float share = scene_->CurBattleTime / static_cast<float>(scene_->MaxBattleTime);
    const bool stands = std::ranges::any_of(
        battleUnits().Players, [](const Unit& unit) { return unit && unit->ObjType == Kind::Hero; });
    if (!isPullout && share < 1 && stands && battleUnits().DefArmy.empty())
      stars = share <= rules.Win3StarTimeRate ? 3 : share <= rules.Win2StarTimeRate ? 2 : 1;
  }
  setStars(stars);
}

bool BattleManager::isWonByLeaving() {
  CaculateStars(false);
  return IsOver || (scene_->sceneParam->BattleSort == BattleSort::AttackCity && battleState().BattleStar > 0);
}

// --- Plunder.

void BattleManager::plunder(Fighter& struck, float damage) {
  if (struck.IsBuilding() && damage > 0) plunderBuilding(struck, std::trunc(damage) / struck.MaxHP());
}

void BattleManager::plunderBuilding(Fighter& store, float share) {
  if (!store.BuildData || share <= 0) return;
  BuildingData& building = *store.BuildData;
  const auto take = [share](int32_t full, int32_t& left, int32_t& ofCity) {
    const int32_t taken = rules::lootOfHit(full, left, share);
    left -= taken;
    ofCity -= taken;
    return taken > 0;
  };
  const bool gold = take(building.stored_glod, building.cur_stored_glod, battleState().PlunderGold);
  const bool food = take(building.stored_food, building.cur_stored_food, battleState().PlunderFood);
  if (store.visuals && gold) store.visuals->ResourceEffectGold();
  if (store.visuals && food) store.visuals->ResourceEffectFood();
  if (gold || food) PlunderResChange();
}

void BattleManager::PlunderResChange() {
  KvEventManager::Inst().CallEvent(
      "BattleScene.PlunderResChange", {battleState().PlunderGold, battleState().PlunderFood});
}

// --- Statistics of the heroes.

void BattleManager::handleOnHurt(Fighter& hurt, Ref<GameLib::KvUnit::Unit> by, float damage) {
  const auto entry = [this](const BaseObject& hero) -> HeroBattleStatistical* {
    if (hero.ObjType != Kind::Hero || !hero.HeroData) return nullptr;
    auto& list = hero.groupType == Camp::Self ? SelfHeroBattleStatisticalList : EnemyHeroBattleStatisticalList;
    const auto found = std::ranges::find(list, hero.HeroData, &HeroBattleStatistical::HeroData);
    return found == list.end() ? nullptr : &*found;
  };
  HeroBattleStatistical* const attackerStats = by ? entry(*by) : nullptr;
  if (damage < 0) {
    if (attackerStats) attackerStats->HealValue -= damage;
    return;
  }
  // Damage that a hero does to itself, for example by poison, counts only as taken damage.
  if (attackerStats && by.get() != &hurt) attackerStats->AttackValue += damage;
  if (HeroBattleStatistical* const targetStats = entry(hurt)) targetStats->BearValue += damage;
}

void BattleManager::UseItemRecovery(float share) {
  constexpr const char* kEffect = "Hero/Effect_Her_common/Effect_Her_zhiliao";
  constexpr float kSeconds = 2;
  for (const Unit& unit : battleUnits().Players) {
    if (!unit || unit->IsDie() || unit->IsDieing()) continue;
    unit->health->Heal(share * unit->MaxHP());
    const Ref<Object> effect = PoolInstantiater::Spawn(kEffect, unit->transform().position());
    if (!effect) continue;
    effect->setParent(UnitVisual::modelOf(unit->object()));
    PoolInstantiater::UnSpawn(true, effect, kSeconds);
  }
}

// --- For debugging.

namespace {

template <class Fits>
void kill(const BattleUnits::List& side, const Fits& fits) {
  // Iterates over a copy, in case a death changes the list.
  for (const Ref<Fighter>& unit : BattleUnits::List(side))
    if (unit && fits(*unit)) unit->Kill();
}

}  // namespace

void BattleManager::KillAllEnemy() {
  kill(CurrentScene::CurBattleStage() == BattleStage::Castle ? battleUnits().AllEnemys : battleUnits().OutBattleEnemeys,
      [](const Fighter&) { return true; });
}
void BattleManager::KillTownHall() {
  kill(battleUnits().AllEnemys,
      [](const Fighter& unit) { return unit.buildInfo && unit.buildInfo->GetTID() == BuildTID::TownHall; });
}
void BattleManager::KillAllSelfSoldier() {
  kill(battleUnits().Players, [](const Fighter& unit) { return unit.ObjType == Kind::Zabing; });
}

}  // namespace Ostra::GameBattle
