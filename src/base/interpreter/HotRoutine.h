#pragma once

#include "objects/Routine.h"
#include "values/Value.h"

namespace Ostra {

// A coroutine or function of a script as a routine of the engine. It waits where the script says
//
//   coroutine.yield()        for the next frame
//   coroutine.yield(0.5)     for seconds of scaled time
//   coroutine.yield(other)   until another coroutine has ended
Routine runHotRoutine(Value script);

}  // namespace Ostra
