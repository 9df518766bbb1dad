#pragma once

#include "abilities/Effect.h"

namespace Ostra::GameLib::KvUnit {

// Runs effects one after another: (EffectSeq [(EffectWait {:Time 0.25}) (EffectDamage {})]). If one of them is an
// EffectSeq itself, the outer sequence doesn't wait for it.
class EffectSeq final : public LongRunningScriptEffect {
public:
  KvLisp::FuncSeq FuncSeq;
  bool IsSeqEnd() const { return FuncSeq.IsSeqEnd(); }

  void Update(Context& context) override;
  void ReSet() override;
  void Exit() override;
  void Stop() override { FuncSeq.Stop(); }

protected:
  void OnInit(const BuiltinCallContext& call) override;
  void OnExec(Context& context) override;

private:
  ContextRef inner_;  // scope in which the effects store LastCreateUnit, MoveUnit and SubUnit for later effects
};

}  // namespace Ostra::GameLib::KvUnit
