#include <sstream>

#include "BattleWatcher.h"
#include "SiegeTest.h"
#include "ground/PathGrid.h"

namespace Ostra::GameBattle {
namespace {

// Random battles between heroes, soldiers and buildings, on several maps.
class CrowdTest : public SiegeTest {
protected:
  static std::vector<std::string> map(int32_t kind) {
    if (kind == 0) return std::vector<std::string>(30, std::string(30, '.'));
    if (kind == 1) {  // a wall with a gap
      std::vector<std::string> rows(32, std::string(32, '.'));
      rows[12] = rows[13] = std::string(14, '#') + "..." + std::string(15, '#');
      return rows;
    }
    std::istringstream text(readFile("content/maps/map_grid_01.txt").value());  // with terraces
    std::vector<std::string> rows;
    for (std::string row; std::getline(text, row);) rows.push_back(row);
    return rows;
  }

  void begin(uint64_t seed) {
    constexpr const char* kHeroes[] = {"Her_yunque", "Her_shizhu", "Her_liehuo", "Her_baizhi", "Her_zhuifeng",
        "Her_tiechui", "Her_hanshuang", "Her_xiaoman", "Her_moyan", "Her_feihu"};
    constexpr const char* kSoldiers[] = {"Uni_daodun1", "Uni_gongshou1", "Uni_qibing1", "Uni_changqiang1",
        "Uni_yiguan1", "Uni_chongche1", "Uni_shibing1", "Uni_kulou1"};
    constexpr const char* kBuildings[] = {"TID_BUILDING_TOWNHALL", "TID_BUILDING_OILTANK", "TID_BUILDING_TUNTIAN",
        "TID_BUILDING_ZHUBICHANG", "TID_BUILDING_JIANTA", "TID_BUILDING_PAOTA", "TID_BUILDING_DAPAO",
        "TID_BUILDING_HANBINGTA", "TID_BUILDING_LIANNU", "TID_BUILDING_ZHILIAOTA", "TID_BUILDING_BARRACK"};
    Random random(seed);
    Recorder::Instance().InitRandomSeed(static_cast<int32_t>(seed));
    const std::vector<std::string> rows = map(random.whole(0, 3));
    draw(rows);
    const auto side = static_cast<int32_t>(rows.size());
    const auto any = [&](const auto& list) { return list[random.whole(0, static_cast<int32_t>(std::size(list)))]; };
    for (int32_t i = 0; i < 14; ++i)
      if (const ivec2 cell(random.whole(14, side - 5), random.whole(1, side - 5)); isRoom(cell))
        building(any(kBuildings), random.whole(1, 5), cell);

    const auto place = [&](int32_t from, int32_t to) {
      for (;;)
        if (const ivec2 at(random.whole(2 * from, 2 * to), random.whole(12, 2 * side - 12));
            PathGrid::current().isOpen(at))
          return vec2(at) * 0.5f;
    };
    for (int32_t i = random.whole(1, 4); i > 0; --i)
      hero(any(kHeroes), Camp::Self, place(6, 10), any(kSoldiers))->ActiveATKAbility->IsAutoCast = true;
    for (int32_t i = random.whole(6, 16); i > 0; --i) soldier(any(kSoldiers), Camp::Self, place(6, 10));
    for (int32_t i = random.whole(0, 8); i > 0; --i) soldier(any(kSoldiers), Camp::Enemy, place(15, side - 3));
    if (random.whole(0, 2)) hero(any(kHeroes), Camp::Enemy, place(15, side - 3));
  }

  static bool isRoom(ivec2 cell) {
    constexpr int32_t kLargest = 4;
    for (int32_t x = 0; x < kLargest; ++x)
      for (int32_t y = 0; y < kLargest; ++y) {
        const GridInfo& at = ground().GridArray(cell.x + x, cell.y + y);
        if (at.isBuild || at.gridType != PassGridType::CANPASS ||
            at.gridHeight != ground().GridArray(cell.x, cell.y).gridHeight)
          return false;
      }
    return true;
  }
};

TEST_F(CrowdTest, FightersBehavePlausiblyInRandomBattles) {
  constexpr uint64_t kBattles = 100;
  constexpr int kSteps = 25 * BattleState::kStepsASecond;
  int squeezes = 0;
  for (uint64_t seed = 1; seed <= kBattles; ++seed) {
    begin(seed);
    BattleWatcher watcher;
    for (int step = 0; step < kSteps && !battleUnits().AllEnemys.empty() && !battleUnits().Players.empty(); ++step) {
      steps(1);
      watcher.look(scene.SceneUnits());
    }
    EXPECT_THAT(watcher.faults, testing::IsEmpty()) << "Battle " << seed;
    squeezes += watcher.squeezes;
    clear();
  }
  EXPECT_LT(squeezes, static_cast<int>(kBattles) / 2);  // between walls there may be no room to avoid another model
}

struct CrowdInAWorldOfItsOwn : CrowdTest {
  void TestBody() override {}

  std::string courseAfter(int idleFrames) {
    frames(idleFrames);
    begin(7);
    std::string course;
    for (int i = 0; i < 600; ++i) {
      steps(1);
      for (const Ref<Fighter>& fighter : battleUnits().Players)
        course += fmt::format("{} {} {}\n", fighter->movement->place().x, fighter->movement->place().y, fighter->HP());
    }
    return course;
  }
};

TEST(Crowd, SameSeedGivesTheSameBattleEvenIfItStartsLater) {
  const std::string first = CrowdInAWorldOfItsOwn().courseAfter(0);
  EXPECT_TRUE(CrowdInAWorldOfItsOwn().courseAfter(1000) == first);
}

}  // namespace
}  // namespace Ostra::GameBattle
