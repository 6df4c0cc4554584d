// The graphics context lasts as long as the process, and the software driver keeps memory with it.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri\nleak:libgallium\n"; }
