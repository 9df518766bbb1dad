#include "match/Stages.h"

#include <charconv>

#include "buildings/MapRawData.h"
#include "core/FormatText.h"
#include "core/GameConfigManager.h"
#include "heroes/BattleSkillData.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/SoldierModel.h"
#include "match/GameBattleHelper.h"
#include "rules/Stages.h"
#include "rules/UpgradeTerms.h"
#include "tables/EnemyHeroTableItem.h"
#include "tables/ExamineTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Globals.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/Texts.h"
#include "tables/globalsTableItem.h"
#include "tables/hero_levelsTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra::Stages {

namespace {

constexpr int32_t kShortLook = 3;  // seconds to view a stage before the fight; most stages allow more

template <class Row>
const Row& found(const Row* row, const std::string& id) {
  if (!row) throw Error("There is no stage '{}' in the table {}", id, Row::TableName);
  return *row;
}

using rules::Price;

// Returns the price of a stage. `req`: id in the table req. That table allows several prices, but a stage has only one.
Price priceOf(std::string_view req) {
  const reqTableItem* const row = ExcelData::GetreqTableItem(req);
  return row ? Price{row->GetResCatalogByIndex(0), row->GetResTypeByIndex(0), row->GetResNumByIndex(0)} : Price();
}

// The defender, the time limit and the price of a stage.
struct DefenderOptions {
  std::string_view name, file;  // name: id of a text; file: the stage's file
  int32_t level = 0, time = 0;
  Price price{.type = "Pnt_AP"};
};
void setDefender(BattleSceneParam& param, const std::string& id, const DefenderOptions& by) {
  param.Defender = std::make_shared<GameBattle::BattleDefenderItem>();
  param.MapGridInfoName =
      param.Defender->FromPVEData(id, by.level, textOf(by.name), std::string(by.file), by.price.type, by.price.num);
  param.MapName = param.Defender->MapName;
  param.MaxBattleTime = by.time;
}

void setDefender(BattleSceneParam& param, const StageTableItem& row) {
  setDefender(param, row.ListID.str(),
      {.name = row.NameTextID,
          .file = row.StageFile,
          .level = row.Level,
          .time = row.Time,
          .price = priceOf(row.CostReq)});
}

void setAttacker(BattleSceneParam& param, BattleLineupType lineup = BattleLineupType::Attack) {
  param.Attacker = GameBattleHelper::GetPlayerBattleUnitModel(lineup);
}

// Sets the kind of the battle and the conditions for its stars. In a battle between heroes, the stars depend on the
// time, in other battles on the destroyed buildings.
void setStarRules(BattleSceneParam& param, int32_t levelType, float threeStars, float twoStars) {
  param.BattleSort = levelType == 0 ? BattleSort::HeroBattle : BattleSort::AttackCity;
  if (levelType != 0) return;
  param.Win3StarTimeRate = threeStars;
  param.Win2StarTimeRate = twoStars;
}
template <class Row>
void setStarRules(BattleSceneParam& param, const Row& row) {
  setStarRules(param, row.LevelType, row.Win3StarTimeRate, row.Win2StarTimeRate);
}

// Sets the time of day and the variant of the map. If the variant belongs to another map, it is ignored.
void setLightingAndVariant(BattleSceneParam& param, const std::string& mission) {
  const auto& globals = ExcelData::GetglobalsDic();
  if (const globalsTableItem* const hour = globals.find("HOUR_" + mission))
    param.Hour = static_cast<float>(hour->DoubleValue);
  if (const globalsTableItem* const land = globals.find("LAND_" + mission);
      land && land->TextValue.view().starts_with(param.MapName))
    param.Land = land->TextValue.str();
}

void setConversations(BattleSceneParam& param, const StageTableItem& row) {
  param.BeforeBattleStartDialogGroupID = row.StageBeginDialogID;
  param.AfterBattleEndDialogStar = row.PassStart;
  param.AfterBattleEndDialogGroupID = row.StageEndDialogID;
}

int32_t wholeNumber(std::string_view text) {
  int32_t number = 0;
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (fault != std::errc() || end != text.data() + text.size()) throw Error("'{}' isn't a number", text);
  return number;
}

// Reads the groups of soldiers that help the defender. Each column contains a list. The first entries of all lists
// define the first group, and so on. Incomplete groups are logged and left out.
std::vector<GameBattle::HelpUnit> reinforcementsOf(const PVE_LEVELTableItem& row) {
  std::vector<GameBattle::HelpUnit> groups;
  if (row.HelpUnitID.empty()) return groups;
  const std::vector<std::string> units = splitText(row.HelpUnitID, ','), numbers = splitText(row.HelpUnitNum, ','),
                                 places = splitText(row.HelpUnitPos, ','), times = splitText(row.HelpUnitTime, ',');
  const auto take = [&](size_t i) {
    if (!ExcelData::GetunitDic().find(units[i])) throw Error("the table unit has no row '{}'", units[i]);
    groups.push_back({units[i], wholeNumber(numbers.at(i)), wholeNumber(places.at(i)),
        static_cast<float>(wholeNumber(times.at(i)))});
  };
  for (size_t i = 0; i < units.size(); ++i) try {
      take(i);
    } catch (const std::exception& fault) {
      Log::error("Ignores group {} of the enemy's reinforcements in the stage '{}': {}", i + 1, row.ListID.view(),
          fault.what());
    }
  return groups;
}

// Creates a hero that the stage lends to the player, with the hero's soldiers.
std::shared_ptr<HeroData> createLentHero(const EnemyHeroTableItem& row, int32_t place) {
  constexpr int64_t kFirstId = 1000;
  const auto hero = HeroDataHelper::NewHeroData(kFirstId + place, std::string(row.Hero_ID), row.Hero_Lv);
  if (!row.BattleUnit_ID.empty()) hero->SetSoldier(std::make_shared<SoldierModel>(row.BattleUnit_ID), 0);
  return hero;
}

// Adds the heroes that the stage lends to the player, and raises the maximum number of heroes. Calls `mark` for each of
// the lent heroes.
template <class Row, class Mark>
void addHelpers(BattleSceneParam& param, const Row& row, const Mark& mark) {
  for (int32_t place = 0; place < Row::HelpHero_Count(); ++place) {
    const TableText& id = row.GetHelpHero_ByIndex(place);
    const EnemyHeroTableItem* const help = id.empty() ? nullptr : ExcelData::GetEnemyHeroTableItem(id);
    if (!help) continue;
    const auto hero = createLentHero(*help, place);
    mark(*hero);
    param.Attacker->AddBattleHero(0, hero);
    ++param.MaxHeroNumber;
  }
}

void onlyTactics(BattleSceneParam& param, const QuestStageTableItem& row) {
  param.MaxHeroNumber = 0;
  param.MaxSearchTime = kShortLook;
  param.Attacker->BattleSkillDatas.clear();
  for (int32_t i = 0; i < row.Spell_Count(); ++i)
    if (const std::string spell(row.GetSpell_ByIndex(i)); !spell.empty())
      param.Attacker->AddBattleSkill(std::make_shared<BattleSkillData>(spell, true));
}

void lendSoldiers(BattleSceneParam& param, const QuestStageTableItem& row) {
  for (int32_t i = 0; i < row.UnitID_Count(); ++i)
    if (const std::string unit(row.GetUnitID_ByIndex(i)); !unit.empty())
      param.Attacker->BattleSolderDatas.push_back(
          std::make_shared<GameBattle::BattleAttackerSoldierItem>(unit, row.GetUnitNum_ByIndex(i)));
}

// Distributes the resources of the row evenly over the buildings of each kind. The columns for food have swapped
// meanings: MineElixirNum is for the stores, VaultElixirNum for the farms.
void fillStores(GameBattle::BattleDefenderItem& defender, const PlunderStageTableItem& row) {
  const struct {
    std::string_view building;
    int32_t BuildingData::* store;
    int32_t amount;
  } kStores[] = {
      {"GoldVault", &BuildingData::stored_glod, row.VaultGoldNum},
      {"GoldMine", &BuildingData::stored_glod, row.MineGoldNum},
      {"OilTank", &BuildingData::stored_food, row.MineElixirNum},
      {"OilWell", &BuildingData::stored_food, row.VaultElixirNum},
  };
  for (const auto& [building, store, amount] : kStores) {
    const auto all = defender.PlayerMapRawData->GetBuildingDatasByBuildCodeName(building);
    for (const auto& each : all) (*each).*store = amount / static_cast<int32_t>(all.size());
  }
  defender.refreshPlunderResource();
}

// Returns the player's lineup. A build for app reviewers can have its own lineup.
BattleLineupType examinedLineup() {
  using Edition = GameConfigManager::MajiaType;
  if (!*GameConfigManager::IsReviewStatus || *GameConfigManager::majiaType == Edition::None)
    return BattleLineupType::Attack;
  if (*GameConfigManager::majiaType == Edition::Majia_01) return BattleLineupType::MajiaLine;
  Log::error("未处理的马甲包类型");
  return BattleLineupType::Attack;
}

}  // namespace

int32_t levelOf(std::string_view map) {
  const std::string_view digits = map.substr(map.rfind('_') + 1);
  int32_t level = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), level);
  return level;
}

// New players have fewer heroes than their official rank allows.
TypicalLineup lineupAgainst(int32_t level) {
  if (level < Globals::number("LINEUP_2")) return {};
  if (level < Globals::number("LINEUP_3")) return {2, level};
  const hero_levelsTableItem* const row = ExcelData::Gethero_levelsDic().find(std::to_string(level));
  TypicalLineup lineup{0, level};
  for (const Feat_levelTableItem& rank : ExcelData::GetFeat_levelDic())
    if (!row || rank.Condition_CityLevel <= row->CityLevel) lineup.heroes = std::max(lineup.heroes, rank.AttackHeroNum);
  return lineup;
}

std::map<std::string, bool> files() {
  std::map<std::string, bool> files;
  const auto add = [&](const auto& table, auto file, auto levelType) {
    for (const auto& row : table) files[std::string(row.*file)] |= row.*levelType != 0;
  };
  add(ExcelData::GetStageDic(), &StageTableItem::StageFile, &StageTableItem::LevelType);
  add(ExcelData::GetQuestStageDic(), &QuestStageTableItem::StageFile, &QuestStageTableItem::LevelType);
  add(ExcelData::GetStageEventDic(), &StageEventTableItem::StageFile, &StageEventTableItem::LevelType);
  add(ExcelData::GetPVE_Challenge_MissionDic(), &PVE_Challenge_MissionTableItem::StageFile,
      &PVE_Challenge_MissionTableItem::LevelType);
  add(ExcelData::GetExamineDic(), &ExamineTableItem::StageFile, &ExamineTableItem::LevelType);
  add(ExcelData::GetPVE_LEVELDic(), &PVE_LEVELTableItem::level_file, &PVE_LEVELTableItem::level_type);
  // Stages of the table PlunderStage are won like raids.
  for (const PlunderStageTableItem& row : ExcelData::GetPlunderStageDic()) files[std::string(row.StageFile)] = true;
  return files;
}

void level(BattleSceneParam& param, const std::string& id) {
  const PVE_LEVELTableItem& row = found(ExcelData::GetPVE_LEVELTableItem(id), id);
  setAttacker(param);
  setDefender(param, id,
      {.name = row.NameTextID,
          .file = row.level_file,
          .level = row.level,
          .time = row.time,
          .price = {.type = "Pnt_AP", .num = row.consume}});
  setLightingAndVariant(param, id);
  param.Defender->helpUnitList = reinforcementsOf(row);
  param.MaxHeroNumber = rules::mostHeroes(row);
  setStarRules(param, row.level_type, row.win_3_star_time_rate, row.win_2_star_time_rate);
}

void plunder(BattleSceneParam& param, const std::string& id) {
  const PlunderStageTableItem& row = found(ExcelData::GetPlunderStageTableItem(id), id);
  Price price = priceOf(row.CostReq);
  const tokenTableItem* const token = ExcelData::GettokenTableItem(price.type);
  price.type = token ? std::string(token->TokenIcon) : "";
  setAttacker(param);
  setDefender(
      param, id, {.name = row.NameTextID, .file = row.StageFile, .level = row.Level, .time = row.time, .price = price});
  param.MaxHeroNumber = rules::mostHeroes(row);
  param.Defender->PlayerData.honor = {.fail = 0, .win = row.HonorStar3};
  fillStores(*param.Defender, row);
}

void quest(BattleSceneParam& param, const std::string& id) {
  const QuestStageTableItem& row = found(ExcelData::GetQuestStageTableItem(id), id);
  setAttacker(param);
  setDefender(
      param, id, {.name = row.NameTextID, .file = row.StageFile, .time = row.Time, .price = priceOf(row.CostReq)});
  setStarRules(param, row);
  param.MaxHeroNumber = rules::mostHeroes(row);
  param.StrategyPoint = row.StrategyPoint;
  param.BattleStyle = static_cast<BattleStyle>(row.BattleType);
  switch (param.BattleStyle) {
    case BattleStyle::HelpBattle:
      return addHelpers(param, row, [](HeroData& hero) {
        hero.IsHelpBattle = true;
        hero.IsGuideUse = hero.AddditionSoldier[0] != nullptr;
      });
    case BattleStyle::SpellBattle: return onlyTactics(param, row);
    case BattleStyle::MercenaryBattle: return lendSoldiers(param, row);
    default: return;
  }
}

void story(BattleSceneParam& param, const std::string& id) {
  const StageTableItem& row = found(ExcelData::GetStageTableItem(id), id);
  setAttacker(param);
  setDefender(param, row);
  setStarRules(param, row);
  param.MaxHeroNumber = rules::mostHeroes(row);
  setConversations(param, row);
  param.BattleStyle = static_cast<BattleStyle>(row.BattleType);
  param.IsGuide = row.IsGuide == 1;
  setLightingAndVariant(param, row.Mission.str());
  if (param.BattleStyle == BattleStyle::HelpBattle)
    addHelpers(param, row, [&](HeroData& hero) { (param.IsGuide ? hero.IsGuideUse : hero.IsHelpBattle) = true; });
}

void event(BattleSceneParam& param, const std::string& id) {
  const StageEventTableItem& row = found(ExcelData::GetStageEventTableItem(id), id);
  setAttacker(param);
  setDefender(param, id, {.name = row.NameTextID, .file = row.StageFile, .level = row.Level, .time = row.Time});
  setLightingAndVariant(param, id);
  setStarRules(param, row);
  param.MaxHeroNumber = rules::mostHeroes(row);
}

void challenge(BattleSceneParam& param, const std::string& id) {
  const PVE_Challenge_MissionTableItem& row = found(ExcelData::GetPVE_Challenge_MissionTableItem(id), id);
  setAttacker(param);
  setDefender(param, id, {.name = row.HeroName, .file = row.StageFile, .time = row.Time});
  setLightingAndVariant(param, "Tower");
  setStarRules(param, row);
  param.MaxHeroNumber = rules::mostHeroes(row);
}

void examine(BattleSceneParam& param, const std::string& id) {
  const ExamineTableItem& row = found(ExcelData::GetExamineTableItem(id), id);
  setAttacker(param, examinedLineup());
  setDefender(param, id, {.name = row.NameTextID, .file = row.StageFile, .time = row.Time});
  setStarRules(param, row);
  param.AfterBattleEndDialogStar = row.PassStart;
}

void guide(BattleSceneParam& param, const std::string& id, const std::vector<std::shared_ptr<HeroData>>& heroes) {
  const StageTableItem& row = found(ExcelData::GetStageTableItem(id), id);
  param.Attacker = std::make_shared<GameBattle::BattleAttackerItem>();
  for (const auto& hero : heroes) param.Attacker->AddBattleHero(0, hero);
  setDefender(param, row);
  setLightingAndVariant(param, row.Mission.str());
  param.MaxSearchTime = kShortLook;
  setStarRules(param, row);
  setConversations(param, row);
  setLightingAndVariant(param, id);
}

}  // namespace Ostra::Stages
