#include "SiegeTest.h"
#include "buildings/MapRawData.h"
#include "match/BattleData.h"
#include "scenes/GameSceneManager.h"
#include "state/EquipmentModel.h"

namespace Ostra::GameBattle {
namespace {

// Bonuses from outside the battle, for example from equipment, buffs and the level of the city's gate.
class EarnedBonusTest : public SiegeTest {
protected:
  static std::vector<std::string> meadow() { return std::vector(24, std::string(24, '.')); }

  static void expectStronger(const Fighter& fighter, const Fighter& than) {
    EXPECT_GT(fighter.MaxHP(), than.MaxHP());
    EXPECT_GT(fighter.GetProperty_float("SecondAttack"), than.GetProperty_float("SecondAttack"));
  }
};

TEST_F(EarnedBonusTest, StarsAndEquipmentStrengthenAHero) {
  draw(meadow());
  const Ref<Fighter> recruit = hero("Her_tiechui", Camp::Self, {3, 3});
  const auto risen = this->recruit("Her_tiechui"), armed = this->recruit("Her_tiechui");
  risen->SetStart(3);
  armed->SetEquipment(0, EquipmentModel::FromTable("Equ_longyin", 10, 1));
  expectStronger(*hero(risen, Camp::Self, {3, 6}), *recruit);
  EXPECT_GT(
      hero(armed, Camp::Self, {3, 9})->GetProperty_float("SecondAttack"), recruit->GetProperty_float("SecondAttack"));
}

// Before the battle there is no target, so the skill would be wasted.
TEST_F(EarnedBonusTest, ReadySkillIsNotCastBeforeTheBattle) {
  draw(meadow());
  const auto quick = recruit("Her_tiechui");
  quick->BattleData()->FirstCDTimeBonus = 60;
  const Ref<Fighter> fighter = hero(quick, Camp::Enemy, {3, 3});
  EXPECT_TRUE(fighter->ActiveATKAbility->IsCD());
  EXPECT_FALSE(fighter->combat->IsCasting());
}

TEST_F(EarnedBonusTest, HigherSoldierLevelGivesBetterStats) {
  draw(meadow());
  expectStronger(*soldier("Uni_daodun5", Camp::Self, {3, 3}), *soldier("Uni_daodun1", Camp::Self, {3, 6}));
}

TEST_F(EarnedBonusTest, BuffsOfBothSidesApplyInRaidAndReplay) {
  using KvLib::GameSceneType;
  struct Scene : KvLib::GameSceneBase {
    explicit Scene(GameSceneType type) : type(type) {}
    GameSceneType SceneType() const override { return type; }
    const GameSceneType type;
  };
  draw(meadow());
  const auto life = [this](Camp camp) { return soldier("Uni_daodun1", camp, {3, 3})->MaxHP(); };
  const float before = life(Camp::Self);
  BattleDefenderItem& battle = *BattleData::Instance().Defender;
  const std::string action = UserBuff::BuffAction::UnitHP;
  battle.buffs_effect_list[action] = {.BuffAction = action, .AddRate = 0.1f};
  battle.oppBuffs_effect_list[action] = {.BuffAction = action, .AddRate = 0.2f};
  for (const GameSceneType type : {GameSceneType::PlunderScene, GameSceneType::PlunderRecordScene}) {
    auto& scenes = KvLib::GameSceneManager::Instance();
    scenes.LoadScene2(std::make_shared<Scene>(type), scenes.kClouds);
    frames(100);
    EXPECT_NEAR(life(Camp::Self), 1.1f * before, 1);
    EXPECT_NEAR(life(Camp::Enemy), 1.2f * before, 1);
  }
}

TEST_F(EarnedBonusTest, GateLevelRaisesTheHealthOfBuildings) {
  draw(meadow());
  const auto life = [this](int32_t y) { return building(BuildTID::OilWell, 1, {8, y})->MaxHP(); };
  const float before = life(3);
  const auto city = BattleData::Instance().Defender->PlayerMapRawData = MapRawData::EmptyData();
  city->AddBuildingData(std::make_shared<BuildingData>(BuildTID::GATE, 5, BuildingDataType::Normal));
  EXPECT_FLOAT_EQ(life(10), 1.1f * before);
}

TEST_F(EarnedBonusTest, HigherTerraceRaisesRangeAndAttackOfATower) {
  std::vector<std::string> terraces = meadow();
  for (int x = 8; x < 24; ++x) terraces[x] = std::string(24, x < 16 ? '3' : '6');
  draw(terraces);
  const Ref<Fighter> low = building("TID_BUILDING_JIANTA", 1, {3, 3}),
                     high = building("TID_BUILDING_JIANTA", 1, {11, 3}),
                     highest = building("TID_BUILDING_JIANTA", 1, {19, 3});
  EXPECT_EQ(high->targets->FireRadius(), low->targets->FireRadius() + 1);
  EXPECT_EQ(highest->targets->FireRadius(), low->targets->FireRadius() + 2);
  EXPECT_GT(highest->GetProperty_float("SecondAttack"), high->GetProperty_float("SecondAttack"));
}

TEST_F(EarnedBonusTest, CityRelicHealsDefenders) {
  draw(meadow());
  const Ref<Fighter> relic = building("TID_BUILDING_SHENQI", 1, {8, 8}, "1"),
                     guard = soldier("Uni_daodun1", Camp::Enemy, {7, 8});
  guard->SetProperty("HP", 1.0f);
  relic->AddBasicBuff();
  steps(10 * BattleState::kStepsASecond);
  EXPECT_GT(guard->HP(), 1);
}

}  // namespace
}  // namespace Ostra::GameBattle
