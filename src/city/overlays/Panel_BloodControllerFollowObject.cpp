#include "overlays/Panel_BloodControllerFollowObject.h"

#include "buildings/BuildingData.h"
#include "ground/CurrentScene.h"
#include "ground/Ground.h"
#include "heroes/HeroData.h"
#include "heroes/HeroHelper.h"
#include "overlays/Panel_FollowObjectBase.h"
#include "state/BattleHooks.h"
#include "tables/CareerTableItem.h"
#include "tables/ExcelData.h"
#include "tables/QualityTableItem.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "widgets/RedHint.h"

namespace Ostra {

using State = Panel_BloodControllerFollowObject::HeroBloodState;

namespace {

// Shows a red dot if the player can improve this hero.
void showRedHint(Object& icon, int64_t hero) {
  if (const Ref<RedHintScript> known = icon.component<RedHintScript>())
    return known->SetTargetParam(std::to_string(hero));
  RedHintScript& hint = *icon.add<RedHintScript>();
  hint.RedHintTableID = {"67", "103", "104", "53", "107", "108", "109", "102", "51", "55", "70", "68"};
  hint.HintPostion = {-12, 9};
  hint.HintScale = 0.7f;
  hint.SetTargetParam(std::to_string(hero));
}

}  // namespace

void Panel_BloodControllerFollowObject::InitInfo(
    Ref<Object> target, HeroBloodState state, ObjType type, UnitCamp camp) {
  // Stops listening to the unit for which the overlay was used before.
  if (health_) health_->OnChange -= {this, &Panel_BloodControllerFollowObject::ChangeBlood};
  unit_ = target->component<GameBattle::BaseObject>();
  health_ = target->component<UnitHealth>();
  if (health_) health_->OnChange += {this, &Panel_BloodControllerFollowObject::ChangeBlood};
  battleLineupType_ = BattleLineupType::Attack;
  delayHide_ = false;
  Image_HPBar->fillAmount = Image_HPAnimBg->fillAmount = 1;
  SetBloodFollowState(state, type, camp);
}

void Panel_BloodControllerFollowObject::SetBloodFollowState(HeroBloodState state, ObjType type, UnitCamp camp) {
  const bool isPrepared =
      state == State::Battle && Panel_FollowObjectBase::IsInBattle() && !battleHooks().battle().running;
  CurHeroBloodState = isPrepared ? State::Normal : state;
  curType_ = unit_ ? unit_->ObjType : type;
  curCampType_ = camp;
  const bool isHero = unit_ && unit_->HeroData && unit_->HeroData->heroTableItem;
  if (curType_ == ObjType::Hero && isHero && unit_->HeroData->heroTableItem->UniorHer == 0) curType_ = ObjType::Zabing;
  refreshBaseInfo();
}

void Panel_BloodControllerFollowObject::refreshBaseInfo() {
  Image_HPBar->color = curCampType_ == UnitCamp::Enemy ? Image_BloodStyleT : Image_BloodStyleT2;
  if (curType_ == ObjType::Hero && unit_ && unit_->HeroData) return updateHeroBaseInfo(*unit_->HeroData);
  for (const Ref<Object>& group : {Group_Name, Group_Hp, Group_Career, Group_Fight, Ref(Rect_Star->object())})
    if (group) group->setActive(false);
  if (unit_ && unit_->BuildData) Text_BuildingLevel->text = fmt::format("Lv {}", unit_->BuildData->level);
}

// --- The tag of a hero.

void Panel_BloodControllerFollowObject::updateHeroBaseInfo(const HeroData& hero) {
  struct HeroTagVisibility {
    State state;
    bool name = false, career = false, life = false;
  };
  static constexpr HeroTagVisibility kGroups[] = {
      {.state = State::Normal, .name = true, .career = true},
      {.state = State::View, .name = true, .career = true},
      {.state = State::Battle, .career = true, .life = true},
      {.state = State::None},
  };
  const bool isChosen = ground().InInternal || CurrentScene::scene_status() == KvLib::GameSceneType::PerformingScene;
  Group_Fight->setActive(CurHeroBloodState == State::View && isChosen);
  for (const HeroTagVisibility& groups : kGroups) {
    if (groups.state != CurHeroBloodState) continue;
    Group_Name->setActive(groups.name);
    Rect_Star->object().setActive(groups.name);
    Group_Career->setActive(groups.career);
    Group_Hp->setActive(groups.life);
  }
  constexpr vec3 kBesideLife{0, 0, 0}, kAlone{20, 0, 0};
  BaseInfoPos->transform.setLocalPosition(Group_Hp->active() ? kBesideLife : kAlone);
  showHero(hero);
}

void Panel_BloodControllerFollowObject::showHero(const HeroData& hero) {
  constexpr int32_t kAwakeningsAStage = 9;
  const int32_t stage = std::max(1, (hero.AwakenCount + kAwakeningsAStage - 1) / kAwakeningsAStage);
  Text_Name->text = textOf(hero.NameTextID) + (hero.IsAwake() ? fmt::format("+{}", stage) : "");
  Text_Lv->text = std::to_string(hero.Level);
  Rect_Star->Show(hero.Star, hero.tupoCount);
  if (const QualityTableItem* const quality = ExcelData::GetQualityTableItem(std::to_string(hero.Quality))) {
    Text_Name->color = Color32(quality->R, quality->G, quality->B);
    Image_Quality->sprite = iconOf(IconType::Quality, std::string(quality->heroquality_lv));
  }
  if (const CareerTableItem* const career = ExcelData::GetCareerTableItem(std::to_string(hero.HeroCareer)))
    Image_Career->sprite = iconOf(IconType::Career, std::string(career->Hero_Career_Icon));
  if (ground().InInternal && Group_Name->active()) showRedHint(Image_Quality->object(), hero.GUID);
  if (!Group_Fight->active()) return;
  Image_Fight->sprite = iconOf(IconType::TokenIcon, "icon_BattleValue");
  Text_FightNum->text =
      std::to_string(FightValue ? FightValue : HeroHelper::GetHeroBattleValue(hero, battleLineupType_));
}

void Panel_BloodControllerFollowObject::RefreshUIInfo(const std::shared_ptr<HeroData>&, int32_t fightValue) {
  FightValue = fightValue;
  SetBloodFollowState(State::View, ObjType::Hero, UnitCamp::Self);
}

// --- Health.

void Panel_BloodControllerFollowObject::ChangeBlood() {
  constexpr float kSeconds = 3;
  const float most = health_->MaxHP();
  Image_HPBar->fillAmount = most > 0 ? std::clamp(health_->HP() / most, 0.0f, 1.0f) : 0;
  showTime_ = kSeconds;
  delayHide_ = delayHide_ || curType_ != ObjType::Hero;
  if (Image_HPBar->fillAmount < 1) ChangeBloodActive(true);
  hurtTime_ = std::max(hurtTime_, 0.0f);
}

void Panel_BloodControllerFollowObject::ShowBloodUI(bool show) {
  delayHide_ = false;
  ChangeBloodActive(show);
}

void Panel_BloodControllerFollowObject::ChangeBloodActive(bool isActive) {
  if (unit_ && unit_->IsDie()) isActive = false;
  if (isActive == Group_Hp->active()) return;
  Group_Hp->setActive(isActive);
  if (curType_ == ObjType::Hero) Group_Career->setActive(isActive);
}

void Panel_BloodControllerFollowObject::onFrame() {
  if (CurHeroBloodState != State::Battle || !Group_Hp->active()) return;
  const float passed = World::current().clock.delta();
  UpdateHPBackAnim(passed);
  if (delayHide_ && (showTime_ -= passed) <= 0) ShowBloodUI(false);
}

void Panel_BloodControllerFollowObject::UpdateHPBackAnim(float passed) {
  constexpr float kWait = 0.5f;
  const float life = Image_HPBar->fillAmount;
  float& shown = Image_HPAnimBg->fillAmount;
  if (hurtTime_ >= 0 && (hurtTime_ += passed) > kWait) hurtTime_ = -1;
  if (life > shown || hurtTime_ < 0) shown = std::max(life, shown - passed);
}

bool Panel_BloodControllerFollowObject::IsShow() const {
  return !Group_Career || Group_Career->active() || Group_Name->active() || Group_Hp->active() ||
         Group_Target->active();
}

using Bar = Panel_BloodControllerFollowObject;
const MemberTable<Bar> kPanel_BloodControllerFollowObject = Members<&Bar::BaseInfoPos, &Bar::Group_Hp, &Bar::Group_Name,
    &Bar::Group_Fight, &Bar::Group_Career, &Bar::Group_Target, &Bar::Image_HPBar, &Bar::Image_HPAnimBg,
    &Bar::Image_BloodStyleT, &Bar::Image_BloodStyleT2, &Bar::Text_BuildingLevel, &Bar::Text_Name, &Bar::Text_Lv,
    &Bar::Text_FightNum, &Bar::Rect_Star, &Bar::Image_Quality, &Bar::Image_Career, &Bar::Image_Fight>{};

}  // namespace Ostra
