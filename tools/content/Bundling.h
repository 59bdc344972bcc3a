#pragma once

#include "base/Json.h"
#include "content/Memory.h"

#include <nlohmann/json.hpp>

#include <set>

namespace content {

struct BundlePlan {
    DESCRIBED;
    std::vector<std::string> holds;  // folders and files of the content: "art/paris", "music/Paris"
    bool remote = false;
};

// Cuts the assets of an index into bundles, as the files in content/bundles say and else by their folders. Each entry
// is told its bundle, and the index gets the kind "bundle". What a server keeps of a remote one goes below "remote" in
// the work folder, and takes the place of its own among the `files` to publish.
class Bundling {
public:
    // Throws a Mistake if a plan makes no sense.
    Bundling(const std::filesystem::path& plans, std::filesystem::path data, Memory& memory);

    // Returns the mistakes.
    std::vector<std::string> Run(base::Json& index, std::set<std::string>& files);

private:
    struct Bundle {
        std::set<std::string> files, dependencies;
        base::Json entries = base::Json::object();  // by kind and name
    };

    void ReadPlan(const std::filesystem::path& file);
    std::string BundleOf(const base::Json& entry) const;
    bool IsRemote(const std::string& bundle) const;
    base::Json ListFiles(const Bundle& bundle);
    void Pack(const std::string& folder, const std::string& list, const Bundle& bundle,
              std::set<std::string>& files) const;
    void WriteTables(const base::Json& index, std::set<std::string>& files) const;

    std::map<std::string, BundlePlan> _plan;
    std::map<std::string, std::filesystem::path> _plannedIn;
    std::filesystem::path _data;
    Memory& _memory;
};

}  // namespace content
