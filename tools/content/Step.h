#pragma once

#include "content/Output.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace content {

// Where a run reads and writes.
struct Folders {
    std::filesystem::path content = "content";
    std::filesystem::path data = "build/data";
    std::filesystem::path packages = "node_modules";
};

// One thing to make. All that it reads is declared, so that it is made again when that changed, and only then.
struct Task {
    std::string name;                          // unique
    std::vector<std::filesystem::path> reads;  // files that people edit or packages bring
    std::vector<std::string> parts;            // what other tasks keep for this one
    std::vector<std::string> keeps;            // what this one keeps for others
    std::string settings;                      // whatever else the result depends on
    std::function<void(Output&)> run;
    bool isLong = false;  // takes seconds, so it starts before the others
};

// A kind of content. Each has a folder beside this file, and registers itself with `static const Register<ArtStep>
// art;`. The name is the folder's: a change of the code there makes that kind's content anew.
class Step {
public:
    virtual ~Step() = default;
    virtual std::string Name() const = 0;

    // Called in every run, so it only lists files and reads small settings. Mistakes are thrown.
    virtual std::vector<Task> Plan(const Folders& folders) const = 0;

    // Makes something with the missing thing's name on it. The game shows that until the real one is there.
    virtual std::vector<Task> PlanPlaceholders(const std::vector<Use>& /*missing*/) const { return {}; }
};

std::vector<std::unique_ptr<Step>>& Steps();

template <class T>
struct Register {
    Register() { Steps().push_back(std::make_unique<T>()); }
};

// The files below a folder with this extension, sorted. None if there is no such folder.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, const std::string& extension);

}  // namespace content
