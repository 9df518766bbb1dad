#include "abilities/EffectSeq.h"

#include "abilities/EffectManager.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

void EffectSeq::OnInit(const BuiltinCallContext& call) {
  const auto& steps = need<VectorNode>(call.args.empty() ? NodeRef() : call.args[0], "the steps of EffectSeq").nodes;
  DestoryController = -1;
  inner_ = makeContext(EffectContext);
  static const KvLisp::Name kKept[] = {"LastCreateUnit", "MoveUnit", "SubUnit"};
  for (const KvLisp::Name& name : kKept) inner_->Define(name, {});
  for (const NodeRef& step : steps)
    if (ASTNode::isSemantic(step.get()))
      FuncSeq.AddFuncSeqNode(EffectManager::CreateEffect(step, inner_, "", call.ability, call.unit));
  FuncSeq.OnBeforeExec = [this](IFuncSeqNode& step) {
    auto& effect = static_cast<Effect&>(step);
    effect.SrcUnit = SrcUnit;
    effect.DstUnit = DstUnit;
  };
}

void EffectSeq::OnExec(Context&) {
  DestoryController = -1;
  IsFinish = false;
  if (!SrcUnit) return Log::error("this.SrcUnit is Null! Name:{}", Name);
  static const KvLisp::Name kDstUnit("DstUnit");
  const NodeRef on = unitNode(target());
  SrcUnit->UnitContext()->Define(kDstUnit, on);
  inner_->Define(kDstUnit, on);
  FuncSeq.Run();
}

void EffectSeq::Update(Context&) {
  if (!IsExec) return;
  FuncSeq.Update(*inner_);
  if (FuncSeq.IsSeqEnd()) IsFinish = true;
  if (!FuncSeq.IsRun()) DestoryController = 1;
}

void EffectSeq::ReSet() {
  LongRunningScriptEffect::ReSet();
  FuncSeq.ReSet();
}

void EffectSeq::Exit() {
  FuncSeq.ReSet();
  LongRunningScriptEffect::Exit();
}

const EffectFactory<EffectSeq> kEffectSeq{"EffectSeq", {}};

}  // namespace Ostra::GameLib::KvUnit
