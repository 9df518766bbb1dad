#include "panels/TopUnit.h"

#include <charconv>
#include <deque>

#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "net/Messages.h"
#include "state/PlayerDataReset.h"
#include "ui/UTweener.h"

namespace Ostra {

namespace {

// Moves an object to a world position. The tween uses positions relative to the parent, because the whole screen can
// move while it opens.
void move(const Object& thing, vec3 target, float seconds) {
  const Ref<UTweenPosition> way = thing.component<UTweenPosition>();
  way->m_local = true;
  way->from = thing.transform.localPosition();
  way->to = thing.parent()->transform.toLocal(target);
  way->m_duration = seconds;
  way->UTweenPosition::Play();
}

// Announcements that the banner hasn't shown yet.
struct AnnouncementQueue : CallbackReceiver {
  std::deque<std::string> waiting;
  Event<> onAnnouncement;

  AnnouncementQueue() { onReply<std::string>("C2S_Roll_Msg_Send", {this, &AnnouncementQueue::addAnnouncement}); }
  void addAnnouncement(const std::string& message) {
    waiting.push_back(message);
    EventHelper::Do(onAnnouncement);
  }
};
AnnouncementQueue& announcements() { return service<AnnouncementQueue>(); }

const PlayerDataReset kAnnouncementReset({.clear = [] { announcements().waiting.clear(); }});

}  // namespace

void TopUnit::Listen() { announcements(); }

void TopUnit::onCreated() {
  if (GameConfigManager::IsGameEditor()) return object().setActive(false);
  if (!Text_MoveText) return;
  announcements().onAnnouncement += {this, &TopUnit::begin};
  // A tween that is just ending can't start again. So AnimationEnd is called in the next frame.
  Text_MoveText->component<UTweenPosition>()->onFinished += [this] { callLater("AnimationEnd", 0); };
}

void TopUnit::begin() {
  constexpr float kUntilItScrolls = 0.5f;
  if (isPlaying_ || !Text_MoveText || announcements().waiting.empty()) return;
  TopFadeIn();
  showNext();
  CoolTimeManager::Instance().AddCoolTimeEvent(kUntilItScrolls, {this, &TopUnit::TextMove});
}

void TopUnit::showNext() {
  Text_MoveText->transform().setPosition(Rect_TextFadeOut->transform.position());
  Text_MoveText->text = announcements().waiting.front();
  announcements().waiting.pop_front();
}

// Scrolls the announcement through the banner, from `path[0]` to `path[1]`.
void TopUnit::TextMove() {
  constexpr float kSeconds = 15;
  Transform& text = Text_MoveText->transform();
  text.setPosition(path[0]->transform.position());
  move(text.object(), path[1]->transform.position(), kSeconds);
}

void TopUnit::AnimationEnd() {
  Text_MoveText->text.clear();
  if (announcements().waiting.empty()) return TopFadeOut();
  showNext();
  TextMove();
}

void TopUnit::TopFadeIn() {
  isPlaying_ = true;
  move(*UIG, TopFadeInTarget->transform.position(), 0.3f);
}

void TopUnit::TopFadeOut() {
  isPlaying_ = false;
  move(*UIG, TopFadeOutTarget->transform.position(), 0.3f);
}

std::string TopUnit::getColor(const std::string& text) {
  std::string color;
  size_t begin = 0;
  for (int piece = 0; begin <= text.size(); ++piece) {
    const size_t end = std::min(text.find_first_of(":,}", begin), text.size());
    int32_t part = 0;
    std::from_chars(text.data() + begin, text.data() + end, part);
    if (piece % 2) color += fmt::format("{:02x}", static_cast<uint8_t>(part));
    begin = end + 1;
  }
  return color;
}

const MemberTable<TopUnit> kTopUnit =
    Members<&TopUnit::UIG, &TopUnit::TopFadeInTarget, &TopUnit::TopFadeOutTarget, &TopUnit::Rect_TextFadeOut,
        &TopUnit::Text_MoveText, &TopUnit::path, &TopUnit::AnimationEnd, &TopUnit::isPlaying, &TopUnit::getColor>{};

}  // namespace Ostra
