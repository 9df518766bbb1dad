#pragma once

namespace Ostra {

// The thread that made the world. Objects, handles, templates and events belong to it; debug builds check that.
bool onMainThread();

#ifdef NDEBUG
inline void checkMainThread() {}
#else
void checkMainThread();
#endif

}  // namespace Ostra
