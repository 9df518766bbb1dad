#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <type_traits>
#include <typeinfo>

namespace Ostra {

class Referable;

// One entry of the process-wide table behind all handles. It is shared by all worlds, so that a handle kept from an
// ended world can never meet an object of the next one.
struct alignas(32) Slot {
  Referable* target = nullptr;
  Referable* copy = nullptr;                     // while an object tree is copied: what stands for the target in the copy
  std::atomic<uint32_t> reachable = UINT32_MAX;  // the generation that operator-> accepts
  std::atomic<uint32_t> alive = UINT32_MAX;      // the generation that counts as existing; none from destroy() on
  uint32_t index = 0;
  uint32_t last = 0;  // the generation given out last

  // Any thread may ask whether a target still exists. Using it is for the main thread.
  bool exists(uint32_t generation) const { return alive.load(std::memory_order_relaxed) == generation; }
  bool reaches(uint32_t generation) const { return reachable.load(std::memory_order_relaxed) == generation; }

  static Slot none;
};

// What objects and components have in common: a place in the table, and so an id that is never used twice.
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

  Slot* slot_;
  uint32_t generation_;
};

// A handle without a type. It reads false as soon as its target is destroyed.
class Handle {
public:
  Handle() = default;
  Handle(const Referable* target)
      : slot_(target ? target->slot_ : &Slot::none), generation_(target ? target->generation_ : 0) {}
  Handle(const Referable& target) : Handle(&target) {}

  explicit operator bool() const { return slot_->exists(generation_); }
  // The id stays what it was, whether or not the target still exists: use it as a map key.
  uint64_t id() const { return uint64_t{slot_->index} << 32 | generation_; }
  // The target as long as its memory is whole, that is until the end of the frame in which it was destroyed; else none.
  Referable* reachable() const { return slot_->reaches(generation_) ? slot_->target : nullptr; }

  // While an object tree is copied: from what was copied to its copy.
  void followCopy() {
    if (slot_->copy && slot_->reaches(generation_)) *this = Handle(slot_->copy);
  }

  // A destroyed target is the same as none, but not as another destroyed one.
  friend bool operator==(Handle a, Handle b) {
    return (a.slot_ == b.slot_ && a.generation_ == b.generation_) || (!(a.generation_ && b.generation_) && !a && !b);
  }
  friend bool operator==(Handle a, std::nullptr_t) { return !a; }

protected:
  [[noreturn]] static void throwMissing(const std::type_info& type, bool wasSet);

  Slot* slot_ = &Slot::none;
  uint32_t generation_ = 0;
};

// "Door" for class Ostra::Door.
std::string readableTypeName(const std::type_info& type);

// How objects and components are held across frames. Use of a missing one throws MissingObject.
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
  // For use within a call only; none when the target is destroyed.
  T* get() const { return *this ? static_cast<T*>(slot_->target) : nullptr; }
};

}  // namespace Ostra
