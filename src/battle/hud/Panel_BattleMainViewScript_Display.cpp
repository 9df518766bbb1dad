#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "animation/Tween.h"
#include "assets/AssetItemManagers.h"
#include "assets/SoundManager.h"
#include "core/GameColors.h"
#include "core/GameConfigManager.h"
#include "core/WEFTHelper.h"
#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "ground/CurrentScene.h"
#include "ground/Gates.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "hud/Panel_BattleMainViewScript.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/GameRules.h"
#include "state/PlayerData.h"
#include "town/CityWall.h"
#include "ui/Screens.h"
#include "ui/SortingOrders.h"
#include "ui/effects/EffectHelper.h"
#include "ui/widgets/ScrollNumberAnim.h"

// What the screen shows during the fight.
namespace Ostra {

using namespace GameBattle;

namespace {

void play(const char* sound) { SoundManager::Instance().PlaySound(AssetType::Sound, sound); }

constexpr const char *kGood = "SOUND_EFFECT_BATTLE_PROMPT_POSITIVE", *kBad = "SOUND_EFFECT_BATTLE_PROMPT_NEGATIVE";
void tip(const char* text, const char* sound) { battleScreen().ShowTips({.text = textOf(text), .sound = sound}); }

}  // namespace

// --- The clock.

void Panel_BattleMainViewScript::OnUpdateBattleTime(const ValueList& args) {
  constexpr int32_t kLast = 15, kMoments = 3, kMinute = 60;
  const auto left = args.at(0).as<int32_t>();
  const bool isNew = std::exchange(cacheLastTime, left) != left, isLast = left >= 1 && left <= kLast;
  Text_LastTime->text = fmt::format("{:02}:{:02}", left / kMinute, left % kMinute);
  Text_LastTime->color = isLast ? *GameUtility::ColorRed : Color();
  Text_TimeEffect->object().setActive(isLast);
  Text_TimeEffect->text = fmt::format("{:02}", left);
  if (isLast && isNew) play("SOUND_EFFECT_BATTLE_COUNTDOWN");
  if (left <= kMoments && CurViewState == ViewState::SearchEnemy && !lastTimeEffect) {
    lastTimeEffect = WEFTHelper::AddChild(Text_TimeEffect->object(),
        AssetItemManager_ParticleForBattle::Instance().GetAssetItem("Hero/Effect_Her_common/Effect_zhandou_daojishi"));
    drawWithCanvas(lastTimeEffect);
  }
  if (left > kLast || !RecordFactory::IsRecording() || std::exchange(isLastTenSeconds, true)) return;
  tip("Panel_BattleTip_Last_15s", kBad);
  play("SOUND_PROMPT_WARNING_END");
}

void Panel_BattleMainViewScript::OnFadeOut(const ValueList&) {
  SetActive(false);
  // Closes the message about the camp. Otherwise it would stay and hide all messages of the fight.
  const auto battle = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (battle->sceneParam->BattleMode == BattleModeType::PVEForPVP) battleScreen().CloseTips();
}

void Panel_BattleMainViewScript::EnterBattle(const ValueList&) {
  if (lastTimeEffect) destroy(lastTimeEffect);
  if (CurrentScene::CurBattleStage() != BattleStage::Castle) return;
  const auto battle = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (battle->SneakAttackType == 0 && !BattleData::Instance().Defender->GetOutCastleHeroList().empty())
    tip("Panel_BattleTip_Boosting_Morale", kGood);
}

// --- Loot and resources.

void Panel_BattleMainViewScript::OnPlunderResChange(const ValueList& args) {
  constexpr int32_t kAll = 3;  // with three stars, the attacker gets all the loot
  if (qiziShowNum >= kAll)
    countTo(0, 0);
  else
    countTo(args.at(0).as<int32_t>(), args.at(1).as<int32_t>());
}

void Panel_BattleMainViewScript::showLoot(int32_t gold, int32_t food) {
  const std::pair<Ref<Text>, int32_t> counters[] = {{Text_PlunderMoney, gold}, {Text_PlunderFood, food}};
  for (const auto& [text, number] : counters) {
    text->text = std::to_string(number);
    text->component<ScrollNumberAnim>()->CurNumber = static_cast<float>(number);
  }
}

void Panel_BattleMainViewScript::countTo(int32_t gold, int32_t food) {
  constexpr float kTime = 1;
  const std::pair<Ref<Text>, int32_t> counters[] = {{Text_PlunderMoney, gold}, {Text_PlunderFood, food}};
  for (const auto& [text, number] : counters)
    text->component<ScrollNumberAnim>()->StartPlay(static_cast<float>(number), kTime);
}

void Panel_BattleMainViewScript::updateBattleCost() {
  const auto show = [](Text& text, Text& most, Image& bar, int32_t held, int32_t max) {
    text.text = std::to_string(held);
    most.text = textOf("UI_BattleMainView_23") + std::to_string(max);
    bar.fillAmount = max > 0 ? static_cast<float>(held) / static_cast<float>(max) : 0;
  };
  show(*Text_Gold, *Text_MaxGold, *Image_GoldBar, player().gold(), player().max_gold());
  show(*Text_Food, *Text_MaxFood, *Image_FoodBar, player().food(), player().max_food());
  Text_Gem->text = std::to_string(player().Gem());
  Text_Cost->text = GameHelper::GetCostText(player().gold(), GameBattleHelper::NextSearchCost());
}

// --- Destruction and stars.

void Panel_BattleMainViewScript::OnBuildingDestoryPercent(const ValueList& args) {
  constexpr int32_t kHalf = 50;
  const auto percent = args.at(0).as<int32_t>();
  Text_IncityPercent->text = fmt::format("{}%", percent);
  if (percent > 0) UT_IncityPercentTxt->Play(true);
  if (percent >= kHalf && !std::exchange(isHasShowDestoryTip, true)) {
    tip("Panel_BattleTip_Destory_50", kGood);
    play("SOUND_PROMPT_DESTORY_HALF");
  }
  CalculateQizi(percent);
}

void Panel_BattleMainViewScript::CalculateQizi(int32_t percent) {
  constexpr int32_t kHalf = 50, kAll = 100;
  ShowStarNUm(BattleManager::Instance().isMainBuildBreak + (percent >= kHalf) + (percent >= kAll));
}

// Each new star flies from the centre of the screen to its place in the row of stars.
void Panel_BattleMainViewScript::ShowStarNUm(int32_t stars) {
  constexpr float kTime = 2, kSpan = 120, kSize = 3;
  const int32_t added = stars - qiziShowNum;
  for (int32_t i = 0; i < added; ++i) {
    const Ref<Object> place = Rect_QizhiObj->child(static_cast<size_t>(qiziShowNum + i));
    const Ref<Object> star = OstraUtil::CreateObject(*place, object(), true);
    // Removes the copied visual effect, because the flying star has another effect.
    OstraUtil::ClearChildrenImmediate(star);
    if (const Ref<EffectHelper> sparks = star->component<EffectHelper>()) sparks->EffectName = "Effect_UI_xingxing01";
    star->setActive(true);
    star->transform.setLocalPosition({kSpan * (static_cast<float>(i) - static_cast<float>(added - 1) / 2), 0, 0});
    star->transform.setLocalScale(vec3(kSize));
    scaleTo(*star, vec3(1), kTime).ease(ease::inQuad);
    moveTo(*star, place->transform.position(), kTime).ease(ease::inQuad).then([star, place] {
      destroy(star);
      place->setActive(true);
    });
  }
  qiziShowNum = std::max(qiziShowNum, stars);
  if (stars >= 3) countTo(0, 0);
}

void Panel_BattleMainViewScript::OnDropUnit(const ValueList& args) {
  updateCastleHeroNumber({});
  if (!IsShowSoldierList) return;
  const auto unit = args.at(1).as<Ref<GameLib::KvUnit::Unit>>();
  const auto kind = BattleData::Instance().Attacker->GetSoldierByListID(unit->listID);
  if (kind) kind->RemainingNum(std::max(kind->RemainingNum() - 1, 0));
}

// If no more heroes can be deployed, hides the marks that help the player to deploy them. The marks behind the wall,
// which only scripts show, stay while a hero could still be revived, and after an attempt at a surprise attack.
void Panel_BattleMainViewScript::updateCastleHeroNumber(const ValueList&) {
  const BattleAttackerItem& attacker = *BattleData::Instance().Attacker;
  const auto battle = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (!battle || battle->sceneParam->BattleStyle == BattleStyle::MercenaryBattle) return;
  const int32_t heroes = attacker.GetBattleHeroNumber();
  const bool isFull = heroes == battle->sceneParam->MaxHeroNumber || heroes == std::ssize(attacker.BattleHeroDatas);
  if (battle->sceneParam->BattleSort == BattleSort::HeroBattle) battle->OpenOutCityPutHeroArea(!isFull);
  if (!isFull) return;
  const Ref<ICityGate> gate = Gates::ChengmenGroup();
  const Ref<CityWallCompleteScript> wall = gate ? gate->component<CityWallCompleteScript>() : nullptr;
  const bool mayReturn = CurrentScene::CurBattleType() == BattleType::PVE && !BattleManager::Instance().HasRelive;
  if (wall && !mayReturn && battle->SneakAttackType == 0) wall->DisapperPutHeroRect();
  for (const Ref<SceneHoldAreaDrawer>& area :
      {SceneHoldAreaDrawer::CityHoldDrawer(), SceneHoldAreaDrawer::CityHoldDrawerPutHero()})
    if (area) area->Hide();
}

// --- The end.

void Panel_BattleMainViewScript::BattleOver(const ValueList& args) {
  const bool isWin = args.at(0).as<bool>();
  if (!RecordFactory::IsRecording()) {
    KvEventManager::Inst().CallEvent("BattleScene.SpellSelectStop");
    Rect_MSoldierSelectBar->Stop();
    if (isWin) Rect_MSoldierSelectBar->ReCallHeros();
  }
  SetActive(true);
  // Until the result appears, the player can't do anything more. After a retreat before the attack, all these buttons
  // are still visible.
  for (const Ref<GameButton>& each : {Button_Exit, Button_ChangeEnemy, Button_StartPlunder, Button_Sneak})
    each->object().setActive(false);
  Text_TimeEffect->object().setActive(false);
  if (*GameConfigManager::IsReviewStatus)
    return KvLib::GameSceneManager::Instance().Cur<BattleScene>()->BattleOverAnimOver(isWin);
  PlayBattleStateInfo(isWin);
}

// Plays the banner of victory or defeat. The banner continues even if another screen hides this screen, because it
// opens the result screen, from which the player returns to their city.
void Panel_BattleMainViewScript::PlayBattleStateInfo(bool isWin) {
  constexpr float kPause = 0.5f, kShown = 1.5f;
  const bool wasAsked = screens().IsShow("Dialog_MessageUI"),
             isInCity = CurrentScene::CurBattleStage() == BattleStage::Castle;
  if (wasAsked) screens().Close("Dialog_MessageUI");
  const float pause = kPause * static_cast<float>(wasAsked + isInCity);
  const bool isDefence = GameBattleHelper::IsOwnDefence();
  const Ref<Object> banner = Rect_BattleStateInfoG->child(isWin != isDefence ? "Rect_CastleWin" : "Rect_CastleLose");
  if (const Ref<Object> label = banner ? banner->child("Text") : nullptr; label && (isWin || isDefence)) {
    constexpr int32_t kAll = 3;
    label->component<Text>()->text = textOf(isDefence ? isWin ? "UI_Report_Defence_Lost" : "UI_Report_Defence_Won"
                                            : battleState().BattleStar < kAll ? "UI_Result_Won"
                                                                              : "UI_Result_Swept");
  }
  BattleManager& manager = BattleManager::Instance();
  manager.later(pause, [banner, isInCity] {
    if (banner) banner->setActive(true);
    if (isInCity) play("SOUND_EFFECT_BATTLE_END");
  });
  manager.later(pause + kShown, [banner, isWin] {
    const auto battle = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
    if (!banner || !battle) return;  // the player has already left the battle
    banner->setActive(false);
    battle->BattleOverAnimOver(isWin);
  });
}

}  // namespace Ostra
