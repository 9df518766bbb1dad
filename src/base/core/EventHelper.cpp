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

}  // namespace Ostra
