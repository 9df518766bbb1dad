#include "animation/Pose.h"

#include <algorithm>

namespace Ostra {

using Property = AnimationClip::Property;

namespace {

vec4 placeOf(const Transform& transform, Property property) {
  const quat turn = transform.localRotation();
  switch (property) {
    case Property::Position: return vec4(transform.localPosition(), 0);
    case Property::Scale: return vec4(transform.localScale(), 0);
    case Property::Rotation: break;
  }
  return {turn.x, turn.y, turn.z, turn.w};
}

}  // namespace

Pose::Pose(Object& root, std::span<const std::shared_ptr<AnimationClip>> clips) {
  for (const auto& clip : clips) {
    Binding& binding = bindings_.emplace_back(clip, std::vector<size_t>{});
    for (const AnimationClip::Track& track : clip->tracks) binding.joints.push_back(jointOf(root, track));
  }
}

size_t Pose::jointOf(Object& root, const AnimationClip::Track& track) {
  const Ref<Object> object = track.path.empty() ? Ref<Object>(root) : root.child(track.path);
  if (!object || track.values.empty()) return kNone;
  const auto known = std::find_if(joints_.begin(), joints_.end(),
      [&](const Joint& joint) { return joint.object == object && joint.property == track.property; });
  if (known != joints_.end()) return static_cast<size_t>(known - joints_.begin());
  const vec4 place = placeOf(object->transform, track.property);
  joints_.push_back({object, track.property, place, place, place});
  return joints_.size() - 1;
}

void Pose::rest() {
  for (Joint& joint : joints_) joint.now = joint.rest;
}

void Pose::take(const AnimationClip& clip, float time) {
  const auto binding =
      std::find_if(bindings_.begin(), bindings_.end(), [&](const Binding& each) { return each.clip.get() == &clip; });
  if (binding == bindings_.end()) return;
  for (size_t i = 0; i < binding->joints.size(); ++i)
    if (binding->joints[i] != kNone) joints_[binding->joints[i]].now = clip.tracks[i].at(time);
}

void Pose::hold() {
  for (Joint& joint : joints_) joint.held = joint.now;
}

void Pose::blend(float part) {
  for (Joint& joint : joints_) joint.now = AnimationClip::mix(joint.property, joint.held, joint.now, part);
}

void Pose::write() const {
  for (const Joint& joint : joints_) {
    Object* object = joint.object.get();
    if (!object) continue;
    switch (joint.property) {
      case Property::Position: object->transform.setLocalPosition(joint.now); break;
      case Property::Rotation:
        object->transform.setLocalRotation(quat(joint.now.w, joint.now.x, joint.now.y, joint.now.z));
        break;
      case Property::Scale: object->transform.setLocalScale(joint.now); break;
    }
  }
}

}  // namespace Ostra
