#include "../OfferTest.h"
#include "buildings/MapRawData.h"
#include "core/GameConfigManager.h"
#include "modes/StageViewModel.h"
#include "modes/arena/ArenaViewModel.h"
#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Clans.h"
#include "net/messages/Heroes.h"
#include "panels/Panel_BuildMessageScript.h"
#include "raids/RaidViewModel.h"
#include "ranks/Duels.h"
#include "rules/Days.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/Globals.h"
#include "tasks/RandomTaskData.h"
#include "town/BuildingBuilder.h"
#include "viewmodels/HeroViewModel.h"
#include "viewmodels/WorkshopViewModel.h"

namespace Ostra {
namespace {

using enum BattleModeType;
using KvLib::GameSceneType;

constexpr const char *kStrongBot = "1000000001", *kBotBesideInTheArena = "1000000900";

// Returns changes to a city, as JSON: the military affairs "QuestEvent_1" are running, and the daily and weekly
// counters belong to the day of the test, because the service would reset older ones.
std::string today(std::string_view more = "") {
  // The day at which the clock of all tests starts.
  const WallTime now(std::chrono::sys_days{std::chrono::year{2026} / 3 / 14});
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

// Returns the report of a raid on the player. Later raids have higher ids. `revenge` 0: the player can take revenge;
// 2: they already have.
std::string reportOfRaid(int64_t id, int revenge = 0) {
  return fmt::format(R"({{"id": "{}", "time": {}, "attackerId": {}, "attackerName": "", "attackerLevel": 9,
      "attackerHonor": 0, "title": "", "activityTitle": "", "head": "", "res": [], "sneakSucceed": "false",
      "gateStar": 0, "gateRewardHonor": 0, "buidingScore": 0, "star": 0, "rewardHonor": 0, "heros": [], "revenge": {},
      "replayVersion": 1}})",
      id, 1773446400000 + id, kStrongBot, revenge);
}
std::string withReports(const std::vector<std::string>& reports) {
  return fmt::format(R"({{"reports": [{}]}})", fmt::join(reports, ", "));
}

constexpr const char* kArenaLineup = R"("arenaDefenseLineup": {"spells": [], "lineupHeros": [
    {"heroId": 101, "attackIndex": 1, "instanceId": 0, "pos": {"x": 0, "y": 0}}]})";

// Selects a building and taps a button of its menu. Returns true if the menu has this button, and the screen opens.
bool opens(int64_t building, std::string_view button, const char* screen) {
  const Ref<Object> scene = makeObject("Scene");
  const Ref<BuildingInfo> selected = scene->add<BuildingInfo>();
  selected->GUID = building;
  selected->SetData(city().GetByBuildID(building));
  const auto menu = screens().Show<Panel_BuildMessageScript>("Panel_BuildMessage");
  scene->add<BuildingBuilder>()->ShowBuildUI(true, selected);
  for (const Ref<Object>& each : menu->BottomButtonGroup->children())
    if (each->active() && each->name == button) menu->OnUIEvent_BuildUIClick(each);
  waitForScreens();
  const bool isOpen = screens().IsShow(screen);
  screens().Close(screen);
  destroy(scene);
  waitForScreens();
  return isOpen;
}
bool mayFightInTheArena() { return ArenaViewModel::Instance().missing(Arena).empty(); }
bool mayBuyTry() { return ArenaViewModel::Instance().priceOfTry(Preforming) > 0; }
bool mayGoOnAnExpedition() {
  const auto cities = StageViewModel::expedition();
  return std::ranges::any_of(cities, [](const Offer& city) { return isOpen(city); });
}

// Each case tests a request that a row of the table Function_unlock unlocks.
const OfferCase kFunctions[] = {
    {.name = "Clans",
        .request = C2S_Clan_Found{"云中"},
        .isOffered = [] { return opens(8, "juntuanjiemian", "Dialog_Kingdom"); },
        .has = R"({"instances": [{"instanceId": 8, "codename": "ClanBld", "pos": {"x": 1, "y": 1}}]})",
        .lacks = R"({"level": 7})"},
    {.name = "Talents",
        .request = C2S_USEREXINFO_TALENT_LIGNTEN{"ResProduce", "1"},
        .isOffered = [] { return UnlockFunctionHelper::IsUnlock("Button_tianfu"); },
        .lacks = R"({"level": 4})"},
    {.name = "The people's questions",
        .request = C2S_USEREXINFO_REWARD_GET{"1"},
        .isOffered = [] { return UnlockFunctionHelper::IsUnlock("Button_goverment"); },
        .lacks = R"({"level": 2})"},
    {.name = "Laws",
        .request = C2S_USEREXINFO_LAW_USE{"Feat_Law_harvest_1"},
        .isOffered = [] { return UnlockFunctionHelper::IsUnlock("Button_faling"); },
        .has = R"({"userExInfoVO": {"featTalent": {"Law_harvest": "1"}}})",
        .lacks = R"({"level": 6})"},
    {.name = "Bounties",
        .request = C2S_Random_Task_RefResh{},
        .isOffered = [] { return RandomTaskData::Instance().IsOpen(); },
        .lacks = R"({"instances": [{"instanceId": 10000, "level": 1}]})"},
    {.name = "Dismissing heroes",
        .request = C2S_Trainhero_Train_Hero_Resolve{104},
        .isOffered = [] { return opens(4, "xianji", "Panel_Altar"); },
        .lacks = R"({"level": 7})"},
    {.name = "Combining soldiers",
        .request = C2S_Unit_Evolution{{5001, 5002, 5003}},
        .isOffered = [] { return opens(2, "jinhua", "Panel_SoldierEvolution"); },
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
        .lacks = R"({"level": 4})"},
    {.name = "Opening old boxes",
        .request = C2S_Obstacle_Complete{},
        .building = 10013,
        .isOffered = [] { return opens(10013, "yichu", "Dialog_ObstaclesRemove"); },
        .lacks = R"({"level": 2})"},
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
    {.name = "The military affairs",
        .request = C2S_Affair_Init{0, "Quest_1_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(EventStagePev), "Quest_1_1"); },
        .has = today(),
        .lacks = R"({"level": 2})"},
    {.name = "The arena",
        .request = C2S_Battle_Begin{GameSceneType::Arena, kBotBesideInTheArena},
        .isOffered = &mayFightInTheArena,
        .has = today(kArenaLineup),
        .lacks = R"({"level": 3})"},
    {.name = "Event stages",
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
        .isOffered = [] { return canTap("Panel_WorldMap", "Button_Drill"); },
        .lacks = R"({"level": 7})"},
};

const OfferCase kBattles[] = {
    {.name = "A stage needs the previous one",
        .request = C2S_PVE_Init{"Exp_Mission_1_Small_2"},
        .isOffered = [] { return isOpen(StageViewModel::of(WorldMapStagePve), "Exp_Mission_1_Small_2"); },
        .has = R"({"stages": {"Exp_Mission_1_Small_1": {"star": 1, "times": 0}}})",
        .lacks = R"({"stages": {"Exp_Mission_1_Small_1": {"star": 0}}})"},
    {.name = "A stage has a daily limit of attempts",
        .request = C2S_PVE_Init{"Exp_Mission_1_Small_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(WorldMapStagePve), "Exp_Mission_1_Small_1"); },
        .has = today(),
        .lacks = R"({"stages": {"Exp_Mission_1_Small_1": {"star": 1, "times": 10}}})"},
    {.name = "The first battle can't be repeated",
        .request = C2S_PVE_Init{"First_Battle"},
        .isOffered = [] { return isOpen(StageViewModel::of(WorldMapStagePve), "First_Battle"); }},
    {.name = "A level needs the previous one",
        .request = C2S_PVE_Level_InitUnit{"PVE_2"},
        .isOffered = [] { return isOpen(StageViewModel::of(PVE), "PVE_2"); },
        .has = R"({"pveLevelVO": {"PVE_1": {"pveLevelId": "PVE_1", "star": 1, "battleTime": 0}}})",
        .lacks = R"({"pveLevelVO": {"PVE_1": {"star": 0}}})"},
    {.name = "A floor of the tower needs the previous one",
        .request = C2S_ClimbingTower_Init{"Tower_2"},
        .isOffered = [] { return isOpen(StageViewModel::of(ZivozideThreeArmyPve), "Tower_2"); },
        .has = today(R"("tower": 1)"),
        .lacks = R"({"tower": 0})"},
    {.name = "A floor of the tower can be won once a week",
        .request = C2S_ClimbingTower_Init{"Tower_1"},
        .isOffered = [] { return isOpen(StageViewModel::of(ZivozideThreeArmyPve), "Tower_1"); },
        .has = today(),
        .lacks = R"({"tower": 1})"},
    {.name = "A stage of the military affairs can be won once",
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
    {.name = "Duels have a daily limit",
        .request = C2S_Battle_Begin{GameSceneType::DuelBattleScene, kStrongBot},
        .isOffered = [] { return Duels::triesLeft() > 0; },
        .has = today(),
        .lacks = R"({"propertyIntValue": {"DailyBattleCityPvpTimes": 99}})"},
    {.name = "Each raid can be avenged once",
        .request = C2S_Revenge{"77"},
        .isOffered = [] { return canTap("Panel_BattleReport", "Button_Revenge"); },
        .has = withReports({reportOfRaid(77)}),
        .lacks = withReports({reportOfRaid(77, 2)})},
    {.name = "Players can't attack their own city",
        .request = C2S_Battle_Begin{GameSceneType::CityBattleScene, "70000001"},
        .isOffered = &Duels::canAttack},
    {.name = "Players can't attack much weaker players",
        .request = C2S_Battle_Begin{GameSceneType::CityBattleScene, "1000001000"},
        .isOffered = &Duels::canAttack},
    {.name = "The arena needs a lineup",
        .request = C2S_Battle_Begin{GameSceneType::Arena, kBotBesideInTheArena},
        .isOffered = &mayFightInTheArena,
        .has = today(kArenaLineup),
        .lacks = R"({"arenaDefenseLineup": {"lineupHeros": []}})"},
    {.name = "The arena has a daily limit of battles",
        .request = C2S_Battle_Begin{GameSceneType::Arena, kBotBesideInTheArena},
        .isOffered = &mayFightInTheArena,
        .has = today(kArenaLineup),
        .lacks = R"({"arena": {"times": 99}})"},
    {.name = "An extra attempt in the drill is sold only after the last one",
        .request = C2S_ArenaRank_Buy{},
        .isOffered = &mayBuyTry,
        .has = today(R"("arenaRank": {"attackTimes": 5, "buyCount": 0})"),
        .lacks = R"({"arenaRank": {"attackTimes": 4}})"},
    {.name = "Extra attempts have a daily limit",
        .request = C2S_ArenaRank_Buy{},
        .isOffered = &mayBuyTry,
        .has = today(R"("arenaRank": {"attackTimes": 5, "buyCount": 0})"),
        .lacks = R"({"arenaRank": {"attackTimes": 104, "buyCount": 99}})"},
    {.name = "Only reviewers can play the stages for reviewers",
        .request = C2S_Majia_PVE_Result{"Examine_1"},
        .isOffered = [] { return *GameConfigManager::IsReviewStatus; }},
};

const OfferCase kTasksAndGoods[] = {
    {.name = "A new board must replace at least one task",
        .request = C2S_Random_Task_RefResh{},
        .isOffered = [] { return RandomTaskData::Instance().CheckRefresh(); },
        .has = withTask(BountyOffered),
        .lacks = withTask(BountyAccepted)},
    {.name = "Tasks have a daily limit",
        .request = C2S_Random_Task_Finish{"1"},
        .isOffered = [] { return !RandomTaskData::Instance().CheckTaskDailyFinishNum(); },
        .has = withTask(BountyDone),
        .lacks = R"({"randomTaskVO": {"randomFinishNum": 99}})"},
    {.name = "The tavern has a maximum number of heroes",
        .request = C2S_Trainhero_Train_Hero{HeroRecruitKind::Normal, 0},
        .isOffered = [] { return isOpen(HeroViewModel::recruits(), "0"); },
        .lacks = fmt::format(R"({{"instances": [{{"instanceId": 10002, "heros": {}}}]}})",
            listOf(70, R"("codeName": "Her_yunque", "level": 1)"))},
    {.name = "One hero per day can be recruited for souls",
        .request = C2S_Trainhero_Train_Hero{HeroRecruitKind::Soul, 0},
        .isOffered = [] { return isOpen(HeroViewModel::recruits(), "3"); },
        .has = today(),
        .lacks = R"({"propertyTimesMap": {"Train_Req_Times": {"dailyTimes": 99}}})"},
    {.name = "The shop needs a market",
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

// The service keeps only the latest reports, and refuses a revenge for any other raid.
TEST_F(OfferTest, ReportOfANewRaidReplacesTheOldestOne) {
  const int64_t kept = Globals::number("BATTLE_LOG_NUM");
  std::vector<std::string> reports;
  for (int64_t id = kept; id > 0; --id) reports.push_back(reportOfRaid(id));
  become(withReports(reports));
  battleHooks().wasRaided(parseJson(reportOfRaid(kept + 1), "a report"));
  const auto shown = RaidViewModel::reports();
  ASSERT_EQ(std::ssize(shown), kept);
  EXPECT_EQ(shown.front().mark, std::to_string(kept + 1));
  EXPECT_EQ(shown.back().mark, "2");
}

}  // namespace
}  // namespace Ostra
