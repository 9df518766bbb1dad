#include "match/GameBattleHelper.h"

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/LineupHelper.h"
#include "heroes/PerformingData.h"
#include "heroes/PlayerBattleSkillData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "match/BattleState.h"
#include "state/CityPropertyValueData.h"
#include "state/GameRules.h"
#include "state/LocalGameData.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/PVP_Limit_BattleTableItem.h"
#include "tables/Texts.h"
#include "tables/townhall_levelsTableItem.h"
#include "tables/vipPrivilegeTableItem.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

using GameBattle::BattleAttackerItem, GameBattle::BattleDefenderItem;

namespace {

constexpr const char *kRaidGrid = "map_grid_01", *kRaidMap = "Map1";

}  // namespace

void GameBattleHelper::fillPvp(BattleSceneParam& param, const Json& match) {
  param.MapGridInfoName = kRaidGrid;
  param.MapName = kRaidMap;
  param.Attacker = std::make_shared<BattleAttackerItem>();
  FillPlayerInfo(*param.Attacker);
  param.Attacker->FillFromJsonList(match, false);
  param.Defender = std::make_shared<BattleDefenderItem>();
  param.Defender->FromMathData(match);
  const auto* const wait =
      ExcelData::GetvipPrivilegeTableItem(fmt::format("vipBattleWaitTime{}", player().Vip_Level()));
  param.MaxSearchTime = wait ? toInt(wait->ModifyValue) : 0;
  param.MaxBattleTime = Globals::number("LOOT_BATTLE_TIME");
}

namespace {

// Sets up a battle with heroes only, from the two sides that the service has sent. In the list "heros", "index" is the
// position of a hero, counted from 1.
void fillHeroBattle(
    BattleSceneParam& param, bool isEnterBattle, const Json& selfArena, const Json& oppArena, size_t places) {
  constexpr const char *kGrid = "pve_Map2", *kMap = "Map2";
  constexpr int32_t kShortLook = 3;
  constexpr size_t kBeforeCity = 1;
  param.MapGridInfoName = kGrid;
  param.MapName = kMap;
  param.BattleSort = BattleSort::HeroBattle;
  param.MaxSearchTime = kShortLook;
  param.MaxBattleTime = Globals::number("ARENA_BATTLE_TIME");
  param.Win3StarTimeRate = Globals::fraction("ARENA_3_STAR_TIME_RATE");
  param.Win2StarTimeRate = Globals::fraction("ARENA_2_STAR_TIME_RATE");
  param.Attacker = std::make_shared<BattleAttackerItem>();
  param.Defender = std::make_shared<BattleDefenderItem>();
  param.Defender->PlayerMapRawData = MapRawData::EmptyData();
  param.Defender->PlayerData.level = 1;
  if (!isEnterBattle) return;

  param.Attacker->FillFromJsonList(selfArena, true);
  const JsonObject& opponent = oppArena.as_object();
  auto& standing = param.Defender->PlayerMapRawData->GridRawDatas.at(kBeforeCity).Items;
  standing.resize(places);
  for (const Json& hero : opponent.at("heros").as_array()) {
    const auto place = static_cast<size_t>(jsonInteger<int32_t>(hero.as_object().at("index")) - 1);
    if (place < places) standing[place] = MapRawData::ItemRawData(HeroDataHelper::FillFromBattleJson(hero));
  }
  const Json* const id = opponent.if_contains("userId");
  param.Defender->PlayerData = {.userId = id ? jsonInteger<int64_t>(*id) : 0,
      .name = jsonText(opponent.at("cityName")),
      .level = jsonInteger<int32_t>(opponent.at("cityLevel")),
      .bugleLevel = jsonInteger<int32_t>(opponent.at("bugleLevel")),
      .arenaRank = jsonInteger<int32_t>(opponent.at("index"))};
}

}  // namespace

void GameBattleHelper::fillArena(
    BattleSceneParam& param, bool isEnterBattle, const Json& selfArena, const Json& oppArena) {
  constexpr size_t kPlaces = 8;
  fillHeroBattle(param, isEnterBattle, selfArena, oppArena, kPlaces);
  param.Attacker->MaxArenaRank = GameData::CityPropertyValueData::Instance().GetIntValue("ArenaRank");
}

void GameBattleHelper::fillPerforming(
    BattleSceneParam& param, bool isEnterBattle, const Json& selfArena, const Json& oppArena) {
  constexpr size_t kPlaces = 6;
  fillHeroBattle(param, isEnterBattle, selfArena, oppArena, kPlaces);
  auto& drill = GameData::PerformingData::Instance();
  if (const PVP_Limit_BattleTableItem* const season = drill.CurTable()) param.MaxHeroNumber = season->HeroNum;
  if (isEnterBattle) drill.StreakCount = jsonInteger<int32_t>(selfArena.as_object().at("winTimes"));
}

std::shared_ptr<BattleSceneParam> GameBattleHelper::FillBattleData_Report(const Json& attacker, const Json& city) {
  const JsonObject& fields = attacker.as_object();
  const auto text = [&](const char* name) {
    const Json* const value = fields.if_contains(name);
    return value ? jsonText(*value) : std::string();
  };
  auto param = std::make_shared<BattleSceneParam>();
  param->BattleMode = BattleModeType::Record;
  param->MapGridInfoName = kRaidGrid;
  param->MapName = kRaidMap;
  param->MaxBattleTime = Globals::number("LOOT_BATTLE_TIME");
  param->Attacker = std::make_shared<BattleAttackerItem>();
  param->Attacker->name = text("name");
  param->Attacker->legion = text("clanName");
  param->Attacker->Head = text("head");
  param->Attacker->Title = text("title");
  param->Attacker->ActivityTitle = text("activityTitle");
  param->Attacker->level = jsonInteger<int32_t>(fields.at("level"));
  param->Attacker->honor = jsonInteger<int32_t>(fields.at("honor"));
  param->Attacker->FillFromJsonList(attacker, false);
  param->Defender = std::make_shared<BattleDefenderItem>();
  // A report with the key "buffs" has the keys of an answer to a search for an opponent, except for the city.
  if (fields.contains("buffs")) {
    JsonObject match = fields;
    match["oppCity"] = city;
    param->Defender->FromMathData(match);
  } else {
    param->Defender->FromRecordData(
        city, city.as_object().at("instances"), fields.at("oppHeros"), fields.at("oppGateHeros"));
  }
  return param;
}

std::shared_ptr<BattleAttackerItem> GameBattleHelper::GetPlayerBattleUnitModel(BattleLineupType lineup) {
  const auto heroes = LineupHelper::GetHeroDataList(lineup);
  for (const auto& hero : heroes) hero->CalculationBattleData(lineup);
  const auto& lineups = GameData::LineupData::Instance();
  std::vector<std::shared_ptr<BattleSkillData>> tactics;
  if (const auto spells = lineups.GetSpells(lineup))
    for (const std::string& spell : *spells)
      if (const auto tactic = PlayerBattleSkillData::Instance().GetDataByKey(spell)) tactics.push_back(tactic);
  auto attacker = std::make_shared<BattleAttackerItem>();
  FillPlayerInfo(*attacker);
  if (const auto places = lineups.GetLineupHeroList(lineup)) attacker->FillFromData(*places, heroes, tactics);
  return attacker;
}

void GameBattleHelper::FillPlayerInfo(BattleAttackerItem& attacker) {
  attacker.name = player().name();
  attacker.Title = player().Title();
  attacker.ActivityTitle = player().ActivityTitle();
  attacker.Head = player().Head();
  attacker.level = player().level();
  attacker.honor = player().Honor();
  attacker.legion = player().legion;
  attacker.bugleLevel = HotScriptClassMapping::HotScript_GameModule_UserHaojiao_Data_UserHaojiaoData_get_Star();
}

int32_t GameBattleHelper::NextSearchCost() {
  const townhall_levelsTableItem* const hall = GameUtility::townHallRow();
  const auto consume = UserBuff::UserBuffManager::Instance().GetBuffItem(UserBuff::BuffAction::LootConsume);
  return consume.applyWhole(hall ? static_cast<float>(hall->AttackCost) : 0.0f);
}

bool GameBattleHelper::IsReSearchEnemy() {
  if (player().gold() >= NextSearchCost()) return true;
  screens().DriftAlertName("UI_PVP_Search_NoGold");
  return false;
}

std::string GameBattleHelper::GetBuildBombEffect(int32_t gridW, int32_t gridH) {
  const int32_t size = std::max(gridW, gridH);
  return fmt::format("BuildRuin/feixu_{}_donghua", size == 1 || size == 2 ? size : 3);
}

namespace {

struct CurrencyDescription {
  const char *icon, *shortage;
  int32_t (*held)();
};
constexpr CurrencyDescription kConsumed[] = {
    {"icon_Pnt_AP", "APNotEngouth", [] { return player().ap(); }},
    {"icon_Gold", "GoldNotEngouth", [] { return player().gold(); }},
    {"icon_Elixir", "ElixirNotEngouth", [] { return player().food(); }},
};
const CurrencyDescription* consumed(int32_t type) {
  return type >= 0 && type < std::ssize(kConsumed) ? &kConsumed[type] : nullptr;
}

}  // namespace

std::string GameBattleHelper::GetIconName(int32_t consumeType) {
  const CurrencyDescription* const kind = consumed(consumeType);
  return kind ? kind->icon : "";
}

bool GameBattleHelper::IsResEnough(int32_t consumeType, int32_t consumeNum, std::string& shortage) {
  const CurrencyDescription* const kind = consumed(consumeType);
  shortage = kind ? textOf(kind->shortage) : "";
  return !kind || kind->held() >= consumeNum;
}

bool GameBattleHelper::GetHeroBattleAutoSkill(int64_t heroGuid) {
  const auto& kept = GameData::AutoSkillData::Instance();
  // The settings for automatic casting are loaded at the login. The first battle of a new player comes before that.
  if (!kept.IsInit()) return false;
  switch (kept.GetBattleAllAutoSkill()) {
    case BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_ALL: return true;
    case BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_SET: return kept.GetBattleAutoSkill(heroGuid);
    default: return false;
  }
}

bool GameBattleHelper::IsOwnDefence() {
  return battleState().isReplay &&
         GameBattle::BattleData::Instance().Defender->PlayerData.userId == player().UserLongId();
}

const MemberTable<GameBattleHelper> kGameBattleHelper = {
    Members<&GameBattleHelper::GetIconName, &GameBattleHelper::IsReSearchEnemy>{},
    {"IsResEnough",  // also returns the text that tells the player that the resources aren't enough
        +[](int32_t consumeType, int32_t consumeNum) {
          std::string shortage;
          const bool isEnough = GameBattleHelper::IsResEnough(consumeType, consumeNum, shortage);
          return std::pair(isEnough, shortage);
        }},
};

}  // namespace Ostra
