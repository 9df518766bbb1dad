#include "Finger.h"
#include "OpponentTest.h"
#include "abilities/Ability.h"
#include "abilities/AbilityManager.h"
#include "camera/CameraMove.h"
#include "core/ClientData.h"
#include "core/KvEventManager.h"
#include "fighters/FighterAttacks.h"
#include "fighters/FighterStatusEffects.h"
#include "fighters/Movement.h"
#include "ground/BuildingLookup.h"
#include "ground/GridQueries.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "hud/BattleItemSlot.h"
#include "hud/OnToggleOutline.h"
#include "hud/OutlineSystem.h"
#include "hud/Panel_UIBattleSkillScript.h"
#include "hud/SceneSelector.h"
#include "hud/SoldierSelectBar.h"
#include "match/BattleScreenHooks.h"
#include "match/BattleState.h"
#include "match/GameBattleHelper.h"
#include "modes/StageViewModel.h"
#include "objects/Layers.h"
#include "objects/ObjectSearch.h"
#include "state/PlayerItemData.h"
#include "ui/DriftMessageItem.h"
#include "ui/Screens.h"

namespace Ostra {
namespace {

using GameBattle::Fighter;

// What the player sees and does during a fight.
class BattleControlsTest : public OpponentTest {
protected:
  void begin(bool isOneByOne = true, std::string_view city = {}) {
    enterCity(city);
    search();
    waitUntil([] { return battle()->IsInitOutHot; }, "the cards");
    if (isOneByOne) tap("Button_AutoBattle");
    BattleManager::Instance().StartBattle();
    waitUntil([] { return battle()->IsInBattle; }, "the fight");
  }
  static vec2 pixelOf(const Fighter& who) {
    return vec2(CameraMove::Instance()->GetCamera()->worldToScreen(who.transform().position() + vec3(0, 1, 0)));
  }
  static vec2 farFromAll() {
    constexpr float kFar = 5, kStep = 20;
    for (vec2 pixel(300, 200); pixel.y < 480; pixel.y += kStep)
      for (pixel.x = 300; pixel.x < 1000; pixel.x += kStep) {
        const auto place = CameraMove::Instance()->GetMapPosition(pixel, true);
        if (place && GridQueries::CheckPutSoliderStatus(*place) == 0 &&
            std::ranges::none_of(battleUnits().AllEnemys, [&](const Ref<Fighter>& each) {
              return each && glm::distance(each->transform().position(), *place) < kFar + each->BlockSize;
            }))
          return pixel;
      }
    throw Error("No free ground is far from all enemies");
  }
  static void keepEnemies() {
    for (const Ref<Fighter>& each : battleUnits().AllEnemys)
      for (const char* const health : {"MaxHP", "HP"}) each->SetProperty(health, 1e6f);
  }
  static const Ref<BattleUIUnitItem>& card(size_t place) { return SoldierSelectBar::Instance()->UnitItems()[place]; }
  static void deploy(size_t place, vec3 at) {
    battle()->CurSelectDropUnitGUID = std::to_string(lineup()[place].HeroData->GUID);
    battle()->DropUnit(at);
  }

  // Deploys the archer, which casts its skill in a line, and an enemy beside it. The enemies don't fight and can't be
  // damaged.
  void beginBesideAnEnemy() {
    begin();
    place_ = *CameraMove::Instance()->GetMapPosition(freeGround(), true);
    enemy_ = BattleManager::Instance().AddDefendArmy(place_ + vec3(3, 0, 0), lineup()[2].HeroData);
    deploy(0, place_);
    archer_ = card(0)->Unit();
    archer_->movement->isCanMove = false;
    for (const Ref<Fighter>& each : GameBattle::BattleUnits::List(battleUnits().AllEnemys)) {
      each->states->isGodLike = true;
      each->StartAI(false);
    }
  }
  GameLib::KvUnit::Ability& skill() const { return *archer_->ActiveATKAbility; }
  vec3 direction() const { return dynamic_cast<const GameLib::LineArea&>(*skill().SelectArea).Dir; }
  void startSkill() {
    skill().addCoolDownTime = skill().addInitialCoolDownTime = 1000;
    waitUntil([] { return card(0)->IsSkillCardState(); }, "the skill");
    Finger().click(Finger::middleOf(card(0)->object()));
  }
  static bool isHighlighted(const Fighter& who) { return who.object().layer == layerNamed("AttackTarget"); }

  vec3 place_{0};
  Ref<Fighter> archer_, enemy_;
};

// While the reminder is shown, no other message replaces it.
TEST_F(BattleControlsTest, ReminderStaysUntilAllHeroesAreDeployed) {
  begin();
  keepEnemies();
  Finger().click(freeGround());
  const auto isShown = [this] {
    return sees("Text_Tip") && read("Text_Tip") == "还有英雄没上阵，点地面把他们派出去。";
  };
  waitUntil(isShown, "the reminder");
  BattleManager::Instance().KillTownHall();
  waitFor("Rect_QizhiObj/Flag_1");  // the star for the town hall appears, although no other building was destroyed
  for (int next = 1; battle()->CanDropUnit(); ++next) {
    EXPECT_TRUE(isShown()) << next;
    tap(fmt::format("Card_{}", next));
    Finger().click(freeGround());
  }
  waitUntil([&] { return !sees("Text_Tip"); }, "the end");
}

TEST_F(BattleControlsTest, MessageThatStaysReplacesOthersUntilItIsClosed) {
  begin();
  std::vector<std::string> shown;
  const auto watch = [&](int seconds) {
    for (int i = 0; i < seconds * 10; ++i, wait(0.1f))
      if (sees("Text_Tip") && (shown.empty() || shown.back() != read("Text_Tip"))) shown.push_back(read("Text_Tip"));
  };
  for (const char* const text : {"first", "second"}) battleScreen().ShowTips({.text = text});
  watch(1);
  battleScreen().ShowTips({.text = "stays", .stays = true});
  battleScreen().ShowTips({.text = "ignored"});
  watch(6);
  battleScreen().CloseTips();
  for (const char* const text : {"third", "fourth"}) battleScreen().ShowTips({.text = text});
  watch(6);
  EXPECT_EQ(shown, (std::vector<std::string>{"first", "stays", "third", "fourth"}));
}

// The message appears below the clock. It stays until the attack, and then doesn't keep the player from reading others.
TEST_F(BattleControlsTest, MessageAboutACampStaysUntilTheAttack) {
  enterCity(R"({"secrets": {"searches": 9}})");  // the next paid search finds a camp
  search();
  tap("Panel_BattleMainView/Button_ChangeEnemy");
  waitFor("半路遇上一处敌营，打！");
  step(5);
  const RectTransform& clock = RectTransform::of(*findObject("Rect_TopBarG"));
  EXPECT_LT(clock.boundsOf(RectTransform::of(*findObject("Group_Tip"))).second.y, clock.rect().y);
  wait(5);
  EXPECT_TRUE(sees("半路遇上一处敌营，打！"));
  BattleManager::Instance().StartBattle();
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  battleScreen().ShowTips({.text = "敌城已毁过半！"});
  waitFor("敌城已毁过半！");
}

// A card that is dragged out deploys its hero where it is released, if the hero can be deployed there.
TEST_F(BattleControlsTest, DraggedCardDeploysItsHeroOrReturns) {
  begin();
  battle()->sceneParam->MaxHeroNumber = 1;
  const vec2 ground = freeGround();
  const auto marks = [] { return SceneHoldAreaDrawer::CityHoldDrawer()->state(); };
  const auto drag = [&](const char* card, vec2 to) {
    Finger().drag(Finger::middleOf(card), to);
    step(5);
    return BattleData::Instance().Attacker->GetBattleHeroNumber();
  };
  EXPECT_EQ(drag("Card_1", Finger::middleOf("Card_2")), 0);
  battle()->EnableEvent = false;  // as during a camera flight
  EXPECT_EQ(drag("Card_1", ground), 0);
  battle()->EnableEvent = true;
  EXPECT_EQ(drag("Card_1", ground), 1);
  EXPECT_TRUE(card(1)->isOnField());
  EXPECT_TRUE(card(2)->isGray);
  EXPECT_EQ(drag("Card_2", ground), 1) << "no more heroes can be deployed";
  EXPECT_EQ(marks(), SceneHoldAreaDrawer::State::Flash);
  waitUntil([&] { return marks() == SceneHoldAreaDrawer::State::Hide; }, "the end of the marks");
}

TEST_F(BattleControlsTest, OtherFingersNeitherDeployHeroesNorDisturbTheCards) {
  begin();
  const vec2 ground = freeGround();
  const auto onField = [this] {
    step(5);
    return BattleData::Instance().Attacker->GetBattleHeroNumber();
  };
  Finger thumb(0), finger(1);
  thumb.press(ground);
  finger.press(ground + vec2(80, 0));
  finger.moveBy({60, 0});
  finger.release();
  thumb.release();
  EXPECT_EQ(onField(), 0) << "a zoom deploys no hero";

  thumb.press(ground);  // holds the tablet
  finger.click("Card_2");
  finger.drag(Finger::middleOf("Card_1"), ground + vec2(20, 0));
  EXPECT_EQ(onField(), 1);
  EXPECT_TRUE(card(1)->isOnField());
  finger.click("Card_2");
  thumb.release();
  EXPECT_EQ(onField(), 1);
  Finger().click(ground);
  EXPECT_EQ(onField(), 2);
  EXPECT_TRUE(card(2)->isOnField());
}

// If the window loses the focus, the fingers and buttons disappear from the input.
TEST_F(BattleControlsTest, InterruptedTouchHasNoEffect) {
  begin();
  battleState().AddStrategyPoint(100);
  const vec2 ground = freeGround();
  const auto loseFocus = [this] {
    service<Input>().touches.clear();
    step(5);
  };
  Finger finger;
  for (const bool isDrag : {false, true}) {
    finger.press(isDrag ? Finger::middleOf("Card_1") : ground);
    if (isDrag) finger.moveTo(ground);
    loseFocus();
    EXPECT_EQ(BattleData::Instance().Attacker->GetBattleHeroNumber(), 0) << isDrag;
  }
  const auto isAiming = [] { return BattleManager::Instance().Battle_Touch_Type == 2; };
  finger.press("Tactic_0");
  loseFocus();
  EXPECT_FALSE(isAiming());

  Finger thumb(1);
  thumb.press(ground);
  finger.click("Tactic_0");
  thumb.moveBy({30, 0});
  thumb.release();
  EXPECT_TRUE(isAiming()) << "the thumb has rested on the battlefield since before the aiming";
  finger.press(ground);
  finger.moveBy({30, 0});
  loseFocus();
  EXPECT_TRUE(isAiming());
  finger.click(ground);
  EXPECT_FALSE(isAiming());
}

// The places where no hero can be deployed are marked for a moment when the fight begins, and when the player taps one
// of them.
TEST_F(BattleControlsTest, BlockedPlacesAreMarkedForAMoment) {
  using State = SceneHoldAreaDrawer::State;
  begin();
  const auto state = [] { return SceneHoldAreaDrawer::CityHoldDrawer()->state(); };
  const auto expectMarks = [&] {
    for (const State next : {State::Show, State::Hide}) waitUntil([&] { return state() == next; }, "the marks");
  };
  expectMarks();
  const auto hall = BuildingLookup::GetBuildingByTid(BuildTID::TownHall);
  Finger().click(PlayerTest::pixelOf(vec2(hall->PosX + 1, hall->PosY + 1)));
  expectMarks();

  // The fight ends while the player drags another card.
  Finger finger;
  finger.press("Card_1");
  for (int i = 0; i < 5; ++i) finger.moveBy({0, 40});
  EXPECT_EQ(state(), State::None);
  battle()->BattleOver(true, GameBattle::BattleEndStyle::TimeEnd);
  finger.release();
  wait(1);
  EXPECT_EQ(state(), State::Hide);
}

TEST_F(BattleControlsTest, MessageDoesntCoverTheNewsOfTheBattle) {
  begin();
  battleScreen().ShowTips({.text = "击败敌方黑风寨主！"});
  screens().DriftAlert("战术点不够。");
  waitFor("Panel_BattleTip/Text_Tip");
  waitFor("Panel_DriftMessage/Text_MessageInfo");
  step(5);  // new screens are outside of the visible area until their layout is finished
  const RectTransform& news = RectTransform::of(*findObject("Group_Tip"));
  for (; sees("Panel_DriftMessage/Text_MessageInfo"); step()) {
    const Ref<DriftMessageItem> message = findComponent<DriftMessageItem>();
    ASSERT_LT(news.boundsOf(RectTransform::of(message->object())).second.y, news.rect().y);
  }
}

// The player deploys a hero as soon as the fight begins, while the marks are still being computed.
TEST_F(BattleControlsTest, EarlyDeploymentLeavesNoMarks) {
  begin();
  Finger().click(freeGround());
  wait(1);
  EXPECT_EQ(SceneHoldAreaDrawer::CityHoldDrawer()->state(), SceneHoldAreaDrawer::State::Hide);
}

// This skill needs an enemy in range, but the player doesn't aim it.
TEST_F(BattleControlsTest, SkillWithoutATargetIsRefused) {
  begin();
  for (const Ref<Fighter>& each : GameBattle::BattleUnits::List(battleUnits().AllEnemys)) each->StartAI(false);
  tap("Card_1");
  Finger().click(farFromAll());
  const Ref<Fighter> smith = card(1)->Unit();
  ASSERT_EQ(smith->listID, "Her_tiechui");
  smith->ActiveATKAbility->addInitialCoolDownTime = 100;
  tap("Card_1");
  waitFor("这里没有能选的目标。");
  EXPECT_TRUE(sees("Card_0"));
  waitUntil([&] { return smith->combat->IsAttacking() || battleState().isBattleOver; }, "the hero's next attack");
  EXPECT_FALSE(battleState().isBattleOver);
  tap("Card_1");  // now an enemy is in range
  EXPECT_FALSE(sees("这里没有能选的目标。"));
  waitUntil([] { return !card(1)->IsSkillCardState(); }, "the skill");
}

TEST_F(BattleControlsTest, CardsShowTheTargetsAndAreaOfASkill) {
  begin();
  const auto aim = [](size_t place) {
    const Ref<BattleUIUnitItem>& one = card(place);
    std::string targets;
    for (const Ref<Object>& each : one->SkillTypeTrans->children()) targets += each->active() ? each->name : "";
    return std::pair(targets, one->SkillTipBg->sprite);
  };
  const auto shape = [](int32_t range) {
    return iconOf(IconType::SkillInfoUI, fmt::format("skilltargetrange_{}", range));
  };
  EXPECT_EQ(aim(0), std::pair(std::string("Enemies"), shape(3)));
  EXPECT_EQ(aim(1), std::pair(std::string("AtOnce"), shape(0)));
  EXPECT_EQ(aim(3), std::pair(std::string("Friends"), shape(1)));
  EXPECT_TRUE(shape(3) && shape(3) != shape(1));
}

// When enough buildings are destroyed, the player gets points for tactics. An effect then flies to the number of
// points.
TEST_F(BattleControlsTest, NewTacticPointsShowAnEffect) {
  begin();
  int told = 0;
  const Subscription news = KvEventManager::Inst().Listen({{"BattleSkill.RefreshStrategyPointEffect",
      [&](const ValueList& args) { told += args.at(0).as<Ref<Object>>() && args.at(1).as<Ref<Object>>(); }}});
  Finger().click(freeGround());
  for (const int times : {1, 2}) {
    const size_t all = battleUnits().Enemys.size();
    for (size_t i = 0; i < all / 3; ++i) battleUnits().Enemys.front()->Kill();
    waitFor("Effect_UI_zhanfahuode");
    waitUntil([&] { return told == times; }, "the event for new points");
  }
}

TEST_F(BattleControlsTest, AutoCastSwitchIsOnIfAllHeroesCastAutomatically) {
  begin();
  const vec2 place = freeGround();
  const auto isOn = [] { return *GameLib::KvUnit::AbilityManager::IsAllAuto; };
  const auto choose = [this](const std::vector<const char*>& cards) {
    tap("Button_SetAuto");
    for (const char* const card : cards) tap(card);
    tap("Button_SetAutoBattleMask");
  };
  for (const char* const card : {"Card_0", "Card_1"}) {
    tap(card);
    Finger().click(place);
  }
  // Each hero keeps its own setting. When the player opens the settings for the first time, all of them are on.
  const auto isKept = [] {
    return std::ranges::all_of(SoldierSelectBar::Instance()->UnitItems(), [](const Ref<BattleUIUnitItem>& card) {
      return !card->isOnField() || card->IsAutoBattle() == GameBattleHelper::GetHeroBattleAutoSkill(card->GUID());
    });
  };
  for (const auto& [card, areAll] : {std::pair{"Card_0", false}, {"Card_0", true}, {"Card_1", false}}) {
    choose({card});
    EXPECT_EQ(isOn(), areAll) << card;
    EXPECT_EQ(findObject("Lane")->component<Image>()->color.r > 0.5f, areAll) << "the switch looks wrong";
    EXPECT_TRUE(isKept()) << card;
  }
}

TEST_F(BattleControlsTest, TacticIsDisabledWhileItRunsAndThenCostsMore) {
  begin();
  battleState().AddStrategyPoint(100);
  EXPECT_EQ(read("Tactic_0/Text_Price"), "3");
  const auto isReady = [] { return findObject("Tactic_0")->component<UIBattleSkillItem>()->IsActive(); };
  tap("Tactic_0");
  Finger().click(freeGround());
  waitUntil([&] { return !isReady(); }, "the tactic to start");
  waitUntil(isReady, "the end");
  EXPECT_EQ(read("Tactic_0/Text_Price"), "4");
}

TEST_F(BattleControlsTest, TacticAreaIsGreenForHelpAndRedForDamage) {
  JsonObject city = warrior();
  city.at("attackLineup").at("spells").as_array().push_back("Spe_zhiliao");
  for (Json& thing : city.at("instances").as_array())
    if (Json* const known = thing.as_object().if_contains("techLabLevels"))
      known->as_array().push_back({{"codeName", "Spe_zhiliao"}, {"level", 1}});
  begin(true, writeJson(city));
  battleState().AddStrategyPoint(100);
  const auto colour = [&](const char* tactic) {
    tap(tactic);
    wait(0.5f);
    tap(tactic);  // the second tap cancels the tactic
    const Ref<GraphDrawer> covered = findComponent<SceneSelector>()->ShowSelectRect;
    return covered->component<MeshRenderer>()->material()->get<Color>("_Color");
  };
  const Color fire = colour("Tactic_0"), cure = colour("Tactic_1");
  EXPECT_GT(fire.r, fire.g);
  EXPECT_GT(cure.g, cure.r);
}

// While the player drags the area of a skill, the units that it would hit are highlighted. A tap casts the skill
// without changing the area. If the skill hits a single unit, the player taps its model, and the cards are hidden, so
// that they don't cover units.
TEST_F(BattleControlsTest, TargetsOfASkillAreHighlighted) {
  using namespace GameLib;
  beginBesideAnEnemy();
  const auto aim = [&] {
    startSkill();
    waitUntil([&] { return skill().IsSelectingArea(); }, "aiming");
    wait(1.5f);  // waits until the camera has moved to the hero
  };
  aim();
  Finger finger;
  finger.press(pixelOf(*archer_));
  finger.moveTo(pixelOf(*enemy_));
  EXPECT_TRUE(isHighlighted(*enemy_) && isHighlighted(*archer_));
  finger.release();
  step();
  EXPECT_FALSE(isHighlighted(*enemy_) || isHighlighted(*archer_));

  aim();
  const vec3 shown = direction();
  Finger().click(pixelOf(*archer_));
  step();
  EXPECT_FALSE(skill().IsSelectingArea());
  EXPECT_LT(glm::distance(direction(), shown), 0.002f);  // the cast rounds the direction as the record does

  skill().SelectType = KvUnit::AreaSelectType::InRangeUnit;
  const auto one = std::make_shared<SingleUnitArea>();
  skill().SelectArea = one;
  aim();
  EXPECT_FALSE(sees("Card_0"));
  const vec3 toCamera = CameraMove::Instance()->GetCamera()->transform().position() - enemy_->transform().position();
  archer_->transform().setPosition(enemy_->transform().position() + glm::normalize(toCamera) * 0.5f);
  Finger().click(pixelOf(*enemy_));  // the archer stands in front of the enemy
  step();
  EXPECT_EQ(one->Unit, Ref<KvUnit::Unit>(enemy_));
  EXPECT_FALSE(skill().IsSelectingArea());
  EXPECT_TRUE(sees("Card_0"));

  aim();
  skill().Stop();  // as if the hero was stunned
  waitUntil([this] { return !sees("Text_SkillTips"); }, "the end of the aiming");
}

// A quick player already presses while the hero prepares the skill, and may even have finished the drag by then. A
// thumb that has rested on the battlefield since before the tap on the card neither aims nor casts the skill.
TEST_F(BattleControlsTest, FirstPressAfterTheTapOnTheCardAimsTheSkill) {
  beginBesideAnEnemy();
  Finger finger, thumb(1);
  for (const bool doesThumbRest : {false, true})
    for (const float seconds : {0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f}) {
      SCOPED_TRACE(fmt::format("{} s, thumb: {}", seconds, doesThumbRest));
      if (doesThumbRest) thumb.press(farFromAll());
      startSkill();
      wait(seconds);
      if (doesThumbRest) {
        const bool isAiming = skill().IsSelectingArea();
        const vec3 shown = direction();
        thumb.moveBy({-100, 0});
        thumb.release();
        EXPECT_TRUE(!isAiming || direction() == shown);
      }
      finger.press(pixelOf(*archer_));
      finger.moveTo(pixelOf(*enemy_));
      waitUntil([&] { return skill().IsSelectingArea(); }, "aiming");
      EXPECT_TRUE(isHighlighted(*enemy_));
      finger.release();
      step();
      EXPECT_FALSE(skill().IsSelectingArea());
    }

  // A stunned hero prepares the skill later.
  archer_->states->SetStun(true);
  startSkill();
  wait(0.3f);
  finger.press(pixelOf(*archer_));
  finger.moveTo(pixelOf(*enemy_));
  archer_->states->isStun = false;
  waitUntil([&] { return skill().IsSelectingArea(); }, "aiming");
  EXPECT_TRUE(isHighlighted(*enemy_));
  finger.release();
  step();
  EXPECT_FALSE(skill().IsSelectingArea());

  // A fan turns to the finger without a drag.
  skill().SelectType = GameLib::KvUnit::AreaSelectType::Fan;
  skill().SelectArea = std::make_shared<GameLib::FanShapedArea>(6.0f, 60.0f);
  startSkill();
  finger.press(farFromAll());
  waitUntil([&] { return skill().IsSelectingArea(); }, "aiming");
  EXPECT_FALSE(isHighlighted(*enemy_));
}

TEST_F(BattleControlsTest, FirstPressAfterTheTapOnTheCardAimsTheTactic) {
  begin();
  battleState().AddStrategyPoint(100);
  const vec2 target = freeGround();
  const vec3 place = *CameraMove::Instance()->GetMapPosition(target, true);
  for (const float seconds : {0.1f, 0.4f, 0.7f}) {
    SCOPED_TRACE(seconds);
    waitUntil([] { return findObject("Tactic_0")->component<UIBattleSkillItem>()->IsActive(); }, "the tactic");
    Finger finger;
    finger.click("Tactic_0");
    wait(seconds);
    finger.press(target + vec2(0, 80));
    finger.moveTo(target);
    const auto& tactic = battleUnits().Spells.front()->ActiveATKAbility;
    waitUntil([&] { return tactic->IsSelectingArea(); }, "aiming");
    EXPECT_LT(glm::distance(tactic->SelectArea->Position, place), 0.1f);
    finger.release();
    step();
    EXPECT_FALSE(tactic->IsSelectingArea());
  }
}

// Without the second tap, the aiming begins with the fight.
TEST_F(BattleControlsTest, SecondTapBeforeTheFightCancelsTheTactic) {
  enterCity({});
  search();
  waitUntil([] { return battle()->IsInitOutHot; }, "the cards");
  battleState().AddStrategyPoint(100);
  for (int taps = 0; taps < 2; ++taps) tap("Tactic_0");
  BattleManager::Instance().StartBattle();
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  wait(2);
  EXPECT_FALSE(battleUnits().Spells.front()->combat->IsCasting());
}

// While the archer prepares its skill, the player taps another card and then zooms. They can still aim the second
// skill.
TEST_F(BattleControlsTest, SecondCardReplacesTheFirstOne) {
  beginBesideAnEnemy();
  deploy(2, place_ + vec3(2, 0, 2));
  GameLib::KvUnit::Ability& second = *card(2)->Unit()->ActiveATKAbility;
  second.addCoolDownTime = second.addInitialCoolDownTime = 1000;
  startSkill();
  Finger().click(Finger::middleOf(card(2)->object()));
  Finger finger, thumb(1);
  finger.press(pixelOf(*enemy_));
  thumb.press(farFromAll());
  waitUntil([&] { return second.IsSelectingArea(); }, "aiming");
  EXPECT_FALSE(skill().IsRuning());
  thumb.release();
  finger.release();
  EXPECT_TRUE(second.IsSelectingArea());
  finger.drag(pixelOf(*archer_), pixelOf(*enemy_));
  EXPECT_FALSE(second.IsSelectingArea());
}

// The player taps the card of a stunned hero, which does nothing yet, and then another card.
TEST_F(BattleControlsTest, StunnedHeroDoesntTakeTheAimFromTheSecondCard) {
  beginBesideAnEnemy();
  deploy(2, place_ + vec3(2, 0, 2));
  GameLib::KvUnit::Ability& second = *card(2)->Unit()->ActiveATKAbility;
  second.addCoolDownTime = second.addInitialCoolDownTime = 1000;
  archer_->states->SetStun(true);
  startSkill();
  Finger().click(Finger::middleOf(card(2)->object()));
  waitUntil([&] { return second.IsSelectingArea(); }, "aiming");
  archer_->states->isStun = false;
  wait(2);
  EXPECT_FALSE(skill().IsRuning());
  EXPECT_TRUE(second.IsSelectingArea());
}

// Other heroes cast their skills automatically while the player aims. This doesn't disturb the aim.
TEST_F(BattleControlsTest, OtherHeroesCastWhileThePlayerAims) {
  beginBesideAnEnemy();
  deploy(2, place_ + vec3(2, 0, 2));
  const Ref<Fighter> friendly = card(2)->Unit();
  card(2)->SetAutoBattle(true, false);
  startSkill();
  waitUntil([&] { return skill().IsSelectingArea(); }, "aiming");
  Finger finger;
  finger.press(pixelOf(*archer_));
  for (const Ref<Fighter>& other : {friendly, enemy_}) {
    SCOPED_TRACE(other == friendly ? "own hero" : "enemy");
    other->StartAI(true);
    other->ActiveATKAbility->addCoolDownTime = other->ActiveATKAbility->addInitialCoolDownTime = 1000;
    waitUntil([&] { return other->combat->IsCasting(); }, "the other hero's skill");
    finger.moveTo(farFromAll());
    EXPECT_FALSE(isHighlighted(*enemy_));
    finger.moveTo(pixelOf(*enemy_));
    EXPECT_TRUE(isHighlighted(*enemy_));
  }
  finger.release();
  step();
  EXPECT_FALSE(skill().IsSelectingArea());
}

TEST_F(BattleControlsTest, ScriptCanOutlineAUnit) {
  begin();
  const auto lines = [] {
    std::vector<DrawItem> drawn;
    for (const Ref<OutlineSystem>& system : findComponents<OutlineSystem>()) system->collect(drawn);
    return drawn.size();
  };
  Finger().click(freeGround());
  const Ref<OnToggleOutline> unit = battleUnits().Players.front()->object().add<OnToggleOutline>();
  for (const auto toggle : {&OnToggleOutline::OnToggleUnit, &OnToggleOutline::OnToggleEnemyUnit}) {
    EXPECT_EQ(lines(), 0u);
    (unit.get()->*toggle)();
    EXPECT_GT(lines(), 0u);
    (unit.get()->*toggle)();
    EXPECT_EQ(lines(), 0u);
  }
}

// A healing item has a cooldown after its use. A shade covers a part of the button and becomes smaller, and a clock
// hand marks its edge.
TEST_F(BattleControlsTest, HealingItemHasACooldown) {
  enterCity(R"({"item": {"goods": [{"type": "Ite_xiaohuan", "num": 2}]}})");
  StageViewModel::fight(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_1");
  tap("Item_1");
  waitFor("先派英雄上阵，才能使用。");
  attack();
  keepEnemies();
  tap("Item_1");
  const Ref<BattleItemSlot> slot = findObject("Item_1")->component<BattleItemSlot>();
  for (const float left : {0.7f, 0.3f}) {
    waitUntil([&] { return slot->Image_CdMask->fillAmount < left; }, "the cooldown");
    EXPECT_NEAR(slot->Image_CdMask->fillAmount, left, 0.05f);
    const Transform& hand = slot->Tween_cdMaskAnim->object().transform;
    EXPECT_NEAR(std::fmod(hand.localAngles().z + 360, 360), 360 * slot->Image_CdMask->fillAmount, 1);
  }
  waitUntil([&] { return slot->Button->IsButtonEnable; }, "the end");
  EXPECT_FALSE(slot->Tween_cdMaskAnim->object().active());
}

// In a stage, the player can revive one hero. The hero returns with half of its health.
TEST_F(BattleControlsTest, OneFallenHeroCanBeRevived) {
  enterCity(R"({"item": {"goods": [{"type": "Ite_fuhuo", "num": 2}]}})");
  StageViewModel::fight(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_1");
  waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the cards");
  battle()->sceneParam->MaxHeroNumber = 2;
  attack();
  const auto fall = [this](size_t place) {
    waitUntil([&] { return bool(card(place)->Unit()); }, "the hero");
    card(place)->Unit()->Kill();
    waitUntil([&] { return card(place)->isDie; }, "the hero's death");
    tap(fmt::format("Card_{}", place));
  };
  fall(0);
  EXPECT_EQ(message(), "云雀: 用一颗还魂丹，让这位英雄重回战场？ [取消] [确定]");
  tap("确定");
  EXPECT_EQ(read("Text_Relive_Num"), "×1");
  // From now on, a tap deploys only the chosen hero.
  battle()->isGuideBattle = false;
  GameData::ClientData::Instance().AutoBattleSettings(false);
  Finger().click(freeGround());
  const Ref<Fighter> hero = card(0)->Unit();
  ASSERT_TRUE(hero);
  EXPECT_NEAR(hero->HP() / hero->MaxHP(), 0.5, 0.1);
  fall(1);
  step(10);
  EXPECT_FALSE(sees("Dialog_MessageUI"));
}

// The time for viewing the city ends while the list of items for a surprise attack is still open.
TEST_F(BattleControlsTest, LateSurpriseAttackDoesntUseItsItem) {
  constexpr const char* kThing = "Ite_sneak_1";
  enterCity(R"({"item": {"goods": [{"type": "Ite_sneak_1", "num": 1}]}})");
  search();
  tap("Button_Sneak");
  waitFor("Dialog_SneakItemChoose");
  battle()->CurBattleTime = static_cast<float>(battle()->MaxBattleTime);
  waitUntil([] { return BattleManager::Instance().IsBattleStart; }, "the attack");
  waitUntil([this] { return !sees("Dialog_SneakItemChoose"); }, "the field");
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  EXPECT_EQ(GameData::PlayerItemData::Instance().GetNum(kThing), 1);
}

}  // namespace
}  // namespace Ostra
