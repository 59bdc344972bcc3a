#include "engine/assets/Folders.h"

#include "base/Error.h"
#include "base/File.h"
#include "base/Hash.h"
#include "base/Log.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>

namespace engine {

namespace {

std::filesystem::path data, writable;
bool isTemporary = false;

bool CanWrite(const std::filesystem::path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    return access(folder.c_str(), W_OK | X_OK) == 0;
}

// Without a file that this user may not read, such as one of root's, a game would begin anew and write over it.
void CheckReadable(const std::filesystem::path& folder) {
    const auto check = [](const std::filesystem::path& file) {
        if (access(file.c_str(), R_OK) != 0 && errno == EACCES)
            throw base::Unavailable("Mossgate may not read " + file.string() + ", and would begin anew without it.");
    };
    check(folder);
    std::error_code stop;
    for (std::filesystem::recursive_directory_iterator at(folder, stop), end; !stop && at != end; at.increment(stop))
        check(at->path());
}

// The folder that stands in for that one.
std::string TemporaryFor(const std::filesystem::path& folder) {
    std::error_code none;
    return std::filesystem::temp_directory_path(none) /
           ("mossgate-" + std::to_string(getuid()) + "-" + base::Hash(folder.string()).substr(0, 8));
}

// Everybody can make folders there, so one with our name is taken only if it is ours alone.
bool IsOurs(const std::string& folder) {
    struct stat about;
    return lstat(folder.c_str(), &about) == 0 && S_ISDIR(about.st_mode) && about.st_uid == getuid() &&
           (about.st_mode & (S_IWGRP | S_IWOTH)) == 0;
}

std::filesystem::path MakeTemporary(std::string folder) {
    mkdir(folder.c_str(), 0700);
    if (IsOurs(folder)) return folder;
    folder += "-XXXXXX";
    return mkdtemp(folder.data()) ? folder : "/dev/null";  // where every write fails, and says so
}

// What an earlier start has left there stays, unless the original has changed since.
void CopyNewer(const std::filesystem::path& from, const std::filesystem::path& to) {
    namespace fs = std::filesystem;
    std::error_code stop, ignored;
    for (fs::recursive_directory_iterator at(from, stop), end; !stop && at != end; at.increment(stop)) {
        if (!at->is_regular_file(ignored)) continue;
        const fs::path copy = to / at->path().lexically_relative(from);
        fs::create_directories(copy.parent_path(), ignored);
        fs::copy_file(at->path(), copy, fs::copy_options::update_existing, ignored);
        fs::permissions(copy, fs::perms::owner_write, fs::perm_options::add, ignored);
    }
}

std::filesystem::path FindWritable() {
    const char* xdg = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    std::filesystem::path folder;
    if (xdg && *xdg == '/') {
        folder = std::filesystem::path(xdg) / "mossgate";
    } else if (home && *home) {
        folder = std::filesystem::path(home) / ".local/share/mossgate";
    }
    CheckReadable(folder);
    if (!folder.empty() && CanWrite(folder)) {
        chmod(folder.c_str(), 0700);  // who reads it can sign in as its player
        return folder;
    }
    auto instead = MakeTemporary(TemporaryFor(folder));
    isTemporary = true;
    CopyNewer(folder, instead);
    base::LogWarning("cannot write to {}: progress is kept in {} for now", folder.string(), instead.string());
    return instead;
}

}  // namespace

const std::filesystem::path& Folders::Data() {
    if (data.empty()) {
        std::error_code error;
        auto program = std::filesystem::read_symlink("/proc/self/exe", error);
        data = program.parent_path().parent_path() / "data";
    }
    return data;
}

void Folders::SetData(std::filesystem::path folder) { data = std::move(folder); }

const std::filesystem::path& Folders::Writable() {
    if (writable.empty()) writable = FindWritable();
    return writable;
}

void Folders::SetWritable(std::filesystem::path folder) {
    CanWrite(folder);
    writable = std::move(folder);
    isTemporary = false;
}

bool Folders::IsTemporary() {
    Writable();
    return isTemporary;
}

std::filesystem::path Folders::LeftElsewhere() {
    const std::string folder = TemporaryFor(Writable());
    return !isTemporary && IsOurs(folder) ? folder : "";
}

void Folders::BringBack() {
    namespace fs = std::filesystem;
    const fs::path from = LeftElsewhere();
    for (const auto& entry : fs::recursive_directory_iterator(from)) {
        if (!entry.is_regular_file()) continue;
        const fs::path file = writable / entry.path().lexically_relative(from);
        base::WriteFile(file, base::ReadFile(entry.path()).value());
        for (const char* log : {"-wal", "-shm"}) {  // of a database that has just been replaced
            if (!fs::exists(entry.path().string() + log)) fs::remove(file.string() + log);
        }
    }
}

void Folders::ForgetElsewhere() {
    std::error_code ignored;
    if (const auto folder = LeftElsewhere(); !folder.empty()) std::filesystem::remove_all(folder, ignored);
}

// The system lets go of it however the process ends. Where there are no locks, one may still play.
bool Folders::Lock() {
    const int descriptor = open(Writable().c_str(), O_RDONLY | O_CLOEXEC);
    const bool isOurs = descriptor < 0 || flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    if (isOurs) base::ClearUnfinishedWrites(Writable());
    return isOurs;
}

}  // namespace engine
