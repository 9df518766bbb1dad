#include "abilities/Effect.h"
#include "abilities/EffectManager.h"
#include "animation/Animator.h"
#include "record/Recorder.h"

// Effects that control when, how often and which other effects run.
namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

std::vector<std::shared_ptr<Effect>> effectsOf(std::span<const NodeRef> nodes, const FormCall& call) {
  std::vector<std::shared_ptr<Effect>> effects(nodes.size());
  for (size_t i = 0; i < nodes.size(); ++i)
    if (!OptionKind<std::shared_ptr<Effect>>::read(nodes[i], effects[i], call) || !effects[i])
      throw ScriptFailure(fmt::format("Value {} isn't an effect", i + 1), nodes[i].get());
  return effects;
}

float stepTime() { return World::current().clock.delta(); }

}  // namespace

// Runs several effects at once: (EffectSet [(EffectDamage {}) (EffectHitBack {:Distance 1.0})]). Within it, DstUnit is
// the unit that a search has found.
class EffectSet final : public Effect {
  std::vector<std::shared_ptr<Effect>> EffectArray_;
  ContextRef inner_;

protected:
  void OnInit(const FormCall& call) override {
    inner_ = makeContext(EffectContext);
    const FormCall within{call.args, *inner_, call.unit, call.ability};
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
const EffectForm<EffectSet> kEffectSet{"EffectSet", {}};

// Runs one of several effects, chosen by a recorded random number: (EffectRandom (EffectDamage {}) (EffectHitBack
// {:Distance 1.0}))
class EffectRandom final : public BlockEffect {
  std::vector<std::shared_ptr<Effect>> EffectArray_;
  std::shared_ptr<Effect> RunEffect_;

public:
  void Update(Context&) override {
    const auto* const block = dynamic_cast<const IFuncSeqBlockNode*>(RunEffect_.get());
    if (IsExec && block && block->IsFinish) IsFinish = true;
  }
  void Exit() override { RunEffect_ = nullptr, BlockEffect::Exit(); }
  void Stop() override { Exit(); }

protected:
  void OnInit(const FormCall& call) override {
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
const EffectForm<EffectRandom> kEffectRandom{"EffectRandom", {}};

// Waits, in seconds of the battle's clock: (EffectWait {:Time 0.25})
class EffectWait final : public BlockEffect {
  float waited_ = 0, until_ = 0;

public:
  DynamicOption<float> Time;
  void Update(Context&) override {
    if ((waited_ += stepTime()) >= until_) IsFinish = true;
  }

protected:
  void OnInit(const FormCall&) override { IsWait = true; }
  void OnExec(Context& context) override {
    IsFinish = false;
    waited_ = 0;
    until_ = Time(written(), context).value_or(0);
  }
};
const EffectForm<EffectWait> kEffectWait{"EffectWait", {{":Time", &EffectWait::Time, kRequired}}};

// Waits until the unit's animation `:Name` has played to `:Number`, from 0.0 to 1.0. With 1.0 it also ends when the
// unit leaves its current animation.
class EffectWaitAnimator final : public BlockEffect {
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
  void OnInit(const FormCall&) override { IsWait = true; }
  void OnExec(Context&) override {
    const Ref<Animator> animator = this->animator();
    IsFinish = !animator;
    if (animator) waitAnimName_ = animator->state().id;
  }
};
const EffectForm<EffectWaitAnimator> kEffectWaitAnimator{
    "EffectWaitAnimator", {{":Number", &EffectWaitAnimator::Number}, {":Name", &EffectWaitAnimator::AnimName}}};

// Repeats an effect: (EffectPeriodic {:PeriodicCD 0.5 :PeriodCount 3 :PeriodicEffect (EffectDamage {})}). The first run
// starts at once. Within the effect, PeriodCount is the number of the run, from 0.0 up.
class EffectPeriodic final : public BlockEffect {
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
  void OnInit(const FormCall&) override { IsWait = true; }
  void OnExec(Context&) override {
    IsFinish = false;
    addPeriodicCD_ = addDurationTime_ = 0;
    runs_ = 0;
    repeat();
    runs_ = 1;
  }
};
const EffectForm<EffectPeriodic> kEffectPeriodic{
    "EffectPeriodic", {
                          {":PeriodicCD", &EffectPeriodic::PeriodicCD},
                          {":PeriodCount", &EffectPeriodic::PeriodCount},
                          {":DurationTime", &EffectPeriodic::DurationTime},
                          {":PeriodicEffect", &EffectPeriodic::PeriodicEffect, kRequired},
                      }};

// Repeats an effect like EffectPeriodic, but the sequence doesn't wait for it. Each call creates a new EffectPeriodic,
// so that several can run at once.
class EffectCreatePeriodic final : public Effect {
protected:
  void OnInit(const FormCall& call) override { kEffectPeriodic.make(call); }  // reports faults in the options early
  void OnExec(Context&) override { run(kEffectPeriodic.make(written()), DstUnit); }
};
const EffectForm<EffectCreatePeriodic> kEffectCreatePeriodic{"EffectCreatePeriodic", {}};

// Logs a value, for authors of scripts: (EffectLog Unit.HP)
class EffectLog final : public Effect {
protected:
  void OnExec(Context& context) override {
    const FormCall form = written();
    const Value value = RT::EvalNode(FormCall{form.args, context, form.unit, form.ability}.value(0), context);
    Log::info("{} src_unit : {} id : {}", value.text(), SrcUnit->object().name, SrcUnit->GetRecordId());
  }
};
const EffectForm<EffectLog> kEffectLog{"EffectLog", {}};

}  // namespace Ostra::GameLib::KvUnit
