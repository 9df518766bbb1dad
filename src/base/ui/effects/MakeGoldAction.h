#pragma once

#include "drawing/ParticleSystem.h"

namespace Ostra {

// Repeatedly shows coins at an anchor.
class MakeGoldAction : public Component {
public:
  Ref<Object> liu;  // the anchor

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
