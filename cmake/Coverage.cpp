// Part of every program that is built for fuzzing: tells libFuzzer where the code has been.
#include <cstdint>

namespace {

// libFuzzer looks at this section after each input, and keeps the input if it has moved a counter as none did before.
[[gnu::used, gnu::section("__libfuzzer_extra_counters"), gnu::aligned(64)]] uint8_t counters[1 << 16];

}  // namespace

extern "C" {

// GCC calls this in each block of code. libFuzzer no longer listens to it, so the linker sends the calls here. Places
// count from the counters, which makes them the same in every run.
[[gnu::no_sanitize_coverage, gnu::no_sanitize("address", "undefined")]] void __wrap___sanitizer_cov_trace_pc() {
    const uint64_t place = uintptr_t(__builtin_return_address(0)) - uintptr_t(counters);
    counters[place * 0x9E3779B97F4A7C15 >> 48]++;
}
// Only GCC tells of comparisons of real numbers.
[[gnu::no_sanitize_coverage]] void __sanitizer_cov_trace_cmpf(float, float) {}
[[gnu::no_sanitize_coverage]] void __sanitizer_cov_trace_cmpd(double, double) {}
}
