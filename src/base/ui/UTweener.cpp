#include "ui/UTweener.h"

#include <algorithm>

#include "core/EventHelper.h"

namespace Ostra {

namespace {

float between(float from, float to, float part) { return from + (to - from) * std::clamp(part, 0.0f, 1.0f); }

// `part` isn't clamped, so that a curve with values above 1 can move the target beyond its end.
vec3 between(vec3 from, vec3 to, float part) {
  const float way = glm::length(to - from);
  return way > 0 ? from + (to - from) / way * (way * part) : from;
}

// If the target was never set, finds it on the tweener's own object. A target that was destroyed isn't replaced.
template <class T, class Find>
void findUnset(Ref<T>& target, const Find& find) {
  if (target.id() == Handle().id()) target = find();
}

}  // namespace

void UTweener::Play(bool reset) {
  if (reset) ResetToBeginning();
  AutoRun::Play();
}

void UTweener::OnUpdate() {
  if (time_ < m_delay) return;
  Sample(m_duration > 0 ? (time_ - m_delay) / m_duration : 1);
}

void UTweener::OnPlayEnd() {
  EventHelper::Do([this] { onFinished(); });
}

Ref<UTweener> UTweener::MaxTweener(const Tweeners& tweeners) {
  const auto end = [](const Ref<UTweener>& tweener) { return tweener->m_delay + tweener->m_duration; };
  const auto last =
      std::max_element(tweeners.begin(), tweeners.end(), [&](const auto& a, const auto& b) { return end(a) < end(b); });
  return last == tweeners.end() ? Ref<UTweener>() : *last;
}

void UTweener::PlayTweener(const Tweeners& tweeners, bool resetToBeginning) {
  for (const Ref<UTweener>& tweener : tweeners) tweener->Play(resetToBeginning);
}

void UTweener::StopTweener(const Tweeners& tweeners, bool resetToEnd) {
  for (const Ref<UTweener>& tweener : tweeners) {
    tweener->Stop();
    if (resetToEnd) tweener->ResetToEnd();
  }
}

template <class Value>
void UTweenBetween<Value>::onCreated() {
  findTarget();
  if (autoResets_.onFinished) onFinished += {static_cast<UTweener*>(this), &UTweener::ResetToEnd};
  UTweener::onCreated();
}

template <class Value>
void UTweenBetween<Value>::Play() {
  if (autoResets_.onPlay) ResetToBeginning();
  Play(false);
}

template <class Value>
void UTweenBetween<Value>::OnPlayStart() {
  if (autoResets_.onPlayStart) ResetToBeginning();
}

template <class Value>
void UTweenBetween<Value>::OnUpdate(float percent) {
  set(IsInverse() ? between(to, from, percent) : between(from, to, percent));
}

template class UTweenBetween<float>;
template class UTweenBetween<vec3>;

void UTweenAlpha::findTarget() {
  if (m_graphics.empty()) m_graphics = object().components<Graphic>();
  if (m_sprites.empty()) m_sprites = object().components<SpriteRenderer>();
}

void UTweenAlpha::SetAlpha(float alpha) {
  alpha_ = alpha;
  findTarget();  // needed if the object was never active, because then onCreated wasn't called
  for (const Ref<Graphic>& graphic : m_graphics)
    if (graphic) graphic->color.a = alpha;
  for (const Ref<SpriteRenderer>& sprite : m_sprites)
    if (sprite) sprite->color.a = alpha;
}

void UTweenImage::findTarget() {
  findUnset(image, [this] { return component<Image>(); });
}

void UTweenImage::SetValue(float value) {
  findTarget();
  if (image) image->fillAmount = value;
}

void UTweenWidthOrHeight::findTarget() {
  findUnset(m_transform, [this] { return component<RectTransform>(); });
}

void UTweenWidthOrHeight::set(float length) {
  findTarget();
  if (!m_transform) return;
  vec2 size = m_transform->sizeDelta();
  size[side_ == Axis::Horizontal ? 0 : 1] = length;
  m_transform->setSizeDelta(size);
}

void UTweenTransform::findTarget() {
  findUnset(m_transform, [this] { return Ref<Object>(object()); });
}

void UTweenPosition::SetPosition(vec3 position) {
  findTarget();
  if (!m_transform) return;
  if (m_local)
    m_transform->transform.setLocalPosition(position);
  else
    m_transform->transform.setPosition(position);
}

void UTweenRotation::SetRotation(vec3 euler) {
  findTarget();
  if (!m_transform) return;
  if (m_local)
    m_transform->transform.setLocalAngles(euler);
  else
    m_transform->transform.setAngles(euler);
}

void UTweenRotation::OnPlayEnd() {
  UTweener::OnPlayEnd();
  ResetToEnd();
}

void UTweenScale::SetScale(vec3 scale) {
  findTarget();
  if (m_transform) m_transform->transform.setLocalScale(scale);
}

void UTweenGroup::Remove(Ref<UTweener> tween) {
  const auto place = std::find(TweenrList.begin(), TweenrList.end(), tween);
  if (place != TweenrList.end()) TweenrList.erase(place);
}

void UTweenGroup::onCreated() {
  UTweener::onCreated();
  Play(false);
}

void UTweenGroup::OnUpdate(float percent) {
  for (const Ref<UTweener>& tweener : TweenrList) {
    if (!tweener || !tweener->object().active()) continue;
    tweener->SetTime(time_);
    tweener->SetBackward(isBackward_);
  }
}

const MemberTable<UTweener, AutoRun> kUTweener = Members<&UTweener::curve, &UTweener::onFinished,
    taking<bool>(&UTweener::Play), &UTweener::ResetToBeginning, &UTweener::ResetToEnd>{};

const MemberTable<UTweenAlpha, UTweener> kUTweenAlpha = Members<&UTweenAlpha::from, &UTweenAlpha::to,
    &UTweenAlpha::m_graphics, &UTweenAlpha::m_sprites, &UTweenAlpha::SetAlpha>{};

const MemberTable<UTweenImage, UTweener> kUTweenImage =
    Members<&UTweenImage::from, &UTweenImage::to, &UTweenImage::image, &UTweenImage::SetValue>{};

const MemberTable<UTweenHight, UTweener> kUTweenHight =
    Members<&UTweenHight::from, &UTweenHight::to, &UTweenHight::m_transform, &UTweenHight::SetHight>{};

const MemberTable<UTweenWidth, UTweener> kUTweenWidth =
    Members<&UTweenWidth::from, &UTweenWidth::to, &UTweenWidth::m_transform, &UTweenWidth::SetWidth>{};

const MemberTable<UTweenPosition, UTweener> kUTweenPosition = Members<&UTweenPosition::from, &UTweenPosition::to,
    &UTweenPosition::m_transform, &UTweenPosition::m_local, &UTweenPosition::SetPosition>{};

const MemberTable<UTweenRotation, UTweener> kUTweenRotation = Members<&UTweenRotation::from, &UTweenRotation::to,
    &UTweenRotation::m_transform, &UTweenRotation::m_local, &UTweenRotation::SetRotation>{};

const MemberTable<UTweenScale, UTweener> kUTweenScale =
    Members<&UTweenScale::from, &UTweenScale::to, &UTweenScale::m_transform, &UTweenScale::SetScale>{};

const MemberTable<UTweenGroup, UTweener> kUTweenGroup =
    Members<&UTweenGroup::TweenrList, &UTweenGroup::ClearAll, &UTweenGroup::AddTweener, &UTweenGroup::Remove>{};

}  // namespace Ostra
