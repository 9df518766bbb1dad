#include "../OfferTest.h"
#include "../PlayerTest.h"
#include "buildings/MapRawData.h"
#include "modes/arena/ArenaViewModel.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "panels/CityViewModel.h"
#include "rules/Days.h"
#include "tables/workTableItem.h"
#include "town/BuildingInfo.h"
#include "viewmodels/HeroViewModel.h"
#include "viewmodels/Particulars.h"
#include "viewmodels/WorkshopViewModel.h"

// The reasons why the player can't do something.
namespace Ostra {
namespace {

constexpr int64_t kHall = 10000, kVault = 10003, kWork = 1;
constexpr const char *kNormalRecruit = "0", *kPoor = R"({"gold": 0, "food": 0})",
                     *kNineVouchers = R"({"item": {"goods": [{"type": "Ite_trainhero_1", "num": 9}]}})";

std::string missingOf(const std::vector<Offer>& offers, std::string_view tid) {
  const auto offer = std::ranges::find(offers, tid, &Offer::tid);
  return offer == offers.end() ? "not offered" : offer->missing;
}
std::string upgradeOf(int64_t id) { return CityViewModel::upgrade(city().GetByBuildID(id)).missing; }
std::string tenRecruits() { return HeroViewModel::tenRecruits(kNormalRecruit).missing; }
std::string sourceOfMagicStones() { return Particulars::of(ShowItemType::Token, "Tok_10").source; }

std::string atLevel(int64_t building, int level) {
  return fmt::format(R"({{"instances": [{{"instanceId": {}, "level": {}}}]}})", building, level);
}
std::string withJobs(int count, int64_t finish) {
  return fmt::format(R"({{"instances": [{{"instanceId": {}, "taskList": {}}}]}})", kWork,
      listOf(count, fmt::format(R"("codename": "Work_1", "taskType": 14, "startTime": 1773440000000, "finishTime": {},
          "buffUsed": false)",
                        finish)));
}
// Returns a city with a tavern of the first level, which houses 30 heroes. The last free recruit was just now.
std::string withHeroes(int count) {
  return fmt::format(R"({{"attackLineup": {{"lineupHeros": []}}, "instances": [{{"instanceId": 10002, "level": 1,
      "att": [{{"codeName": "midTime", "value": 1773446400000}}], "heros": {}}}]}})",
      listOf(count, R"("codeName": "Her_yunque", "level": 1)"));
}

struct Reason {
  std::string text;
  std::string (*shown)();
  std::string city = "{}", more = "{}";
};

TEST_F(OfferTest, PlayerLearnsTheReasonThatHelps) {
  const int64_t now = wallTime.time_since_epoch() / std::chrono::milliseconds(1), hour = 3'600'000;
  const int32_t levelForStones = tablesOfContent().get<workTableItem>().find("Work_4")->UnlockWorkLevel;
  const Reason kReasons[] = {
      // The player is also too poor, but sees the reason that money can't solve.
      {"数量已达上限", [] { return missingOf(CityViewModel::decorations(), "TID_DECORATE_FOUNTAIN"); },
          R"({"instances": [{"instanceId": 8, "codename": "Fountain", "pos": {"x": 1, "y": 1}},
              {"instanceId": 9, "codename": "Fountain", "pos": {"x": 1, "y": 1}}]})",
          kPoor},
      {"城主府4级后可以再建", [] { return missingOf(CityViewModel::buildings("Resource"), "TID_BUILDING_GOLDVAULT"); },
          atLevel(kHall, 3), kPoor},
      {"工坊还有活没做完，或者没有领取", [] { return upgradeOf(kWork); }, withJobs(1, now + hour), kPoor},
      {"资源不足", [] { return upgradeOf(kVault); }, kPoor},

      {"国库太小，先升级或增建国库", [] { return upgradeOf(kHall); }, atLevel(kHall, 5), R"({"gold": 9000})"},
      {"粮仓太小，先升级或增建粮仓", [] { return upgradeOf(kHall); }, atLevel(kHall, 6), R"({"food": 9000})"},

      {"酒馆住满了，升级酒馆", [] { return missingOf(HeroViewModel::recruits(), kNormalRecruit); }, withHeroes(30)},
      {"酒馆住满了，升级酒馆", &tenRecruits, withHeroes(30)},
      {"空位不到10个，升级酒馆", &tenRecruits, withHeroes(21)},
      {"招募令不足，商店可得", &tenRecruits, kNineVouchers},
      {"", &tenRecruits, withHeroes(20)},

      {"工坊排满了", [] { return missingOf(WorkshopViewModel::products(), "Work_1"); }, withJobs(10, now + hour)},
      {"工坊满了，先领取做好的", [] { return missingOf(WorkshopViewModel::products(), "Work_1"); },
          withJobs(10, now - hour)},

      {fmt::format("来源：工坊（工坊{}级后）", levelForStones), &sourceOfMagicStones,
          atLevel(kWork, levelForStones - 1)},
      {"来源：工坊", &sourceOfMagicStones, atLevel(kWork, levelForStones)},
      {"来源：商店", [] { return Particulars::of(ShowItemType::Item, "Ite_trainhero_1").source; }},
      {"来源：登云塔（城主6级后）", [] { return Particulars::of(ShowItemType::Fragment, "Fra_Equ_tiejian").source; },
          R"({"level": 5})"},

      {"今日次数已用完，再战一次需要20钻石",
          [] { return ArenaViewModel::Instance().missing(BattleModeType::Preforming); },
          fmt::format(R"({{"gem": 0, "secrets": {{"day": {}, "week": {}}},
              "arenaRank": {{"attackTimes": 5, "buyCount": 0}}}})",
              rules::dayOf(wallTime), rules::weekOf(wallTime))},
      {"今日次数已用完", [] { return ArenaViewModel::Instance().missing(BattleModeType::Arena); },
          R"({"arena": {"times": 99}})"},
  };
  for (const Reason& each : kReasons) {
    become(each.city, each.more);
    EXPECT_EQ(each.shown(), each.text) << each.city << each.more;
  }
}

const OfferCase kCases[] = {
    {.name = "Ten heroes need ten free places",
        .request = C2S_Trainhero_Train_Hero_10{HeroRecruitKind::Normal},
        .building = 10002,
        .isOffered = [] { return tenRecruits().empty(); },
        .lacks = withHeroes(21)},
    {.name = "Ten heroes need ten vouchers",
        .request = C2S_Trainhero_Train_Hero_10{HeroRecruitKind::Normal},
        .building = 10002,
        .isOffered = [] { return tenRecruits().empty(); },
        .lacks = kNineVouchers},
    {.name = "Gems buy only as much gold as the vault holds",
        .request = C2S_Gem_Buy_Res{"Gold", 81000},
        .building = kHall,
        .isOffered = [] { return upgradeOf(kHall) == textOf("UI_CityOffer_Cost"); },
        .has = R"({"gold": 9000, "instances": [{"instanceId": 10000, "level": 5}, {"instanceId": 10003, "level": 5}]})",
        .lacks = atLevel(kVault, 1)},
};

TEST_F(OfferTest, ReasonsAreTheOnesOfTheService) {
  for (const OfferCase& each : kCases) check(each);
}

class ReasonsOnScreens : public PlayerTest {};

TEST_F(ReasonsOnScreens, LargerStorageIsOfferedInsteadOfGoldThatWouldNotFit) {
  enterCity(R"({"gold": 3000, "gem": 9000, "level": 30, "exp": 140000,
      "instances": [{"instanceId": 10000, "level": 5}, {"codename": "Work", "level": 5, "pos": {"x": 15, "y": 14}}]})");
  tapBuilding("TownHall");
  tap("升级");
  EXPECT_EQ(read("Dialog_BuildingUpgrade/Text_Missing"), "国库太小，先升级或增建国库");
  tap("升级国库");
  tap("Dialog_MessageUI/Button_OK");
  waitUntil([this] { return read("Dialog_BuildingUpgrade/Text_Title") == "升级国库"; }, "the upgrade of the vault");
  close("Dialog_BuildingUpgrade");

  // Gems don't help if the town hall must grow first.
  PlayerInfo::Pd().SetGold(0);
  tapBuilding("Work");
  tap("升级");
  EXPECT_EQ(read("Dialog_BuildingUpgrade/Text_Missing"), "需要城主府6级");
  EXPECT_FALSE(sees("补齐"));
  close("Dialog_BuildingUpgrade");

  // The first opponent is free.
  screens().Show("Dialog_SearchEnemy");
  waitFor("Dialog_SearchEnemy/Text_Has");
  EXPECT_FALSE(sees("补齐"));
}

TEST_F(ReasonsOnScreens, FullTavernDoesNotPromiseAFreeRecruit) {
  enterCity(withHeroes(30));
  tapBuilding("TrainHero");
  tap("招募");
  EXPECT_EQ(read("Panel_RecruitUI/Text_Time"), "酒馆住满了，升级酒馆");
}

TEST_F(ReasonsOnScreens, TavernSaysWhyTenHeroesCannotCome) {
  enterCity(withHeroes(21));
  tapBuilding("TrainHero");
  tap("招募");
  waitFor("空位不到10个，升级酒馆");
}

}  // namespace
}  // namespace Ostra
