#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "values/Callback.h"
#include "world/MainThread.h"

namespace Ostra {

// Removes listeners from an event when it is destroyed. Event::add() returns a Subscription for the new listener.
class [[nodiscard]] Subscription {
public:
  Subscription() = default;
  explicit Subscription(std::function<void()> end) : end_(std::move(end)) {}
  Subscription(Subscription&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      drop();
      end_ = std::exchange(other.end_, nullptr);
    }
    return *this;
  }
  ~Subscription() { drop(); }

  // Removes the listeners now.
  void drop() {
    if (const auto end = std::exchange(end_, nullptr)) end();
  }

private:
  std::function<void()> end_;
};

// A list of callbacks, called in the order in which they were added. Changes during a call take effect with the next
// call. Exceptions aren't caught: they skip the remaining listeners and reach the caller.
template <class... A>
class Event {
public:
  using Listener = Callback<A...>;

  Event() = default;
  Event(const Event& other) : list_(other.list_ ? new ListenerList{other.list_->items} : nullptr) {}
  Event(Event&& other) noexcept : list_(std::exchange(other.list_, nullptr)), self_(std::move(other.self_)) {
    if (self_) *self_ = this;
  }
  Event& operator=(Event other) noexcept {
    releaseList();
    list_ = std::exchange(other.list_, nullptr);
    if (other.self_) {  // the subscriptions of `other` now belong to this event
      std::swap(self_, other.self_);
      *self_ = this;
    }
    return *this;
  }
  // Replaces all listeners by `only`. If `only` is empty, just removes them.
  Event& operator=(Listener only) {
    clear();
    if (only) *this += std::move(only);
    return *this;
  }
  ~Event() {
    if (self_) *self_ = nullptr;
    releaseList();
  }

  Event& operator+=(Listener listener) {
    if (listener) editableList().push_back(std::move(listener));
    return *this;
  }

  // Removes the last listener that equals `listener`. Returns false if there is no such listener.
  bool remove(const Listener& listener) {
    for (size_t i = size(); i-- > 0;)
      if (list_->items[i] == listener) return removeAt(i);
    return false;
  }
  bool removeFirst(const Listener& listener) {
    for (size_t i = 0; i < size(); ++i)
      if (list_->items[i] == listener) return removeAt(i);
    return false;
  }
  Event& operator-=(const Listener& listener) {
    remove(listener);
    return *this;
  }

  // Adds a listener that can't be compared, such as a lambda. The listener is removed when the returned Subscription is
  // destroyed.
  Subscription add(Listener listener) {
    *this += listener;
    if (!self_) self_ = std::make_shared<Event*>(this);
    return Subscription([listener, event = self_] {
      if (*event) (*event)->remove(listener);
    });
  }

  void clear() { releaseList(); }
  bool empty() const { return !list_ || list_->items.empty(); }
  size_t size() const { return list_ ? list_->items.size() : 0; }
  explicit operator bool() const { return !empty(); }

  template <class... B>
  void operator()(B&&... arguments) const {
    each([&](const Listener& listener) { listener.callSet(arguments...); });
  }
  // Calls `visit` with each listener instead of calling the listener. For callers that handle the exceptions of each
  // listener separately.
  template <class Visit>
  void each(const Visit& visit) const {
    checkMainThread();
    if (!list_) return;
    const CallGuard mark(list_);
    const Listener* next = mark.list->items.data();
    for (const Listener* const end = next + mark.list->items.size(); next != end; ++next) visit(*next);
  }

private:
  struct ListenerList {
    std::vector<Listener> items;
    bool isBeingCalled = false;
    // True if the event no longer uses this list, although its listeners are still being called. The outermost call
    // then deletes the list.
    bool abandoned = false;
  };

  // Marks that the listeners are being called. If calls are nested, only the outermost call removes the mark.
  struct CallGuard {
    explicit CallGuard(ListenerList* l) : list(l), outermost(!l->isBeingCalled) { list->isBeingCalled = true; }
    [[gnu::always_inline]] ~CallGuard() {
      if (!outermost) return;
      list->isBeingCalled = false;
      if (list->abandoned) [[unlikely]]
        free(list);
    }
    [[gnu::noinline]] static void free(ListenerList* list) { delete list; }
    ListenerList* list;
    bool outermost;
  };

  void releaseList() {
    ListenerList* list = std::exchange(list_, nullptr);
    if (!list) return;
    if (list->isBeingCalled)
      list->abandoned = true;
    else
      delete list;
  }

  bool removeAt(size_t place) {
    auto& items = editableList();
    items.erase(items.begin() + static_cast<std::ptrdiff_t>(place));
    return true;
  }

  // Returns the list to change. If the listeners are being called, replaces the list by a copy first.
  std::vector<Listener>& editableList() {
    checkMainThread();
    if (!list_) {
      list_ = new ListenerList;
    } else if (list_->isBeingCalled) {
      ListenerList* copy = new ListenerList{list_->items};
      releaseList();
      list_ = copy;
    }
    return list_->items;
  }

  ListenerList* list_ = nullptr;
  // Subscriptions find this event through it; points to null after the event was destroyed.
  std::shared_ptr<Event*> self_;
};

}  // namespace Ostra
