#include "../BattleTest.h"
#include "fight/Fight.h"
#include "heroes/BuildingAddress.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "net/messages/Battles.h"
#include "raids/PlunderScene.h"
#include "raids/Raids.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"

namespace Ostra {
namespace {

// Whole raids on made-up cities, led by chance. There are few here: OSTRA_FIGHTS=1000 in the environment tries as many.
class Fights : public BattleTest {
protected:
  Fights() { local().player("ann", writeJson(Fight::attackers({13, 16, 19, 22, 25, 28, 31, 34}))); }

  struct Plan {
    int32_t seed = 0;
    std::vector<Fight::Drop> drops;
    static constexpr int32_t kLatest = 600;
    explicit Plan(int32_t number) : seed(number) {
      constexpr int32_t kLineup = 8;
      Random random(static_cast<uint64_t>(number));
      for (int32_t hero = 0; hero < kLineup; ++hero)
        if (hero == 0 || random.whole(0, 3) > 0)
          drops.push_back({random.whole(1, kLatest), static_cast<size_t>(hero),
              {static_cast<float>(random.whole(5, 24)), static_cast<float>(random.whole(3, 37))}});
    }
  };

  Json opponent() {
    Json match;
    do {
      match = nullptr;
      BuildingAddress::townHall().ask<Json>(
          C2S_Search_opponents(), Callback<const Json&>([&](const Json& found) { match = found; }));
      waitUntil([&] { return !match.is_null(); }, "an opponent");
    } while (!match.as_object().contains("oppCity"));  // now and then it is a stage
    match.as_object()["sameClanFlag"] = 1;             // the service hears nothing of fights in a clan
    return match;
  }

  // Once all have come, time may go faster; then he looks at it now and then, too.
  Course watch(const std::vector<Fight::Drop>& drops, float speed = 1) {
    constexpr int kPictures = 200;
    Fight fight([&] {
      if (speed != 1 && battleState().Frame > Plan::kLatest) {
        World::current().clock.setTimeScale(speed);
        if (battleState().Frame % kPictures < 2)
          savePicture((std::filesystem::temp_directory_path() / "fight.png").string());
      }
      step();
    });
    return courseOf([&] { fight.play(drops); });
  }

  struct Fought {
    Course course;
    std::vector<std::string> records;
    std::string record;  // its whole text
  };
  Fought fight(const Json& match, const Plan& plan, float speed = 1) {
    Recorder::Instance().Clear();
    Recorder::Instance().matchJson = writeJson(match);
    const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, match);
    param->RandomSeed = plan.seed;
    Fight([this] { step(); }).begin(std::make_shared<PlunderScene>(), param);
    Fought fought{.course = watch(plan.drops, speed), .records = records(), .record = {}};
    fought.record = Recorder::Instance().MakeJson();
    return fought;
  }

  Course replay() {  // from what the device keeps
    const auto before = battle();
    Raids::Replay(std::to_string(LocalRecordModel::all().front().ReportTime));
    waitUntil([&] { return battle() != before && battle() && battle()->IsInBattle; }, "the replay");
    return watch({});
  }

  // What happened, in its order: who (his number and kind), what, when, and how.
  static std::vector<std::string> records() {
    std::vector<std::string> all;
    for (const auto& [step, records] : Recorder::Instance().castle.records)
      for (const std::shared_ptr<Record>& record : records) record->ToJson(all.emplace_back());
    return all;
  }
  // Where two battles part.
  static std::string difference(const Fought& a, const Fought& b) {
    const auto [mine, its] = std::ranges::mismatch(a.records, b.records);
    if (mine == a.records.end() || its == b.records.end()) return a.record == b.record ? "" : "their random numbers";
    return fmt::format("{} and {}, after {}", *mine, *its, mine == a.records.begin() ? "the beginning" : *(mine - 1));
  }
};

TEST_F(Fights, RepeatThemselves) {
  enterCity();
  const char* const wanted = std::getenv("OSTRA_FIGHTS");
  for (int number = 1; number <= (wanted ? std::atoi(wanted) : 3) && !HasFailure(); ++number) {
    const Json match = opponent();
    const Plan plan(number);
    const Fought first = fight(match, plan);
    EXPECT_EQ(replay(), first.course) << "replay " << number;
    const Fought again = fight(match, plan, 2);
    EXPECT_EQ(difference(first, again), "") << "fight " << number;
  }
}

}  // namespace
}  // namespace Ostra
