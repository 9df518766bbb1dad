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
};  // the numbers are sent to the server with uploaded lines

struct LogLine {
  LogKind kind = LogKind::Log;
  std::string text;
  std::string origin;  // what its writer knows of it: the type of an exception
  CallStack calls;     // of whoever wrote it, when it is a fault

  std::string stack() const;  // both. It takes a while, so ask only to write it down
};

// The engine's log. Any thread may write; what is written also goes to the standard error output.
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
  // Once a world, however often it happens.
  template <class... A>
  static void errorOnce(fmt::format_string<A...> text, A&&... arguments) {
    writeOnce(LogKind::Error, fmt::format(text, std::forward<A>(arguments)...));
  }
  static void exception(std::string_view doing, const std::exception& what);
  // Inside a catch (...): whatever was thrown.
  static void currentException(std::string_view doing);

  static void write(LogKind kind, std::string text, std::string origin = {});
  static void writeOnce(LogKind kind, std::string text);

  // A listener hears lines on the thread that wrote them, and hears no line that it causes itself. It is heard for as
  // long as the result is kept.
  enum class From { MainThread, AnyThread };
  using Listener = std::function<void(const LogLine&)>;
  [[nodiscard]] static std::shared_ptr<void> listen(From from, Listener listener);

  // Tests that expect errors keep them off the screen.
  static void setPrinting(bool printing);
};

}  // namespace Ostra
