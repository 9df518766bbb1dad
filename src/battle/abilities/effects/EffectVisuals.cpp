#include "abilities/Effect.h"
#include "abilities/UnitManager.h"
#include "animation/Animator.h"
#include "assets/SoundManager.h"
#include "camera/CameraMove.h"
#include "match/NeededAssets.h"

// Visible and audible effects of skills, except for EffectCreateGameObject.
namespace Ostra::GameLib::KvUnit {

// Plays an animation of the unit: (EffectAnimator {:AnimName "Attack"}). With a :Time in seconds, the animation is
// played at the speed with which it takes that long. The next step starts as soon as the animation has begun.
class EffectAnimator final : public LongRunningScriptEffect {
  Ref<Animator> animator_;
  float time_ = -1;

  bool begins() const {
    const Animator::State state = animator_->state();
    if (!state.is(playAnimName)) return false;
    if (time_ > 0) animator_->set("AnimSpeed", state.length / time_);
    return true;
  }

public:
  std::string playAnimName;
  DynamicScriptOption<float> time;

  void Update(Context&) override {
    if (!animator_ || begins()) IsFinish = true;
  }
  void Stop() override {
    if (animator_) animator_->set("AnimSpeed", 1);
  }

protected:
  void OnInit(const BuiltinCallContext&) override { IsWait = true; }
  void OnExec(Context& context) override {
    animator_ = SrcUnit->object().componentBelow<Animator>(Search::Active);
    time_ = time(scriptCall(context), context).value_or(-1);
    IsFinish = !animator_;
    if (!animator_) return;
    animator_->setTrigger(playAnimName);
    animator_->set("AnimSpeed", 1);
    if (time_ > 0) begins();
  }
};
const EffectFactory<EffectAnimator> kEffectAnimator{
    "EffectAnimator", {{":AnimName", &EffectAnimator::playAnimName, kRequired}, {":Time", &EffectAnimator::time}}};

// Shakes the camera: (EffectCameraShake {:Duration 0.2 :OffY 0.1})
class EffectCameraShake final : public Effect {
public:
  UnitPosType play_type = UnitPosType::All;  // not used
  Ref<Unit> on;                              // not used
  float delay_time = 0, duration = 0, off_y = 0;

protected:
  void OnExec(Context&) override {
    if (const Ref<CameraMove> camera = CameraMove::Instance()) camera->PlayShakeScreen(delay_time, duration, off_y);
  }
};
const EffectFactory<EffectCameraShake> kEffectCameraShake{
    "EffectCameraShake", {
                             {":PlayType", &EffectCameraShake::play_type},
                             {":DelayTime", &EffectCameraShake::delay_time},
                             {":Duration", &EffectCameraShake::duration},
                             {":OffY", &EffectCameraShake::off_y},
                             {":Target", &EffectCameraShake::on},
                         }};

// Plays a sound: (EffectPlaySound {:SoundName "SOUND_HIT"}). `:Type` is 1 for a sound, which is the default, and 2 for
// a voice. With `:PlayType 1`, it is only played if the unit is on the screen at that moment.
class EffectPlaySound final : public Effect {
public:
  enum class SoundType : int32_t { Music, Sound, Voice };
  SoundType type = SoundType::Sound;
  SoundName sound;
  UnitPosType play_type = UnitPosType::All;
  DynamicScriptOption<Ref<Unit>> on;

protected:
  // The option :SoundName has noted the name in neededAssets() as a sound. This corrects the entry of a voice.
  void OnInit(const BuiltinCallContext&) override {
    NeededAssets& needed = neededAssets();
    if (type == SoundType::Sound || !needed.isOpen) return;
    if (type == SoundType::Voice) needed.note(&NeededAssets::voices, sound.name, 1);
    needed.sounds.erase(sound.name);
  }
  void OnExec(Context& context) override {
    const Ref<Unit> source = on(scriptCall(), context).value_or(SrcUnit);
    if (type == SoundType::Voice) SoundManager::Instance().PlayVoice(sound.name, play_type, source);
    if (type == SoundType::Sound) SoundManager::Instance().PlaySound(AssetType::Sound, sound.name, play_type, source);
  }
};
const EffectFactory<EffectPlaySound> kEffectPlaySound{
    "EffectPlaySound", {
                           {":Type", &EffectPlaySound::type},
                           {":SoundName", &EffectPlaySound::sound, kRequired},
                           {":PlayType", &EffectPlaySound::play_type},
                           {":Target", &EffectPlaySound::on},
                       }};

}  // namespace Ostra::GameLib::KvUnit
