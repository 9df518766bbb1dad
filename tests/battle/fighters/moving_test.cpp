#include "SiegeTest.h"
#include "abilities/Ability.h"
#include "fighters/FighterAttacks.h"
#include "ground/GridQueries.h"
#include "ground/PathGrid.h"

namespace Ostra::GameBattle {
namespace {

class MovingTest : public SiegeTest {
protected:
  static float aboveGround(const Fighter& fighter) {
    return fighter.transform().position().y - GridQueries::SceneHeight() -
           PathGrid::heightAt(fighter.movement->place());
  }
};

// The first knockback pushes the soldier off the terrace. The second knockback leads against the terrace: the soldier
// rises beside it, and lands on its edge when it falls.
TEST_F(MovingTest, KnockedBackFighterLandsOnTheGround) {
  std::vector<std::string> rows(24, std::string(24, '.'));
  for (int x = 6; x < 12; ++x) rows[x] = std::string(24, '3');
  draw(rows);
  const Ref<Fighter> fighter = soldier("Uni_daodun1", Camp::Self, {9, 12});
  for (const auto& [direction, end] :
      {std::pair(vec3(1, 0, 0), vec2(14, 12)), {vec3(-1, 0, 0), vec2(12, 12)}, {vec3(0, 0, 1), vec2(12, 17)}}) {
    fighter->movement->HitBack(direction, 0.1f, 0, 0, false);
    steps(10);
    EXPECT_GT(aboveGround(*fighter), 0.5f);
    steps(60);
    EXPECT_FALSE(fighter->movement->isHitBack);
    EXPECT_FLOAT_EQ(aboveGround(*fighter), 0);
    const vec2 place = fighter->movement->place();
    EXPECT_LT(glm::distance(place, end), 0.6f) << place.x << ' ' << place.y;
    EXPECT_TRUE(PathGrid::current().canStand(fighter->movement->place()));
  }
  EXPECT_GT(PathGrid::heightAt(fighter->movement->place()), 2);
}

TEST_F(MovingTest, FighterJumpsWhereNoPathLeads) {
  std::vector<std::string> rows(24, std::string(24, '.'));
  rows[8] = std::string(24, 'H');
  draw(rows);
  const Ref<Fighter> storehouse = building(BuildTID::OilWell, 1, {12, 10}),
                     fighter = soldier("Uni_daodun1", Camp::Self, {3, 12});
  bool leapt = false;
  for (int i = 0; i < 600 && storehouse->HP() == storehouse->MaxHP(); ++i) {
    steps(1);
    leapt |= fighter->movement->IsInAir();
  }
  EXPECT_TRUE(leapt);
  EXPECT_LT(storehouse->HP(), storehouse->MaxHP());
}

TEST_F(MovingTest, FighterDestroysWallsThatItCantJumpOver) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  const Ref<Fighter> hall = building(BuildTID::TownHall, 1, {14, 14});
  for (int32_t i = 10; i < 22; ++i)
    for (const ivec2 cell : {ivec2(i, 10), ivec2(22, i), ivec2(32 - i, 22), ivec2(10, 32 - i)})
      building(BuildTID::Wall, 1, cell);
  const Ref<Fighter> ram = soldier("Uni_chongche5", Camp::Self, {4, 15});
  for (int i = 0; i < 90 && hall && hall->HP() == hall->MaxHP(); ++i) steps(30);
  EXPECT_LT(hall->HP(), hall->MaxHP());
  EXPECT_FALSE(isGone(ram));
}

// When the fighter stops, its position is rounded. This must not move it out of range. The many starts make it stop at
// the very edge of its range, too.
TEST_F(MovingTest, FighterStaysWhereItHasStoppedToAttack) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  building(BuildTID::TownHall, 1, {22, 10});
  const Ref<Fighter> fighter = soldier("Uni_daodun1", Camp::Self, {18, 12});
  for (float start = 18; start < 18.03f; start += 0.0005f) {
    fighter->ResetAll();
    fighter->movement->PutAt({start, 12});
    steps(3);
    for (int i = 0; i < 150 && fighter->movement->isMove; ++i) steps(1);
    const vec2 place = fighter->movement->place();
    EXPECT_GT(place.x, 20);
    steps(40);
    EXPECT_EQ(fighter->movement->place(), place) << start;
  }
}

TEST_F(MovingTest, ChargeFromATerraceEndsBeforeTheBuilding) {
  std::vector<std::string> rows(24, std::string(24, '.'));
  for (int x = 12; x < 24; ++x) rows[x] = std::string(24, '3');
  draw(rows);
  building(BuildTID::TownHall, 1, {8, 10});
  const Ref<Fighter> rider = hero("Her_zhuifeng", Camp::Self, {13, 12});
  rider->SetProperty("MoveSpeed", 0.0f);
  rider->ActiveATKAbility->IsAutoCast = true;
  for (int i = 0; i < 900 && !rider->combat->IsCasting(); ++i) steps(1);
  while (rider->combat->IsCasting()) steps(1);
  EXPECT_LT(rider->movement->place().x, 12.4f);
  EXPECT_TRUE(PathGrid::current().canStand(rider->movement->place()));
  EXPECT_FLOAT_EQ(aboveGround(*rider), 0);
}

}  // namespace
}  // namespace Ostra::GameBattle
