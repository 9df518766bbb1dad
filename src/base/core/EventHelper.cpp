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

namespace {

// Calls a function of a script, or a callback or an event of the client.
void callFromScript(const Value& callback, const ValueList& arguments) {
  if (!callback) return;
  EventHelper::Do([&] {
    if (callback.is<std::shared_ptr<UntypedFunction>>())
      return void(callback.as<std::shared_ptr<UntypedFunction>>()->call(arguments));
    const AnySharedPointer* const held = callback.sharedObject();
    const Type* const type = held && held->type ? Type::of(*held->type) : nullptr;
    if (!type || !type->calling())
      throw Error("EventHelper.Do needs a function, or an event of the client. Call an event of a script directly.");
    type->calling()->call(held->object.get(), arguments);
  });
}

}  // namespace

// For scripts. `Do` takes up to four arguments for the callback.
const MemberTable<EventHelper> kEventHelper = {
    {"DoException", +[](const std::string& message) { EventHelper::DoException(message); }},
    {"Do", +[](Value call) { callFromScript(call, {}); }},
    {"Do", +[](Value call, Value a) { callFromScript(call, {a}); }},
    {"Do", +[](Value call, Value a, Value b) { callFromScript(call, {a, b}); }},
    {"Do", +[](Value call, Value a, Value b, Value c) { callFromScript(call, {a, b, c}); }},
    {"Do", +[](Value call, Value a, Value b, Value c, Value d) { callFromScript(call, {a, b, c, d}); }},
};

}  // namespace Ostra
