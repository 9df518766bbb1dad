#pragma once

#include "abilities/Effect.h"

namespace Ostra::GameLib::KvUnit {

// One step after another: (EffectSeq [(EffectWait {:Time 0.25}) (EffectDamage {})]). One within another runs beside it.
class EffectSeq final : public BlockEffect {
public:
  KvLisp::FuncSeq FuncSeq;
  bool IsSeqEnd() const { return FuncSeq.IsSeqEnd(); }

  void Update(Context& context) override;
  void ReSet() override;
  void Exit() override;
  void Stop() override { FuncSeq.Stop(); }

protected:
  void OnInit(const FormCall& call) override;
  void OnExec(Context& context) override;

private:
  ContextRef inner_;  // where its steps leave what they made: LastCreateUnit, MoveUnit, SubUnit
};

}  // namespace Ostra::GameLib::KvUnit
