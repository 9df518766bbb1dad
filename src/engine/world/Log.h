#pragma once

#include <fmt/format.h>

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "world/CallStack.h"

namespace Ostra {

enum class LogKind {
  Error,
  Assert,
  Warning,
  Log,
  Exception
};  // log lines are sent to the server with these numbers, so don't reorder them

struct LogLine {
  LogKind kind = LogKind::Log;
  std::string text;
  std::string origin;  // details, e.g. the type of an exception
  CallStack calls;     // the call stack of the code that wrote the line; empty for Log and Warning

  // Returns the origin and the call stack as text. This is slow, so call it only if the text is shown or saved.
  std::string stack() const;
};

// The engine's log. Any thread may write to it. Lines are also written to the standard error output.
class Log {
public:
  template <class... A>
  static void info(fmt::format_string<A...> text, A&&... arguments) {
    write(LogKind::Log, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void warning(fmt::format_string<A...> text, A&&... arguments) {
    write(LogKind::Warning, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void error(fmt::format_string<A...> text, A&&... arguments) {
    write(LogKind::Error, fmt::format(text, std::forward<A>(arguments)...));
  }
  // Logs the same text only once per world.
  template <class... A>
  static void errorOnce(fmt::format_string<A...> text, A&&... arguments) {
    writeOnce(LogKind::Error, fmt::format(text, std::forward<A>(arguments)...));
  }
  static void exception(std::string_view doing, const std::exception& what);
  // Logs the current exception. Call it inside a catch (...).
  static void currentException(std::string_view doing);

  static void write(LogKind kind, std::string text, std::string origin = {});
  static void writeOnce(LogKind kind, std::string text);

  // The threads from which a listener receives log lines.
  enum class From { MainThread, AnyThread };
  using Listener = std::function<void(const LogLine&)>;
  // Calls the listener for each new line, on the thread that writes the line. To remove the listener, release the
  // result. Lines that a listener writes aren't sent to any listener.
  [[nodiscard]] static std::shared_ptr<void> listen(From from, Listener listener);

  // Switches writing to the standard error output on or off. Tests and headless tools switch it off.
  static void setPrinting(bool printing);
};

}  // namespace Ostra
