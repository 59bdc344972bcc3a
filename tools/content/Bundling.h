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

// Cuts the assets of an index into bundles, as content/bundles.json says and else by their folders. Each entry is told
// its bundle, and the index gets the kind "bundle". A remote one is packed into one file of the work folder, which
// takes the place of its own among the `files` to publish.
class Bundling {
public:
    // Throws a Mistake if the plan makes no sense.
    Bundling(const std::filesystem::path& plan, std::filesystem::path data, Memory& memory);

    void Run(base::Json& index, std::set<std::string>& files);

private:
    struct Bundle {
        std::set<std::string> files, dependencies;
    };

    std::string BundleOf(const base::Json& entry) const;
    bool IsRemote(const std::string& bundle) const;
    base::Json Describe(const std::string& name, const Bundle& bundle);
    std::string Pack(const std::string& name, const base::Json& described) const;

    std::map<std::string, BundlePlan> _plan;
    std::filesystem::path _data;
    Memory& _memory;
};

}  // namespace content
