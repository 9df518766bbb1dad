#pragma once

#include <exception>
#include <string>

#include "values/Callback.h"
#include "values/Error.h"
#include "values/Event.h"
#include "world/Global.h"

namespace Ostra {

// How the client calls back: a fault in a listener is reported and never reaches the one who raised the event.
class EventHelper {
public:
  // The one handler of all reports, set at start-up. Until then the log gets them.
  static Global<Callback<const std::exception&>> OnException;

  template <class... A, class... B>
  static void Do(const Event<A...>& event, B&&... arguments) {
    if (event) guard([&] { event(arguments...); });
  }
  // By value: a callback may replace itself while it runs.
  template <class... A, class... B>
  static void Do(Callback<A...> callback, B&&... arguments) {
    if (callback) guard([&] { callback(std::forward<B>(arguments)...); });
  }

  // Work of one's own that must not stop the caller.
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
