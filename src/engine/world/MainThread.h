#pragma once

namespace Ostra {

// True on the thread that created the world. Objects, handles, templates and events may only be used there. Debug
// builds call checkMainThread() in the most important functions: it throws on another thread.
bool onMainThread();

#ifdef NDEBUG
inline void checkMainThread() {}
#else
void checkMainThread();
#endif

}  // namespace Ostra
