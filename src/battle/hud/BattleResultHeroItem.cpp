#include "hud/BattleResultHeroItem.h"

#include "animation/Tween.h"
#include "core/OstraUtil.h"
#include "field/BattleManager.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "raids/CityAttackScene.h"
#include "scenes/GameSceneManager.h"
#include "tables/Texts.h"
#include "ui/effects/InterfaceAnimations.h"
#include "ui/widgets/NumHelper.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

using namespace GameBattle;

void BattleResultHeroItem::Show(const HeroBattleStatistical& hero, const MasteryExperienceGain& lesson) {
  constexpr float kBoxSize = 0.6f;
  OstraUtil::ClearChildrenImmediate(Rect_Icon);
  const Ref<ItemBoxScript> box = ItemBoxScript::GetItemBox(Rect_Icon);
  box->ShowPortrait(hero.HeroData);
  box->SetActionEnable(false);
  box->SetScale(kBoxSize);
  const std::pair<float, const char*> deeds[] = {{hero.AttackValue, "UI_Result_Struck"},
      {hero.HealValue, "UI_Result_Healed"}, {hero.BearValue, "UI_Result_Borne"}};
  const auto& [much, what] = *std::ranges::max_element(deeds, {}, &std::pair<float, const char*>::first);
  Text_Done->text = textOf(what, {NumHelper::ToNumberString(toInt(much))});
  Init(lesson.gained, lesson.before, lesson.needed, lesson.levels);
}

void BattleResultHeroItem::Init(int32_t expAdd, int32_t oldExp, int32_t curMaxExp, int32_t oldLevel) {
  ExpAdd = expAdd;
  OldExp = oldExp;
  MaxExp = curMaxExp;
  Level = NewLevel = oldLevel;
  const bool hasNext = MaxExp > 0;
  LevelText->text = fmt::format("Lv{}", oldLevel);
  ExpText->text = fmt::format("{}/{}", oldExp, curMaxExp);
  ExpAddText->object().setActive(false);
  LevelText->object().setActive(hasNext);
  ExpText->object().setActive(hasNext);
  ExpBar->object().parent()->setActive(hasNext);
  for (const Ref<Object>& effect : LevelUpEffects) effect->setActive(false);
  showStep(static_cast<float>(oldExp));
  if (expAdd <= 0) return;
  if (object().activeInTree()) return void(start(count()));
  showGainedExperience();  // the item isn't visible now, so the numbers needn't count up
  showStep(static_cast<float>(oldExp + expAdd));
}

void BattleResultHeroItem::showGainedExperience() {
  ExpAddText->object().setActive(true);
  ExpAddText->text = fmt::format("+{}", ExpAdd);
}

Routine BattleResultHeroItem::count() {
  constexpr float kPause = 0.5f, kTime = 1;
  co_await seconds(kPause);
  showGainedExperience();
  co_await seconds(kPause);
  tween(this, kTime, [this](float part) { showStep(static_cast<float>(OldExp) + part * static_cast<float>(ExpAdd)); });
}

void BattleResultHeroItem::showStep(float exp) {
  constexpr float kPop = 1.6f, kTime = 1.5f;
  if (MaxExp <= 0) return;
  const int32_t gained = toInt(exp) / MaxExp;
  ExpBar->fillAmount = exp / static_cast<float>(MaxExp) - static_cast<float>(gained);
  if (std::exchange(NewLevel, Level + gained) == Level + gained) return;
  LevelText->text = fmt::format("Lv{}", NewLevel);
  for (const Ref<Object>& effect : LevelUpEffects) effect->setActive(true);
  LevelText->transform().setLocalScale(vec3(kPop));
  scaleTo(LevelText->object(), vec3(1), kTime);
}

const MemberTable<BattleResultHeroItem> kBattleResultHeroItem = Members<&BattleResultHeroItem::Rect_Icon,
    &BattleResultHeroItem::Text_Done, &BattleResultHeroItem::ExpAddText, &BattleResultHeroItem::LevelText,
    &BattleResultHeroItem::ExpText, &BattleResultHeroItem::ExpBar, &BattleResultHeroItem::LevelUpEffects>{};

// Fills the list at once. Fills the attacker's list again when a part of the service's result arrives.
void BattleResultHeroes::onStart() {
  if (const auto raid = KvLib::GameSceneManager::Instance().Cur<CityAttackScene>(); raid && !AreDefenders)
    raid->OnResult += {this, &BattleResultHeroes::fill};
  fill();
}

namespace {

bool hasFought(const HeroBattleStatistical& hero, bool isDefender) {
  if (isDefender) return true;
  const BattleAttackerHeroItem* const own = BattleData::Instance().Attacker->GetHeroByGUID(hero.HeroData->GUID);
  return own && own->Fought;
}

}  // namespace

void BattleResultHeroes::fill() {
  const auto raid = KvLib::GameSceneManager::Instance().Cur<CityAttackScene>();
  const BattleManager& battle = BattleManager::Instance();
  size_t shown = 0;
  for (const HeroBattleStatistical& hero :
      AreDefenders ? battle.EnemyHeroBattleStatisticalList : battle.SelfHeroBattleStatisticalList) {
    if (!hasFought(hero, AreDefenders)) continue;
    // The first child is the template from which the other children are created.
    const Ref<BattleResultHeroItem> item =
        OstraUtil::CreateItemByIndex<BattleResultHeroItem>(object(), ++shown, HeroItem->object());
    item->Show(hero, raid && !AreDefenders ? raid->masteryGains[hero.HeroData->GUID] : MasteryExperienceGain());
  }
}

const MemberTable<BattleResultHeroes> kBattleResultHeroes =
    Members<&BattleResultHeroes::HeroItem, &BattleResultHeroes::AreDefenders>{};

}  // namespace Ostra
