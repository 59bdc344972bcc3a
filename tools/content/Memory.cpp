/*
 * Carries knowledge from one run to the next in a single JSON file. The constructor loads it, the
 * other methods read and change it under one mutex, and Save writes it back if something changed.
 * A task's result is handed out again only under the key it was remembered with, and a file's hash
 * only while its date and size are the same.
 */
#include "content/Memory.h"

#include "base/File.h"
#include "base/Json.h"
#include "content/Files.h"

#include <nlohmann/json.hpp>

#include <chrono>

namespace content {

DESCRIBE(KnownFile, FIELD(date), FIELD(size), FIELD(hash));
DESCRIBE(KnownTask, FIELD(key), FIELD(made));
DESCRIBE(Known, FIELD(files), FIELD(tasks), FIELD(published));

Memory::Memory(std::filesystem::path file) : _path(std::move(file)) {
    if (!std::filesystem::exists(_path)) return;
    try {
        Known known;
        // Read into a local first, so a file that breaks off halfway leaves `_known` empty and
        // `_date` at its minimum.
        base::FromJson(base::ReadJson(_path), known);
        _known = std::move(known);
        _date = std::filesystem::last_write_time(_path);
    } catch (const std::exception&) {
        // Everything is made again.
    }
}

void Memory::Save() {
    std::lock_guard lock(_mutex);
    if (_changed) base::WriteFile(_path, base::ToJson(base::TypeOf<Known>(), &_known).dump());
    _changed = false;
}

std::string Memory::HashOf(const std::filesystem::path& file) {
    std::error_code none;
    KnownFile now;
    const auto date = std::filesystem::last_write_time(file, none);
    if (none) return "";
    now.date = date.time_since_epoch().count();
    now.size = std::filesystem::file_size(file, none);
    {
        // Held only for the lookup. Reading and hashing go on without it, so other threads need
        // not wait. Two of them may hash the same file at once, and the later one stores its
        // result over the other.
        std::lock_guard lock(_mutex);
        const auto known = _known.files.find(file.string());
        if (known != _known.files.end() && known->second.date == now.date && known->second.size == now.size) {
            return known->second.hash;
        }
    }
    now.hash = Hash(ReadFile(file));
    // A file written this very moment may be written again without a new date: look again next time.
    if (std::filesystem::file_time_type::clock::now() - date < std::chrono::seconds(1)) now.date = 0;
    std::lock_guard lock(_mutex);
    _known.files[file.string()] = now;
    _changed = true;
    return now.hash;
}

std::optional<Made> Memory::Recall(const std::string& task, const std::string& key) {
    std::lock_guard lock(_mutex);
    const auto known = _known.tasks.find(task);
    if (known == _known.tasks.end() || known->second.key != key) return std::nullopt;
    // A copy, because another thread may replace the entry once the lock is gone.
    return known->second.made;
}

void Memory::Remember(const std::string& task, const std::string& key, const Made& made) {
    std::lock_guard lock(_mutex);
    _known.tasks[task] = {key, made};
    _changed = true;
}

void Memory::Forget(const std::string& task) {
    std::lock_guard lock(_mutex);
    // With |= a call that removes nothing keeps the mark of an earlier change.
    _changed |= _known.tasks.erase(task) > 0;
}

void Memory::ForgetAllBut(const std::set<std::string>& tasks) {
    std::lock_guard lock(_mutex);
    _changed |= std::erase_if(_known.tasks, [&](const auto& known) { return !tasks.contains(known.first); }) > 0;
    // Hashes of files that are gone are dropped, or the list would keep growing.
    _changed |=
        std::erase_if(_known.files, [](const auto& known) { return !std::filesystem::exists(known.first); }) > 0;
}

std::set<std::string> Memory::Published() {
    std::lock_guard lock(_mutex);
    return _known.published;
}

void Memory::SetPublished(std::set<std::string> files) {
    std::lock_guard lock(_mutex);
    // Compared before the move, which empties `files`.
    _changed |= files != _known.published;
    _known.published = std::move(files);
}

}  // namespace content
