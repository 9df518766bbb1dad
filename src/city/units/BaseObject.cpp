#include "units/BaseObject.h"

#include "heroes/HeroData.h"
#include "units/SceneUnits.h"
#include "units/UnitBar.h"
#include "units/UnitPart.h"

namespace Ostra::GameBattle {

void BaseObject::InitAI(Kind kind, Camp camp, const std::string& unitListID, bool outCity) {
  ObjType = kind;
  groupType = camp;
  listID = unitListID;
  isOutCity = outCity;
  if (const Ref<SceneUnits> units = SceneUnits::Instance()) units->Add(this);
}

void BaseObject::StartAI(bool isStart) {
  setEnabled(isStart);
  object().eachComponent<UnitPart>([&](Component&, UnitPart& part) { part.StartAI(isStart); });
}

void BaseObject::ResetPath() {
  object().eachComponent<UnitPart>([](Component&, UnitPart& part) { part.ResetPath(); });
}

void BaseObject::SetFatherBuild(Ref<IAttackable> building, int32_t posIndex) {
  if (!building) return;
  fatherBuild = building;
  oIndex = posIndex;
}

void BaseObject::onUpdate() {
  object().eachComponent<UnitPart>([](Component&, UnitPart& part) { part.onUpdate(); });
}

void BaseObject::show(float sinceStep) {
  object().eachComponent<InterpolatedUnitPart>([&](Component&, InterpolatedUnitPart& part) { part.show(sinceStep); });
}

void BaseObject::InitBloodUI(Kind kind, Camp camp) { bar_ = UnitBar::make()(*this, kind, camp); }

void BaseObject::ShowBloodUI(bool show) {
  if (bar_) bar_->ShowBloodUI(show);
}

void BaseObject::SetBloodUITarget(bool isShow) {
  if (isShow && !bar_) InitBloodUI(ObjType, groupType);
  if (!bar_) return;
  bar_->SetBloodUITarget(isShow);
  if (ObjType != Kind::Hero && groupType == Camp::Enemy) bar_->ShowBloodUI(isShow);
}

void BaseObject::SetBattleLineupType(BattleLineupType type) {
  if (bar_) bar_->SetBattleLineupType(type);
}

void BaseObject::RefreshUIInfo(const std::shared_ptr<Ostra::HeroData>& hero, int32_t fightValue) {
  if (bar_) bar_->RefreshUIInfo(hero, fightValue);
}

void BaseObject::onDisabled() { ShowBloodUI(false); }

const MemberTable<BaseObject> kBaseObject =
    Members<&BaseObject::StartAI, &BaseObject::ResetPath, &BaseObject::ShowBloodUI, &BaseObject::isOutCity>{};

}  // namespace Ostra::GameBattle
