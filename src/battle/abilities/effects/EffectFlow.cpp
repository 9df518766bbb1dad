#include "abilities/Effect.h"
#include "abilities/EffectManager.h"
#include "animation/Animator.h"
#include "core/LogConsole.h"
#include "record/Recorder.h"

// Effects that control when, how often and which other effects run.
namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

std::vector<std::shared_ptr<Effect>> effectsOf(std::span<const NodeRef> nodes, const BuiltinCallContext& call) {
  std::vector<std::shared_ptr<Effect>> effects(nodes.size());
  for (size_t i = 0; i < nodes.size(); ++i)
    if (!ScriptOptionType<std::shared_ptr<Effect>>::read(nodes[i], effects[i], call) || !effects[i])
      throw LispError(fmt::format("Value {} isn't an effect", i + 1), nodes[i].get());
  return effects;
}

float stepTime() { return World::current().clock.delta(); }

}  // namespace

// Runs several effects at once: (EffectSet [(EffectDamage {}) (EffectHitBack {:Distance 1.0})]). If a search runs the
// EffectSet for each unit that it finds, these effects can use the unit as DstUnit.
class EffectSet final : public Effect {
  std::vector<std::shared_ptr<Effect>> EffectArray_;
  ContextRef inner_;

protected:
  void OnInit(const BuiltinCallContext& call) override {
    inner_ = makeContext(EffectContext);
    const BuiltinCallContext within{call.args, *inner_, call.unit, call.ability};
    const NodeRef effects = within.value(0);
    EffectArray_ = effectsOf(need<VectorNode>(effects, "the effects of EffectSet").nodes, within);
  }

  void OnExec(Context& context) override {
    static const KvLisp::Name kDstUnit("DstUnit");
    inner_->Define(kDstUnit, DstUnit ? unitNode(DstUnit) : context.Find(kDstUnit));
    for (const auto& effect : EffectArray_) {
      effect->SrcUnit = SrcUnit;
      effect->DstUnit = DstUnit;
      EffectManager::Inst().RunEffect(effect, inner_);
    }
  }
};
const EffectFactory<EffectSet> kEffectSet{"EffectSet", {}};

// Runs one of several effects, chosen by a recorded random number: (EffectRandom (EffectDamage {}) (EffectHitBack
// {:Distance 1.0}))
class EffectRandom final : public LongRunningScriptEffect {
  std::vector<std::shared_ptr<Effect>> EffectArray_;
  std::shared_ptr<Effect> RunEffect_;

public:
  void Update(Context&) override {
    const auto* const block = dynamic_cast<const IFuncSeqBlockNode*>(RunEffect_.get());
    if (IsExec && block && block->IsFinish) IsFinish = true;
  }
  void Exit() override { RunEffect_ = nullptr, LongRunningScriptEffect::Exit(); }
  void Stop() override { Exit(); }

protected:
  void OnInit(const BuiltinCallContext& call) override {
    IsWait = true;
    const auto effects = CoreFunction::EvalArgs(call.args, call.context, call.unit, call.ability);
    EffectArray_ = effectsOf({effects.data(), effects.size()}, call);
  }

  void OnExec(Context& context) override {
    IsFinish = false;
    const double drawn = Recorder::Instance().GetRandomValue(SrcUnit->GetRecordId(), Name);
    const auto count = static_cast<int32_t>(EffectArray_.size());
    if (count == 0) return void(IsFinish = true);
    const auto& chosen = EffectArray_[static_cast<size_t>(std::min(toInt(drawn * count), count - 1))];
    chosen->SrcAbility = SrcAbility;
    chosen->SrcUnit = SrcUnit;
    chosen->DstUnit = DstUnit;
    chosen->ReSet();
    if (chosen->FuncSeqType == FuncSeqType::NonBlock)
      IsFinish = true;
    else
      RunEffect_ = chosen;
    EffectManager::Inst().RunEffect(chosen, &context);
  }
};
const EffectFactory<EffectRandom> kEffectRandom{"EffectRandom", {}};

// Waits for some seconds of battle time: (EffectWait {:Time 0.25})
class EffectWait final : public LongRunningScriptEffect {
  float waited_ = 0;
  std::optional<float> until_;  // seconds; evaluated at the first execution

public:
  DynamicScriptOption<float> Time;
  void Update(Context&) override {
    if ((waited_ += stepTime()) >= until_.value_or(0)) IsFinish = true;
  }

protected:
  void OnInit(const BuiltinCallContext&) override { IsWait = true; }
  void OnExec(Context& context) override {
    IsFinish = false;
    waited_ = 0;
    if (!until_) until_ = Time(scriptCall(context), context).value_or(0);
  }
};
const EffectFactory<EffectWait> kEffectWait{"EffectWait", {{":Time", &EffectWait::Time, kRequired}}};

// Waits until the animation `:Name` of the unit has reached the share `:Number`, from 0.0 to 1.0. With 1.0, also ends
// the wait when the unit switches to another animation.
class EffectWaitAnimator final : public LongRunningScriptEffect {
  int32_t waitAnimName_ = 0;
  Ref<Animator> animator() const {
    return SrcUnit ? SrcUnit->object().componentBelow<Animator>(Search::Active) : Ref<Animator>();
  }

public:
  float Number = -1;
  std::string AnimName;

  void Update(Context&) override {
    const Ref<Animator> animator = this->animator();
    if (!animator) return void(IsFinish = true);
    const Animator::State state = animator->state();
    const bool hasLeft = Number == 1 && state.id != waitAnimName_;
    const bool isMeant = AnimName.find_first_not_of(" \t") == std::string::npos || state.is(AnimName);
    if (hasLeft || (isMeant && state.time >= Number)) IsFinish = true;
  }

protected:
  void OnInit(const BuiltinCallContext&) override { IsWait = true; }
  void OnExec(Context&) override {
    const Ref<Animator> animator = this->animator();
    IsFinish = !animator;
    if (animator) waitAnimName_ = animator->state().id;
  }
};
const EffectFactory<EffectWaitAnimator> kEffectWaitAnimator{
    "EffectWaitAnimator", {{":Number", &EffectWaitAnimator::Number}, {":Name", &EffectWaitAnimator::AnimName}}};

// Repeats an effect: (EffectPeriodic {:PeriodicCD 0.5 :PeriodCount 3 :PeriodicEffect (EffectDamage {})}). The first run
// starts at once. Without a :PeriodCount, there is only this run. The repeated effect can read the variable
// PeriodCount, which is 0.0 in the first run, 1.0 in the second run, and so on.
class EffectPeriodic final : public LongRunningScriptEffect {
  float addPeriodicCD_ = 0, addDurationTime_ = 0;
  int32_t runs_ = 0;

  void repeat() {
    static const KvLisp::Name kPeriodCount("PeriodCount");
    EffectContext->Define(kPeriodCount, makeNode<FloatNode>(static_cast<float>(runs_)));
    run(PeriodicEffect, DstUnit);
  }

public:
  float PeriodicCD = 1, DurationTime = 0;
  int32_t PeriodCount = -1;
  std::shared_ptr<Effect> PeriodicEffect;

  void Update(Context&) override {
    addPeriodicCD_ += stepTime();
    addDurationTime_ += stepTime();
    if (runs_ >= PeriodCount) return void(IsFinish = true);
    if (addPeriodicCD_ > PeriodicCD) {
      repeat();
      addPeriodicCD_ = 0;
      if (PeriodCount >= 1) ++runs_;
    }
    if (DurationTime > 0 && addDurationTime_ > DurationTime) IsFinish = true;
  }

protected:
  void OnInit(const BuiltinCallContext&) override { IsWait = true; }
  void OnExec(Context&) override {
    IsFinish = false;
    addPeriodicCD_ = addDurationTime_ = 0;
    runs_ = 0;
    repeat();
    runs_ = 1;
  }
};
const EffectFactory<EffectPeriodic> kEffectPeriodic{
    "EffectPeriodic", {
                          {":PeriodicCD", &EffectPeriodic::PeriodicCD},
                          {":PeriodCount", &EffectPeriodic::PeriodCount},
                          {":DurationTime", &EffectPeriodic::DurationTime},
                          {":PeriodicEffect", &EffectPeriodic::PeriodicEffect, kRequired},
                      }};

// Repeats an effect like EffectPeriodic, but the sequence continues without waiting for the end. Each use creates a new
// EffectPeriodic, so that several of them can run at the same time.
class EffectCreatePeriodic final : public Effect {
protected:
  // Logs errors in the options when the script is read.
  void OnInit(const BuiltinCallContext& call) override { kEffectPeriodic.make(call); }
  void OnExec(Context&) override { run(kEffectPeriodic.make(scriptCall()), DstUnit); }
};
const EffectFactory<EffectCreatePeriodic> kEffectCreatePeriodic{"EffectCreatePeriodic", {}};

// Logs a value, for authors of scripts: (EffectLog Unit.HP)
class EffectLog final : public Effect {
protected:
  void OnExec(Context& context) override {
    const Value value = RT::EvalNode(scriptCall(context).value(0), context);
    EditorLog::Log(value.text(), " src_unit : ", SrcUnit->object().name, " id : ", SrcUnit->GetRecordId());
  }
};
const EffectFactory<EffectLog> kEffectLog{"EffectLog", {}};

}  // namespace Ostra::GameLib::KvUnit
