#pragma once

#include <memory>
#include <span>
#include <vector>

#include "animation/AnimationClip.h"
#include "objects/Object.h"

namespace Ostra {

// What clips move below an object: found by path once, mixed as numbers, written to the transforms once a frame.
class Pose {
public:
  Pose() = default;
  // What isn't there is left out. Where all stands now is their rest.
  Pose(Object& root, std::span<const std::shared_ptr<AnimationClip>> clips);

  void rest();
  void take(const AnimationClip& clip, float time);  // one of those it was made for
  void hold();                                       // remembers how it is now
  void blend(float part);                            // goes back towards that, unless part is 1
  void write() const;

private:
  struct Joint {
    Ref<Object> object;
    AnimationClip::Property property;
    vec4 rest, now, held;
  };
  struct Binding {
    std::shared_ptr<AnimationClip> clip;
    std::vector<size_t> joints;  // one for each track
  };
  static constexpr size_t kNone = SIZE_MAX;
  size_t jointOf(Object& root, const AnimationClip::Track& track);

  std::vector<Joint> joints_;
  std::vector<Binding> bindings_;
};

}  // namespace Ostra
