#include "abilities/Effect.h"

#include "abilities/Ability.h"
#include "abilities/EffectManager.h"
#include "core/EventHelper.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

void Effect::Exec(Context& context) {
  IsExec = true;
  try {
    OnExec(context);
  } catch (const std::exception& failure) {
    EventHelper::DoException("{}: {}", Name, failure.what());
    DestoryController = 1;
    if (auto* const block = dynamic_cast<IFuncSeqBlockNode*>(this)) block->IsFinish = true;
  }
}

std::shared_ptr<IFuncSeqNode> Effect::Clone() const {
  const std::shared_ptr<Effect> copy = form_->make(scriptCall());
  copy->SrcUnit = SrcUnit;
  copy->DstUnit = DstUnit;
  return copy;
}

bool Effect::CanDestory(const Effect& effect) {
  if (effect.FuncSeqType == FuncSeqType::NonBlock) return true;
  if (effect.DestoryController) return effect.DestoryController == 1;
  return dynamic_cast<const IFuncSeqBlockNode&>(effect).IsFinish;
}

Ref<Unit> Effect::target() {
  if (!DstUnit && SrcUnit) DstUnit = SrcUnit->aim();
  return DstUnit;
}

void Effect::run(const std::shared_ptr<Effect>& effect, Ref<Unit> on) const {
  if (!effect) return;
  effect->SrcUnit = SrcUnit;
  effect->DstUnit = on;
  EffectManager::Inst().RunEffect(effect, EffectContext);
}

void Effect::storeForLaterSteps(const KvLisp::Name& name, NodeRef node) const {
  for (ContextRef scope = EffectContext; scope; scope = scope->Parent())
    if (scope->findWithScope(name).scope == scope.get()) return scope->Define(name, std::move(node));
}

std::shared_ptr<Effect> EffectFactoryBase::make(const BuiltinCallContext& call) const {
  const std::shared_ptr<Effect> effect = begin(call);
  effect->form_ = this;
  effect->args_.assign(call.args.begin(), call.args.end());
  effect->EffectContext = &call.context;
  effect->SrcUnit = call.unit;
  if (call.ability) effect->SrcAbility = call.ability->weak_from_this();
  static const KvLisp::Name kName("Name");
  effect->Name = name;
  if (const auto* of = as<StringNode>(call.context.Find(kName))) effect->Name += ' ' + of->Val.text();
  if (!dynamic_cast<IFuncSeqBlockNode*>(effect.get())) effect->FuncSeqType = FuncSeqType::NonBlock;
  readOptions(*effect, call);
  effect->OnInit(call);
  return effect;
}

}  // namespace Ostra::GameLib::KvUnit
