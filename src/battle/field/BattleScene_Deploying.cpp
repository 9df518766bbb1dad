#include "app/Input.h"
#include "assets/AssetItemManagers.h"
#include "assets/SoundManager.h"
#include "core/ClientData.h"
#include "core/KvEventManager.h"
#include "core/OstraUtil.h"
#include "core/RunTimer.h"
#include "field/BattleScene.h"
#include "ground/CurrentScene.h"
#include "ground/GridQueries.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "match/BattleScreenHooks.h"
#include "physics/Queries.h"
#include "record/Recorder.h"
#include "tables/LanguageManager.h"
#include "tables/SoundTableItem.h"
#include "tables/TableHelper.h"
#include "town/BuildingChangeColor.h"
#include "town/CityWall.h"

// Deploys the player's heroes, and soldiers that a stage lends.
namespace Ostra {

using namespace GameBattle;

namespace {

constexpr const char* kPlace = "OutCityPutArea";

BattleAttackerItem& attacker() { return *BattleData::Instance().Attacker; }

}  // namespace

bool BattleScene::CanDropUnit() const {
  constexpr int32_t kAfterSurprise = 8;
  if (RecordFactory::IsRecording() || !IsInitOutHot || battleState().isBattleOver) return false;
  if (sceneParam->BattleStyle == BattleStyle::MercenaryBattle) {
    const auto lent = attacker().GetSoldierByListID(CurSelectDropUnitGUID);
    return lent && lent->RemainingNum() >= 1;
  }
  const bool isInCity = CurrentScene::CurBattleStage() == BattleStage::Castle;
  const int32_t most = !isInCity || SneakAttackType == 0 ? sceneParam->MaxHeroNumber
                       : SneakAttackType == 1            ? kAfterSurprise
                                                         : std::numeric_limits<int32_t>::max();
  const int32_t heroes = attacker().GetBattleHeroNumber();
  return heroes < most && heroes < std::ssize(attacker().BattleHeroDatas) && !attacker().IsEmpty();
}

bool BattleScene::DropInHot(vec2 pixel) const {
  if (sceneParam->BattleSort != BattleSort::HeroBattle) return true;
  const Ref<Object> camera = findObject(GameConstant::Camera3D);
  if (!camera) return false;
  const Ray sight = camera->component<Camera>()->screenRay(pixel);
  return std::ranges::any_of(castRayThrough(sight), [](const RayHit& hit) { return hit.object().name == kPlace; });
}

void BattleScene::DropUnit(vec3 place) {
  const BattleManager& manager = BattleManager::Instance();
  if (!CanDropUnit() || !DropInHot(service<Input>().pointer()) || manager.Battle_Touch_Type != 0 ||
      !manager.IsShowHelpHeroEffectFinish)
    return;
  const bool isFirst = !pending_;
  if (isFirst) pending_ = {place, CurSelectDropUnitGUID};
  if (battleState().IsInBattle)
    dropPending();
  else if (isFirst)
    BattleManager::Instance().StartBattle();
}

// Deploys the unit that the player has placed. In tutorials, or if the settings say so, deploys the whole lineup
// instead. Soldiers that a stage lends are always deployed one by one.
void BattleScene::dropPending() {
  if (!pending_) return;
  const PendingUnit drop = *std::exchange(pending_, std::nullopt);
  const bool comesAlone = sceneParam->BattleStyle == BattleStyle::MercenaryBattle ||
                          (!isGuideBattle && !GameData::ClientData::Instance().AutoBattleSettings());
  if (comesAlone) return dropUnit(drop.place, drop.unitId);
  RunTimer::Instance().start(dropAll(drop.place), &BattleManager::Instance().scope);
}

Routine BattleScene::dropAll(vec3 place) {
  constexpr float kPause = 0.3f;
  for (size_t i = 0; std::cmp_less(i, sceneParam->MaxHeroNumber) && i < attacker().BattleHeroDatas.size(); ++i) {
    if (i > 0) co_await seconds(kPause);
    if (battleState().isBattleOver) co_return;
    dropUnit(place, std::to_string(attacker().BattleHeroDatas[i].HeroData->GUID));
  }
}

void BattleScene::dropUnit(vec3 place, const std::string& unitId) {
  BattleManager& manager = BattleManager::Instance();
  if (sceneParam->BattleStyle == BattleStyle::MercenaryBattle) {
    if (const Ref<Fighter> soldier = manager.AddSoldier(unitId, place, BaseObject::Camp::Self))
      KvEventManager::Inst().CallEvent("BattleScene.DropUnit", {0, Ref<Unit>(soldier)});
    return;
  }
  BattleAttackerHeroItem* const hero = attacker().GetHeroByGUID(std::strtoll(unitId.c_str(), nullptr, 10));
  if (hero && !hero->IsBattleing()) dropHero(place, *hero);
  isCheckNotFullTip_ |= attacker().GetBattleHeroNumber() == 1;
}

void BattleScene::dropHero(vec3 place, BattleAttackerHeroItem& hero) {
  const std::string& listID = hero.HeroData->ListID;
  const Ref<Fighter> unit = BattleManager::Instance().AddHeroPlayer(place, hero.HeroData);
  if (!unit) return;
  hero.IsBattleing(true);
  if (hero.IsRelive) unit->SetProperty("HP", unit->MaxHP() * BattleManager::Instance().reviveShare);
  KvEventManager::Inst().CallEvent("BattleScene.DropUnit", {hero.HeroData->GUID, Ref<Unit>(unit)});
  EventHelper::Do(OnDropUnit, listID, unit);
  if (const SoundTableItem* const sound = TableHelper::GetSoundByCodeName(listID)) {
    SoundManager::Instance().PlayVoice(std::string(sound->DeployVoice));
    SoundManager::Instance().PlaySound(AssetType::Sound, std::string(sound->DeploySound));
  }
}

// From the first hero on, reminds the player to deploy the other heroes.
void BattleScene::watchNotFullTip() {
  if (!isCheckNotFullTip_) return;
  const int32_t heroes = attacker().GetBattleHeroNumber();
  const bool canDeployMore = heroes < sceneParam->MaxHeroNumber && heroes < std::ssize(attacker().BattleHeroDatas) &&
                             !battleState().isBattleOver;
  if (std::exchange(isNotFullTipShown_, canDeployMore) == canDeployMore) return;
  if (!canDeployMore) return battleScreen().CloseTips();
  battleScreen().ShowTips({.text = LanguageManager::GetLanguageText("Panel_BattleTip_NotFull"),
      .type = BattleTip::Type::Qizi,
      .stays = true});
}

// --- The area for heroes outside the city.

void BattleScene::ShowOutCityPutHeroArea() {
  struct HeroDeploymentArea {
    std::vector<std::string_view> maps;
    vec3 position;
    std::optional<vec3> scale;  // none: the scale of the template
  };
  constexpr vec3 kInArena{4.5f, 0, 9};
  static const HeroDeploymentArea kHeroAreas[] = {
      {{"Map3", "Map4", "Map5", "Map6", "Map8", "Map11", "Map14"}, {40.5f, 0, -9.5f}, vec3(0.8f, 1, 1)},
      {{"Map2"}, {42, 0, -7.5f}, {}},
      {{"Map7", "Map9", "Map12", "Map15", "Map20", "Map21", "Map22", "Map23", "Map25"}, {45.5f, 0, -4.1f},
          vec3(1, 1, 1.2f)},
      {{"Map10", "Map13", "Map16", "Map24"}, {48, 0, 1.35f}, vec3(1, 1, 1.42f)},
      {{}, {50, 0, -1}, {}},
  };
  const bool isArena = SceneType() == KvLib::GameSceneType::Arena;
  const auto look = AssetItemManager_ScenePrefab::Instance().GetAssetItem(isArena ? "ArenaPutArea" : kPlace);
  if (!look) return;
  OutCityPutAreaG_ = WEFTHelper::AddChild(ground().outCenterTran, look, false);
  OutCityPutAreaG_->name = kPlace;
  Transform& transform = OutCityPutAreaG_->transform;
  if (isArena) return transform.setLocalPosition({kInArena.x, transform.localPosition().y, kInArena.z});
  const HeroDeploymentArea& place = *std::ranges::find_if(kHeroAreas, [this](const HeroDeploymentArea& each) {
    return each.maps.empty() || std::ranges::count(each.maps, sceneParam->MapName) > 0;
  });
  transform.setLocalPosition(place.position);
  if (place.scale) transform.setLocalScale(*place.scale);
  OutCityPutAreaG_->setActive(true);
}

void BattleScene::OpenOutCityPutHeroArea(bool isOpen) {
  if (!OutCityPutAreaG_) return;
  if (!isOpen && OutCityPutAreaG_->activeInTree()) return CityWallCompleteScript::OutCityDisapperRect();
  for (const Ref<BuildingChangeColor>& mark : OutCityPutAreaG_->componentsBelow<BuildingChangeColor>(Search::All)) {
    mark->ResetAlpha();
    mark->object().setActive(isOpen);
  }
  OutCityPutAreaG_->setActive(isOpen);
}

// Returns whether the place is beyond the edge of the field, or on a blocked cell of the city. Units and bullets that a
// skill moves in a straight line stop there.
bool BattleScene::IsOutSide(vec3 place) const {
  if (CurrentScene::CurBattleStage() == BattleStage::OutCastle) return !GridQueries::IsInCenterOutSideMap(place);
  if (!GridQueries::IsInCenterMap(place)) return true;
  const GridInfo* const cell = GridQueries::WorldCoordinateToGridInfo({place.x, place.z});
  return cell && cell->gridType == PassGridType::NOTPASS;
}

}  // namespace Ostra
