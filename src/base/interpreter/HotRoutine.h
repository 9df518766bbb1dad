#pragma once

#include "objects/Routine.h"
#include "values/Value.h"

namespace Ostra {

// Runs a script's coroutine or function as a routine of the engine. In the script:
//
//   coroutine.yield()        waits for the next frame
//   coroutine.yield(0.5)     waits for 0.5 seconds of scaled time
//   coroutine.yield(other)   runs another coroutine or function, and waits until it has ended
Routine runHotRoutine(Value script);

}  // namespace Ostra
