// Keeps all libraries loaded until the end. Otherwise permanent allocations of the video driver look like leaks,
// because the sanitizer can't follow pointers of unloaded libraries.
extern "C" int dlclose(void*) { return 0; }
