#include "base/Stack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <elf.h>
#include <execinfo.h>
#include <fcntl.h>
#include <fmt/core.h>
#include <link.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <map>
#include <memory>

namespace base {

namespace {

std::string Demangled(const char* name) {
    const std::unique_ptr<char, decltype(&std::free)> plain(abi::__cxa_demangle(name, nullptr, nullptr, nullptr),
                                                            &std::free);
    return plain ? plain.get() : name;
}

// For a function of a library; addr2line finds the rest by its place.
std::string NameInLibrary(void* address) {
    Dl_info found{};
    if (!dladdr(address, &found)) return "?";
    if (found.dli_sname) return Demangled(found.dli_sname);
    return fmt::format("{}+{:#x}", found.dli_fname, uintptr_t(address) - uintptr_t(found.dli_fbase));
}

// The program's own names are read from its file when somebody asks. If it exported them as a library does, they would
// take 9 MB of memory all the time.
void NameOwnFunctions(std::map<uintptr_t, std::string>& callers) {
    const int file = open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    struct stat about {};
    fstat(file, &about);
    void* mapped = mmap(nullptr, size_t(about.st_size), PROT_READ, MAP_PRIVATE, file, 0);
    close(file);
    if (mapped == MAP_FAILED) return;
    const char* program = static_cast<const char*>(mapped);
    const auto& header = *reinterpret_cast<const ElfW(Ehdr)*>(program);
    const auto* sections = reinterpret_cast<const ElfW(Shdr)*>(program + header.e_shoff);
    const uintptr_t loadedAt = _r_debug.r_map->l_addr;
    for (int i = 0; i < header.e_shnum; i++) {
        if (sections[i].sh_type != SHT_SYMTAB) continue;
        const char* names = program + sections[sections[i].sh_link].sh_offset;
        const auto* symbols = reinterpret_cast<const ElfW(Sym)*>(program + sections[i].sh_offset);
        for (size_t s = 0; s < sections[i].sh_size / sizeof(*symbols); s++) {
            const auto& symbol = symbols[s];
            if (ELF64_ST_TYPE(symbol.st_info) != STT_FUNC) continue;
            const uintptr_t begin = loadedAt + symbol.st_value, end = begin + symbol.st_size;
            for (auto at = callers.lower_bound(begin); at != callers.end() && at->first < end; ++at) {
                at->second = Demangled(names + symbol.st_name);
            }
        }
    }
    munmap(mapped, size_t(about.st_size));
}

}  // namespace

std::string StackText() {
    void* callers[48];
    const int count = backtrace(callers, int(std::size(callers)));
    std::map<uintptr_t, std::string> names;
    for (int i = 1; i < count; i++) names[uintptr_t(callers[i])] = NameInLibrary(callers[i]);
    NameOwnFunctions(names);
    std::string text;
    for (int i = 1; i < count; i++) text += names[uintptr_t(callers[i])] + "\n";
    return text;
}

}  // namespace base
