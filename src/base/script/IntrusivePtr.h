#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace Ostra::KvLisp {

// A pointer to an object that counts its references, such as a node or a scope. The count isn't atomic, because these
// objects are used by one thread at a time. The attribute trivial_abi allows passing the pointer in a register.
template <class T>
class [[clang::trivial_abi]] IntrusivePtr {
public:
  IntrusivePtr() = default;
  IntrusivePtr(std::nullptr_t) {}
  IntrusivePtr(T* target) : target_(target) { addReference(); }
  IntrusivePtr(const IntrusivePtr& other) : target_(other.target_) { addReference(); }
  IntrusivePtr(IntrusivePtr&& other) noexcept : target_(std::exchange(other.target_, nullptr)) {}
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  IntrusivePtr(const IntrusivePtr<U>& other) : IntrusivePtr(other.get()) {}
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  IntrusivePtr(IntrusivePtr<U>&& other) : target_(other.detach()) {}
  ~IntrusivePtr() {
    if (target_) target_->release();
  }
  IntrusivePtr& operator=(IntrusivePtr other) noexcept {
    std::swap(target_, other.target_);
    return *this;
  }

  explicit operator bool() const { return target_ != nullptr; }
  T* get() const { return target_; }
  T* operator->() const { return target_; }
  T& operator*() const { return *target_; }
  // Returns the pointer without releasing the reference. The caller must release it.
  T* detach() { return std::exchange(target_, nullptr); }

  friend bool operator==(const IntrusivePtr& a, const IntrusivePtr& b) { return a.target_ == b.target_; }
  friend bool operator==(const IntrusivePtr& a, std::nullptr_t) { return !a.target_; }

private:
  void addReference() const {
    if (target_) target_->addReference();
  }

  T* target_ = nullptr;
};

}  // namespace Ostra::KvLisp
