// Makes a program of a target and libFuzzer.
#include "Fuzz.h"

#include "base/Error.h"
#include "base/Log.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

extern "C" int LLVMFuzzerRunDriver(int* count, char*** arguments, int (*feed)(const uint8_t* bytes, size_t size));

namespace {

int FeedOne(const uint8_t* bytes, size_t size) {
    try {
        fuzz::Feed({reinterpret_cast<const char*>(bytes), size});
    } catch (const base::BadData&) {
    }
    return 0;
}

}  // namespace

void fuzz::Expect(bool holds, const char* what) {
    if (!holds) throw base::BadCall(std::string("expected: ") + what);
}

const std::filesystem::path& fuzz::Folder() {
    // In memory where that can be had: the files are flushed, thousands of them.
    static const struct Own {
        std::filesystem::path path =
            std::filesystem::is_directory("/dev/shm") ? "/dev/shm" : std::filesystem::temp_directory_path();
        Own() { std::filesystem::create_directory(path /= fmt::format("mossgate_fuzz.{}", getpid())); }
        ~Own() { std::filesystem::remove_all(path); }
    } folder;
    return folder.path;
}

int main(int count, char** words) {
    base::SetLogToConsole(false);
    std::vector<char*> arguments(words, words + count);
    // A file or folder among the arguments is fed in place of the seeds.
    std::string corpus = fuzz::Folder() / "corpus";
    if (std::all_of(words + 1, words + count, [](const char* word) { return *word == '-'; })) {
        std::filesystem::create_directory(corpus);
        int number = 0;
        for (const std::string& seed : fuzz::Seeds()) std::ofstream(fmt::format("{}/{}", corpus, number++)) << seed;
        fuzz::Expect(number > 0, "seeds");
        arguments.push_back(corpus.data());
    }
    count = int(arguments.size());
    arguments.push_back(nullptr);
    words = arguments.data();
    return LLVMFuzzerRunDriver(&count, &words, FeedOne);
}
