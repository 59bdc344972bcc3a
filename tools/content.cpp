// The content compiler: turns what people edit into what the game reads.
#include "content/Compiler.h"

#include "base/Registry.h"

#include <fmt/format.h>

#include <chrono>

#include <unistd.h>

int main(int count, char** words) {
    content::Folders folders;
    if (count > 1) folders.content = words[1];
    if (count > 2) folders.data = words[2];
    // A first argument with a leading dash, such as --help, gets the usage text as well. Status 2
    // tells wrong usage from 1, which stands for content that did not compile.
    if (count > 3 || folders.content.string().starts_with("-")) {
        fmt::print(stderr, "content [CONTENT [DATA]]    compiles content/ into build/data\n");
        return 2;
    }

    // Progress rewrites one line with escape codes, so it goes to a terminal only and a pipe or
    // log gets none of it.
    const bool isWatched = isatty(STDOUT_FILENO);
    const auto progress = [&](size_t done, size_t all, const std::string& name) {
        if (!isWatched) return;
        fmt::print("\r\033[K  {} of {}  {:.60}", done, all, name);
        // The progress line has no newline, so without the flush it could stay in the buffer.
        std::fflush(stdout);
    };
    try {
        base::CheckRegistries();
        const auto start = std::chrono::steady_clock::now();
        const content::Report report = content::Compile(folders, progress);
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        if (isWatched) fmt::print("\r\033[K");
        for (const std::string& mistake : report.mistakes) fmt::print(stderr, "{}\n", mistake);
        if (!report.mistakes.empty()) return 1;
        // Silent when there was nothing to do. The placeholders are then not listed again either.
        if (report.changed == 0) return 0;
        fmt::print("Content: {} of {} parts made in {:.1f} s\n", report.changed, report.all, time.count());
        if (!report.placeholders.empty()) fmt::print("Still placeholders: {}\n", report.placeholders.size());
        for (const std::string& placeholder : report.placeholders) fmt::print("  {}\n", placeholder);
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "content: {}\n", error.what());
        return 1;
    }
}
