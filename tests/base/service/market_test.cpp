#include <cmath>

#include "GameTablesOfContent.h"
#include "rules/Gear.h"
#include "rules/Heroes.h"
#include "rules/Prices.h"
#include "rules/Production.h"
#include "service/City.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/item_buffTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/vip_levelsTableItem.h"
#include "tables/workTableItem.h"

namespace Ostra {
namespace {

struct Trade {
  std::string name;
  rules::Price given;
  City::Prices got;
};

// Returns these trades: the goods of the market, the resources that gems buy, the contents of items and chests, what
// fragments can be combined into, and the refunds for dismissed heroes and dismantled armour.
std::vector<Trade> allTrades() {
  const GameTables& tables = tablesOfContent();
  const std::string price = "_price";
  std::vector<Trade> trades;
  for (const reqTableItem& row : tables.get<reqTableItem>()) {
    const std::string good = row.ListID.str();
    if (!good.starts_with("goods_") || good.ends_with(price)) continue;
    const City::Prices given = rules::pricesOf(tables, good + price);
    EXPECT_EQ(given.size(), 1u) << good;  // each good has a price in one currency
    trades.push_back({good, given.at(0), rules::pricesOf(tables, good)});
  }
  for (int amount = 100; amount <= 10'000'000; amount *= 10)
    for (const char* const resource : {"Gold", "Elixir"})
      trades.push_back({fmt::format("{} {}", amount, resource),
          {"Gem", "Gem", rules::gemsForResources(amount, tables.get<globalsTableItem>())},
          {{"Res", resource, amount}}});
  for (const ItemTableItem& item : tables.get<ItemTableItem>())
    if (!item.Output.empty())
      trades.push_back({item.ListID.str(), {"Ite", item.ListID.str(), 1}, rules::pricesOf(tables, item.Output)});
  for (const SpoilTableItem& spoil : tables.get<SpoilTableItem>())
    trades.push_back(
        {spoil.ListID.str(), {"Spo", spoil.ListID.str(), 1}, rules::pricesOf(tables, "req_" + spoil.ListID.str())});
  for (const FragmentTableItem& whole : tables.get<FragmentTableItem>())
    if (!whole.TargetID.empty())
      trades.push_back({whole.ListID.str(), {"Fra", whole.ListID.str(), whole.Num}, {{"", whole.TargetID.str(), 1}}});
  for (const heroTableItem& hero : tables.get<heroTableItem>())
    if (hero.IsDecompose)
      trades.push_back(
          {hero.ListID.str(), {"Her", hero.ListID.str(), 1}, rules::HeroUpgradeRules(tables).dismissal(hero)});
  for (const UserArmorTableItem& armour : tables.get<UserArmorTableItem>()) {
    const int32_t needed = tables.get<FragmentTableItem>().find(armour.DecomposeReturn)->Num;
    trades.push_back({armour.ListID.str(), {"Arm", armour.ListID.str(), 1},
        {{"Fra", armour.DecomposeReturn.str(), rules::armourFragments(needed)}}});
  }
  return trades;
}

// Finds trades that players could repeat for an endless profit, such as gold for gems and these gems for more gold. At
// first, each thing is worth 1. In each round, a thing becomes worth at least as much as what it can buy. If the
// values still rise in the last round, there is such a profit. Returns the trades that raised a value in that round.
std::vector<std::string> cyclesIn(const std::vector<Trade>& trades) {
  constexpr int kRounds = 1000;
  std::map<std::string, double> worths;
  const auto worth = [&](const rules::Price& thing) -> double& {
    return worths.try_emplace(thing.type, 1).first->second;
  };
  std::vector<std::string> dearer;
  for (int round = 0; round < kRounds; ++round) {
    dearer.clear();
    for (const Trade& trade : trades) {
      double all = 0;
      for (const rules::Price& each : trade.got) all += each.num * worth(each);
      double& own = worth(trade.given);
      if (all / trade.given.num <= own * (1 + 1e-9)) continue;
      own = all / trade.given.num;
      dearer.push_back(trade.name);
    }
    if (dearer.empty()) break;
    if (std::ranges::any_of(worths, [](const auto& each) { return each.second > 1e200; })) break;
  }
  return dearer;
}

TEST(Market, NoCycleOfTradesGivesAProfit) {
  std::vector<Trade> trades = allTrades();
  EXPECT_GT(trades.size(), 30u);
  EXPECT_THAT(cyclesIn(trades), testing::IsEmpty());

  // Adds a trade that gives a profit: the gems in this chest buy more gold than the chest costs.
  trades.push_back({"a chest of gems", {"Res", "Gold", 9000}, {{"Gem", "Gem", 50}}});
  EXPECT_THAT(cyclesIn(trades), testing::Contains("a chest of gems"));
}

// What things would cost without a chest. Food counts like gold.
struct Worth {
  double gems = 0, gold = 0;

  double inGems() const { return gems + rules::gemsForResources(gold, tablesOfContent().get<globalsTableItem>()); }
};

City::Prices contentOf(const rules::Price& thing) {  // empty: it isn't a chest
  const GameTables& tables = tablesOfContent();
  if (thing.catalog == "Spo") return rules::pricesOf(tables, "req_" + thing.type);
  const auto* const item = tables.get<ItemTableItem>().find(thing.type);
  if (!item || item->Output.empty()) return {};
  City::Prices content = rules::pricesOf(tables, item->Output);
  return content[0].catalog == "Pnt" ? City::Prices() : content;  // a potion restores points
}

Worth worthOf(const City::Prices& things);

// Returns the worth of one thing: of the content if it is a chest, else its price in the market or the workshop.
Worth worthOf(const rules::Price& thing) {
  if (thing.catalog == "Gem") return {.gems = 1};
  if (thing.catalog == "Res") return {.gold = 1};
  const GameTables& tables = tablesOfContent();
  const auto each = [&](const City::Prices& given, std::string_view got) {
    const Worth all = worthOf(given);
    const int32_t num = rules::pricesOf(tables, got).at(0).num;
    return Worth{all.gems / num, all.gold / num};
  };
  const auto brings = [&](std::string_view row) {
    const City::Prices got = rules::pricesOf(tables, row);
    return got.size() == 1 && got[0].type == thing.type;
  };
  if (const City::Prices content = contentOf(thing); !content.empty()) return worthOf(content);
  for (const std::string_view shop : {"goods_Item_", "goods_Mystety_"})
    if (const std::string good = fmt::format("{}{}", shop, thing.type); tables.get<reqTableItem>().find(good))
      return each(rules::pricesOf(tables, good + "_price"), good);
  for (const workTableItem& work : tables.get<workTableItem>())
    if (brings(work.OutPutReq)) return each(rules::pricesOf(tables, work.InPutReq), work.OutPutReq);
  // Research points can't be bought. A task of the town hall brings either some of them or food.
  if (brings("req_feat_event_5")) return each(rules::pricesOf(tables, "req_feat_event_2"), "req_feat_event_5");
  ADD_FAILURE() << thing.type << " has no price";
  return {};
}

Worth worthOf(const City::Prices& things) {
  Worth all;
  for (const rules::Price& thing : things) {
    const Worth each = worthOf(thing);
    all.gems += each.gems * thing.num;
    all.gold += each.gold * thing.num;
  }
  return all;
}

TEST(Market, NoChestOrPackCostsMoreThanItsContentIsWorth) {
  const GameTables& tables = tablesOfContent();
  std::vector<Trade> sold;
  for (const Trade& trade : allTrades())
    if (trade.name.starts_with("goods_") && !contentOf(trade.got[0]).empty()) sold.push_back(trade);
  for (const vip_levelsTableItem& level : tables.get<vip_levelsTableItem>())
    sold.push_back({level.VIPGiftOutput.str(), rules::pricesOf(tables, level.VIPGiftRequire).at(0),
        rules::pricesOf(tables, level.VIPGiftOutput)});
  EXPECT_GT(sold.size(), 15u);
  for (const Trade& trade : sold) {
    const Worth worth = worthOf(trade.got);
    const bool isForGems = trade.given.catalog == "Gem";
    EXPECT_LE(trade.given.num, isForGems ? worth.inGems() : worth.gold) << trade.name;
    if (!isForGems) EXPECT_EQ(worth.gems, 0) << trade.name;
  }
}

// From level 3 on, a mine or a farm that is collected four times a day produces more than the gems would buy.
TEST(Market, SpeedUpOfAProducerIsWorthItsPrice) {
  using std::chrono::hours, std::chrono::seconds;
  constexpr hours kPause{6};
  constexpr WallTime kStart;
  const GameTables& tables = tablesOfContent();
  int32_t offers = 0;
  for (const item_buffTableItem& row : tables.get<item_buffTableItem>()) {
    const buildingsTableItem* const building = tables.get<buildingsTableItem>().find(row.Group.str() + "3");
    if (!building || building->ResourcePerHour == 0) continue;
    ++offers;
    const rules::Producer producer{building->ResourcePerHour, building->ResourceMax};
    const rules::ProductionSpeedUp speedUp{kStart, kStart + seconds(row.Time), row.BuffRate};
    int32_t more = 0;
    for (WallTime visit = kStart; visit < speedUp.end; visit += kPause)
      more += rules::produced(producer, 0, visit, visit + kPause, speedUp) -
              rules::produced(producer, 0, visit, visit + kPause);
    EXPECT_GE(
        rules::gemsForResources(more, tables.get<globalsTableItem>()), rules::pricesOf(tables, row.CostReq).at(0).num)
        << row.ListID.view();
  }
  EXPECT_EQ(offers, 4);
}

}  // namespace
}  // namespace Ostra
