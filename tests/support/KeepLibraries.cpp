// Libraries stay loaded until the end, else what the video driver keeps for good looks like a leak: the sanitizer can't
// follow the pointers of an unloaded one.
extern "C" int dlclose(void*) { return 0; }
