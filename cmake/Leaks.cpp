// Part of every program under the sanitizers: memory that other people's libraries keep until the end is no fault of
// ours. OpenSSL keeps something for each thread, and the workers never end.
extern "C" {
const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libSDL2\nleak:libgallium\nleak:CRYPTO_zalloc\n";
}
const char* __lsan_default_options() { return "print_suppressions=0"; }

// The sanitizer guesses where a library that was loaded late, such as the graphics driver, keeps its thread-local data.
// Now and then it guesses wrong, and the search for leaks crashes. And of what was freed it would keep 256 MB, in each
// of the tests that run at once.
const char* __asan_default_options() { return "intercept_tls_get_addr=0:quarantine_size_mb=64"; }
}
