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

#include <algorithm>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <span>
#include <vector>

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

// The program's own functions by their place. Their table is read from the program's file when somebody first asks; if
// they were exported as a library's are, they would take 9 MB of memory all the time.
class OwnFunctions {
public:
    static const OwnFunctions& Instance() {
        static const auto& functions = *new OwnFunctions;  // outlives whatever still reports while the program ends
        return functions;
    }

    // Null for what lies elsewhere.
    const char* NameOf(uintptr_t address) const {
        const uintptr_t offset = address - _loadedAt;
        const auto next = std::ranges::upper_bound(_functions, offset, {}, &Function::begin);
        if (next == _functions.begin() || offset >= std::prev(next)->end) return nullptr;
        return _names + std::prev(next)->name;
    }

private:
    struct Function {
        uint32_t begin, end, name;
    };

    OwnFunctions() {
        const int file = open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
        if (file < 0) return;
        struct stat about{};
        fstat(file, &about);
        void* mapped = mmap(nullptr, size_t(about.st_size), PROT_READ, MAP_PRIVATE, file, 0);
        close(file);
        if (mapped == MAP_FAILED) return;
        ReadTable(static_cast<const char*>(mapped));
        madvise(mapped, size_t(about.st_size), MADV_DONTNEED);  // a name is read again when it is needed
    }

    void ReadTable(const char* program) {
        const auto& header = *reinterpret_cast<const ElfW(Ehdr)*>(program);
        const std::span sections(reinterpret_cast<const ElfW(Shdr)*>(program + header.e_shoff), header.e_shnum);
        const auto table = std::ranges::find(sections, ElfW(Word){SHT_SYMTAB}, &ElfW(Shdr)::sh_type);
        if (table == sections.end()) return;
        _names = program + sections[table->sh_link].sh_offset;
        const auto* symbols = reinterpret_cast<const ElfW(Sym)*>(program + table->sh_offset);
        for (const auto& symbol : std::span(symbols, table->sh_size / sizeof(*symbols))) {
            if (ELF64_ST_TYPE(symbol.st_info) != STT_FUNC || symbol.st_size == 0) continue;
            _functions.push_back(
                {uint32_t(symbol.st_value), uint32_t(symbol.st_value + symbol.st_size), symbol.st_name});
        }
        std::ranges::sort(_functions, {}, &Function::begin);
    }

    const uintptr_t _loadedAt = _r_debug.r_map->l_addr;
    const char* _names = nullptr;
    std::vector<Function> _functions;
};

std::string NameOf(void* caller) {
    const uintptr_t call = uintptr_t(caller) - 1;  // the place to return to may lie behind the function's end
    const char* own = OwnFunctions::Instance().NameOf(call);
    return own ? Demangled(own) : NameInLibrary(reinterpret_cast<void*>(call));
}

}  // namespace

Stack Stack::Here() {
    void* callers[48];
    const int count = backtrace(callers, int(std::size(callers)));
    Stack stack;
    if (count > 1) stack._callers.assign(callers + 1, callers + count);
    return stack;
}

std::string Stack::Text() const {
    std::string text;
    for (void* caller : _callers) text += NameOf(caller) + "\n";
    return text;
}

std::string StackText() { return Stack::Here().Text(); }

#ifdef __SANITIZE_ADDRESS__
void TellCrashes() {}
#else
static void Tell(std::string_view text) {
    [[maybe_unused]] const auto written = write(STDERR_FILENO, text.data(), text.size());
}

// First what needs no memory. The names do, and so could wait for ever for a lock that a crash in the allocator has
// left behind: the alarm ends that.
static void TellCrash(int signal) {
    alarm(5);
    Tell("This program has crashed (");
    Tell(sigdescr_np(signal));
    Tell(") at:\n");
    void* callers[48];
    backtrace_symbols_fd(callers, backtrace(callers, int(std::size(callers))), STDERR_FILENO);
    Tell("in:\n");
    Tell(StackText());
    raise(signal);  // now with its usual end
}

void TellCrashes() {
    void* caller;
    backtrace(&caller, 1);          // the first call loads a library
    static char ownStack[1 << 18];  // the usual one may be what is full
    const stack_t stack{.ss_sp = ownStack, .ss_flags = 0, .ss_size = sizeof(ownStack)};
    sigaltstack(&stack, nullptr);
    struct sigaction action{};
    action.sa_handler = &TellCrash;
    action.sa_flags = int(SA_ONSTACK | SA_RESETHAND);
    for (const int signal : {SIGSEGV, SIGABRT}) sigaction(signal, &action, nullptr);
}
#endif

}  // namespace base
