#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <type_traits>
#include <typeinfo>

namespace Ostra {

class Referable;

// An entry of the process-wide table behind all handles. When a target is deleted, a new target can reuse its slot; the
// generation number tells the two apart. All worlds share the table, so a handle from an ended world never refers to an
// object of the next one.
struct alignas(32) HandleSlot {
  Referable* target = nullptr;
  Referable* copy = nullptr;                     // the target's copy, while an object tree is being copied
  std::atomic<uint32_t> reachable = UINT32_MAX;  // handles with this generation number can access the target
  // Handles with this generation number convert to true; UINT32_MAX after destroy().
  std::atomic<uint32_t> alive = UINT32_MAX;
  uint32_t index = 0;
  uint32_t last = 0;  // the last generation that was assigned

  // Any thread may ask whether a target exists. Only the main thread may use the target.
  bool exists(uint32_t generation) const { return alive.load(std::memory_order_relaxed) == generation; }
  bool reaches(uint32_t generation) const { return reachable.load(std::memory_order_relaxed) == generation; }

  static HandleSlot none;
};

// Base of objects and components. It has a slot in the handle table and an id that is never reused.
class Referable {
public:
  Referable();
  Referable(const Referable&) : Referable() {}
  Referable& operator=(const Referable&) { return *this; }
  virtual ~Referable();

  uint64_t id() const { return uint64_t{slot_->index} << 32 | generation_; }
  bool isEnding() const { return !slot_->exists(generation_); }

private:
  friend class Handle;
  friend class Objects;
  void markEnding();
  void emptyHandles();

  HandleSlot* slot_;
  uint32_t generation_;
};

// A handle without a type. It converts to false as soon as its target is destroyed.
class Handle {
public:
  Handle() = default;
  Handle(const Referable* target)
      : slot_(target ? target->slot_ : &HandleSlot::none), generation_(target ? target->generation_ : 0) {}
  Handle(const Referable& target) : Handle(&target) {}

  explicit operator bool() const { return slot_->exists(generation_); }
  // The id stays the same after the target was destroyed, so it can be a map key.
  uint64_t id() const { return uint64_t{slot_->index} << 32 | generation_; }
  // Returns the target, even after destroy(), until its onDestroyed() has run: at the latest at the end of the frame.
  // Then returns null.
  Referable* reachable() const { return slot_->reaches(generation_) ? slot_->target : nullptr; }

  // While an object tree is copied: redirects the handle from the original to its copy.
  void followCopy() {
    if (slot_->copy && slot_->reaches(generation_)) *this = Handle(slot_->copy);
  }

  // A handle with a destroyed target equals null, but not a handle with another destroyed target.
  friend bool operator==(Handle a, Handle b) {
    return (a.slot_ == b.slot_ && a.generation_ == b.generation_) || (!(a.generation_ && b.generation_) && !a && !b);
  }
  friend bool operator==(Handle a, std::nullptr_t) { return !a; }

protected:
  [[noreturn]] static void throwMissing(const std::type_info& type, bool wasSet);

  HandleSlot* slot_ = &HandleSlot::none;
  uint32_t generation_ = 0;
};

// Returns "Door" for the class Ostra::Door.
std::string readableTypeName(const std::type_info& type);

// A handle to an object or component of a known type. Store a Ref, not a pointer, if you need the object in a later
// frame. Using a Ref that was never set throws MissingObject, and so does using it after the end of the frame in which
// the target was destroyed.
template <class T>
class Ref : public Handle {
public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : Handle(target) {}
  Ref(T& target) : Handle(&target) {}
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(const Ref<U>& other) : Handle(other) {}

  T* operator->() const {
    if (!slot_->reaches(generation_)) [[unlikely]]
      throwMissing(typeid(T), generation_ != 0);
    return static_cast<T*>(slot_->target);
  }
  T& operator*() const { return *operator->(); }
  // Use the pointer only within the current call. Null if the target was destroyed.
  T* get() const { return *this ? static_cast<T*>(slot_->target) : nullptr; }
};

}  // namespace Ostra
