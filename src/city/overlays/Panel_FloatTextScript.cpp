#include "overlays/Panel_FloatTextScript.h"

#include "core/Stopwatch.h"
#include "ground/SceneKind.h"
#include "overlays/KeepApart.h"
#include "ui/UIManager.h"
#include "units/BaseObject.h"

namespace Ostra {

// ---- One text

void Panel_FloatTextItem::onCreated() {
  for (const UTweener::Tweeners* animation : {&UTweener_CommAnims, &UTweener_CritAnims})
    if (const Ref<UTweener> last = UTweener::MaxTweener(*animation))
      last->onFinished += {this, &Panel_FloatTextItem::Stop};
}

void Panel_FloatTextItem::SetData(
    const std::string& text, Panel_FloatTextScript::ShowType showType, Ref<Object> target, vec3 offset, bool isCrit) {
  Text_Item->text = text;
  m_showType = showType;
  m_target = target;
  m_offset = offset;
  m_aside = vec2(0);
  m_isCrit = isCrit;
}

void Panel_FloatTextItem::Play() {
  object().setActive(true);
  const bool isBlow = m_showType == Panel_FloatTextScript::ShowType::Normal;
  Text_Item->color = isBlow                                                 ? m_owner->Font_Normal
                     : m_showType == Panel_FloatTextScript::ShowType::Skill ? m_owner->Font_Red
                                                                            : m_owner->Font_Heal;
  for (const Ref<UTweener>& tweener : UTweener_CommAnims) tweener->m_duration = isBlow ? 1 : 1.5f;
  // The more of a kind there are, the smaller they are.
  constexpr float kOfSoldiers = 0.65f, kOfBlows = 0.8f, kOfSkills = 0.9f;
  const Ref<GameBattle::BaseObject> unit = m_target ? m_target->component<GameBattle::BaseObject>() : nullptr;
  const bool isSoldier = unit && unit->ObjType == GameBattle::BaseObject::Kind::Zabing;
  transform().setLocalScale(vec3(isSoldier ? kOfSoldiers : m_isCrit ? 1 : isBlow ? kOfBlows : kOfSkills));
  UTweener::StopTweener(m_isCrit ? UTweener_CommAnims : UTweener_CritAnims, true);
  UTweener::PlayTweener(m_isCrit ? UTweener_CritAnims : UTweener_CommAnims, true);
  UpdatePos();
}

void Panel_FloatTextItem::UpdatePos() {
  if (!m_target) return Stop();
  transform().setLocalPosition(m_owner->GetItemPos(*m_target, m_offset) + vec3(m_aside, 0));
}

void Panel_FloatTextItem::onDisabled() {
  if (m_owner) m_owner->OnItemHide(*this);
}

// ---- All of them

void Panel_FloatTextScript::onCreated() {
  BaseWidgetSingleton::onCreated();
  Group_Item->Stop();
  Group_Item->SetOwner(this);
  m_cacheItems.push_back(Group_Item);
  start(fillPool());
}

Routine Panel_FloatTextScript::fillPool() {
  constexpr int kCopies = 50;
  StopwatchItem budget(StopwatchUseType::OneFiveOfTheFrame, true);
  for (int i = 0; i < kCopies; ++i) {
    const Ref<Object> copy = instantiate(Group_Item->object(), Group_Item->object().parent());
    copy->setActive(false);
    m_cacheItems.push_back(copy->component<Panel_FloatTextItem>());
    m_cacheItems.back()->SetOwner(this);
    if (!budget.CheckTimeOver()) continue;
    co_await nextFrame();
    budget.ResetAndStart();
  }
}

void Panel_FloatTextScript::ShowHp(ShowType showType, int32_t hp, bool isCrit, Ref<Object> target, vec3 offset) {
  if (SceneKind::scene_status() == KvLib::GameSceneType::PlunderRecordScene) return;
  ShowText(fmt::format("{}{}", isCrit ? "!" : "", hp), showType, target, offset, isCrit);
}

void Panel_FloatTextScript::ShowText(
    const std::string& text, ShowType showType, Ref<Object> target, vec3 offset, bool isCrit) {
  if (m_cacheItems.empty() || !target) return;
  const Ref<Panel_FloatTextItem> item = m_cacheItems.front();
  m_cacheItems.pop_front();
  item->object().setParent(showType == ShowType::Heal ? Group_Crit : Group_Normal, Object::Keep::LocalPlace);
  item->SetData(text, showType, target, offset, isCrit);
  ItemQueue& queue = m_waitingItems[target.id()];
  queue.target = target;
  isCrit ? queue.items.push_front(item) : queue.items.push_back(item);
}

void Panel_FloatTextScript::onFrame() {
  const float now = World::current().clock.time();
  std::vector<uint64_t> gone;
  for (auto& [id, queue] : m_waitingItems) {
    if (!queue.target) gone.push_back(id);
    if (!queue.target || queue.items.empty() || (queue.lastTime > 0 && now - queue.lastTime < m_textDelay)) continue;
    queue.lastTime = now;
    const Ref<Panel_FloatTextItem> item = queue.items.front();
    queue.items.pop_front();
    ShowItem(*item);
  }
  for (const uint64_t id : gone) {
    recycle(*m_waitingItems.find(id));
    m_waitingItems.erase(id);
  }
  makeWay(World::current().clock.delta());
}

// The older ones glide off the newer ones.
void Panel_FloatTextScript::makeWay(float seconds) {
  constexpr float kHaste = 20;  // of what they cover, a second
  std::vector<OverScene> places;
  for (const Ref<Panel_FloatTextItem>& item : m_activeItems) {
    Text& text = *item->Text_Item;
    places.push_back({vec2(text.transform().position()), text.preferredSize() * vec2(text.transform().scale()) / 2.0f});
  }
  const std::vector<OverScene> before = places;
  keepApart(places, std::min(1.0f, kHaste * seconds));
  const float pixel = Group_Rect->transform().scale().x;
  for (size_t i = 0; i < places.size(); ++i) m_activeItems[i]->MoveAside((places[i].middle - before[i].middle) / pixel);
}

// A unit's next number takes the place of the one before it; critical ones are read to their end.
void Panel_FloatTextScript::ShowItem(Panel_FloatTextItem& item) {
  const auto before = std::ranges::find_if(m_activeItems, [&](const auto& other) { return item.IsNextOf(*other); });
  if (before != m_activeItems.end()) (*before)->Stop();
  m_activeItems.push_back(item);
  item.object().setPlaceAmongSiblings(std::numeric_limits<size_t>::max());
  item.Play();
}

vec3 Panel_FloatTextScript::GetItemPos(const Object& target, vec3 offset) const {
  constexpr vec3 kOutOfSight{6000, 6000, 0};
  if (!m_3dCamera) m_3dCamera = Camera::find("3DCamera");
  if (!m_3dCamera) return kOutOfSight;
  const vec3 pixel = m_3dCamera->worldToScreen(target.transform.position() + offset);
  const auto place = Group_Rect->localPoint(pixel, KvLib::UIManager::Instance().UICamera().get());
  return pixel.z > 0 && place ? vec3(*place, 0) : kOutOfSight;
}

void Panel_FloatTextScript::OnItemHide(Panel_FloatTextItem& item) {
  if (std::erase(m_activeItems, Ref(item))) m_cacheItems.push_back(item);
  item.Stop();  // also when it is the panel that was hidden
}

void Panel_FloatTextScript::recycle(ItemQueue& queue) {
  m_cacheItems.insert(m_cacheItems.end(), queue.items.begin(), queue.items.end());
  queue.items.clear();
}

void Panel_FloatTextScript::Clear(Ref<Object> target) {
  for (const Ref<Panel_FloatTextItem>& item : std::vector(m_activeItems))
    if (!target || item->GetTarget() == target) item->Stop();
  if (target) {
    if (ItemQueue* const queue = m_waitingItems.find(target.id())) recycle(*queue);
    m_waitingItems.erase(target.id());
    return;
  }
  for (auto& [id, queue] : m_waitingItems) recycle(queue);
  m_waitingItems.clear();
}

const Described<Panel_FloatTextItem> kPanel_FloatTextItem = Members<&Panel_FloatTextItem::Text_Item,
    &Panel_FloatTextItem::UTweener_CommAnims, &Panel_FloatTextItem::UTweener_CritAnims>{};

const Described<Panel_FloatTextScript, KvLib::BaseWidget> kPanel_FloatTextScript =
    Members<&Panel_FloatTextScript::Group_Item, &Panel_FloatTextScript::Group_Rect,
        &Panel_FloatTextScript::Group_Normal, &Panel_FloatTextScript::Group_Crit, &Panel_FloatTextScript::m_textDelay,
        &Panel_FloatTextScript::Font_Normal, &Panel_FloatTextScript::Font_Red, &Panel_FloatTextScript::Font_Heal>{};

}  // namespace Ostra
