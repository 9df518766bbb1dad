#pragma once

#include <memory>
#include <span>
#include <vector>

#include "animation/AnimationClip.h"
#include "objects/Object.h"

namespace Ostra {

// The positions, rotations and scales that clips animate on an object and its descendants. Clips are sampled and
// blended here first. Then write() changes the objects, once per frame.
class Pose {
public:
  Pose() = default;
  // Tracks whose path doesn't exist are skipped. The current transforms become the rest pose.
  Pose(Object& root, std::span<const std::shared_ptr<AnimationClip>> clips);

  void rest();  // resets the current pose to the rest pose
  // Sets the properties that the clip animates to their values at `time`, in seconds. Ignores clips that weren't passed
  // to the constructor.
  void sample(const AnimationClip& clip, float time);
  void save();  // saves a copy of the current pose for blend()
  // Blends the saved pose with the current one. `part` is the weight of the current pose, from 0 to 1.
  void blend(float part);
  void write() const;

private:
  // A position, rotation or scale that clips animate, with its values in the rest pose, the current and the saved pose.
  struct AnimatedProperty {
    Ref<Object> object;
    AnimationClip::Property property;
    vec4 rest, now, saved;
  };
  struct Binding {
    std::shared_ptr<AnimationClip> clip;
    std::vector<size_t> properties;  // for each track of the clip: the index in properties_, or kNone
  };
  static constexpr size_t kNone = SIZE_MAX;
  size_t propertyOf(Object& root, const AnimationClip::Track& track);

  std::vector<AnimatedProperty> properties_;
  std::vector<Binding> bindings_;
};

}  // namespace Ostra
