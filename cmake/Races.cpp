// Part of every program under the thread sanitizer. Libraries that were compiled without it agree among their threads
// by ways that it does not see.
extern "C" const char* __tsan_default_options() { return "ignore_noninstrumented_modules=1 exitcode=66"; }
