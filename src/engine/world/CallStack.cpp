#include "world/CallStack.h"

#define BOOST_STACKTRACE_LINK
#include <boost/stacktrace.hpp>
#include <filesystem>

#include "values/Error.h"

namespace Ostra {

namespace {

constexpr size_t kDeepest = 64;

// Returns whether the function belongs to the log or to CallStack. Such functions are left out at the top of the stack.
bool belongsToLog(std::string_view function) {
  return function.find("CallStack::") != std::string_view::npos || function.find("Log::") != std::string_view::npos ||
         function.starts_with("boost::stacktrace::");
}

// Returns "Ostra::Gate::turn" for "Ostra::Gate::turn(float) const".
std::string_view withoutParameters(std::string_view function) {
  size_t end = function.rfind(')');
  if (end == std::string_view::npos) return function;
  for (int open = 0; end != 0; --end) {
    open += (function[end] == ')') - (function[end] == '(');
    if (open == 0) break;
  }
  return function.substr(0, end);
}

}  // namespace

CallStack CallStack::here() {
  CallStack stack;
  for (const boost::stacktrace::frame& frame : boost::stacktrace::stacktrace(0, kDeepest))
    stack.frames_.push_back(frame.address());
  return stack;
}

std::string CallStack::text() const {
  std::string text;
  for (const void* const address : frames_) {
    // An address is where the function returns to, so the call lies before it.
    const boost::stacktrace::frame frame(static_cast<const char*>(address) - 1);
    const std::string function = frame.name();
    if (text.empty() && belongsToLog(function)) continue;
    text += fmt::format("{}    {}() (at {}:{})", text.empty() ? "" : "\n", withoutParameters(function),
        std::filesystem::path(frame.source_file()).filename().string(), frame.source_line());
  }
  return text;
}

}  // namespace Ostra
