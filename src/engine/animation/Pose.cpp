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
    for (const AnimationClip::Track& track : clip->tracks) binding.properties.push_back(propertyOf(root, track));
  }
}

size_t Pose::propertyOf(Object& root, const AnimationClip::Track& track) {
  const Ref<Object> object = track.path.empty() ? Ref<Object>(root) : root.child(track.path);
  if (!object || track.values.empty()) return kNone;
  const auto known = std::find_if(properties_.begin(), properties_.end(), [&](const AnimatedProperty& animated) {
    return animated.object == object && animated.property == track.property;
  });
  if (known != properties_.end()) return static_cast<size_t>(known - properties_.begin());
  const vec4 place = placeOf(object->transform, track.property);
  properties_.push_back({object, track.property, place, place, place});
  return properties_.size() - 1;
}

void Pose::rest() {
  for (AnimatedProperty& animated : properties_) animated.now = animated.rest;
}

void Pose::sample(const AnimationClip& clip, float time) {
  const auto binding =
      std::find_if(bindings_.begin(), bindings_.end(), [&](const Binding& each) { return each.clip.get() == &clip; });
  if (binding == bindings_.end()) return;
  for (size_t i = 0; i < binding->properties.size(); ++i)
    if (binding->properties[i] != kNone) properties_[binding->properties[i]].now = clip.tracks[i].at(time);
}

void Pose::save() {
  for (AnimatedProperty& animated : properties_) animated.saved = animated.now;
}

void Pose::blend(float part) {
  for (AnimatedProperty& animated : properties_)
    animated.now = AnimationClip::mix(animated.property, animated.saved, animated.now, part);
}

void Pose::write() const {
  for (const AnimatedProperty& animated : properties_) {
    Object* object = animated.object.get();
    if (!object) continue;
    switch (animated.property) {
      case Property::Position: object->transform.setLocalPosition(animated.now); break;
      case Property::Rotation:
        object->transform.setLocalRotation(quat(animated.now.w, animated.now.x, animated.now.y, animated.now.z));
        break;
      case Property::Scale: object->transform.setLocalScale(animated.now); break;
    }
  }
}

}  // namespace Ostra
