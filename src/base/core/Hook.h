#pragma once

#include <functional>
#include <utility>

#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

template <class Signature>
class Hook;

// A function that one folder of src/ calls and a later folder implements: see ARCHITECTURE.md. The later folder assigns
// the implementation, usually at start-up; tests assign a double. Without an implementation a call returns the default
// answer and logs that once. While the world shuts down, a call always returns the default answer, because the
// implementation may use objects that are already destroyed.
template <class R, class... A>
class Hook<R(A...)> {
public:
  explicit Hook(const char* what) : what_(what), answer_([] { return R(); }) {}
  Hook(const char* what, R answer) : what_(what), answer_([answer] { return answer; }) {}

  Hook& operator=(std::function<R(A...)> function) {
    function_ = std::move(function);
    return *this;
  }
  explicit operator bool() const { return function_ != nullptr; }

  R operator()(A... arguments) const {
    if (!World::current().playing()) return answer_();
    if (function_) return function_(std::forward<A>(arguments)...);
    Log::writeOnce(LogKind::Log, fmt::format("No function is assigned to the hook: {}", what_));
    return answer_();
  }

private:
  const char* what_;
  std::function<R()> answer_;
  std::function<R(A...)> function_;
};

template <class... A>
class Hook<void(A...)> {
public:
  explicit Hook(const char* what) : what_(what) {}

  Hook& operator=(std::function<void(A...)> function) {
    function_ = std::move(function);
    return *this;
  }
  explicit operator bool() const { return function_ != nullptr; }

  void operator()(A... arguments) const {
    if (!World::current().playing()) return;
    if (function_) return function_(std::forward<A>(arguments)...);
    Log::writeOnce(LogKind::Log, fmt::format("No function is assigned to the hook: {}", what_));
  }

private:
  const char* what_;
  std::function<void(A...)> function_;
};

}  // namespace Ostra
