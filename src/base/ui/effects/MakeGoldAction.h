#pragma once

#include "drawing/ParticleSystem.h"

namespace Ostra {

// Plays an effect with coins again and again.
class MakeGoldAction : public Component {
public:
  Ref<Object> liu;  // parent of the effect

  void onStart() override;
  void onEnabled() override { isPlaying_ = false; }
  void onFrame() override;

private:
  Routine play();

  Ref<Object> effect_;
  Ref<ParticleSystem> ps_;
  bool isPlaying_ = false;
};

}  // namespace Ostra
