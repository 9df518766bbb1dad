#include "OpponentTest.h"
#include "assets/LoadAssetManager.h"
#include "buildings/MapRawData.h"
#include "core/ClientData.h"
#include "core/KvEventManager.h"
#include "heroes/PlayerHeroData.h"
#include "physics/Collider.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

// The example from src/battle/field/README.md.
class Duel : public BattleScene {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::DuelBattleScene; }
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return {}; }
  // Starts the fight at once, without the gate and the catapults.
  void BattleStart() override { GameBattle::BattleManager::Instance().SwitchToCastleStage(); }

protected:
  void init(const Value& param) override {
    BattleScene::init(param);
    loadCity();  // the map, the opponent's city, and everything that the battle shows
  }
  void load() override {
    BattleScene::load();
    ShowSceneUI([] { GameBattle::BattleManager::Instance().BattleStart(); });
  }
  void onBattleOver(bool isWin, BattleEndStyle style) override { ends.emplace_back(isWin, style); }

public:
  std::vector<std::pair<bool, BattleEndStyle>> ends;
};

// A battle of heroes on the field before a city, without buildings.
class Tournament : public Duel {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::Arena; }
  void BattleStart() override {
    ShowOutCityPutHeroArea();
    BattleManager::Instance().OutCityStartBattle();
  }
};

// Kinds of battles against an opponent that aren't raids.
class KindsOfBattle : public OpponentTest {
protected:
  void SetUp() override {
    enterCity();
    search();
    rules_ = std::make_shared<BattleSceneParam>(*battle()->sceneParam);
  }

  template <class Kind>
  std::shared_ptr<Kind> meet() {
    const auto scene = KvLib::GameSceneManager::Instance().LoadScene<Kind>(rules_);
    waitUntil([&] { return scene->IsLoad(); }, "the battle");
    wait(0.5f);  // waits until the screens of the battle are open
    openCards();
    return scene;
  }
  void watch() {
    for (int i = 0; i < 6000 && battle()->IsInBattle; ++i) step();
  }

  std::shared_ptr<BattleSceneParam> rules_;
};

TEST_F(KindsOfBattle, FightBeginsWhenTheFirstHeroIsDeployed) {
  GameData::ClientData::Instance().AutoBattleSettings(false);
  std::vector<std::string> told;
  BattleManager& manager = BattleManager::Instance();
  const Subscription begins = manager.OnBattleStart.add([&] { told.push_back("begins"); }),
                     ends = manager.OnBattleEnd.add([&](bool isWin) { told.push_back(isWin ? "won" : "lost"); });
  const auto duel = meet<Duel>();
  // From now on, assets can't be loaded, and the use of a missing asset is logged as an error. The battle must have
  // loaded all its assets before.
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::Editor);
  const vec3 place = battleUnits().AllEnemys.front()->transform().position() - vec3(6, 0, 0);
  duel->DropUnit(place);
  // This second tap is ignored, because the first hero is already chosen, and the fight hasn't begun.
  duel->DropUnit(place + vec3(20, 0, 0));
  waitUntil([&] { return duel->IsInBattle; }, "the fight");
  ASSERT_EQ(battleUnits().Players.size(), 1u);
  EXPECT_LT(glm::distance(battleUnits().Players[0]->transform().position(), place), 10);
  for (const auto& hero : lineup()) {  // the first hero is already on the field
    duel->CurSelectDropUnitGUID = std::to_string(hero.HeroData->GUID);
    duel->DropUnit(place);
  }
  EXPECT_EQ(battleUnits().Players.size(), lineup().size());

  watch();
  EXPECT_EQ(duel->ends.size(), 1u);
  EXPECT_GT(duel->BuildingDestoryPercent(), 0);
  EXPECT_THAT(told, ElementsAre("begins", duel->IsBattleWin ? "won" : "lost"));
}

TEST_F(KindsOfBattle, OneTapDeploysTheHeroesOneAfterAnother) {
  GameData::ClientData::Instance().AutoBattleSettings(true);
  rules_->MaxHeroNumber = 2;
  const auto duel = meet<Duel>();
  duel->DropUnit(battleUnits().AllEnemys.front()->transform().position());
  waitUntil([&] { return !battleUnits().Players.empty(); }, "the first hero");
  const int64_t first = battleState().Frame;
  EXPECT_EQ(battleUnits().Players.size(), 1u);
  waitUntil([&] { return battleUnits().Players.size() > 1; }, "the second hero");
  EXPECT_NEAR(static_cast<double>(battleState().Frame - first), 0.3 * BattleState::kStepsASecond, 1);
  wait(1);
  EXPECT_EQ(duel->sceneParam->Attacker->GetBattleHeroNumber(), 2);
}

TEST_F(KindsOfBattle, NoHeroIsDeployedAfterTheBattle) {
  GameData::ClientData::Instance().AutoBattleSettings(true);
  const auto duel = meet<Duel>();
  duel->DropUnit(battleUnits().AllEnemys.front()->transform().position());
  waitUntil([&] { return !battleUnits().Players.empty(); }, "the first hero");
  duel->BattleOver(false, GameBattle::BattleEndStyle::ButtonTrigger);
  wait(1);
  EXPECT_EQ(duel->sceneParam->Attacker->GetBattleFoughtNumber(), 1);
}

TEST_F(KindsOfBattle, TimeLimitsEndTheViewingPhaseAndTheFight) {
  rules_->MaxBattleTime = 2;
  const auto duel = meet<Duel>();
  std::vector<int32_t> told;
  const KvEventHandler::HandleFunc hear = [&](const ValueList& args) { told.push_back(args.at(0).as<int32_t>()); };
  KvEventManager::Inst().AddEventHandler("BattleScene.UpdateBattleTime", hear);
  duel->SetBattleShowTime(3);
  wait(2);
  EXPECT_THAT(told, ElementsAre(3));  // the time stays at 3 seconds until the event StartBattleTime
  KvEventManager::Inst().CallEvent("BattleScene.StartBattleTime");
  wait(1.5f);
  duel->TimePause = true;
  wait(5);
  EXPECT_THAT(told, ElementsAre(3, 2));
  duel->TimePause = false;
  waitUntil([&] { return !duel->ends.empty(); }, "the end");
  wait(3);
  EXPECT_THAT(told, ElementsAre(3, 2, 1, 0, 2, 1, 0));
  EXPECT_THAT(duel->ends, ElementsAre(std::pair(false, BattleScene::BattleEndStyle::TimeEnd)));
}

TEST_F(KindsOfBattle, HeroesFightInFrontOfTheCity) {
  rules_->BattleSort = BattleSort::HeroBattle;
  const auto city = MapRawData::EmptyData();
  auto& places = city->GridRawDatas.at(1).Items;
  places.resize(8);              // eight positions, of which two are occupied
  constexpr int64_t kGuest = 9;  // a hero that isn't in the player's lineup
  places[0] = MapRawData::ItemRawData(rules_->Defender->GetCastleHeroList().at(0));
  places[3] = MapRawData::ItemRawData(GameData::PlayerHeroData::Instance().GetDataByKey(kGuest));
  rules_->Defender = std::make_shared<GameBattle::BattleDefenderItem>(*rules_->Defender);
  rules_->Defender->PlayerMapRawData = city;
  size_t told = 0;
  const Subscription news = BattleManager::Instance().LoadOutCityEvent.add([&] { ++told; });
  const auto tournament = meet<Tournament>();
  EXPECT_EQ(battleUnits().OutBattleEnemeys.size(), 2u);
  EXPECT_EQ(told, 2u);
  EXPECT_TRUE(battleUnits().AllEnemys.empty());

  // Scripts can let the player touch the defenders in front of the city.
  const auto areTouched = [] {
    return std::ranges::all_of(battleUnits().OutBattleEnemeys,
        [](const auto& who) { return bool(who->object().template component<CapsuleCollider>()); });
  };
  EXPECT_FALSE(areTouched());
  BattleManager::AddCollider(true);
  EXPECT_TRUE(areTouched());
  BattleManager::AddCollider(false);
  EXPECT_FALSE(areTouched());
  // Scripts can add heroes that don't fight.
  const auto& friendOfMine = lineup()[0].HeroData;
  const auto guest =
      BattleManager::AddExploreHero(vec3(0), friendOfMine->ListID, GameLib::KvUnit::Unit::Kind::Hero, friendOfMine);
  ASSERT_TRUE(guest && guest->HP() > 0);
  EXPECT_TRUE(battleUnits().Players.empty());
  destroy(&guest->object());

  BattleManager::Instance().StartBattle();
  waitUntil([&] { return tournament->IsInBattle; }, "the fight");
  for (const auto& entry : lineup())
    BattleManager::Instance().AddHeroPlayer(findObject("OutCityPutArea")->transform.position(), entry.HeroData);
  watch();
  EXPECT_THAT(tournament->ends, ElementsAre(std::pair(true, BattleScene::BattleEndStyle::BattleEnd)));
  EXPECT_GT(battleState().BattleStar, 0);
}

}  // namespace
}  // namespace Ostra
