#include "base/File.h"

#include "base/Error.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <utility>

namespace base {

namespace {

constexpr const char* UnfinishedEnding = ".new";

class Descriptor {
public:
    Descriptor(const std::filesystem::path& file, int flags) : _number(::open(file.c_str(), flags | O_CLOEXEC, 0644)) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() { Close(); }
    operator int() const { return _number; }
    bool Close() { return _number < 0 || ::close(std::exchange(_number, -1)) == 0; }

private:
    int _number;
};

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
    Descriptor descriptor(file, O_RDONLY);
    if (descriptor < 0) return std::nullopt;
    std::string bytes;
    struct stat about;
    if (::fstat(descriptor, &about) == 0 && S_ISREG(about.st_mode)) bytes.reserve(size_t(about.st_size));
    char buffer[65536];
    while (true) {
        ssize_t count = ::read(descriptor, buffer, sizeof buffer);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return std::nullopt;
        if (count == 0) return bytes;
        bytes.append(buffer, size_t(count));
    }
}

void ClearUnfinishedWrites(const std::filesystem::path& folder) {
    std::error_code stop, ignored;
    for (std::filesystem::recursive_directory_iterator at(folder, stop), end; !stop && at != end; at.increment(stop)) {
        if (at->path().extension() == UnfinishedEnding) std::filesystem::remove(at->path(), ignored);
    }
}

std::filesystem::path SetAside(const std::filesystem::path& file) {
    std::error_code ignored;
    const std::string first = file.string() + ".damaged";
    std::string aside = first;
    for (int next = 2; std::filesystem::exists(aside, ignored); next++) aside = first + "-" + std::to_string(next);
    for (const char* log : {"", "-wal", "-shm"}) std::filesystem::rename(file.string() + log, aside + log, ignored);
    return aside;
}

void WriteFile(const std::filesystem::path& file, std::string_view bytes) {
    std::error_code ignored;
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), ignored);
    // A name of its own for each write, so that two at once do not meet in one file.
    static std::atomic<int> count = 0;
    std::filesystem::path next = file;
    next += "." + std::to_string(::getpid()) + "-" + std::to_string(count++) + UnfinishedEnding;
    auto fail = [&] {
        std::string reason = std::strerror(errno);
        ::unlink(next.c_str());
        throw Unavailable("cannot write " + file.string() + ": " + reason);
    };

    Descriptor descriptor(next, O_WRONLY | O_CREAT | O_TRUNC);
    if (descriptor < 0) fail();
    while (!bytes.empty()) {
        ssize_t count = ::write(descriptor, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) fail();
        bytes.remove_prefix(size_t(count));
    }
    if (::fsync(descriptor) != 0 || !descriptor.Close()) fail();
    if (::rename(next.c_str(), file.c_str()) != 0) fail();
}

}  // namespace base
