#include "base/Stack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fmt/core.h>

#include <cstdlib>
#include <memory>

namespace base {

namespace {

// A function that is private to its file has no name here; addr2line finds it by its place in the program.
std::string NameOf(void* address) {
    Dl_info found{};
    if (!dladdr(address, &found)) return "?";
    if (!found.dli_sname) {
        return fmt::format("{}+{:#x}", found.dli_fname,
                           static_cast<char*>(address) - static_cast<char*>(found.dli_fbase));
    }
    const std::unique_ptr<char, decltype(&std::free)> plain(
        abi::__cxa_demangle(found.dli_sname, nullptr, nullptr, nullptr), &std::free);
    return plain ? plain.get() : found.dli_sname;
}

}  // namespace

std::string StackText() {
    void* callers[48];
    const int count = backtrace(callers, int(std::size(callers)));
    std::string text;
    for (int i = 1; i < count; i++) text += NameOf(callers[i]) + "\n";
    return text;
}

}  // namespace base
