#include "interpreter/HotRoutine.h"

#include "interpreter/ScriptDomain.h"
#include "reflection/Type.h"

namespace Ostra {

Routine runHotRoutine(Value script) {
  const HotObject routine = ScriptDomain::routine(script);
  while (const std::optional<Value> wait = routine.domain().resume(routine)) {
    if (const auto time = valueNumber(*wait))
      co_await seconds(static_cast<float>(*time));
    else if (*wait)
      co_await runHotRoutine(*wait);
    else
      co_await nextFrame();
  }
}

}  // namespace Ostra
