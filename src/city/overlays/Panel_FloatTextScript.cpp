#include "overlays/Panel_FloatTextScript.h"

#include "core/Stopwatch.h"
#include "ground/CurrentScene.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

// --- One text.

void Panel_FloatTextItem::onCreated() {
  for (const UTweener::Tweeners* animation : {&UTweener_CommAnims, &UTweener_CritAnims})
    if (const Ref<UTweener> last = UTweener::MaxTweener(*animation))
      last->onFinished += {this, &Panel_FloatTextItem::Stop};
}

void Panel_FloatTextItem::SetData(
    const std::string& text, Panel_FloatTextScript::ShowType showType, Ref<Object> target, vec3 offset, bool isCrit) {
  Text_Item->text = text;
  showType_ = showType;
  m_target = target;
  offset_ = offset;
  isCrit_ = isCrit;
}

void Panel_FloatTextItem::Play() {
  object().setActive(true);
  const bool isNormal = showType_ == Panel_FloatTextScript::ShowType::Normal;
  Text_Item->color = isNormal                                              ? owner_->Font_Normal
                     : showType_ == Panel_FloatTextScript::ShowType::Skill ? owner_->Font_Red
                                                                           : owner_->Font_Heal;
  for (const Ref<UTweener>& tweener : UTweener_CommAnims) tweener->m_duration = isNormal ? 1 : 1.5f;
  UTweener::StopTweener(isCrit_ ? UTweener_CommAnims : UTweener_CritAnims, true);
  UTweener::PlayTweener(isCrit_ ? UTweener_CritAnims : UTweener_CommAnims, true);
  UpdatePos();
}

void Panel_FloatTextItem::UpdatePos() {
  if (!m_target) return Stop();
  transform().setLocalPosition(owner_->GetItemPos(*m_target, offset_));
}

void Panel_FloatTextItem::onDisabled() {
  if (owner_) owner_->OnItemHide(*this);
}

// --- The screen.

void Panel_FloatTextScript::onCreated() {
  BaseWidgetSingleton::onCreated();
  Group_Item->Stop();
  Group_Item->SetOwner(this);
  cacheItems_.push_back(Group_Item);
  start(fillPool());
}

Routine Panel_FloatTextScript::fillPool() {
  constexpr int kCopies = 50;
  StopwatchItem budget(StopwatchUseType::OneFiveOfTheFrame, true);
  for (int i = 0; i < kCopies; ++i) {
    const Ref<Object> copy = instantiate(Group_Item->object(), Group_Item->object().parent());
    copy->setActive(false);
    cacheItems_.push_back(copy->component<Panel_FloatTextItem>());
    cacheItems_.back()->SetOwner(this);
    if (!budget.CheckTimeOver()) continue;
    co_await nextFrame();
    budget.ResetAndStart();
  }
}

void Panel_FloatTextScript::ShowHp(ShowType showType, int32_t hp, bool isCrit, Ref<Object> target, vec3 offset) {
  if (CurrentScene::scene_status() == KvLib::GameSceneType::PlunderRecordScene) return;
  ShowText(fmt::format("{}{}", isCrit ? "!" : "", hp), showType, target, offset, isCrit);
}

void Panel_FloatTextScript::ShowText(
    const std::string& text, ShowType showType, Ref<Object> target, vec3 offset, bool isCrit) {
  if (cacheItems_.empty() || !target) return;
  const Ref<Panel_FloatTextItem> item = cacheItems_.front();
  cacheItems_.pop_front();
  item->object().setParent(showType == ShowType::Heal ? Group_Crit : Group_Normal, Object::Keep::LocalPlace);
  item->SetData(text, showType, target, offset, isCrit);
  ItemQueue& queue = waitingItems_[target.id()];
  queue.target = target;
  if (isCrit)
    queue.items.push_front(item);
  else
    queue.items.push_back(item);
}

void Panel_FloatTextScript::onFrame() {
  const float now = World::current().clock.time();
  std::vector<uint64_t> gone;
  for (auto& [id, queue] : waitingItems_) {
    if (!queue.target) gone.push_back(id);
    if (!queue.target || queue.items.empty() || (queue.lastTime > 0 && now - queue.lastTime < m_textDelay)) continue;
    queue.lastTime = now;
    const Ref<Panel_FloatTextItem> item = queue.items.front();
    queue.items.pop_front();
    ShowItem(*item);
  }
  for (const uint64_t id : gone) {
    recycle(*waitingItems_.find(id));
    waitingItems_.erase(id);
  }
}

void Panel_FloatTextScript::ShowItem(Panel_FloatTextItem& item) {
  activeItems_.push_back(item);
  item.object().setPlaceAmongSiblings(std::numeric_limits<size_t>::max());
  item.Play();
}

vec3 Panel_FloatTextScript::GetItemPos(const Object& target, vec3 offset) const {
  constexpr vec3 kOutOfSight{6000, 6000, 0};
  if (!sceneCamera_) sceneCamera_ = Camera::find("3DCamera");
  if (!sceneCamera_) return kOutOfSight;
  const vec3 pixel = sceneCamera_->worldToScreen(target.transform.position() + offset);
  const auto place = Group_Rect->localPoint(pixel, screens().UICamera().get());
  return pixel.z > 0 && place ? vec3(*place, 0) : kOutOfSight;
}

void Panel_FloatTextScript::OnItemHide(Panel_FloatTextItem& item) {
  if (std::erase(activeItems_, Ref(item))) cacheItems_.push_back(item);
  item.Stop();  // otherwise the text would appear again when the hidden panel is shown again
}

void Panel_FloatTextScript::recycle(ItemQueue& queue) {
  cacheItems_.insert(cacheItems_.end(), queue.items.begin(), queue.items.end());
  queue.items.clear();
}

void Panel_FloatTextScript::Clear(Ref<Object> target) {
  for (const Ref<Panel_FloatTextItem>& item : std::vector(activeItems_))
    if (!target || item->GetTarget() == target) item->Stop();
  if (target) {
    if (ItemQueue* const queue = waitingItems_.find(target.id())) recycle(*queue);
    waitingItems_.erase(target.id());
    return;
  }
  for (auto& [id, queue] : waitingItems_) recycle(queue);
  waitingItems_.clear();
}

const MemberTable<Panel_FloatTextItem> kPanel_FloatTextItem = Members<&Panel_FloatTextItem::Text_Item,
    &Panel_FloatTextItem::UTweener_CommAnims, &Panel_FloatTextItem::UTweener_CritAnims>{};

const MemberTable<Panel_FloatTextScript, KvLib::BaseWidget> kPanel_FloatTextScript =
    Members<&Panel_FloatTextScript::Group_Item, &Panel_FloatTextScript::Group_Rect,
        &Panel_FloatTextScript::Group_Normal, &Panel_FloatTextScript::Group_Crit, &Panel_FloatTextScript::m_textDelay,
        &Panel_FloatTextScript::Font_Normal, &Panel_FloatTextScript::Font_Red, &Panel_FloatTextScript::Font_Heal>{};

}  // namespace Ostra
