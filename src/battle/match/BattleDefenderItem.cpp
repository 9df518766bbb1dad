#include <charconv>

#include "assets/AssetItemManagers.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "core/Utility.h"
#include "heroes/BattleUnitModel.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "match/BattleData.h"
#include "match/PVEMap.h"
#include "tables/BuffTableItem.h"
#include "tables/ExcelData.h"
#include "tables/MonsterBuildTableItem.h"

namespace Ostra::GameBattle {

namespace {

constexpr size_t kInCity = 0, kBeforeCity = 1;

// Adds up the effects of buffs. Ids that the table Buff doesn't contain are ignored.
void takeBuffs(const Json& ids, std::vector<std::string>& known, BattleDefenderItem::BuffEffects& effects) {
  for (const Json& each : ids.as_array()) {
    const std::string id = jsonText(each);
    const BuffTableItem* const row = ExcelData::GetBuffDic().find(id);
    if (!row) continue;
    known.push_back(id);
    UserBuff::BuffItem& sum = effects[std::string(row->Action)];
    sum = sum + UserBuff::BuffHelper::ToBuffItem(*row);
  }
}

void readPlayer(const Json& city, DefenderPlayerDataItem& player) {
  ReadContext reading("The defender of a battle");
  player = {};
  TypeConverter<DefenderPlayerDataItem>::read(city, player, reading);
}

// Parses a number, which the service can send as a text.
float fractionOf(const Json& value) {
  const std::string text = jsonText(value);
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc()) throw Error("The answer to a search has \"{}\" instead of a number", text);
  return number;
}

}  // namespace

void BattleDefenderItem::FromMathData(const Json& match) {
  const JsonObject& keys = match.as_object();
  const JsonObject& city = keys.at("oppCity").as_object();
  PlayerMapRawData =
      MapRawData::FillFromSearchJson(city.at("instances"), keys.at("oppHeros"), &keys.at("oppGateHeros"));
  readPlayer(keys.at("oppCity"), PlayerData);
  if (PlayerData.title.empty()) PlayerData.title = "Tit_1";

  TotalArming = 0;
  for (auto* const ids : {&buffListIDs, &lawBuffListIDs, &oppBuffListIDs}) ids->clear();
  buffs_effect_list = oppBuffs_effect_list = {};
  takeBuffs(keys.at("buffs"), buffListIDs, buffs_effect_list);
  takeBuffs(keys.at("lawBuffs"), lawBuffListIDs, buffs_effect_list);
  takeBuffs(keys.at("oppBuffs"), oppBuffListIDs, oppBuffs_effect_list);

  sameClanFlag = jsonInteger<int32_t>(keys.at("sameClanFlag"));
  SneakRate = fractionOf(keys.at("sneakRate"));
  refreshPlunderResource();
}

void BattleDefenderItem::FromRecordData(
    const Json& city, const Json& buildings, const Json& heroes, const Json& heroesOutside) {
  TotalArming = 0;
  PlayerMapRawData = MapRawData::FillFromSearchJson(buildings, heroes, &heroesOutside);
  readPlayer(city, PlayerData);
  refreshPlunderResource();
}

namespace {

PVEMap readStage(const std::string& fileName) {
  const auto file = AssetItemManager_PveJsonData::Instance().GetAssetItem(fileName);
  if (!file) throw Error("The file of the stage '{}' is missing", fileName);
  return PVEMap::read(file->text(), fileName);
}

}  // namespace

std::string BattleDefenderItem::FromPVEData(const std::string& targetPVEListID, int32_t level, const std::string& name,
    const std::string& jsonFileName, const std::string& tokenType, int32_t costValue) {
  constexpr int64_t kNoPlayer = 100000;
  const PVEMap stage = readStage(jsonFileName);
  TargetPVEListID = targetPVEListID;
  TokenType = tokenType;
  CostValue = costValue;
  PlayerData = {.userId = kNoPlayer, .name = name, .level = level};
  SneakRate = TotalArming = 0;

  PlayerMapRawData = MapRawData::EmptyData();
  auto &city = PlayerMapRawData->GridRawDatas.at(kInCity).Items,
       &field = PlayerMapRawData->GridRawDatas.at(kBeforeCity).Items;
  for (const auto& building : stage.buildings()) city.emplace_back(building);
  for (const std::shared_ptr<HeroData>& hero : stage.heroes()) {
    const bool isInCity = !hero->DefendsBeforeGate();
    hero->SetDefenseStatus(true);
    if (!isInCity) {
      field.emplace_back(hero);
      continue;
    }
    TotalArming += hero->BattleData()->Arming;
    const auto altar = std::make_shared<BuildingData>();
    altar->FillFromHeroData(hero);
    city.emplace_back(altar);
  }
  refreshPlunderResource();
  MapName = stage.MapName;
  return stage.JsonName;
}

void BattleDefenderItem::GenBossFakeData() {
  PlayerMapRawData = MapRawData::EmptyData();
  PlayerMapRawData->GridRawDatas.at(kBeforeCity).Items.clear();
  PlayerData = {.name = "BOSS战测试玩家", .level = 1};
  refreshPlunderResource();
}

void BattleDefenderItem::refreshPlunderResource() {
  if (!PlayerMapRawData) return;
  double coin = 0, food = 0;  // double, because the sum can exceed the range of int32_t
  for (const auto& building : PlayerMapRawData->GetBuildingDatas()) {
    coin += building->stored_glod;
    food += building->stored_food;
  }
  MaxPlunderCoin = toInt(coin);
  MaxPlunderFood = toInt(food);
}

std::vector<std::shared_ptr<HeroData>> BattleDefenderItem::GetOutCastleHeroList() const {
  std::vector<std::shared_ptr<HeroData>> heroes;
  if (!PlayerMapRawData || PlayerMapRawData->GridRawDatas.size() <= kBeforeCity) return heroes;
  for (const auto& item : PlayerMapRawData->GridRawDatas[kBeforeCity].Items)
    if (item.ItemHeroData && item.ItemType == MapRawData::ItemRawData::Type::Hero) heroes.push_back(item.ItemHeroData);
  return heroes;
}

std::vector<std::shared_ptr<HeroData>> BattleDefenderItem::GetCastleHeroList() const {
  std::vector<std::shared_ptr<HeroData>> heroes;
  if (!PlayerMapRawData || PlayerMapRawData->GridRawDatas.empty()) return heroes;
  for (const auto& item : PlayerMapRawData->GridRawDatas[kInCity].Items)
    if (item.ItemBuildData && item.ItemBuildData->AssocHeroData) heroes.push_back(item.ItemBuildData->AssocHeroData);
  return heroes;
}

int32_t BattleDefenderItem::CityHonor(int32_t stars) const {
  constexpr float kMostStars = 3;
  return stars == 0 ? -CityFailHonor()
                    : toInt(static_cast<float>(CityWinHonor()) / kMostStars * static_cast<float>(stars));
}

const MemberTable<DefenderHonorItem> kDefenderHonorItem = Members<&DefenderHonorItem::fail, &DefenderHonorItem::win>{};

const MemberTable<DefenderPlayerDataItem> kDefenderPlayerDataItem =
    Members<&DefenderPlayerDataItem::userId, &DefenderPlayerDataItem::name, &DefenderPlayerDataItem::level,
        &DefenderPlayerDataItem::title, &DefenderPlayerDataItem::activityTitle, &DefenderPlayerDataItem::head,
        &DefenderPlayerDataItem::bugleLevel, &DefenderPlayerDataItem::honorScore, &DefenderPlayerDataItem::ranklevel,
        &DefenderPlayerDataItem::arenaRank, &DefenderPlayerDataItem::clanName, &DefenderPlayerDataItem::clanId,
        &DefenderPlayerDataItem::clanLevel, &DefenderPlayerDataItem::gateHonor, &DefenderPlayerDataItem::honor>{};

}  // namespace Ostra::GameBattle
