#include <algorithm>

#include "core/EventHelper.h"
#include "heroes/BattleSkillData.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/SoldierModel.h"
#include "match/BattleData.h"

namespace Ostra::GameBattle {

BattleAttackerSoldierItem::BattleAttackerSoldierItem(std::string soldierListID, int32_t maxNum)
    : SoldierListID(std::move(soldierListID)),
      SoldierModel(std::make_shared<Ostra::SoldierModel>(SoldierListID)),
      MaxNum(maxNum),
      remainingNum_(maxNum) {}

void BattleAttackerSoldierItem::RemainingNum(int32_t num) {
  remainingNum_ = num;
  EventHelper::Do(ChangeRemainingNum);
}

// If a hero is in the lineup twice, it is added once.
void BattleAttackerItem::FillFromData(const std::vector<GameData::LineupHero>& lineup,
    std::vector<std::shared_ptr<HeroData>> heroes, const std::vector<std::shared_ptr<BattleSkillData>>& tactics) {
  for (const GameData::LineupHero& place : lineup) {
    const auto hero = std::ranges::find(heroes, place.heroId, [](const auto& each) { return each->GUID; });
    if (hero == heroes.end()) continue;
    AddBattleHero(place.attackIndex, *hero);
    heroes.erase(hero);
  }
  std::ranges::stable_sort(BattleHeroDatas, {}, &BattleAttackerHeroItem::index);
  for (const auto& tactic : tactics) AddBattleSkill(tactic);
}

void BattleAttackerItem::FillFromJsonList(const Json& match, bool checkPosX) {
  const JsonObject& keys = match.as_object();
  bugleLevel = jsonInteger<int32_t>(keys.at("bugleLevel"));
  for (const Json& hero : keys.at("heros").as_array())
    AddBattleHero(jsonInteger<int32_t>(hero.as_object().at("index")), HeroDataHelper::FillFromBattleJson(hero));
  std::ranges::stable_sort(BattleHeroDatas, {}, &BattleAttackerHeroItem::index);
  if (checkPosX) std::ranges::stable_sort(BattleHeroDatas, {}, [](const auto& each) { return each.HeroData->PosX; });
  if (const Json* const spells = keys.if_contains("spells"); spells && spells->is_array())
    for (const Json& spell : spells->as_array()) AddBattleSkill(std::make_shared<BattleSkillData>(spell));
}

void BattleAttackerItem::AddBattleHero(int32_t index, std::shared_ptr<HeroData> hero) {
  BattleHeroDatas.emplace_back(index, std::move(hero));
}

void BattleAttackerItem::AddBattleSkill(std::shared_ptr<BattleSkillData> tactic) {
  const std::string& key = tactic->SpellListID();
  if (BattleSkillDatas.contains(key)) return Log::error("增加战法时相同的Key:{}", key);
  BattleSkillDatas[key] = std::move(tactic);
}

BattleAttackerHeroItem* BattleAttackerItem::GetHeroByGUID(int64_t guid) {
  const auto found = std::ranges::find(BattleHeroDatas, guid, [](const auto& each) { return each.HeroData->GUID; });
  return found == BattleHeroDatas.end() ? nullptr : &*found;
}

std::shared_ptr<BattleAttackerSoldierItem> BattleAttackerItem::GetSoldierByListID(std::string_view listID) const {
  const auto found = std::ranges::find(BattleSolderDatas, listID, &BattleAttackerSoldierItem::SoldierListID);
  return found == BattleSolderDatas.end() ? nullptr : *found;
}

std::shared_ptr<BattleSkillData> BattleAttackerItem::GetBattleSkillByID(const std::string& listID) const {
  const auto* const found = BattleSkillDatas.find(listID);
  return found ? *found : nullptr;
}

void BattleAttackerItem::AddBattleSkillBeUsedCount(const std::string& listID) {
  if (const auto tactic = GetBattleSkillByID(listID)) tactic->AddBeUsedCount();
}

bool BattleAttackerItem::IsHasCanDropSoldier() const {
  return std::ranges::any_of(BattleSolderDatas, [](const auto& kind) { return kind->RemainingNum() > 0; });
}

int32_t BattleAttackerItem::GetBattleHeroNumber() const {
  return static_cast<int32_t>(
      std::ranges::count_if(BattleHeroDatas, [](const auto& each) { return each.IsBattleing(); }));
}

int32_t BattleAttackerItem::GetBattleFoughtNumber() const {
  return static_cast<int32_t>(std::ranges::count(BattleHeroDatas, true, &BattleAttackerHeroItem::Fought));
}

bool BattleAttackerItem::IsEmpty() const {
  return std::ranges::all_of(BattleHeroDatas, [](const auto& each) { return each.IsBattleing() || each.Disable; });
}

void BattleAttackerItem::SortBattleHeroList() {
  std::ranges::stable_sort(BattleHeroDatas, {}, &BattleAttackerHeroItem::index);
  std::ranges::stable_sort(BattleHeroDatas, {}, [](const auto& each) { return each.HeroData->IsGuideUse; });
}

void BattleAttackerItem::DisableAllHero() {
  for (BattleAttackerHeroItem& hero : BattleHeroDatas) hero.Disable = true;
}

void BattleAttackerItem::InitAllHeroBattleState() {
  for (BattleAttackerHeroItem& hero : BattleHeroDatas) {
    hero.IsBattleing(false);
    hero.IsRelive = false;
  }
}

void BattleAttackerItem::Clear() {
  BattleSkillDatas.clear();
  BattleHeroDatas.clear();
}

}  // namespace Ostra::GameBattle
