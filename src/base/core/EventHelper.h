#pragma once

#include <exception>
#include <string>

#include "values/Callback.h"
#include "values/Error.h"
#include "world/Event.h"
#include "world/Global.h"

namespace Ostra {

// Calls events, callbacks and other functions. If one throws, the exception is reported and the caller continues. If a
// listener of an event throws, the event's remaining listeners aren't called.
class EventHelper {
public:
  // Receives the reported exceptions. The game assigns it at start-up; until then, exceptions are logged.
  static Global<Callback<const std::exception&>> OnException;

  template <class... A, class... B>
  static void Do(const Event<A...>& event, B&&... arguments) {
    if (event) guard([&] { event(arguments...); });
  }
  template <class... A, class... B>
  static void Do(Callback<A...> callback, B&&... arguments) {
    if (callback) guard([&] { callback(std::forward<B>(arguments)...); });
  }

  // Runs any function whose exceptions must not reach the caller.
  template <class Work>
    requires(std::is_invocable_v<const Work&> && !requires(const Work& work) { bool(work); })
  static void Do(const Work& work) {
    guard(work);
  }

  static void DoException(const std::exception& exception);
  static void DoException(const std::string& message) { DoException(Error(message)); }
  template <class... A>
    requires(sizeof...(A) > 0)
  static void DoException(fmt::format_string<A...> text, A&&... arguments) {
    DoException(fmt::format(text, std::forward<A>(arguments)...));
  }

private:
  template <class Call>
  static void guard(const Call& call) {
    try {
      call();
    } catch (...) {
      reportCurrent();
    }
  }
  static void reportCurrent();
};

}  // namespace Ostra
