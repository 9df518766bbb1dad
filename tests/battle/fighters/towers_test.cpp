#include "SiegeTest.h"
#include "fighters/FighterAttacks.h"

namespace Ostra::GameBattle {
namespace {

class TowersTest : public SiegeTest {
protected:
  static constexpr int32_t kLevel = 5;  // the lowest level at which towers can be converted

  struct Siege {
    float damage = 0;    // health that the attackers lost
    float health = 0;    // health of the towers at the end
    float slowed = 0;    // seconds for which the attackers were slow, summed over all attackers
    int knockbacks = 0;  // most knockbacks of an attacker between two of its attacks
  };

  // Lets soldiers or heroes attack towers that stand in a row, until one side is dead, for at most 40 seconds.
  Siege siege(const std::string& tid, int towers, const std::string& attacker, int attackers) {
    constexpr int kSide = 36, kRow = 5, kSteps = 40 * BattleState::kStepsASecond;
    Recorder::Instance().InitRandomSeed(1);
    draw(std::vector(kSide, std::string(kSide, '.')));
    std::vector<Ref<Fighter>> defending, attacking;
    for (int i = 0; i < towers; ++i) defending.push_back(building(tid, kLevel, {18, 16 + 3 * i}));
    for (int i = 0; i < attackers; ++i) {
      const vec2 place(6 + i / kRow, 16 + i % kRow);
      attacking.push_back(
          attacker.starts_with("Her_") ? hero(attacker, Camp::Self, place) : soldier(attacker, Camp::Self, place));
    }

    Siege result;
    std::map<uint64_t, Knockbacks> knockbacks;
    const float before = healthOf(attacking);
    for (int step = 0; step < kSteps && healthOf(attacking) > 0 && healthOf(defending) > 0; ++step) {
      steps(1);
      for (const Ref<Fighter>& fighter : attacking) {
        if (isGone(fighter)) continue;
        if (fighter->GetProperty_float("MoveSpeed") < fighter->GetSrcProperty_float("MoveSpeed"))
          result.slowed += 1.0f / BattleState::kStepsASecond;
        result.knockbacks = std::max(result.knockbacks, knockbacks[fighter->id()].count(*fighter));
      }
    }
    result.damage = before - healthOf(attacking);
    result.health = healthOf(defending);
    clear();
    return result;
  }

private:
  struct Knockbacks {
    bool isInAir = false;
    int sinceAttack = 0;

    int count(const Fighter& fighter) {
      if (fighter.combat->IsAttacking()) sinceAttack = 0;
      const bool wasInAir = std::exchange(isInAir, fighter.movement->isHitBack);
      return sinceAttack += isInAir && !wasInAir;
    }
  };

  static float healthOf(const std::vector<Ref<Fighter>>& fighters) {
    float sum = 0;
    for (const Ref<Fighter>& fighter : fighters) sum += isGone(fighter) ? 0 : fighter->HP();
    return sum;
  }
};

TEST_F(TowersTest, ConvertedTowersAreBetterAtTheirPurpose) {
  const struct {
    const char *from, *to, *attacker;
    int attackers;
    float Siege::* purpose;
    float factor;  // how many times better the new tower is at least
  } kConversions[] = {
      {"JIANTA", "QIANGNU", "Uni_daodun5", 4, &Siege::damage, 2},          // pierces armour
      {"PAOTA", "ZHONGPAO", "Her_shizhu", 1, &Siege::health, 1.4f},        // knocks attackers down
      {"HANBINGTA", "HANBINGDAPAO", "Uni_daodun5", 4, &Siege::slowed, 2},  // slows an area
      {"DIANJITA", "GUANGNENGTA", "Her_shizhu", 1, &Siege::damage, 2},     // its beam gets hotter
  };
  for (const auto& [from, to, attacker, attackers, purpose, factor] : kConversions) {
    const float old = siege(fmt::format("TID_BUILDING_{}", from), 1, attacker, attackers).*purpose,
                now = siege(fmt::format("TID_BUILDING_{}", to), 1, attacker, attackers).*purpose;
    EXPECT_GT(now, factor * old) << to;
  }
}

TEST_F(TowersTest, SeveralCannonsLetAttackersFight) {
  for (const char* const cannon : {"TID_BUILDING_PAOTA", "TID_BUILDING_ZHONGPAO"})
    for (const char* const attacker : {"Uni_daodun5", "Uni_changqiang5"}) {
      const int knockbacks = siege(cannon, 6, attacker, 8).knockbacks;
      EXPECT_GE(knockbacks, 1) << cannon << " against " << attacker;
      EXPECT_LE(knockbacks, 2) << cannon << " against " << attacker;
    }
}

TEST_F(TowersTest, TowerOnATerraceHitsEnemiesFartherAway) {
  for (const char ground : {'.', '6'}) {
    std::vector<std::string> rows(24, std::string(24, '.'));
    for (int x = 12; x < 24; ++x) rows[x] = std::string(24, ground);
    draw(rows);
    building("TID_BUILDING_JIANTA", kLevel, {14, 10});
    // Stands below the terrace, 10 cells from the tower.
    const Ref<Fighter> attacker = soldier("Uni_daodun5", Camp::Self, {5, 11});
    attacker->StartAI(false);
    steps(3 * BattleState::kStepsASecond);
    EXPECT_EQ(attacker->HP() < attacker->MaxHP(), ground == '6');
    clear();
  }
}

}  // namespace
}  // namespace Ostra::GameBattle
