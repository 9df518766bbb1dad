#include <sstream>

#include "../../base/service/GameTablesOfContent.h"
#include "../fighters/SiegeTest.h"
#include "fighters/PathsThroughObstacles.h"
#include "fighters/UnitPositions.h"
#include "service/BotPlayers.h"
#include "tables/buildingsTableItem.h"

namespace Ostra::GameBattle {
namespace {

// Path finding in cities of bots, which players raid.
class CitiesTest : public SiegeTest {
protected:
  CitiesTest() {
    std::istringstream text(readFile("content/maps/map_grid_01.txt").value());
    for (std::string row; std::getline(text, row);) rows_.push_back(row);
  }

  std::vector<Ref<Fighter>> buildingsOf(int64_t bot) {
    draw(rows_);
    std::vector<Ref<Fighter>> buildings;
    const StoredCity city = botPlayers_.city(bot);
    for (const Json& thing : city.at(field::kThings).as_array()) {
      const std::string name = jsonText(thing.at("codename"));
      const Json& at = thing.at("pos");
      const auto* const row = ExcelData::GetbuildingsDic().find(name + "1");
      if (!row || row->TID == BuildTID::GATE) continue;
      const Building info =
          stand(std::string(row->TID), 1, {at.at("x").to_number<int32_t>(), at.at("y").to_number<int32_t>()});
      const Ref<Fighter> fighter = info->object().child("Build")->add<Fighter>();
      fighter->buildInfo = info;
      fighter->BuildData = info->data;
      buildings.push_back(fighter);
    }
    return buildings;
  }

  // Returns whether the fighter can reach the building by walking, by jumping, or by destroying what blocks the path.
  static bool canReach(const Fighter& fighter, const Fighter& building) {
    if (UnitPositions::Instance().attackPosition(fighter, building).place) return true;
    const auto place =
        UnitPositions::Instance().attackPosition(fighter, building, UnitPositions::PathType::OverObstacles).place;
    const PathsThroughObstacles::Path way =
        PathsThroughObstacles::current().find(fighter.movement->place(), place.value_or(building.movement->place()));
    return !way.turns.empty() || way.blockingBuilding;
  }

private:
  std::vector<std::string> rows_;
  const BotPlayers botPlayers_{
      tablesOfContent(), parseJson(readFile("content/service/cities/new.json").value(), "new.json")};
};

// The fighter starts at two places below the terraces, and on the highest terrace.
TEST_F(CitiesTest, FightersCanReachEveryBuilding) {
  constexpr int64_t kCities = 100;  // cities of all sizes
  for (int64_t i = 0; i < kCities; ++i) {
    const int64_t bot = BotPlayers::kAbove + 1 + i * BotPlayers::kCount / kCities;
    const std::vector<Ref<Fighter>> buildings = buildingsOf(bot);
    ASSERT_GT(buildings.size(), 10u);
    for (const vec2 from : {vec2(7, 3), vec2(20, 38), vec2(38, 25)}) {
      const Ref<Fighter> fighter = soldier("Uni_daodun1", Camp::Self, from);
      for (const Ref<Fighter>& building : buildings)
        EXPECT_TRUE(canReach(*fighter, *building))
            << "bot " << bot << " " << building->BuildData->tid << " from " << from.x;
      scene.RemoveUnit(fighter);
      destroyNow(fighter->object());
    }
    for (const Ref<Fighter>& building : buildings) destroyNow(building->buildInfo->object());
    battleUnits().Players.clear();
  }
}

}  // namespace
}  // namespace Ostra::GameBattle
