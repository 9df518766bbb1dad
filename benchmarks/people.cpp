#include "Bench.h"
#include "ground/GameMapData.h"
#include "ground/Ground.h"
#include "units/SceneUnits.h"
#include "units/Stroll.h"
#include "units/UnitVisual.h"
#include "units/UnitWalk.h"

namespace Ostra::bench {
namespace {

constexpr int kPeople = 300;
constexpr int32_t kSide = Ground::kMostCells;

// Streets between blocks of houses.
void buildGround() {
  ground().resize(kSide, kSide);
  for (int32_t x = 0; x < kSide; ++x)
    for (int32_t y = 0; y < kSide; ++y)
      ground().buildCell(x, y, {x % 4 < 2 && y % 5 < 3 ? MapGridEdit::MapGridType::MAP_GRID_TYPE_BARRIER : 0, 0});
  ground().MapCenter = makeObject("MapCenter");
}

const BenchmarkSuite kPeopleSet("people", [] {
  World world;
  world.clock.setFixedDelta(0.1f);
  buildGround();
  makeObject("Units")->add<SceneUnits>();
  for (int i = 0; i < kPeople; ++i) {
    const Ref<Object> made = makeObject("Somebody");
    const Ref<GameBattle::BaseObject> unit = made->add<GameBattle::BaseObject>();
    made->add<Stroll>();
    made->add<UnitWalk>()->PutAt(vec2(i % 15 * 4 + 3, i / 15 * 3));
    made->add<UnitVisual>()->model = makeObject("Model", made);
    unit->InitAI(GameBattle::BaseObject::Kind::People, GameBattle::BaseObject::Camp::Enemy, "", false);
    unit->StartAI(true);
  }
  for (int i = 0; i < 100; ++i) world.step(0.1);  // until some units stand and others walk
  duration("people_step_of_300", "us", 200, [&] { world.step(0.1); });
});

}  // namespace
}  // namespace Ostra::bench
