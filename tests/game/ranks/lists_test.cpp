#include "core/KvEventManager.h"
#include "ranks/ReportHeroItem.h"
#include "state/PlayerData.h"
#include "ui/WidgetTest.h"

namespace Ostra {
namespace {

class RankListsTest : public WidgetTest {
protected:
  RankListsTest() {
    player().SetUserID(7);
    player().SetName("ann");
    player().SetLevel(12);
    player().SetHonor(50);
  }
  static JsonObject row(int32_t rank, int64_t user, int32_t score = 0, int32_t heroes = 0) {
    JsonArray led;
    for (int32_t i = 0; i < heroes; ++i)
      led.push_back({{"heroId", i}, {"codename", "Her_yunque"}, {"advance", 1}, {"level", "30"}, {"tupoCount", 0},
          {"attackIndex", (i + 5) % 10}});
    return {{"rank", rank}, {"ranking", rank}, {"userId", user}, {"userName", fmt::format("player {}", user)},
        {"name", fmt::format("player {}", user)}, {"vipLevel", 0}, {"score", score}, {"title", nullptr},
        {"activityTitle", nullptr}, {"head", "1"}, {"heros", led}};
  }
  static std::vector<int64_t> ids(RankKind kind) {
    std::vector<int64_t> ids;
    for (const RankListModel& each : lists().of(kind).players) ids.push_back(each.UserID);
    return ids;
  }
  static RankLists& lists() { return RankLists::Instance(); }
  static int64_t ann() { return player().UserLongId(); }
};

TEST_F(RankListsTest, ListRemembersThePlayersLastRank) {
  constexpr auto kHonour = RankKind::Plunder;
  const RankListModel& own = lists().of(kHonour).own;
  const struct {
    JsonArray page;
    int32_t rank;
    std::vector<int64_t> players;
    const char* what;
  } kPages[] = {
      {{row(1, 10)}, RankList::kNoRank, {10}, "the player isn't in the list yet"},
      {{row(7, ann()), row(3, 11), row(1, 10), row(3, 12)}, 7, {10, 11, 12, ann()}, "the player is seventh"},
      {{row(1, 10)}, 7, {10}, "the player isn't on this page and keeps the last rank"},
      {{}, 7, {}, "the page is empty"},
  };
  for (const auto& each : kPages) {
    lists().read(kHonour, each.page);
    EXPECT_EQ(own.Rank, each.rank) << each.what;
    EXPECT_EQ(own.Score, 50) << each.what;
    EXPECT_EQ(own.UserName, "ann") << each.what;
    EXPECT_EQ(ids(kHonour), each.players) << each.what;
  }
  // A rank in one list doesn't change the rank in another list.
  EXPECT_EQ(lists().of(RankKind::Fight).ownRank, RankList::kNoRank);
}

TEST_F(RankListsTest, EachListUsesItsOwnScore) {
  lists().read(RankKind::Level, JsonArray{row(1, 10, 0, 10)});
  const RankListModel& first = lists().of(RankKind::Level).players.front();
  EXPECT_EQ(first.Score, 1);  // the score is a level, although the service sends experience
  EXPECT_EQ(lists().of(RankKind::Level).own.Score, 12);
  std::vector<int32_t> places;
  for (const RankListHero& hero : first.RankHeroList) places.push_back(hero.AttackIndex);
  // The slots of the first eight heroes; the client ignores all other heroes.
  EXPECT_EQ(places, (std::vector{9, 8, 7, 6, 5, 2, 1, 0}));

  lists().read(RankKind::Pvp, JsonArray{row(5, ann(), 0, 2)});
  EXPECT_EQ(lists().of(RankKind::Pvp).own.Rank, 5);
  EXPECT_EQ(lists().of(RankKind::Pvp).own.RankHeroList.size(), 2u);  // the heroes of the arena lineup

  for (const JsonArray& page : {JsonArray{row(2, ann(), 120)}, JsonArray{row(1, 10, 300)}}) {
    lists().read(RankKind::Add, page);
    // The last score stays, because only the service knows a newer one.
    EXPECT_EQ(lists().of(RankKind::Add).own.Score, 120);
  }

  player().SetUserID(8);  // another player has logged in
  lists().read(RankKind::Add, JsonArray{row(1, 10, 300)});
  EXPECT_EQ(lists().of(RankKind::Add).own.Score, 0);

  JsonObject damaged = row(2, 11);
  damaged["rank"] = "second";
  EXPECT_ANY_THROW(lists().read(RankKind::Cost, JsonArray{row(3, 10), damaged, row(1, 12)}));
  EXPECT_EQ(ids(RankKind::Cost), std::vector<int64_t>{10});
}

// Scripts read a rank list through a class, such as FightRankListModel. Its list leaves out the player's own entry.
TEST_F(RankListsTest, ScriptsFindAListByItsClassName) {
  const auto ask = [](const char* model, const char* name, const ValueList& arguments = {}) {
    return Type::named(model)->call(nullptr, name, arguments);
  };
  ask("FightRankListModel", "InitFightRankListModel",
      {TypeConverter<Json>::toValue(JsonArray{row(7, ann(), 20), row(3, 11, 90), row(1, 10, 300)})});
  const Value players = ask("FightRankListModel", "FightRankListModelList");
  std::vector<int32_t> strengths;
  for (const Value& each : players.as<ValueList>())
    strengths.push_back(typeOf<RankListModel>().get(&each.held<RankListModel>(), "FightNumber").as<int32_t>());
  EXPECT_EQ(strengths, (std::vector{300, 90}));
  EXPECT_EQ(ask("FightRankListModel", "MyPlunderRank"), Value(7));
  EXPECT_EQ(ask("RankLevelListModel", "MyExpLevelRank"), Value(RankList::kNoRank));
}

TEST_F(RankListsTest, ListEntryShowsAHeroOrAPlayer) {
  const auto hero = widget<ReportHeroItem>("ReportHero");
  for (const int32_t stars : {0, 3}) {
    hero->InitRankHeroItem(RankListHero{.HeroCodeName = "Her_yunque", .HeroStar = stars, .HeroLevel = 30});
    EXPECT_EQ(isShown(hero->Image_StarBG), stars > 0);
    for (size_t i = 0; i < 5; ++i) EXPECT_EQ(hero->StarLayout->child(i)->active(), std::cmp_less(i, stars));
  }
  EXPECT_EQ(hero->Text_Level->text, "Lv30");
  const auto player = widget<ReportHeroItem>("ReportPlayer");
  player->InitRankHeroItem("bob", "", "Tit_1", "1", 0);
  player->InitRankHeroItem("bob", "", "Tit_1", "1", 0);
  EXPECT_EQ(player->Text_Name->text, "bob");
  EXPECT_EQ(player->object().childCount(), 2u);  // the name and one portrait
}

TEST_F(RankListsTest, ChosenPlayerIsHighlightedInAllLists) {
  constexpr const char* kItem = R"({"ReportHeroItem": {}, "children": [{"name": "Text_Name", "Text": {}},
      {"name": "Image_Select"}, {"name": "Button_Click", "Image": {}, "GameButton": {}}]})";
  std::vector<Ref<ReportHeroItem>> items;
  for (const int64_t id : {10, 11}) {
    ArenaListModel shown;
    shown.UserID = id;
    items.push_back(make(kItem)->component<ReportHeroItem>());
    items.back()->InitRankHeroItem(shown);
  }
  for (const size_t chosen : {1, 0}) {
    items[chosen]->Button_Click->onEnableClick();
    for (size_t i = 0; i < items.size(); ++i) EXPECT_EQ(items[i]->Image_Select->active(), i == chosen);
  }
}

}  // namespace
}  // namespace Ostra
