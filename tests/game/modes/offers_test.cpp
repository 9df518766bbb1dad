#include "../OfferTest.h"
#include "core/GameConfigManager.h"
#include "heroes/FeatTalentData.h"
#include "modes/StageViewModel.h"
#include "modes/arena/ArenaViewModel.h"
#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Clans.h"
#include "net/messages/Heroes.h"
#include "raids/RaidViewModel.h"
#include "ranks/Duels.h"
#include "rules/Days.h"
#include "state/UnlockFunctionHelper.h"
#include "tasks/RandomTaskData.h"
#include "viewmodels/HeroViewModel.h"
#include "viewmodels/WorkshopViewModel.h"

namespace Ostra {
namespace {

using enum BattleModeType;
using KvLib::GameSceneType;

constexpr const char *kStrongBot = "1000000001", *kBotBesideInTheArena = "1000000900";

// Returns a city with one current event. The city's counters belong to the day and the week of the test, so they aren't
// reset.
std::string today(std::string_view more = "") {
  const WallTime now(std::chrono::sys_days{std::chrono::year{2026} / 3 / 14});  // the date at which all tests begin
  return fmt::format(R"({{"secrets": {{"day": {}, "week": {}}}, "affairVO": [{{"codeName": "QuestEvent_1",
      "passStage": [], "rewarded": [], "startTime": 0, "endTime": 1900000000000}}]{}{}}})",
      rules::dayOf(now), rules::weekOf(now), more.empty() ? "" : ", ", more);
}
std::string affairWith(const char* passedStages) {
  return fmt::format(R"({{"affairVO": [{{"codeName": "QuestEvent_1", "passStage": {}, "rewarded": [],
      "startTime": 0, "endTime": 1900000000000}}]}})",
      passedStages);
}
std::string withTask(int state, const char* more = "") {
  return today(fmt::format(R"("randomTaskVO": {{"randomTasks": [{{"tempId": "1", "num": 1, "state": {},
      "startTime": 1773446400000, "action": "1"}}]{}}})",
      state, more));
}

constexpr const char* kArenaLineup = R"("arenaDefenseLineup": {"spells": [], "lineupHeros": [
    {"heroId": 101, "attackIndex": 1, "instanceId": 0, "pos": {"x": 0, "y": 0}}]})";

bool isUnlocked(const char* function) { return UnlockFunctionHelper::IsUnlock(function); }
bool mayFightInTheArena() { return ArenaViewModel::Instance().missing(Arena).empty(); }
bool mayBuyTry() { return ArenaViewModel::Instance().priceOfTry(Preforming) > 0; }
bool mayGoOnAnExpedition() {
  const auto cities = StageViewModel::expedition();
  return std::ranges::any_of(cities, [](const Offer& city) { return isOpen(city); });
}

// The rows of the table Function_unlock, each with a request that it unlocks.
const OfferCase kFunctions[] = {
    {.name = "Clans",
        .request = C2S_Clan_Found{"云中"},
        .isOffered = [] { return isUnlocked("Button_clan"); },
        .has = R"({"instances": [{"instanceId": 8, "codename": "ClanBld", "pos": {"x": 1, "y": 1}}]})",
        .lacks = R"({"level": 7})"},
    {.name = "Talents",
        .request = C2S_USEREXINFO_TALENT_LIGNTEN{"ResProduce", "1"},
        .isOffered = [] { return FeatTalentData::Instance().CheckFeatTalentLock().empty(); },
        .lacks = R"({"level": 4})"},
    {.name = "Questions",
        .request = C2S_USEREXINFO_REWARD_GET{"1"},
        .isOffered = [] { return FeatTalentData::Instance().CheckFeatEventLock().empty(); },
        .lacks = R"({"level": 4})"},
    {.name = "Laws",
        .request = C2S_USEREXINFO_LAW_USE{"Feat_Law_harvest_1"},
        .isOffered = [] { return FeatTalentData::Instance().CheckFeatLawLock().empty(); },
        .has = R"({"userExInfoVO": {"featTalent": {"Law_harvest": "1"}}})",
        .lacks = R"({"level": 9})"},
    {.name = "Bounties",
        .request = C2S_Random_Task_RefResh{},
        .isOffered = [] { return RandomTaskData::Instance().IsOpen(); },
        .lacks = R"({"instances": [{"instanceId": 10000, "level": 1}]})"},
    {.name = "Dismissals",
        .request = C2S_Trainhero_Train_Hero_Resolve{104},
        .isOffered = [] { return isUnlocked("Build_xianji"); },
        .lacks = R"({"level": 7})"},
    {.name = "Better soldiers for three others",
        .request = C2S_Unit_Evolution{{5001, 5002, 5003}},
        .isOffered = [] { return isUnlocked("Build_unit_jinhua"); },
        .has = fmt::format(
            R"({{"units": {}}})", listOf(3, R"("codeName": "Uni_daodun", "level": 1, "isLock": 0, "speciality": [])")),
        .lacks = R"({"instances": [{"instanceId": 2, "level": 2}]})"},
    {.name = "Rare goods",
        .request = C2S_MysteryShop_Buy{"goods_Mystety_Ite_fuhuo"},
        .isOffered = [] { return isOpen(ShopViewModel::goods("Mystety"), "goods_Mystety_Ite_fuhuo"); },
        .has = today(R"("rarities": [{"codeName": "goods_Mystety_Ite_fuhuo", "num": 1}])"),
        .lacks = R"({"level": 7})"},
    {.name = "Goods for honour",
        .request = C2S_ShopSpecial_Mall{"goods_Honor_Ite_miji"},
        .isOffered = [] { return isOpen(ShopViewModel::goods("Honor"), "goods_Honor_Ite_miji"); },
        .lacks = R"({"level": 11})"},
    {.name = "Old boxes",
        .request = C2S_Obstacle_Complete{},
        .building = 10013,
        .isOffered = [] { return isUnlocked("Button_Relic"); },
        .lacks = R"({"level": 19})"},
    {.name = "Raids",
        .request = C2S_Search_opponents{},
        .isOffered = [] { return RaidViewModel::search().missing.empty(); },
        .lacks = R"({"level": 1})"},
    {.name = "Camps",
        .request = C2S_Battle_Begin{GameSceneType::PlunderMonsterScene, "Plunder_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(PlunderMonster), "Plunder_1"); },
        .lacks = R"({"level": 1})"},
    {.name = "Duels",
        .request = C2S_Battle_Begin{GameSceneType::DuelBattleScene, kStrongBot},
        .isOffered = [] { return Duels::triesLeft() > 0; },
        .lacks = R"({"level": 2})"},
    {.name = "Affairs",
        .request = C2S_Affair_Init{0, "Quest_1_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(EventStagePev), "Quest_1_1"); },
        .has = today(),
        .lacks = R"({"level": 2})"},
    {.name = "The arena",
        .request = C2S_Battle_Begin{GameSceneType::Arena, kBotBesideInTheArena},
        .isOffered = &mayFightInTheArena,
        .has = today(kArenaLineup),
        .lacks = R"({"level": 3})"},
    {.name = "Events",
        .request = C2S_PVE_Event_Init{"Event_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(MissionEventStagePve), "Event_1"); },
        .lacks = R"({"level": 4})"},
    {.name = "The tower",
        .request = C2S_ClimbingTower_Init{"Tower_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(ZivozideThreeArmyPve), "Tower_1"); },
        .lacks = R"({"level": 5})"},
    {.name = "Expeditions",
        .request = C2S_Battle_Begin{GameSceneType::ExpeditionScene, ""},
        .isOffered = &mayGoOnAnExpedition,
        .lacks = R"({"level": 6})"},
    {.name = "The drill",
        .request = C2S_ArenaRank_Get_Info{},
        .isOffered = [] { return isUnlocked("Map_Drill"); },
        .lacks = R"({"level": 7})"},
};

const OfferCase kBattles[] = {
    {.name = "Stages follow each other",
        .request = C2S_PVE_Init{"Exp_Mission_1_Small_2"},
        .isOffered = [] { return isOpen(StageViewModel::of(WorldMapStagePve), "Exp_Mission_1_Small_2"); },
        .has = R"({"stages": {"Exp_Mission_1_Small_1": {"star": 1, "times": 0}}})",
        .lacks = R"({"stages": {"Exp_Mission_1_Small_1": {"star": 0}}})"},
    {.name = "There is a limit of tries at a stage",
        .request = C2S_PVE_Init{"Exp_Mission_1_Small_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(WorldMapStagePve), "Exp_Mission_1_Small_1"); },
        .has = today(),
        .lacks = R"({"stages": {"Exp_Mission_1_Small_1": {"star": 1, "times": 10}}})"},
    {.name = "The first battle isn't fought again",
        .request = C2S_PVE_Init{"First_Battle"},
        .isOffered = [] { return isOpen(StageViewModel::of(WorldMapStagePve), "First_Battle"); }},
    {.name = "Levels follow each other",
        .request = C2S_PVE_Level_InitUnit{"PVE_2"},
        .isOffered = [] { return isOpen(StageViewModel::of(PVE), "PVE_2"); },
        .has = R"({"pveLevelVO": {"PVE_1": {"pveLevelId": "PVE_1", "star": 1, "battleTime": 0}}})",
        .lacks = R"({"pveLevelVO": {"PVE_1": {"star": 0}}})"},
    {.name = "Floors of the tower follow each other",
        .request = C2S_ClimbingTower_Init{"Tower_2"},
        .isOffered = [] { return isOpen(StageViewModel::of(ZivozideThreeArmyPve), "Tower_2"); },
        .has = today(R"("tower": 1)"),
        .lacks = R"({"tower": 0})"},
    {.name = "A floor is passed once a week",
        .request = C2S_ClimbingTower_Init{"Tower_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(ZivozideThreeArmyPve), "Tower_1"); },
        .has = today(),
        .lacks = R"({"tower": 1})"},
    {.name = "A stage of an affair is passed once",
        .request = C2S_Affair_Init{0, "Quest_1_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(EventStagePev), "Quest_1_1"); },
        .has = today(),
        .lacks = affairWith(R"(["Quest_1_1"])")},
    {.name = "A camp needs a town hall of its level",
        .request = C2S_Battle_Begin{GameSceneType::PlunderMonsterScene, "Plunder_2"},
        .isOffered = [] { return isOpen(StageViewModel::of(PlunderMonster), "Plunder_2"); },
        .lacks = R"({"instances": [{"instanceId": 10000, "level": 2}]})"},
    {.name = "An expedition has five cities a day",
        .request = C2S_Battle_Begin{GameSceneType::ExpeditionScene, ""},
        .isOffered = &mayGoOnAnExpedition,
        .has = today(),
        .lacks = R"({"expedition": 5})"},
    {.name = "There is a limit of duels a day",
        .request = C2S_Battle_Begin{GameSceneType::DuelBattleScene, kStrongBot},
        .isOffered = [] { return Duels::triesLeft() > 0; },
        .has = today(),
        .lacks = R"({"propertyIntValue": {"DailyBattleCityPvpTimes": 99}})"},
    {.name = "Players don't fight themselves",
        .request = C2S_Battle_Begin{GameSceneType::CityBattleScene, "70000001"},
        .isOffered = &Duels::canAttack},
    {.name = "Players don't fight much weaker ones",
        .request = C2S_Battle_Begin{GameSceneType::CityBattleScene, "1000001000"},
        .isOffered = &Duels::canAttack},
    {.name = "Somebody must stand in the arena",
        .request = C2S_Battle_Begin{GameSceneType::Arena, kBotBesideInTheArena},
        .isOffered = &mayFightInTheArena,
        .has = today(kArenaLineup),
        .lacks = R"({"arenaDefenseLineup": {"lineupHeros": []}})"},
    {.name = "There is a limit of fights in the arena",
        .request = C2S_Battle_Begin{GameSceneType::Arena, kBotBesideInTheArena},
        .isOffered = &mayFightInTheArena,
        .has = today(kArenaLineup),
        .lacks = R"({"arena": {"times": 99}})"},
    {.name = "A try at the drill is bought when none is left",
        .request = C2S_ArenaRank_Buy{},
        .isOffered = &mayBuyTry,
        .has = today(R"("arenaRank": {"attackTimes": 5, "buyCount": 0})"),
        .lacks = R"({"arenaRank": {"attackTimes": 4}})"},
    {.name = "There is a limit of tries to buy",
        .request = C2S_ArenaRank_Buy{},
        .isOffered = &mayBuyTry,
        .has = today(R"("arenaRank": {"attackTimes": 5, "buyCount": 0})"),
        .lacks = R"({"arenaRank": {"attackTimes": 104, "buyCount": 99}})"},
    {.name = "Reviewers have stages of their own",
        .request = C2S_Majia_PVE_Result{"Examine_1"},
        .isOffered = [] { return *GameConfigManager::IsReviewStatus; }},
};

const OfferCase kTasksAndGoods[] = {
    {.name = "The board is renewed while a task is free",
        .request = C2S_Random_Task_RefResh{},
        .isOffered = [] { return RandomTaskData::Instance().CheckRefresh(); },
        .has = withTask(BountyOffered),
        .lacks = withTask(BountyInHand)},
    {.name = "There is a limit of tasks a day",
        .request = C2S_Random_Task_Finish{"1"},
        .isOffered = [] { return !RandomTaskData::Instance().CheckTaskDailyFinishNum(); },
        .has = withTask(BountyDone),
        .lacks = R"({"randomTaskVO": {"randomFinishNum": 99}})"},
    {.name = "The tavern has room for some heroes",
        .request = C2S_Trainhero_Train_Hero{HeroRecruitKind::Normal, 0},
        .isOffered = [] { return isOpen(HeroViewModel::recruits(), "0"); },
        .lacks = fmt::format(R"({{"instances": [{{"instanceId": 10002, "heros": {}}}]}})",
            listOf(70, R"("codeName": "Her_yunque", "level": 1)"))},
    {.name = "One hero a day comes for souls",
        .request = C2S_Trainhero_Train_Hero{HeroRecruitKind::Soul, 0},
        .isOffered = [] { return isOpen(HeroViewModel::recruits(), "3"); },
        .has = today(),
        .lacks = R"({"propertyTimesMap": {"Train_Req_Times": {"dailyTimes": 99}}})"},
    {.name = "Goods are sold in a market",
        .request = C2S_ShopSpecial_Mall{"goods_Item_Ite_AP_1"},
        .isOffered = [] { return isOpen(ShopViewModel::goods("Item"), "goods_Item_Ite_AP_1"); },
        .lacks = R"({"instances": [{"instanceId": 5, "codename": "Fountain"}]})"},
};

TEST_F(OfferTest, ClientOffersTheFunctionsThatTheServiceAccepts) {
  for (const OfferCase& each : kFunctions) check(each);
}
TEST_F(OfferTest, ClientOffersTheBattlesThatTheServiceAccepts) {
  for (const OfferCase& each : kBattles) check(each);
}
TEST_F(OfferTest, ClientOffersTheTasksAndGoodsThatTheServiceAccepts) {
  for (const OfferCase& each : kTasksAndGoods) check(each);
}

}  // namespace
}  // namespace Ostra
