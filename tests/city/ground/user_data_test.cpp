#include "ground/UserData.h"

#include "GroundTest.h"
#include "buildings/BuildingData.h"

namespace Ostra {
namespace {

class UserDataTest : public GroundTest {
protected:
  static void have(UserTroopsByKind& troops, const std::string& tid, int32_t num, int32_t level) {
    troops.append(tid, std::make_shared<UserTroops>(UserTroops{.level = level, .num = num, .tid = tid}));
  }

  UserData& data = UserData::Instance();
};

TEST_F(UserDataTest, UserDataCountsUnitsAndSpells) {
  have(data.userInfo->user_characters, "Archer", 12, 3);
  have(data.userInfo->user_characters, "Rider", 5, 0);
  have(data.userInfo->user_spells, "Fire", 2, 4);
  EXPECT_EQ(data.getCharactersCount(""), 17);
  EXPECT_EQ(data.getCharactersCount("Rider"), 5);
  EXPECT_EQ(data.getSpellsCount(), 2);
  for (const auto& [tid, level] : {std::pair("Archer", 3), {"Rider", 1}, {"Fire", 4}, {"Nobody", 1}})
    EXPECT_EQ(data.getTidLevel(tid), level) << tid;
}

TEST_F(UserDataTest, NewAttackResetsOnlyBattleData) {
  draw({"...", "...", "..."});
  const auto tower = std::make_shared<BuildingData>();
  ground().BuildingList.append(7, tower);
  data.AITarget.append(7, tower);
  data.npc_gold = 300;
  data.userInfo->CurGold = 50;
  data.init_attack_data();
  EXPECT_TRUE(ground().BuildingList.empty());
  EXPECT_TRUE(data.AITarget.empty());
  EXPECT_EQ(data.npc_gold, 0);
  EXPECT_EQ(data.userInfo->CurGold, 50);
}

}  // namespace
}  // namespace Ostra
