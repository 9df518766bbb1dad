#include "abilities/AbilEffectInstant.h"

#include "abilities/EffectManager.h"
#include "abilities/UnitManager.h"
#include "record/Recorder.h"

namespace Ostra::GameLib::KvUnit {

// If the ability has no effect, ends the cast at once.
void AbilEffectInstant::Exec() {
  if (!Effect) return Stop();
  Ability::Exec();
  Effect->SrcUnit = SrcUnit;
  Effect->DstUnit = DstUnit;
  if (Effect->FuncSeqType == KvLisp::FuncSeqType::NonBlock) {
    Effect->Exec(*AbilityContext());
    return RunOver();
  }
  isRuning = true;
  curEffect_ = take();
  curEffect_->SrcUnit = SrcUnit;
  curEffect_->DstUnit = DstUnit;
  EffectManager::Inst().RunEffect(curEffect_, AbilityContext());
}

const std::shared_ptr<Effect>& AbilEffectInstant::take() {
  for (const auto& copy : effectPool_)
    if (!copy->IsExec && KvUnit::Effect::CanDestory(*copy)) {
      copy->ReSet();
      return copy;
    }
  return effectPool_.emplace_back(std::static_pointer_cast<KvUnit::Effect>(Effect->Clone()));
}

void AbilEffectInstant::Update(float seconds) {
  Ability::Update(seconds);
  if (!isEffectRun || !isRuning) return;
  const auto* const block = dynamic_cast<const KvLisp::IFuncSeqBlockNode*>(curEffect_.get());
  if (block && block->IsFinish) RunOver();
}

void AbilEffectInstant::RunOver() {
  curEffect_ = nullptr;
  Ability::RunOver();
}

void AbilEffectInstant::Stop() {
  auto* const block = dynamic_cast<KvLisp::IFuncSeqBlockNode*>(curEffect_.get());
  if (isRuning && block && !block->IsFinish) {
    block->Stop();
    block->IsFinish = true;
  }
  curEffect_ = nullptr;
  Ability::Stop();
}

bool AbilEffectInstant::IsCanAutoRun() {
  return IsAutoCast && Effect && !isRuning && IsCD() && AutoRunAbility::SetAutoRunArea(*this);
}

bool AutoRunAbility::SetAutoRunArea(Ability& ability) {
  const Ref<Unit> unit = ability.SrcUnit;
  Ref<Unit> target = unit ? unit->aim() : Ref<Unit>();
  if (!target || target->IsDie()) return false;
  const vec3 from = unit->transform().position();
  for (const auto& area : {ability.RangeArea, ability.SelectArea})
    if (area) area->Position = from;
  if (ability.RangeArea && !ability.RangeArea->IsInArea(*target)) return false;
  Area* const area = ability.SelectArea.get();
  if (!area) return true;
  const vec3 to = target->transform().position();
  const auto towards = [&](vec3 place) {
    return place == from ? unit->transform().forward() : glm::normalize(place - from);
  };
  if (area->AreaType == AreaType::Cirlcle) {
    area->Position = to;
    return true;
  }
  if (auto* fan = dynamic_cast<FanShapedArea*>(area)) {
    if (!fan->IsInCircle(*target)) return false;
    fan->Dir = towards(to);
    return true;
  }
  if (auto* line = dynamic_cast<LineArea*>(area)) {
    const vec3 level{to.x, from.y, to.z};
    if (glm::distance(level, from) >= line->LineHeight) return false;
    line->Dir = towards(level);
    return true;
  }
  auto* const single = dynamic_cast<SingleUnitArea*>(area);
  if (!single) return false;
  if (!single->IsInArea(*target) || !UnitManager::IsSelectUnitType(ability.AbilityUnitType, *target)) {
    std::vector<Ref<Unit>> others =
        UnitManager::GetSceneUnits(*unit, ability.AbilityCamp, ability.AbilityUnitType, "", area);
    std::erase_if(
        others, [&](const Ref<Unit>& other) { return ability.RangeArea && !ability.RangeArea->IsInArea(*other); });
    if (others.empty()) return false;
    target =
        others[static_cast<size_t>(Recorder::Instance().unrecorded().whole(0, static_cast<int32_t>(others.size())))];
    area->Position = target->transform().position();
  }
  single->Unit = target;
  return true;
}

}  // namespace Ostra::GameLib::KvUnit
