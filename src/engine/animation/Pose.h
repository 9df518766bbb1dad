#pragma once

#include <memory>
#include <span>
#include <vector>

#include "animation/AnimationClip.h"
#include "objects/Object.h"

namespace Ostra {

// The transforms that clips animate below an object. Paths are resolved once; clips are blended as numbers and written
// to the transforms once per frame.
class Pose {
public:
  Pose() = default;
  // Tracks whose path doesn't exist are skipped. The current transforms become the rest pose.
  Pose(Object& root, std::span<const std::shared_ptr<AnimationClip>> clips);

  void rest();
  void take(const AnimationClip& clip, float time);  // `clip` must be one of those that were passed to the constructor
  void hold();                                       // remembers the current pose
  // Blends the remembered pose with the current one; 0: only the remembered pose, 1: only the current pose.
  void blend(float part);
  void write() const;

private:
  struct Joint {
    Ref<Object> object;
    AnimationClip::Property property;
    vec4 rest, now, held;
  };
  struct Binding {
    std::shared_ptr<AnimationClip> clip;
    std::vector<size_t> joints;  // one per track
  };
  static constexpr size_t kNone = SIZE_MAX;
  size_t jointOf(Object& root, const AnimationClip::Track& track);

  std::vector<Joint> joints_;
  std::vector<Binding> bindings_;
};

}  // namespace Ostra
