#pragma once

namespace Ostra {

// True on the thread that created the world. Objects, templates and events may only be used there. Other threads may
// only ask a handle whether its target exists. Debug builds call checkMainThread() in the most important functions: it
// throws on another thread.
bool onMainThread();

#ifdef NDEBUG
inline void checkMainThread() {}
#else
void checkMainThread();
#endif

}  // namespace Ostra
