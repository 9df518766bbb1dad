#include "heroes/HeroDataHelper.h"

#include <algorithm>
#include <charconv>

#include "core/EventHelper.h"
#include "heroes/LineupData.h"
#include "heroes/SoldierModel.h"
#include "rules/Dismissal.h"
#include "rules/HeroStats.h"
#include "state/EquipmentModel.h"
#include "state/ItemHelpers.h"
#include "state/LocalGameData.h"
#include "tables/EnemyHeroTableItem.h"
#include "tables/ExcelData.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "world/Log.h"

namespace Ostra {

namespace {

using Hero = HeroDataHelper::Hero;

constexpr int32_t kNoPreference = 1023;  // bit mask: all kinds of targets are preferred equally

GameData::NewStatusData& badges() { return GameData::NewStatusData::Instance(); }

Hero makeHero(HeroFromType from, const heroTableItem* row, int32_t level) {
  const auto hero = std::make_shared<HeroData>();
  hero->From = from;
  hero->heroTableItem = row;
  hero->Level = level;
  return hero;
}

void setStar(HeroData& hero, int32_t star) {
  hero.Star = star;
  if (hero.heroTableItem)
    hero.tab_advance = TableHelper::GetHeroAdvanceByQualityAndStar(hero.heroTableItem->Quality, star);
}

void copyRow(HeroData& hero, const heroTableItem& row) {
  hero.ListID = row.ListID;
  hero.UnitType = row.UnitType;
  hero.EnemyInnerAlertDistance = static_cast<float>(row.EnemyInnerAlertDistance);
  hero.SearchInterval = row.SearchInterval;
  hero.ModelRadius = row.ModelRadius;
  hero.NormalSkills = row.NormalSkills;
  hero.ActiveSkills = row.ActiveSkills;
  hero.ExtraSkills = row.ExtraSkills;
  hero.PassiveSkills = row.PassiveSkills;
  hero.PassiveSkillsReplace = row.PassiveSkillsReplace == 1;
  hero.Healing = row.Healing;
  hero.JumpDown = row.JumpDown;
  hero.NameTextID = row.NameTextID;
  hero.Quality = row.Quality;
  hero.HeroCareer = row.HeroCareer;
  hero.HeroType = row.HeroType;
  hero.Icon = row.Icon;
  hero.Forces = row.Forces;
  hero.Model = row.Model;
  hero.MyInnerType = row.MyInnerType;
  hero.EnemyOutsiderType = row.EnemyOutsiderType;
  hero.MyOutsiderType = row.MyOutsiderType;
  hero.EnemyInnerType = row.EnemyInnerType;
  hero.Distance_Revise = row.Distance_Revise;
  hero.LikeType = row.LikeType;
  hero.Like1 = row.Like1 ? row.Like1 : kNoPreference;
  hero.Like2 = row.Like2 ? row.Like2 : kNoPreference;
  hero.Like3 = row.Like3 ? row.Like3 : kNoPreference;
}

void fillMasteries(HeroData& hero, const heroTableItem& row, int32_t level) {
  for (int32_t i = 0; i < std::min(row.MasteryNum, row.MasteryIDCount()); ++i)
    hero.masteryMap.insert(row.GetMasteryIDByIndex(i), {level});
}

// Returns how many entries of the list fit into the hero's slots. Logs an error if there are more.
size_t fitting(const HeroData& hero, const JsonArray& list, const char* what) {
  if (list.size() > HeroData::kSlots)
    Log::error(
        "The hero {} has {} {}. Only the first {} are used.", hero.ToString(), list.size(), what, HeroData::kSlots);
  return std::min(list.size(), HeroData::kSlots);
}

float jsonFloat(const Json& json, std::string_view key) {
  const std::string text = jsonText(json);
  float number = 0;
  const auto parsed = std::from_chars(text.data(), text.data() + text.size(), number);
  if (parsed.ec != std::errc() || parsed.ptr != text.data() + text.size())
    throw Error("\"{}\" of a hero isn't a number: '{}'", key, text);
  return number;
}

void readBattleStats(BattleUnitModel& model, const Json& json) {
  static const StatColumns<BattleUnitModel> fields;
  for (size_t stat = 0; stat < kHeroStats; ++stat) {
    const std::string_view name = kHeroStatNames[stat];
    const std::string key = battleKey(name);
    const Json& value = json.at(key);
    if ((key == "maxHp" || key == "meetAgainst") && !value.is_number()) throw Error("'{}' isn't a number", key);
    const bool isWhole = name == PropertyType::MoraleAddition || name == PropertyType::StrategyBonus;
    fields.at(model, stat) = isWhole ? static_cast<float>(jsonInteger<int32_t>(value)) : jsonFloat(value, key);
  }
  model.HP = model.MaxHP;
}

}  // namespace

void HeroDataHelper::initTableData(HeroData& hero, const heroTableItem& row, const hero_advanceTableItem* advance) {
  copyRow(hero, row);
  hero.tab_advance = advance;
  hero.UpdateSkillLevels();
}

Hero HeroDataHelper::NewHeroData(int64_t guid, const std::string& heroListID, int32_t level) {
  const heroTableItem* const row = TableHelper::GetHeroInfoByStrId(heroListID);
  const Hero hero = makeHero(HeroFromType::My, row, level);
  hero->GUID = guid;
  if (!row) return hero;
  setStar(*hero, 0);
  initTableData(*hero, *row, hero->tab_advance);
  for (const char* const slot : {"1", "2", "3", "4", "5"}) hero->fosterSlot[slot] = false;
  fillMasteries(*hero, *row, 0);
  hero->ExperienceRebirth();  // adds an entry for each stat that potential can raise
  hero->initPlayerBattleUnitModelItem();
  return hero;
}

Hero HeroDataHelper::NewHeroData(const XqProtocol::S2C_HeroData& record,
    const std::vector<std::shared_ptr<SoldierModel>>& soldiers,
    const std::vector<std::shared_ptr<EquipmentModel>>& equipments) {
  const heroTableItem* const row = ExcelData::GetheroDic().find(record.codeName);
  const Hero hero = makeHero(HeroFromType::My, row, row ? record.level : 0);
  if (!row) {
    EventHelper::DoException("不存在的英雄Key{}", record.codeName);
    return hero;
  }
  hero->RefreshPotentialCount = record.refreshPotentialCount;
  hero->attackStatus = record.attackStatus;
  hero->defense1Status = record.defense1Status;
  hero->defense2Status = record.defense2Status;
  hero->arenaStatus = record.arenaStatus;
  hero->potentialMap = record.potentialMap;
  hero->drawnPotential = record.drawnPotential;
  hero->fosterSlot = record.fosterSlot;
  hero->AwakenCount = record.awakenCount;
  hero->tupoCount = record.tupoCount;
  hero->fosterStair = record.fosterStair;
  hero->masteryMap = record.masteryMap;
  hero->masteryExp = record.masteryExp;
  hero->GUID = record.instanceId;
  hero->AddPartyTimes = record.addPartyTimes;
  hero->IsLocked = record.isLock == 1;
  hero->Exp = record.exp;
  hero->LegionStatus = record.legionStatus;
  hero->LegionGrade = record.legionGrade;
  setStar(*hero, record.advanceCount);
  initTableData(*hero, *row, hero->tab_advance);
  for (size_t i = 0; i < std::min(soldiers.size(), HeroData::kSlots); ++i)
    if (soldiers[i]) hero->SetSoldier(soldiers[i], static_cast<int32_t>(i));
  for (size_t i = 0; i < std::min(equipments.size(), HeroData::kSlots); ++i)
    if (equipments[i]) hero->SetEquipment(static_cast<int32_t>(i), equipments[i]);
  hero->initPlayerBattleUnitModelItem();
  return hero;
}

Hero HeroDataHelper::NewHeroData(const std::string& heroListID, int32_t level, int32_t star, int32_t tupoCount) {
  const heroTableItem* const row = TableHelper::GetHeroInfoByStrId(heroListID);
  const Hero hero = makeHero(HeroFromType::Other, row, level);
  hero->ListID = heroListID;
  hero->tupoCount = tupoCount;
  setStar(*hero, star);
  if (row) initTableData(*hero, *row, hero->tab_advance);
  hero->initPlayerBattleUnitModelItem();
  return hero;
}

Hero HeroDataHelper::FillFromBattleJson(const Json& json) {
  const std::string codeName = jsonText(json.at("codeName"));
  const heroTableItem* const row = TableHelper::GetHeroInfoByStrId(codeName);
  const auto limited = [&](const char* key) {  // other players' data isn't trusted, so the values are limited
    constexpr int32_t kMost = 1000;
    return std::clamp(jsonInteger<int32_t>(json.at(key)), 0, kMost);
  };
  const Hero hero = makeHero(HeroFromType::Other, row, limited("level"));
  hero->ListID = hero->codeName = codeName;
  hero->GUID = jsonInteger<int64_t>(json.at("heroId"));
  setStar(*hero, limited("advance"));
  hero->Exp = jsonInteger<int32_t>(json.at("exp"));
  hero->AwakenCount = limited("awakenCount");
  hero->PosX = jsonInteger<int32_t>(json.at("currentPosX"));
  hero->PosY = jsonInteger<int32_t>(json.at("currentPosY"));
  hero->tupoCount = limited("tupoCount");

  hero->InitNoPlayerBattleUnitModelItem();
  readBattleStats(*hero->BattleData(), json);

  if (const Json& units = json.at("callUnits"); !units.is_null()) hero->HeroCallUnitData().InitUnitModel(units);
  if (const Json& units = json.at("supportUnits"); !units.is_null())
    for (size_t i = 0, count = fitting(*hero, units.as_array(), "soldiers"); i < count; ++i) {
      hero->AddditionSoldier[i] = std::make_shared<SoldierModel>();
      hero->AddditionSoldier[i]->InitSoldierModel(units.as_array()[i]);
    }
  if (const Json& pieces = json.at("equipments"); !pieces.is_null())
    for (size_t i = 0, count = fitting(*hero, pieces.as_array(), "pieces of equipment"); i < count; ++i) {
      const Json& piece = pieces.as_array()[i];
      const auto equipment = EquipmentModel::FromTable(jsonText(piece.at("codeName")),
          jsonInteger<int32_t>(piece.at("level")), jsonInteger<int32_t>(piece.at("advanceCount")));
      equipment->InitEquipmentSpecial(piece.at("speciality"));
      hero->SetEquipment(static_cast<int32_t>(i), equipment);
      // The id is set after SetEquipment. That function would otherwise replace the current player's equipment with the
      // same id.
      equipment->GUID = jsonInteger<int64_t>(piece.at("instanceId"));
    }
  if (row) initTableData(*hero, *row, hero->tab_advance);
  return hero;
}

Hero HeroDataHelper::FillFromBattleVO(const HeroSimVO& record) {
  const heroTableItem* const row = TableHelper::GetHeroInfoByStrId(record.codename);
  const Hero hero = makeHero(HeroFromType::Other, row, record.level);
  hero->ListID = hero->codeName = record.codename;
  hero->GUID = record.id;
  hero->tupoCount = record.tupoCount;
  hero->AwakenCount = record.awakenCount;
  setStar(*hero, record.advance);
  hero->InitNoPlayerBattleUnitModelItem();
  if (row) initTableData(*hero, *row, hero->tab_advance);
  return hero;
}

// --- Preset enemies.

namespace {

// Returns a copy of the hero's row with the changes of the preset enemy.
std::shared_ptr<const heroTableItem> rowOf(const EnemyHeroTableItem& enemy) {
  const heroTableItem* const hero = ExcelData::GetheroTableItem(enemy.Hero_ID);
  if (!hero) return nullptr;
  const auto row = std::make_shared<heroTableItem>(*hero);
  const auto overlay = [](TableText& to, const TableText& from) {
    if (!from.empty()) to = from;
  };
  overlay(row->NameTextID, enemy.NameTextID);
  overlay(row->Model, enemy.Model);
  overlay(row->ActiveSkills, enemy.ActiveSkills);
  overlay(row->PassiveSkills, enemy.PassiveSkills);
  overlay(row->ExtraSkills, enemy.ExtraSkills);
  return row;
}

void fillGems(HeroData& hero, const EnemyHeroTableItem& enemy) {
  for (int32_t i = 0; i < enemy.UserPreciousStoneIDCount(); ++i) {
    const int32_t count = enemy.GetUserPreciousStoneNumByIndex(i);
    const TableText& gem = enemy.GetUserPreciousStoneIDByIndex(i);
    if (count > 0 && ExcelData::HasUserPreciousStoneListID(gem))
      hero.enemyHeroPreciousStoneDic[fmt::format_int(i + 1).str()].assign(static_cast<size_t>(count), gem);
  }
  hero.enemyHeroPreciousStoneGongmingListID =
      fmt::format_int(UserEquipmentHelper::GetGemResonanceLevel(hero.enemyHeroPreciousStoneDic)).str();
}

}  // namespace

Hero HeroDataHelper::FillFromTableDataMonster(const std::string& enemyHeroListID) {
  const EnemyHeroTableItem* const enemy = ExcelData::GetEnemyHeroTableItem(enemyHeroListID);
  const std::shared_ptr<const heroTableItem> row = enemy ? rowOf(*enemy) : nullptr;
  const Hero hero = makeHero(HeroFromType::PVE, row.get(), enemy ? enemy->Hero_Lv : 0);
  hero->EnemyHeroListID = enemyHeroListID;
  hero->EnemyHeroTableItem = enemy;
  hero->InitNoPlayerBattleUnitModelItem();
  if (!row) return hero;

  hero->ownRow = row;
  hero->Star = enemy->Hero_StarLv;
  hero->tab_advance = TableHelper::GetHeroAdvanceByQualityAndStar(1, 1);
  copyRow(*hero, *row);
  hero->fosterStair = enemy->FosterStair;
  fillMasteries(*hero, *row, enemy->MasteryLevel);
  hero->AwakenCount = enemy->HeroAwakenLevel;
  hero->tupoCount = enemy->HeroTupoLevel;
  fillGems(*hero, *enemy);
  hero->ActiveSkillsLevel = enemy->ActiveSkillsLv;
  hero->PassiveSkillsLevel = enemy->PassiveSkillsLv;
  hero->NormalSkillsLevel = 1;
  hero->ExtraSkillsLevel = enemy->ExtraSkillsLv;
  if (enemy->ModeSize > 0) hero->ScaleNum = enemy->ModeSize;

  if (!enemy->AssistUnit_ID.empty()) {
    const auto slots = static_cast<int32_t>(HeroData::kSlots);
    if (enemy->AssistUnit_Count > slots)
      Log::error("EnemyHero '{}' has {} soldiers. Only the first {} are used.", enemyHeroListID,
          enemy->AssistUnit_Count, slots);
    std::fill_n(hero->AddditionSoldier.begin(), std::clamp(enemy->AssistUnit_Count, 0, slots),
        std::make_shared<SoldierModel>(enemy->AssistUnit_ID));
  }
  if (!enemy->Equment_ID.empty())
    hero->EquipmentIds[0] = EquipmentModel::FromTable(enemy->Equment_ID, enemy->Equment_Lv, enemy->Equment_StarLv);
  return hero;
}

bool HeroDataHelper::IsNewGet(const HeroData& hero) {
  return badges().IsNew(GameData::NewStatusType::HeroItem, hero.GUID);
}

void HeroDataHelper::IsNewGet(const HeroData& hero, bool value) {
  badges().SetNewStatus(GameData::NewStatusType::HeroItem, hero.GUID, value);
}

bool HeroDataHelper::CheckCanBeUsedHero(const HeroData& hero) {
  const auto isFilled = [](const auto& slot) { return slot != nullptr; };
  const auto& lineups = GameData::LineupData::Instance();
  return rules::canBeDismissed({.level = hero.Level,
      .stars = hero.Star,
      .awakenings = hero.AwakenCount,
      .isLocked = hero.IsLocked,
      .hasSoldiers = std::ranges::any_of(hero.AddditionSoldier, isFilled),
      .hasEquipment = std::ranges::any_of(hero.EquipmentIds, isFilled),
      .isLinedUp =
          std::ranges::any_of(std::array{BattleLineupType::Attack, BattleLineupType::Defend, BattleLineupType::Arena},
              [&](BattleLineupType type) { return lineups.IsInLineup(type, hero.GUID); })});
}

const MemberTable<HeroDataHelper> kHeroDataHelper = Members<taking<int64_t, const std::string&, int32_t>(
                                                                &HeroDataHelper::NewHeroData),
    taking<const XqProtocol::S2C_HeroData&, const std::vector<std::shared_ptr<SoldierModel>>&,
        const std::vector<std::shared_ptr<EquipmentModel>>&>(&HeroDataHelper::NewHeroData),
    taking<const std::string&, int32_t, int32_t, int32_t>(&HeroDataHelper::NewHeroData), &HeroDataHelper::FillFrom,
    &HeroDataHelper::FillFromBattleJson, &HeroDataHelper::FillFromBattleVO, &HeroDataHelper::FillFromTableDataMonster,
    &HeroDataHelper::initTableData, taking<const HeroData&>(&HeroDataHelper::IsNewGet),
    taking<const HeroData&, bool>(&HeroDataHelper::IsNewGet), &HeroDataHelper::CheckCanBeUsedHero>{};

}  // namespace Ostra
