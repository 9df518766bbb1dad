#include "../BattleTest.h"
#include "app/Window.h"
#include "fight/BattleTrace.h"
#include "fight/RandomRaid.h"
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

// Random raids between bots. Each raid has a number, which always means the same raid. The test suite plays a few of
// them. OSTRA_FIGHTS=1000 plays the first thousand, and OSTRA_FIGHTS=17-17 plays only the seventeenth.
class Fights : public BattleTest {
protected:
  // Plays the raid to its end. If `isSeen` is true, draws a picture from time to time after the last deployment, and
  // speeds up the game unless `isLed` is true. `isLed`: skills are cast by hand, or tactics are used.
  void watch(const std::vector<Fight::Deployment>& drops, bool isLed, bool isSeen = false) {
    constexpr int kPictures = 1500;
    std::optional<Window> window;
    if (isSeen) window.emplace("Ostra", 1136, 640, Window::Kind::Offscreen);
    Fight fight([&] {
      if (isSeen && battleState().Frame > RandomRaid::kLatest) {
        if (!isLed) World::current().clock.setTimeScale(2);
        if (battleState().Frame % kPictures < 2) EXPECT_TRUE(window->picture());
      }
      step();
    });
    fight.play(drops);
  }

  struct FoughtRaid {
    std::unique_ptr<BattleTrace> witness;
    std::vector<std::string> records;
    std::string record;  // the complete record as a text
  };
  FoughtRaid fight(const RandomRaid& raid, bool isSeen = false) {
    raid.begin([this] { step(); });
    FoughtRaid fought{.witness = std::make_unique<BattleTrace>(), .records = {}, .record = {}};
    watch(raid.deployments, raid.isByHand || !BattleData::Instance().Attacker->BattleSkillDatas.empty(), isSeen);
    fought.records = records();
    fought.record = Recorder::Instance().MakeJson();
    return fought;
  }

  std::unique_ptr<BattleTrace> replay(const std::function<void()>& open) {
    const auto before = battle();
    open();
    waitUntil([&] { return battle() != before && battle() && battle()->IsInBattle; }, "the replay");
    auto witness = std::make_unique<BattleTrace>();
    watch({}, false);
    return witness;
  }
  // Opens the replay that is stored on the attacker's device.
  static void openOwn() { Raids::Replay(std::to_string(LocalRecordModel::all().front().ReportTime)); }
  // Opens the replay that the defender would see. For this, converts the recorded raid to the service's format and
  // back.
  static void openSuffered(JsonObject match) {
    RandomRaid::reread();
    match["level"] = 1;
    match["honor"] = 1;
    Raids::ReplayReport({{"exInfo", writeJson(match)}, {"cityInfo", writeJson(match["oppCity"])}});
  }

  // Returns the records of the battle in their order. Each text contains the record id of the unit, the action, the
  // step and the details.
  static std::vector<std::string> records() {
    std::vector<std::string> all;
    for (const auto& [step, records] : Recorder::Instance().castle.records)
      for (const std::shared_ptr<Record>& record : records) record->ToJson(all.emplace_back());
    return all;
  }
  // Returns the first difference between two battles, with the record before it. Empty: there is no difference.
  static std::string difference(const std::vector<std::string>& a, const std::vector<std::string>& b) {
    const auto [mine, its] = std::ranges::mismatch(a, b);
    if (mine == a.end() && its == b.end()) return "";
    return fmt::format("'{}' and '{}', after '{}'", mine == a.end() ? "the end" : *mine,
        its == b.end() ? "the end" : *its, mine == a.begin() ? "the beginning" : *(mine - 1));
  }

  // Returns the numbers of the first and the last raid to play. OSTRA_FIGHTS contains a range such as "17-17", or a
  // count.
  static std::pair<int32_t, int32_t> wanted() {
    const char* const said = std::getenv("OSTRA_FIGHTS");
    const std::string text = said ? said : "3";
    const size_t dash = text.find('-');
    return dash == std::string::npos ? std::pair(1, std::stoi(text))
                                     : std::pair(std::stoi(text), std::stoi(text.substr(dash + 1)));
  }

  const GameTables tables_{"content"};
  ServiceDatabase store_{{}};
  Cities cities_{tables_, parseJson(readFile("content/service/cities/new.json").value(), "a new city"), store_};
};

TEST_F(Fights, BattleIsTheSameInItsReplayAndWhenFoughtAgain) {
  enterCity();
  const auto [first, last] = wanted();
  for (int32_t number = first; number <= last; ++number) {
    SCOPED_TRACE(fmt::format("fight {}", number));
    const RandomRaid raid(cities_, number);
    const FoughtRaid once = fight(raid);
    const auto open = [&] {
      if (number % 2)
        openSuffered(raid.match.as_object());
      else
        openOwn();
    };
    EXPECT_EQ(once.witness->differenceTo(*replay(open)), "") << "the replay differs from the battle";
    const FoughtRaid again = fight(raid, true);
    EXPECT_EQ(difference(once.records, again.records), "") << "the repeated battle differs";
    EXPECT_TRUE(once.record == again.record) << "the records differ in their random numbers or their result";
  }
}

}  // namespace
}  // namespace Ostra
