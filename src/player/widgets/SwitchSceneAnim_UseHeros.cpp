#include "widgets/SwitchSceneAnim_UseHeros.h"

#include <algorithm>

#include "animation/Tween.h"
#include "assets/AssetItemManagers.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "assets/SoundManager.h"
#include "core/EventHelper.h"
#include "heroes/HeroData.h"
#include "heroes/LineupHelper.h"
#include "tables/Texts.h"
#include "tables/heroTableItem.h"

namespace Ostra::SwitchSceneAnim {

namespace {

// kLeave is only loaded, so that effects in the template can play it. At present, none does.
constexpr const char *kArrive = "SOUND_EFFECT_BATTLE_PREPARE_01", *kLeave = "SOUND_EFFECT_BATTLE_PREPARE_02";
constexpr float kAppearSeconds = 2.2f, kDisappearSeconds = 1.5f, kMinimumSeconds = 1.5f;

std::string pictureOf(const HeroData& hero) { return hero.heroTableItem ? hero.heroTableItem->Pic.str() : ""; }

}  // namespace

void SwitchSceneAnim_UseHerosScript::onCreated() { Effect_UI_kapai->alpha = 0; }

void SwitchSceneAnim_UseHerosScript::callAfter(float seconds, Handler handler) {
  if (coolTimeInfo_) CoolTimeManager::Instance().RemoveCoolTimeEvent(coolTimeInfo_);
  coolTimeInfo_ = CoolTimeManager::Instance().AddCoolTimeEvent(seconds, {this, handler});
}

// --- The start of the animation.

void SwitchSceneAnim_UseHerosScript::StartAnim(const Value& param, int32_t, Callback<> onStart) {
  using Param = std::shared_ptr<SwitchSceneAnim_UseHerosParam>;
  onStart_ = std::move(onStart);
  heroDataList_ =
      param.is<Param>() ? param.as<Param>()->HeroList : LineupHelper::GetHeroDataList(BattleLineupType::Attack);
  // Lent heroes that the battle introduces later aren't shown, see HeroData::IsGuideUse.
  std::erase_if(heroDataList_, [](const Hero& hero) { return !hero || hero->IsGuideUse; });
  std::vector<std::string> pictures;
  for (const Hero& hero : heroDataList_) pictures.push_back(pictureOf(*hero));
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{.AssetType = AssetType::HeroPic, .FileNames = pictures},
          {.AssetType = AssetType::Sound, .FileNames = {kArrive, kLeave}}});
  loading->OnStatusChange += [self = Ref(this)](IProgressItemBase& item) {
    if (self && self->onStart_ && item.Status() == Progress::ProgressItemStatus::Finished) self->show();
  };
  loading->Start(true);
}

void SwitchSceneAnim_UseHerosScript::show() {
  SoundManager::Instance().PlaySound(AssetType::Sound, kArrive);
  const float seconds = kAppearSeconds / animZoom1;
  tween(Effect_UI_kapai, seconds / 2, [group = Effect_UI_kapai](float part) { group->alpha = part; }).unscaled();
  Band->transform().setLocalScale({1, 0, 1});
  scaleTo(Band->object(), vec3(1), seconds / 2).ease(ease::outCubic).unscaled();
  for (size_t place = 0; place < Cards.size(); ++place) {
    Cards[place]->setActive(place < heroDataList_.size());
    if (place < heroDataList_.size()) showHero(place, *heroDataList_[place]);
  }
  setBrightness(0);
  callAfter(seconds, &SwitchSceneAnim_UseHerosScript::handleShown);
}

// The cards appear one after another. All of them are visible before kAppearSeconds / animZoom1 seconds have passed.
void SwitchSceneAnim_UseHerosScript::showHero(size_t place, const HeroData& hero) {
  if (const auto picture = AssetItemManager_HeroPic::Instance().GetAssetItem(pictureOf(hero)))
    Material_Hero[place]->texture = picture;
  Material_Name[place]->text = textOf(hero.NameTextID);
  const float all = kAppearSeconds / animZoom1, each = all / 2;
  const float wait = (all - each) * static_cast<float>(place) / static_cast<float>(Cards.size());
  Cards[place]->transform.setLocalScale(vec3(0));
  scaleTo(*Cards[place], vec3(1), each).after(wait).ease(ease::outBack).unscaled();
}

void SwitchSceneAnim_UseHerosScript::handleShown() {
  coolTimeInfo_ = nullptr;
  startTime_ = World::current().clock.time();
  EventHelper::Do(onStart_);
}

void SwitchSceneAnim_UseHerosScript::SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem) {
  progress_ = progressItem->OnProgressChange.add(
      [this](IProgressItemBase& item) { setBrightness(static_cast<float>(item.Progress())); });
}

void SwitchSceneAnim_UseHerosScript::setBrightness(float progress) {
  constexpr float kDim = 0.15f;
  zhan->color.a = kDim + (1 - kDim) * progress;
}

// --- The end of the animation.

void SwitchSceneAnim_UseHerosScript::EndAnim(Callback<> onEnd) {
  onEnd_ = std::move(onEnd);
  const float shown = World::current().clock.time() - startTime_;
  callAfter(std::max(0.0f, kMinimumSeconds - shown), &SwitchSceneAnim_UseHerosScript::hideHeroes);
}

void SwitchSceneAnim_UseHerosScript::hideHeroes() {
  constexpr float kLarger = 1.25f;
  const float seconds = kDisappearSeconds / animZoom2;
  tween(Effect_UI_kapai, seconds, [group = Effect_UI_kapai](float part) { group->alpha = 1 - part; }).unscaled();
  scaleTo(Effect_UI_kapai->object(), vec3(kLarger), seconds).ease(ease::inQuad).unscaled();
  callAfter(seconds, &SwitchSceneAnim_UseHerosScript::handleHidden);
}

void SwitchSceneAnim_UseHerosScript::handleHidden() {
  coolTimeInfo_ = nullptr;
  EventHelper::Do(onEnd_);
}

void SwitchSceneAnim_UseHerosScript::Dispose() {
  onStart_ = onEnd_ = nullptr;
  if (coolTimeInfo_) CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(coolTimeInfo_, nullptr));
  progress_ = {};
}

using Heroes = SwitchSceneAnim_UseHerosScript;
const MemberTable<Heroes> kSwitchSceneAnim_UseHerosScript =
    Members<&Heroes::Effect_UI_kapai, &Heroes::Band, &Heroes::Cards, &Heroes::Material_Hero, &Heroes::Material_Name,
        &Heroes::zhan, &Heroes::animZoom1, &Heroes::animZoom2>{};

}  // namespace Ostra::SwitchSceneAnim
