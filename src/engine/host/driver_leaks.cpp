// The graphics context lasts as long as the process, and the system's libraries keep memory for it. Builds
// with sanitizers would report that as leaks at the end.
#if __has_feature(address_sanitizer)
extern "C" const char* __lsan_default_suppressions() {
  return "leak:_dri.so\nleak:libEGL_mesa\nleak:libgallium\nleak:libLLVM\nleak:libdbus\n";
}
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
#endif
