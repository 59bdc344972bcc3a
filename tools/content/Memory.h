#pragma once

#include "content/Output.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>

namespace content {

struct KnownFile {
    DESCRIBED;
    int64_t date = 0;
    uint64_t size = 0;
    std::string hash;
};

struct KnownTask {
    DESCRIBED;
    std::string key;
    Made made;
};

struct Known {
    DESCRIBED;
    std::map<std::string, KnownFile> files;
    std::map<std::string, KnownTask> tasks;
    std::set<std::string> published;
};

// What earlier runs found out: the hashes of files, and what each task made from which inputs.
// Tasks on several threads share it.
class Memory {
public:
    // A file that is missing or broken means that nothing is known.
    explicit Memory(std::filesystem::path file);
    void Save();
    // When it was last saved before this run.
    std::filesystem::file_time_type Date() const { return _date; }

    // Reads the file only when its date or size changed. No file has the hash "".
    std::string HashOf(const std::filesystem::path& file);

    std::optional<Made> Recall(const std::string& task, const std::string& key);
    void Remember(const std::string& task, const std::string& key, const Made& made);
    void Forget(const std::string& task);
    void ForgetAllBut(const std::set<std::string>& tasks);

    // The files of the data folder that earlier runs put there.
    std::set<std::string> Published();
    void SetPublished(std::set<std::string> files);

private:
    std::filesystem::path _path;
    std::filesystem::file_time_type _date = std::filesystem::file_time_type::min();
    std::mutex _mutex;
    Known _known;
    bool _changed = false;
};

}  // namespace content
