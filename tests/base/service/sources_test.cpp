#include <set>

#include "GameTablesOfContent.h"
#include "rules/Gear.h"
#include "rules/Heroes.h"
#include "rules/Prices.h"
#include "tables/EquipmentTableItem.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/Random_task_rewardTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/workTableItem.h"

// The game tells players where they get a material that they lack. The column `GetWay` contains the text id of the
// place.
namespace Ostra {
namespace {

const GameTables& tables() { return tablesOfContent(); }

// Returns what the player can get at each place, by the text id of the place's name.
std::map<std::string, std::set<std::string>> allPlaces() {
  std::map<std::string, std::set<std::string>> places;
  const auto add = [&](const std::string& place, std::string_view req) {
    for (const rules::Price& gain : rules::pricesOf(tables(), req)) places[place].insert(gain.type);
  };
  for (const workTableItem& job : tables().get<workTableItem>()) add("name_Work", job.OutPutReq);
  for (const auto& floor : tables().get<PVE_Challenge_MissionTableItem>()) {
    add("UI_WorldMap_Tower", floor.StageReward);
    add("UI_WorldMap_Tower", "req_win_" + floor.ListID.str());
  }
  for (const auto& chest : tables().get<Random_task_rewardTableItem>()) add("UI_Task_Title", chest.Reward);
  for (const StageTableItem& stage : tables().get<StageTableItem>()) {
    if (stage.Mission.empty()) continue;  // can't be fought again
    add("UI_WorldMap_Campaign", "req_win_" + stage.ListID.str());
    for (int32_t i = 0; i < stage.StageDropCount; ++i)
      for (const std::string& place : {std::string("UI_WorldMap_Campaign"), stage.NameTextID.str()})
        places[place].insert(stage.GetStageDropNameByIndex(i));
  }
  constexpr std::pair<const char*, const char*> kRows[] = {{"goods_Item_", "shangdian"},
      {"goods_Honor_", "rongyushangdian"}, {"goods_Mystety_", "shenmishangdian"},
      {"req_win_expedition_", "UI_Expedition_Title"}, {"req_win_arena", "UI_Arena_Title"}};
  for (const reqTableItem& row : tables().get<reqTableItem>())
    for (const auto& [prefix, place] : kRows)
      if (row.ListID.view().starts_with(prefix) && !row.ListID.view().ends_with("_price")) add(place, row.ListID);
  return places;
}

template <class Row>
void collect(std::map<std::string, std::string>& sources) {
  for (const Row& row : tables().get<Row>())
    if (!row.GetWay.empty()) sources[row.ListID.str()] = row.GetWay.str();
}

std::map<std::string, std::string> allSources() {
  std::map<std::string, std::string> sources;
  collect<ItemTableItem>(sources);
  collect<tokenTableItem>(sources);
  collect<FragmentTableItem>(sources);
  return sources;
}

TEST(Sources, EachPlaceReallyGivesTheMaterial) {
  const auto places = allPlaces();
  for (const auto& [thing, place] : allSources()) {
    const auto there = places.find(place);
    ASSERT_NE(there, places.end()) << "the source of " << thing << " is unknown: " << place;
    EXPECT_TRUE(there->second.contains(thing)) << thing << " isn't available at " << place;
  }
}

// Returns the materials that upgrades, products and tactics cost, and the fragments of armour.
std::set<std::string> allMaterials() {
  std::set<std::string> materials;
  const auto add = [&](const rules::NextUpgrade& upgrade) {
    if (!upgrade) return;
    for (const rules::Price& price : upgrade->price)
      if (price.catalog == "Tok" || price.catalog == "Ite" || price.catalog == "Fra") materials.insert(price.type);
  };
  using Upgrade = rules::HeroUpgrade;
  const rules::HeroUpgradeRules heroes(tables());
  const rules::GearUpgradeRules gear(tables());
  for (const heroTableItem& kind : tables().get<heroTableItem>()) {
    const rules::HeroProgress hero{.kind = &kind, .level = 30, .masteries = {{"Mastery_MaxHP", 0}}};
    for (const Upgrade& upgrade : {Upgrade{Upgrade::Level}, {Upgrade::Star}, {Upgrade::Breakthrough},
             {Upgrade::Awakening}, {Upgrade::FosterSlot, "1"}, {Upgrade::Potential}, {Upgrade::Mastery, "Mastery_MaxHP"},
             {Upgrade::Mastery, "Mastery_MaxHP", rules::MasteryPrice::Experience}})
      add(heroes.next(hero, upgrade));
  }
  for (const EquipmentTableItem& kind : tables().get<EquipmentTableItem>()) {
    add(gear.equipmentStar(kind, 0));
    add(gear.specialities(kind, 0, 0));
  }
  for (const workTableItem& job : tables().get<workTableItem>())
    add(rules::UpgradeTerms{.price = rules::pricesOf(tables(), job.InPutReq)});
  for (const SpellTableItem& tactic : tables().get<SpellTableItem>())
    add(rules::UpgradeTerms{.price = rules::pricesOf(tables(), tactic.CostReq)});
  for (const UserShenqiTableItem& step : tables().get<UserShenqiTableItem>())
    add(rules::UpgradeTerms{.price = {{"Tok", step.CostCodename.str(), step.CostNum}}});
  for (const FragmentTableItem& whole : tables().get<FragmentTableItem>())
    if (whole.ListID.view().starts_with("Fra_Arm")) materials.insert(whole.ListID.str());
  return materials;
}

TEST(Sources, PlayersLearnWhereTheyGetEachMaterial) {
  const auto sources = allSources();
  const std::set<std::string> materials = allMaterials();
  EXPECT_GT(materials.size(), 30u);
  for (const std::string& material : materials) EXPECT_TRUE(sources.contains(material)) << material;
}

}  // namespace
}  // namespace Ostra
