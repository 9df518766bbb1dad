#include "../OfferTest.h"
#include "buildings/MapRawData.h"
#include "heroes/DraftModel.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "layout/Layouts.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "panels/CityViewModel.h"
#include "panels/DefenderViewModel.h"
#include "service/Match.h"
#include "state/EquipmentModel.h"
#include "town/BuildingInfo.h"
#include "town/BuildingRemoval.h"
#include "town/CityPeople.h"
#include "viewmodels/EquipmentViewModel.h"
#include "viewmodels/FeatViewModel.h"
#include "viewmodels/FragmentViewModel.h"
#include "viewmodels/HeroViewModel.h"
#include "viewmodels/SoldierViewModel.h"
#include "viewmodels/WorkshopViewModel.h"

namespace Ostra {
namespace {

constexpr int64_t kVault = 10003, kTree = 10007, kBox = 10013, kWork = 1;

MapRawData::Building building(int64_t id) { return city().GetByBuildID(id); }
std::shared_ptr<HeroData> hero(int64_t id) { return GameData::PlayerHeroData::Instance().GetDataByKey(id); }

// Returns true if the client lets the player drag the building.
bool canMove(int64_t id) {
  const Ref<BuildingInfo> shown = makeObject("Building")->add<BuildingInfo>();
  shown->SetData(building(id));
  return shown->IsCanMove();
}

// Returns true if the client leads the player to the old box when the player looks for an obstacle to clear.
bool isBoxSuggested() {
  ground().BuildingList = {{kBox, building(kBox)}, {kTree, building(kTree)}};
  return BuildingRemoval::GetCouldUseObstacles() == building(kBox);
}

bool isDismissible(int64_t id) {
  const auto all = HeroViewModel::dismissible();
  return std::ranges::find(all, hero(id)) != all.end();
}

bool hasDrawnPotential(int64_t id) {
  return std::ranges::any_of(
      HeroViewModel::potential(hero(id)), [](const HeroViewModel::Potential& stat) { return stat.drawn > 0; });
}

std::string withSoldiers(int count) {
  return fmt::format(
      R"({{"units": {}}})", listOf(count, R"("codeName": "Uni_daodun", "level": 1, "isLock": 0, "speciality": [])"));
}
std::string withSwords(int count) {
  return fmt::format(R"({{"equipments": {}}})",
      listOf(count, R"("codeName": "Equ_tiejian", "level": 1, "advanceCount": 0, "speciality": [])"));
}
// Returns a change of the city: this building is being upgraded.
std::string withUpgrade(int64_t id) {
  return fmt::format(
      R"({{"instances": [{{"instanceId": {}, "taskList": [
          {{"codename": "TaskBuilding", "taskType": 1, "targetLevel": 6, "startTime": 1773446400000}}]}}]}})",
      id);
}
std::string withJobs(int count) {
  return fmt::format(R"({{"instances": [{{"instanceId": {}, "taskList": {}}}]}})", kWork,
      listOf(count, R"("codename": "Work_1", "taskType": 14, "startTime": 1773446400000, "finishTime": 1773450000000,
          "buffUsed": false)"));
}

// Returns a city with a draft of soldiers that ends in `seconds`. An empty `kind` means that there is no draft.
std::string withDraft(const char* kind, int seconds) {
  return fmt::format(R"({{"instances": [{{"instanceId": 2, "type": "{}", "endDraftTime": {},
      "att": [{{"codeName": "draftCount", "value": {}}}]}}]}})",
      kind, 1773446400000 + 1000 * seconds, *kind ? 5 : 0);
}

// Returns a city in which hero 104 has this level. `used`: its potential points that raise a stat. `drawn`: new points
// that the player can accept or refuse.
std::string withPotential(int level, int used, int drawn) {
  return fmt::format(R"({{"attackLineup": {{"lineupHeros": []}}, "instances": [{{"instanceId": 10002, "heros": [
      {{"instanceId": 104, "codeName": "Her_yunque", "level": {}, "potentialMap": {{"MaxHP": {}}},
        "refreshPotentialCount": {}, "drawnPotential": {{"MaxHP": {}}}}}]}}]}})",
      level, used, used + drawn > 0 ? 1 : 0, drawn);
}

// Returns a city in which hero 104 has gained this much mastery experience, and the player has none.
std::string withMasteryExperience(int num) {
  return fmt::format(R"({{"tokens": [], "attackLineup": {{"lineupHeros": []}}, "instances": [{{"instanceId": 10002,
      "heros": [{{"instanceId": 104, "codeName": "Her_yunque", "level": 30, "masteryExp": {}}}]}}]}})",
      num);
}

// Returns changes of the city: the town hall has level 1. The heroes 101, 102 and so on defend the city, one at each of
// the positions `places`. Hero 104 isn't in a lineup.
std::string withDefenders(std::initializer_list<ivec2> places) {
  JsonArray heroes{{{"instanceId", 104}, {"codeName", "Her_yunque"}, {"level", 1}}}, lineup;
  for (const ivec2 place : places) {
    const int64_t id = 101 + static_cast<int64_t>(lineup.size());
    heroes.push_back({{"instanceId", id}, {"codeName", "Her_tiechui"}, {"level", 30}, {"defense1Status", 1}});
    lineup.push_back({{"heroId", id}, {"attackIndex", 0}, {"pos", {{"x", place.x}, {"y", place.y}}}});
  }
  const JsonObject hall{{"instanceId", 10000}, {"level", 1}}, tavern{{"instanceId", 10002}, {"heros", heroes}};
  return writeJson({{"instances", JsonArray{hall, tavern}}, {"attackLineup", {{"lineupHeros", JsonArray()}}},
      {"defenseLineup1", {{"lineupHeros", lineup}}}});
}

const OfferCase kBuildings[] = {
    {.name = "Some buildings need a higher level of the town hall",
        .request = C2S_Building_Create{"MagicLaser", 10200, 24, 10},
        .isOffered = [] { return isOpen(CityViewModel::buildings("Defense"), "TID_BUILDING_DIANJITA"); },
        .lacks = R"({"instances": [{"instanceId": 10000, "level": 6}]})"},
    {.name = "There is a limit for each kind of building",
        .request = C2S_Building_Create{"Shenqi", 10200, 24, 10},
        .isOffered = [] { return isOpen(CityViewModel::buildings("Function"), "TID_BUILDING_SHENQI"); },
        .lacks = R"({"instances": [{"instanceId": 8, "codename": "Shenqi", "pos": {"x": 1, "y": 1}}]})"},
    {.name = "Buildings that exist only by conversion aren't in the shop",
        .request = C2S_Building_Create{"TowerCrossbow", 10200, 24, 10},
        .isOffered = [] { return isOpen(CityViewModel::buildings("Defense"), "TID_BUILDING_QIANGNU"); }},
    {.name = "An upgrade needs a certain level of the town hall",
        .request = C2S_Building_Upgrade{.level = 2},
        .building = kVault,
        .isOffered = [] { return isOpen(CityViewModel::upgrade(building(kVault))); },
        .lacks = R"({"instances": [{"instanceId": 10000, "level": 1}]})"},
    {.name = "A building finishes one upgrade before the next",
        .request = C2S_Building_Upgrade{.level = 6},
        .building = kWork,
        .isOffered = [] { return isOpen(CityViewModel::upgrade(building(kWork))); },
        .lacks = withUpgrade(kWork)},
    {.name = "A workshop with jobs can't be upgraded",
        .request = C2S_Building_Upgrade{.level = 6},
        .building = kWork,
        .isOffered = [] { return isOpen(CityViewModel::upgrade(building(kWork))); },
        .lacks = withJobs(1)},
    {.name = "Only a building of the highest level can be converted",
        .request = C2S_Building_Reform{1},
        .building = 8,
        .isOffered = [] { return isOpen(CityViewModel::reforms(building(8)), "1"); },
        .has = R"({"instances": [{"instanceId": 8, "codename": "Tower", "level": 10, "pos": {"x": 1, "y": 1}}]})",
        .lacks = R"({"instances": [{"instanceId": 8, "level": 9}]})"},
    {.name = "There is a limit for each kind of decoration",
        .request = C2S_Building_Decos{"Fountain", 10200, 24, 10},
        .isOffered = [] { return isOpen(CityViewModel::decorations(), "TID_DECORATE_FOUNTAIN"); },
        .lacks = R"({"instances": [{"instanceId": 8, "codename": "Fountain", "pos": {"x": 1, "y": 1}},
                    {"instanceId": 9, "codename": "Fountain", "pos": {"x": 1, "y": 1}}]})"},
    {.name = "A ruin can be cleared only after the rocks and stumps",
        .request = C2S_Obstacle_Complete{},
        .building = 8,
        .isOffered = [] { return BuildingRemoval::HasNoRemoveBaseRequirement(*building(8)); },
        .has = R"({"instances": [{"instanceId": 8, "codename": "Ruin", "pos": {"x": 1, "y": 1}},
                  {"instanceId": 10011, "codename": "Tree"}, {"instanceId": 10012, "codename": "Tree"}]})",
        .lacks = R"({"instances": [{"instanceId": 10012, "codename": "Stump"}]})"},
    {.name = "A locked box isn't suggested",
        .request = C2S_Obstacle_Complete{},
        .building = kBox,
        .isOffered = &isBoxSuggested,
        .lacks = R"({"instances": [{"instanceId": 10000, "level": 2}]})"},
    {.name = "Trees can't be moved",
        .request = C2S_Building_Move{24, 10},
        .building = kTree,
        .isOffered = [] { return canMove(kTree); }},
    {.name = "Trees can't be moved as decorations",
        .request = C2S_Building_Decos_Move{24, 10},
        .building = kTree,
        .isOffered = [] { return canMove(kTree); }},
    {.name = "Layouts don't contain trees",
        .request = C2S_Save_Building_LineUp{"1", "10007,24,10"},
        .isOffered = [] { return std::ranges::count(Layouts::Movable(), building(kTree)) > 0; }},
};

const OfferCase kJobs[] = {
    {.name = "A product needs a certain level of the workshop",
        .request = C2S_Work_Start{"Work_3"},
        .isOffered = [] { return isOpen(WorkshopViewModel::products(), "Work_3"); },
        .lacks = R"({"instances": [{"instanceId": 1, "level": 3}]})"},
    {.name = "A workshop produces nothing during its upgrade",
        .request = C2S_Work_Start{"Work_1"},
        .isOffered = [] { return isOpen(WorkshopViewModel::products(), "Work_1"); },
        .lacks = withUpgrade(kWork)},
    {.name = "At most ten jobs can wait",
        .request = C2S_Work_Start{"Work_1"},
        .isOffered = [] { return isOpen(WorkshopViewModel::products(), "Work_1"); },
        .has = withJobs(9),
        .lacks = withJobs(10)},
    {.name = "A sword from the workshop needs room in the equipment storage",
        .request = C2S_Work_Start{"Work_6"},
        .isOffered = [] { return isOpen(WorkshopViewModel::products(), "Work_6"); },
        .has = withSwords(249),
        .lacks = withSwords(250)},
    {.name = "Recruiting soldiers needs a certain level of the draft office",
        .request = C2S_Unit_Draft{"2"},
        .isOffered = [] { return isOpen(SoldierViewModel::drafts(), "2"); },
        .lacks = R"({"instances": [{"instanceId": 2, "level": 3}]})"},
    {.name = "No soldiers are recruited during the office's upgrade",
        .request = C2S_Unit_Draft{"1"},
        .isOffered = [] { return isOpen(SoldierViewModel::drafts(), "1"); },
        .lacks = withUpgrade(2)},
    {.name = "The market sells books for research points",
        .request = C2S_ShopSpecial_Mall{"goods_Item_Ite_miji"},
        .isOffered = [] { return isOpen(ShopViewModel::goods("Item"), "goods_Item_Ite_miji"); },
        .has = R"({"tokens": [{"type": "Tok_9", "num": 15}]})",
        .lacks = R"({"tokens": [{"type": "Tok_9", "num": 14}]})"},
    {.name = "Only one group of soldiers is recruited at a time",
        .request = C2S_Unit_Draft{"1"},
        .isOffered = [] { return isOpen(SoldierViewModel::drafts(), "1"); },
        .lacks = R"({"instances": [{"instanceId": 2, "type": "1", "endDraftTime": 1773450000000,
                    "att": [{"codeName": "draftCount", "value": 5}]}]})"},
    {.name = "Soldiers can be recruited five times a day",
        .request = C2S_Unit_Draft{"1"},
        .isOffered = [] { return isOpen(SoldierViewModel::drafts(), "1"); },
        .lacks = R"({"propertyIntValue": {"UnitDraft1": 5}})"},
    {.name = "Recruiting needs room for all new soldiers",
        .request = C2S_Unit_Draft{"1"},
        .isOffered = [] { return isOpen(SoldierViewModel::drafts(), "1"); },
        .has = withSoldiers(235),
        .lacks = withSoldiers(236)},
    {.name = "Soldiers can be collected after their draft",
        .request = C2S_Unit_Draft_Reward{},
        .isOffered = [] { return canTap("Panel_Draft", "Button_OK"); },
        .has = withDraft("1", -1),
        .lacks = withDraft("1", 60)},
    {.name = "Soldiers can be collected once",
        .request = C2S_Unit_Draft_Reward{},
        .isOffered = [] { return canTap("Panel_Draft", "Button_OK"); },
        .has = withDraft("1", -1),
        .lacks = withDraft("", -1)},
    {.name = "No sign above the draft office offers a second group of soldiers",
        .request = C2S_Unit_Draft{"1"},
        .isOffered = &DraftModel::IsHaveDraftState,
        .lacks = withDraft("1", 60)},
    {.name = "A tactic needs a certain level of the laboratory",
        .request = C2S_Upgrade_Spell_Start{"Spe_huojian"},
        .isOffered = [] { return isOpen(StudyViewModel::tactics(), "Spe_huojian"); },
        .has = R"({"instances": [{"instanceId": 3, "techLabLevels": [{"codeName": "Spe_huojian", "level": 2}]}]})",
        .lacks = R"({"instances": [{"instanceId": 3, "level": 4}]})"},
    {.name = "No tactic is studied during the laboratory's upgrade",
        .request = C2S_Upgrade_Spell_Start{"Spe_huojian"},
        .isOffered = [] { return isOpen(StudyViewModel::tactics(), "Spe_huojian"); },
        .lacks = withUpgrade(3)},
    {.name = "One tactic is studied at a time",
        .request = C2S_Upgrade_Spell_Start{"Spe_huojian"},
        .isOffered = [] { return isOpen(StudyViewModel::tactics(), "Spe_huojian"); },
        .lacks = R"({"instances": [{"instanceId": 3, "levelUpCodeName": "Spe_zhiliao", "lasttime": 1773450000000}]})"},
    {.name = "No chest is opened during the altar's upgrade",
        .request = C2S_Spoil_Open{5001},
        .isOffered = [] { return isOpen(SpoilViewModel::spoil("Spo_1", false)); },
        .has = fmt::format(R"({{"spoils": {}}})", listOf(1, R"("codeName": "Spo_1", "endTime": 0)")),
        .lacks = withUpgrade(4)},
    {.name = "A soldier made from fragments needs room",
        .request = C2S_Item_Fragment{"Fra_Uni_daodun"},
        .isOffered = [] { return isOpen(FragmentViewModel::held(), "Fra_Uni_daodun"); },
        .has = R"({"unitFragments": [{"codeName": "Fra_Uni_daodun", "num": 100}]})",
        .lacks = withSoldiers(240)},
    {.name = "A sword made from fragments needs room",
        .request = C2S_Item_Fragment{"Fra_Equ_tiejian"},
        .isOffered = [] { return isOpen(FragmentViewModel::held(), "Fra_Equ_tiejian"); },
        .has = R"({"equipmentFragments": [{"codeName": "Fra_Equ_tiejian", "num": 100}]})",
        .lacks = withSwords(250)},
    {.name = "Armour made from fragments needs room",
        .request = C2S_UserEquipment_Armor_Fragment{"Arm_tou_2"},
        .isOffered = [] { return isOpen(FragmentViewModel::held(), "Fra_Arm_tou_2"); },
        .has = R"({"armorFragments": [{"codeName": "Fra_Arm_tou_2", "num": 100}]})",
        .lacks = fmt::format(
            R"({{"userArmour": {{"places": {{}}, "pieces": {}}}}})", listOf(120, R"("codeName": "Arm_tou_2")"))},
};

const OfferCase kHeroes[] = {
    {.name = "A hero's level is limited by the player's level",
        .request = C2S_Trainhero_Train_Hero_Upgrade{104, 1},
        .isOffered = [] { return isOpen(HeroViewModel::step(hero(104), "Level")); },
        .lacks = R"({"level": 1})"},
    {.name = "Heroes pay for a mastery with their own experience",
        .request = C2S_Hero_Mastery_Upgrade{104, "Mastery_MaxHP", "3", 1},
        .isOffered = [] { return isOpen(HeroViewModel::step(hero(104), "Mastery_MaxHP:3")); },
        .has = withMasteryExperience(100),
        .lacks = withMasteryExperience(99)},
    {.name = "Potential can be drawn if points are free",
        .request = C2S_Hero_Potential_Refresh{104},
        .isOffered = [] { return canTap("Dialog_HeroPotential", "Button_OK", int64_t{104}); },
        .has = withPotential(30, 179, 0),
        .lacks = withPotential(30, 180, 0)},
    {.name = "Drawing potential has a price",
        .request = C2S_Hero_Potential_Refresh{104},
        .isOffered = [] { return canTap("Dialog_HeroPotential", "Button_OK", int64_t{104}); },
        .has = withPotential(30, 0, 0),
        .lacks = R"({"item": {"goods": []}})"},
    {.name = "Drawn potential can be accepted if the hero still has enough free points",
        .request = C2S_Hero_Potential_UseOrNot{104, true},
        .isOffered = [] { return hasDrawnPotential(104); },
        .has = withPotential(30, 0, 180),
        .lacks = withPotential(29, 0, 180)},
    {.name = "Potential can be reset after a draw",
        .request = C2S_Trainhero_Train_Hero_Rebirth{104, static_cast<int32_t>(HeroRebirthType::ExperienceRebirth)},
        .isOffered = [] { return HeroViewModel::rebirth(hero(104), "Potential").missing.empty(); },
        .has = withPotential(30, 5, 0),
        .lacks = withPotential(30, 0, 0)},
    {.name = "A reset of potential has a price",
        .request = C2S_Trainhero_Train_Hero_Rebirth{104, static_cast<int32_t>(HeroRebirthType::ExperienceRebirth)},
        .isOffered = [] { return HeroViewModel::rebirth(hero(104), "Potential").missing.empty(); },
        .has = withPotential(30, 5, 0),
        .lacks = R"({"gem": 0})"},
    {.name = "Locked heroes can't be dismissed",
        .request = C2S_Trainhero_Train_Hero_Resolve{104},
        .isOffered = [] { return isDismissible(104); },
        .lacks = R"({"instances": [{"instanceId": 10002, "heros": [
                    {"instanceId": 104, "codeName": "Her_yunque", "level": 1, "isLock": 1}]}],
                    "attackLineup": {"lineupHeros": []}})"},
    {.name = "Trained heroes can't be dismissed",
        .request = C2S_Trainhero_Train_Hero_Resolve{104},
        .isOffered = [] { return isDismissible(104); },
        .lacks = R"({"instances": [{"instanceId": 10002, "heros": [
                    {"instanceId": 104, "codeName": "Her_yunque", "level": 2}]}],
                    "attackLineup": {"lineupHeros": []}})"},
    {.name = "An equipment slot is unlocked by the hero's level",
        .request = C2S_Hanger_Add_Equipment{104, 1, 5001},
        .isOffered = [] { return HeroSlot::ofEquipment(hero(104)).at(1).isOpen; },
        .has = R"({"instances": [{"instanceId": 10002, "heros": [
                  {"instanceId": 104, "codeName": "Her_yunque", "level": 10}]}],
                  "attackLineup": {"lineupHeros": []}, "equipments": [
                  {"instanceId": 5001, "codeName": "Equ_huangma", "level": 1, "advanceCount": 0, "speciality": []}]})",
        .lacks = R"({"instances": [{"instanceId": 10002, "heros": [
                    {"instanceId": 104, "codeName": "Her_yunque", "level": 9}]}]})"},
    {.name = "Locked soldiers can't be used for an evolution",
        .request = C2S_Unit_Evolution{{5001, 5002, 5003}},
        .isOffered = [] { return SoldierViewModel::evolvable(0).size() == 3; },
        .has = withSoldiers(3),
        .lacks = fmt::format(
            R"({{"units": {}}})", listOf(3, R"("codeName": "Uni_daodun", "level": 1, "isLock": 1, "speciality": [])"))},
    {.name = "The town hall limits the number of defenders",
        .request = C2S_Hanger_Add_Lineup{2, 104, -3, 20, 0},
        .isOffered = [] { return isOpen(DefenderViewModel::heroes(0), "104"); },
        .has = withDefenders({{12, 12}, {12, 14}}),
        .lacks = withDefenders({{12, 12}, {12, 14}, {-2, 20}})},
    {.name = "Only some of the defenders can stand inside the city",
        .request = C2S_Hanger_Add_Lineup{2, 104, 24, 10, 0},
        .isOffered = [] { return CityPeople::IsCanPutInCityHero(); },
        .has = withDefenders({{12, 12}, {-2, 20}}),
        .lacks = withDefenders({{12, 12}, {12, 14}})},
};

const char* const kSecondRank = R"({"userExInfoVO": {"featLevel": 2}})";
const char* const kTalents = R"({"userExInfoVO": {"featTalent": {"UnitHP": "3", "UnitAttack": "2"}}})";

const OfferCase kFeats[] = {
    {.name = "An official rank needs a player level",
        .request = C2S_USEREXINFO_UPGRADE{},
        .isOffered = [] { return isOpen(FeatViewModel::rank()); },
        .has = kSecondRank,
        .lacks = R"({"level": 6})"},
    {.name = "An official rank needs might",
        .request = C2S_USEREXINFO_UPGRADE{},
        .isOffered = [] { return isOpen(FeatViewModel::rank()); },
        .has = kSecondRank,
        .lacks = R"({"attackLineup": {"lineupHeros": [{"heroId": 104, "attackIndex": 1, "pos": {"x": 0, "y": 0}}]}})"},
    {.name = "An official rank needs honour",
        .request = C2S_USEREXINFO_UPGRADE{},
        .isOffered = [] { return isOpen(FeatViewModel::rank()); },
        .has = R"({"userExInfoVO": {"featLevel": 3}, "propertyIntValue": {"Honor": 300}})",
        .lacks = R"({"propertyIntValue": {"Honor": 299}})"},
    {.name = "Each official rank gives a reward, also the highest one",
        .request = C2S_USEREXINFO_REWARD{"10", "1"},
        .isOffered = [] { return !FeatViewModel::rewards().empty(); },
        .has = R"({"userExInfoVO": {"featLevel": 10, "feat": {"1": "1", "2": "1", "3": "1", "4": "1", "5": "1",
            "6": "1", "7": "1", "8": "1", "9": "1"}}})",
        .lacks = R"({"userExInfoVO": {"featLevel": 9}})"},
    {.name = "A talent needs an official rank",
        .request = C2S_USEREXINFO_TALENT_LIGNTEN{"APMax", "1"},
        .isOffered = [] { return isOpen(FeatViewModel::talents(), "APMax"); },
        .has = R"({"userExInfoVO": {"featTalent": {"ResProduce": "1"}}})",
        .lacks = kSecondRank},
    {.name = "A talent requires the previous talent",
        .request = C2S_USEREXINFO_TALENT_LIGNTEN{"APMax", "1"},
        .isOffered = [] { return isOpen(FeatViewModel::talents(), "APMax"); },
        .has = R"({"userExInfoVO": {"featTalent": {"ResProduce": "1"}}})",
        .lacks = R"({"userExInfoVO": {"featTalent": {"ResProduce": "0"}}})"},
    {.name = "A talent needs talent points",
        .request = C2S_USEREXINFO_TALENT_LIGNTEN{"ResProduce", "1"},
        .isOffered = [] { return isOpen(FeatViewModel::talents(), "ResProduce"); },
        .has = kTalents,
        .lacks = kSecondRank},
    {.name = "The first law needs a rank, but no talent points",
        .request = C2S_USEREXINFO_TALENT_LIGNTEN{"Law_harvest", "1"},
        .isOffered = [] { return isOpen(FeatViewModel::talents(), "Law_harvest"); },
        .has = R"({"userExInfoVO": {"featLevel": 3, "featTalent": {"UnitHP": "3", "UnitAttack": "2"}}})",
        .lacks = R"({"userExInfoVO": {"featLevel": 1}})"},
    {.name = "A law must be learnt before it can be used",
        .request = C2S_USEREXINFO_LAW_USE{"Feat_Law_harvest_1"},
        .isOffered = [] { return isOpen(FeatViewModel::laws(), "Law_harvest"); },
        .has = R"({"userExInfoVO": {"featTalent": {"Law_harvest": "1"}}})",
        .lacks = R"({"userExInfoVO": {"featTalent": {"Law_harvest": "0"}}})"},
    {.name = "The number of laws for each day is limited",
        .request = C2S_USEREXINFO_LAW_USE{"Feat_Law_harvest_1"},
        .isOffered = [] { return isOpen(FeatViewModel::laws(), "Law_harvest"); },
        .has = R"({"userExInfoVO": {"featTalent": {"Law_harvest": "1"}}})",
        .lacks = R"({"userExInfoVO": {"lawDailyTimes": 2}})"},
};

TEST_F(OfferTest, ClientOffersTheBuildingsThatTheServiceAccepts) {
  for (const OfferCase& each : kBuildings) check(each);
}
TEST_F(OfferTest, ClientOffersTheProductionThatTheServiceAccepts) {
  for (const OfferCase& each : kJobs) check(each);
}
TEST_F(OfferTest, ClientOffersTheHeroActionsThatTheServiceAccepts) {
  for (const OfferCase& each : kHeroes) check(each);
}
TEST_F(OfferTest, ClientOffersTheOfficialRanksThatTheServiceAccepts) {
  for (const OfferCase& each : kFeats) check(each);
}

// One of the ranking lists is sorted by might.
TEST_F(OfferTest, ClientAndServiceComputeTheSameMight) {
  for (const char* const more :
      {"{}", R"({"instances": [{"instanceId": 8, "codename": "Shenqi", "pos": {"x": 1, "y": 1}, "shenqiId": 5}]})",
          R"({"userArmour": {"pieces": [{"instanceId": 5001, "codeName": "Arm_tou_4"}], "places": {
               "1": {"level": 9, "stars": 2, "piece": 5001}, "2": {"level": 1, "stars": 0, "piece": 0},
               "3": {"level": 1, "stars": 0, "piece": 0}, "4": {"level": 1, "stars": 0, "piece": 0}}}})",
          R"({"units": [{"instanceId": 5001, "codeName": "Uni_daodun", "level": 3, "isLock": 0, "speciality": []}],
               "equipments": [{"instanceId": 5002, "codeName": "Equ_tiejian", "level": 9, "advanceCount": 2,
                   "speciality": []}],
               "instances": [{"instanceId": 10002, "heros": [{"instanceId": 101, "codeName": "Her_yunque", "level": 40,
                   "advanceCount": 3, "supportUnitIds": [5001, 0, 0, 0, 0], "equipmentIds": [5002, 0, 0, 0, 0]}]}],
               "attackLineup": {"lineupHeros": [{"heroId": 101, "attackIndex": 1, "pos": {"x": 0, "y": 0}}]}})",
          R"({"userExInfoVO": {"featTalent": {"UnitHP": "3", "UnitAttack": "3"}}})"}) {
    become(more);
    StoredCity kept(cities_.get(kPlayer));
    const City::Request nothing;
    City city(cities_, tablesOfContent(), kept, nothing);
    int32_t might = 0;
    for (const Json& each : fightersOf(city, field::kAttackers)) might += each.at("might").to_number<int32_t>();
    EXPECT_EQ(LineupHelper::GetLineupBattleValue(BattleLineupType::Attack), might) << more;
  }
}

}  // namespace
}  // namespace Ostra
