#include "../BattleTest.h"
#include "app/Window.h"
#include "fight/Fight.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "raids/PlunderScene.h"
#include "raids/Raids.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"
#include "service/Cities.h"
#include "service/Match.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using GameBattle::BattleData;

// Whole raids of made-up lords on each other, led by chance: the same number is always the same fight. There are few
// here. OSTRA_FIGHTS=1000 in the environment tries the first thousand, OSTRA_FIGHTS=17-17 that one.
class Fights : public BattleTest {
protected:
  struct Plan {
    int32_t seed = 0;
    Json match;
    std::vector<Fight::Drop> drops;
    int32_t points = 0;     // for tactics
    bool isByHand = false;  // heroes cast when the player wants it
  };
  static constexpr int32_t kLatest = 600;  // step in which somebody comes

  Plan plan(int32_t number) {
    Random random(static_cast<uint64_t>(number));
    Plan plan{.seed = number, .match = match(random)};
    for (size_t hero = 0; hero < plan.match.at("heros").as_array().size(); ++hero)
      if (hero == 0 || random.whole(0, 3) > 0)
        plan.drops.push_back({random.whole(1, kLatest), hero,
            {static_cast<float>(random.whole(5, 24)), static_cast<float>(random.whole(3, 37))}});
    plan.points = random.whole(0, 20);
    plan.isByHand = random.whole(0, 2) == 0;
    return plan;
  }

  // One lord's city, and the heroes of another one who is about as strong.
  Json match(Random& random) {
    constexpr const char* kTactics[] = {
        "Spe_huojian", "Spe_zhiliao", "Spe_hanliu", "Spe_zhangu", "Spe_dizhen", "Spe_yinshen"};
    constexpr int32_t kHighest = 10, kMostLoot = 50'000;
    const int32_t hall = random.whole(1, kHighest + 1);
    const auto lord = [&](int32_t level) { return Lords::ofHall(level, static_cast<int64_t>(random.bits() >> 1)); };
    const int64_t attacker = lord(std::min(hall + 1, kHighest)), defender = lord(hall);
    JsonObject his = cities_.neighbour(attacker), theirs = cities_.neighbour(defender);
    const City::Request nothing;
    City from(cities_, tables_, his, nothing, attacker), to(cities_, tables_, theirs, nothing, defender);
    JsonObject match = matchOf(from, to, {random.whole(0, kMostLoot), random.whole(0, kMostLoot)});
    JsonArray& spells = match["spells"].as_array();
    const bool hasTactics = random.whole(0, 2) == 0;
    for (const char* const tactic : kTactics)
      if (hasTactics && random.whole(0, 2) == 0)
        spells.push_back({{"codeName", tactic}, {"level", random.whole(1, 6)}});
    invest(match, random);
    match["sameClanFlag"] = 1;  // the service hears nothing of fights in a clan
    return match;
  }

  // What players have and lords don't: laws, awakened heroes with more soldiers, relics.
  static void invest(JsonObject& match, Random& random) {
    constexpr const char* kBuffs[] = {
        "Buff_Feat_UnitHP_3", "Buff_Feat_UnitAttack_3", "Buff_Feat_BuildingAttack_3", "Buff_Feat_Law_war_3"};
    constexpr int32_t kAwakenings = 5, kRelics = 18, kTroops = 3;
    for (const char* const side : {"buffs", "oppBuffs"})
      for (const char* const buff : kBuffs)
        if (random.whole(0, 2) == 0) match[side].as_array().push_back(buff);
    for (const char* const side : {"heros", "oppHeros"})
      for (Json& hero : match[side].as_array()) {
        hero.as_object()["awakenCount"] = random.whole(0, 2) * random.whole(1, kAwakenings + 1);
        JsonArray& troops = hero.at("supportUnits").as_array();
        if (!troops.empty()) troops.resize(static_cast<size_t>(random.whole(1, kTroops + 1)), Json(troops[0]));
      }
    for (Json& building : match["oppCity"].at("instances").as_array())
      if (building.at("c") == "Shenqi") building.as_object()["shenqiId"] = std::to_string(random.whole(1, kRelics + 1));
  }

  // One that is seen is looked at now and then. Once nobody is to be led any more, time goes faster, too.
  Course watch(const Plan& plan, bool isSeen = false) {
    constexpr int kPictures = 1500;
    std::optional<Window> window;
    if (isSeen) window.emplace("Ostra", 1136, 640, Window::Kind::Offscreen);
    Fight fight([&] {
      if (isSeen && battleState().Frame > kLatest) {
        const bool isLed = plan.isByHand || !BattleData::Instance().Attacker->BattleSkillDatas.empty();
        if (!isLed) World::current().clock.setTimeScale(2);
        if (battleState().Frame % kPictures < 2) EXPECT_TRUE(window->picture());
      }
      step();
    });
    return courseOf([&] { fight.play(plan.drops); });
  }

  struct Fought {
    Course course;
    std::vector<std::string> records;
    std::string record;  // its whole text
  };
  Fought fight(const Plan& plan, bool isSeen = false) {
    Recorder::Instance().Clear();
    Recorder::Instance().matchJson = writeJson(plan.match);
    const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, plan.match);
    param->RandomSeed = plan.seed;
    param->StrategyPoint = plan.points;
    Fight([this] { step(); }).begin(std::make_shared<PlunderScene>(), param, plan.isByHand);
    Fought fought{.course = watch(plan, isSeen), .records = records(), .record = {}};
    fought.record = Recorder::Instance().MakeJson();
    return fought;
  }

  Course replay(const std::function<void()>& open) {
    const auto before = battle();
    open();
    waitUntil([&] { return battle() != before && battle() && battle()->IsInBattle; }, "the replay");
    return watch({});
  }
  // From what the device keeps.
  static void openOwn() { Raids::Replay(std::to_string(LocalRecordModel::all().front().ReportTime)); }
  // From what the service keeps, for whom it hit.
  static void openSuffered(JsonObject match) {
    Recorder& recorder = Recorder::Instance();
    recorder.RecordStringReset();
    const std::string start = recorder.StartString();
    const std::vector<std::string> gate{start}, city{"incityStatFlag" + start, recorder.RecordString(),
                                                    recorder.RandomRecordString(), recorder.CityEndString()};
    recorder.Clear();
    recorder.LoadServer(gate, true);
    recorder.LoadServer(city, false);
    match["level"] = match["honor"] = 1;
    Raids::ReplayReport({{"exInfo", writeJson(match)}, {"cityInfo", writeJson(match["oppCity"])}});
  }

  // What happened, in its order: who (his number and kind), what, when, and how.
  static std::vector<std::string> records() {
    std::vector<std::string> all;
    for (const auto& [step, records] : Recorder::Instance().castle.records)
      for (const std::shared_ptr<Record>& record : records) record->ToJson(all.emplace_back());
    return all;
  }
  // The first thing in which two battles differ, and what came before it. Empty: nothing does.
  static std::string difference(const std::vector<std::string>& a, const std::vector<std::string>& b) {
    const auto [mine, its] = std::ranges::mismatch(a, b);
    if (mine == a.end() && its == b.end()) return "";
    return fmt::format("'{}' and '{}', after '{}'", mine == a.end() ? "the end" : *mine,
        its == b.end() ? "the end" : *its, mine == a.begin() ? "the beginning" : *(mine - 1));
  }

  // "17-17", or how many from the first one on.
  static std::pair<int32_t, int32_t> wanted() {
    const char* const said = std::getenv("OSTRA_FIGHTS");
    const std::string text = said ? said : "3";
    const size_t dash = text.find('-');
    return dash == std::string::npos ? std::pair(1, std::stoi(text))
                                     : std::pair(std::stoi(text), std::stoi(text.substr(dash + 1)));
  }

private:
  const GameTables tables_{"content"};
  Store store_{{}};
  Cities cities_{tables_, parseJson(readFile("content/service/cities/new.json").value(), "a new city"), store_};
};

TEST_F(Fights, RepeatThemselves) {
  enterCity();
  const auto [first, last] = wanted();
  for (int32_t number = first; number <= last; ++number) {
    SCOPED_TRACE(fmt::format("fight {}", number));
    const Plan plan = this->plan(number);
    const Fought once = fight(plan);
    const auto open = [&] { number % 2 ? openSuffered(plan.match.as_object()) : openOwn(); };
    EXPECT_EQ(difference(once.course, replay(open)), "") << "in its replay";
    const Fought again = fight(plan, true);
    EXPECT_EQ(difference(once.records, again.records), "") << "fought again";
    EXPECT_TRUE(once.record == again.record) << "its random numbers, or its result";
  }
}

}  // namespace
}  // namespace Ostra
