#include "core/EventHelper.h"

#include "world/Log.h"

namespace Ostra {

Global<Callback<const std::exception&>> EventHelper::OnException;

void EventHelper::DoException(const std::exception& exception) {
  // An exception in the handler must not call the handler again.
  thread_local bool handling = false;
  const Callback<const std::exception&> handler = *OnException;
  if (!handler || handling) return Log::exception("A callback", exception);
  handling = true;
  try {
    handler(exception);
  } catch (...) {
    Log::currentException("Calling EventHelper::OnException");
  }
  handling = false;
}

void EventHelper::reportCurrent() {
  try {
    throw;
  } catch (const std::exception& exception) {
    DoException(exception);
  } catch (...) {
    DoException("A callback threw an object that isn't an exception");
  }
}

// For scripts. `Do` takes up to four arguments for the callback.
const MemberTable<EventHelper> kEventHelper = {
    {"DoException", +[](const std::string& message) { EventHelper::DoException(message); }},
    {"Do", +[](Callback<> call) { EventHelper::Do(call); }},
    {"Do", +[](Callback<Value> call, Value a) { EventHelper::Do(call, a); }},
    {"Do", +[](Callback<Value, Value> call, Value a, Value b) { EventHelper::Do(call, a, b); }},
    {"Do", +[](Callback<Value, Value, Value> call, Value a, Value b, Value c) { EventHelper::Do(call, a, b, c); }},
    {"Do", +[](Callback<Value, Value, Value, Value> call, Value a, Value b, Value c,
                Value d) { EventHelper::Do(call, a, b, c, d); }},
};

}  // namespace Ostra
