/*
 * Runs the whole compilation, from the plans of the steps to the files that the game reads.
 * Compile lets the steps plan jobs, has the workers run them, and compares what was made with what
 * is used to find the missing things, for which the steps plan placeholders. The index of all
 * assets then goes through Bundling and is published. Everything is made in the work folder first,
 * and mistakes found before publishing leave the data folder untouched.
 */
#include "content/Compiler.h"

#include "base/File.h"
#include "base/Json.h"
#include "content/Bundling.h"
#include "content/Files.h"
#include "content/Stamp.h"
#include "content/Versions.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <set>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace content {

namespace {

using Index = std::map<std::string, std::map<std::string, const Asset*>>;  // kind → name

// Two runs at once would mix their files, so the second waits.
class Lock {
public:
    // flock waits until the other run is done. Closing the file frees the lock, which also happens
    // when the process dies. O_CLOEXEC keeps programs started from here from inheriting the file,
    // as they would hold the lock for as long as they run.
    explicit Lock(const std::filesystem::path& file) : _file(open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644)) {
        if (_file >= 0) flock(_file, LOCK_EX);
    }
    ~Lock() {
        if (_file >= 0) close(_file);
    }
    Lock(const Lock&) = delete;

private:
    int _file;
};

std::vector<Job> Plan(const Folders& folders, std::vector<std::string>& mistakes) {
    std::vector<Job> jobs;
    for (const auto& step : Steps()) {
        // A step that cannot plan does not stop the others, so one run can tell the mistakes of
        // several steps.
        try {
            for (Task& task : step->Plan(folders)) jobs.push_back({std::move(task), VersionOf(step->Name())});
        } catch (const std::exception& error) {
            mistakes.push_back(error.what());
        }
    }
    return jobs;
}

// The index points into `workers.made` and owns nothing, so use it before that changes and collect
// again afterwards.
Index Collect(const Workers& workers, std::vector<std::string>& mistakes) {
    Index index;
    for (const auto& [task, made] : workers.made) {
        for (const Asset& asset : made.assets) {
            const Asset*& place = index[asset.kind][asset.name];
            // The lookup creates a null pointer for a new name, so anything else here is an asset
            // of the same kind and name.
            if (place) {
                mistakes.push_back(asset.source + ": the " + asset.kind + " '" + asset.name + "' is also in " +
                                   place->source);
            }
            place = &asset;
        }
    }
    return index;
}

// Each missing thing once, with the first place that names it.
std::vector<Use> FindMissing(const Workers& workers, const Index& index) {
    std::map<std::pair<std::string, std::string>, Use> missing;
    for (const auto& [task, made] : workers.made) {
        for (const Use& use : made.uses) {
            const auto kind = index.find(use.kind);
            if (kind == index.end() || !kind->second.contains(use.name)) missing.try_emplace({use.kind, use.name}, use);
        }
    }
    std::vector<Use> list;
    for (const auto& [name, use] : missing) list.push_back(use);
    return list;
}

base::Json MakeIndex(const Index& index, const std::vector<Use>& missing) {
    base::Json json = {{"version", 1}};
    for (const auto& [kind, assets] : index) {
        base::Json& entries = json[kind];
        for (const auto& [name, asset] : assets) entries[name] = base::Json::parse(asset->entry);
    }
    // Set even if nothing is missing, so that the index has an empty array instead of null.
    json["placeholders"] = base::Json::array();
    for (const Use& use : missing) json["placeholders"].push_back(use.kind + "/" + use.name);
    return json;
}

void WriteIndex(const base::Json& index, const std::filesystem::path& file) {
    const std::string text = index.dump() + "\n";
    // An index with the same text is left alone, and Publish then finds it already linked.
    if (base::ReadFile(file) != text) base::WriteFile(file, text);
}

// Hard links, so a file that the running game has open stays as it is, and nothing is copied.
void Publish(const std::set<std::string>& files, const std::set<std::string>& before, const std::filesystem::path& work,
             const std::filesystem::path& data) {
    for (const std::string& file : files) {
        std::error_code missing;
        // True if both names lead to the same file already, so there is nothing to do. The error
        // code takes the case of a file that is not published yet. The check also matters for the
        // rename below, which does nothing between two links to one file and would leave the
        // ".new" behind.
        if (std::filesystem::equivalent(work / file, data / file, missing)) continue;
        const auto fresh = data / (file + ".new");
        std::filesystem::create_directories(fresh.parent_path());
        // A link cannot be made over an existing name, so a leftover of a broken-off run has to
        // go. The rename then replaces the old file in one step. Hard links need both folders on
        // the same file system.
        std::filesystem::remove(fresh);
        std::filesystem::create_hard_link(work / file, fresh);
        std::filesystem::rename(fresh, data / file);
    }
    // Removes only what earlier runs published. Other files in the data folder stay.
    for (const std::string& file : before) {
        if (!files.contains(file)) std::filesystem::remove(data / file);
    }
}

}  // namespace

Report Compile(const Folders& folders, decltype(Workers::progress) progress) {
    const std::filesystem::path work = folders.data.string() + ".work";
    std::filesystem::create_directories(work);
    // Taken before the stamp is looked at, so a run that waited can see what the first one saved.
    const Lock lock(work / "lock");
    const Stamp stamp(folders, work / "stamp");
    if (stamp.IsCurrent()) return {};
    Memory memory(work / "memory.json");
    Workers workers(memory, work);
    workers.progress = std::move(progress);
    Report report;

    std::vector<Job> jobs = Plan(folders, report.mistakes);
    std::optional<Bundling> bundling;
    try {
        bundling.emplace(folders.content / "bundles", work / "data", memory);
    } catch (const base::BadData& mistake) {
        // `bundling` stays empty then. The mistake in the report keeps the code below from
        // reaching it.
        report.mistakes.push_back(mistake.what());
    }
    workers.Run(jobs);
    const std::vector<Use> missing = FindMissing(workers, Collect(workers, report.mistakes));
    std::vector<Job> placeholders;
    for (const auto& step : Steps()) {
        for (Task& task : step->PlanPlaceholders(missing)) placeholders.push_back({task, VersionOf(step->Name())});
    }
    // After a failure, things may be missing just because their task failed, so no placeholders
    // are made for them.
    if (workers.mistakes.empty() && report.mistakes.empty()) workers.Run(placeholders);

    report.changed = workers.changed;
    report.all = jobs.size() + placeholders.size();
    report.mistakes.insert(report.mistakes.end(), workers.mistakes.begin(), workers.mistakes.end());
    // Many things may fail for the same reason, such as one broken instrument.
    std::set<std::string> told;
    std::erase_if(report.mistakes, [&](const std::string& mistake) { return !told.insert(mistake).second; });
    if (report.mistakes.empty()) {
        for (const Use& use : missing)
            report.placeholders.push_back(use.kind + " " + use.name + "  (" + use.where + ")");
        std::set<std::string> files = {"assets.json"}, tasks;
        for (const auto& [task, made] : workers.made) {
            tasks.insert(task);
            files.insert(made.files.begin(), made.files.end());
        }
        // Collected anew, because the placeholders have added their assets since.
        base::Json index = MakeIndex(Collect(workers, report.mistakes), missing);
        report.mistakes = bundling->Run(index, files);
        if (report.mistakes.empty()) {
            WriteIndex(index, work / "data" / "assets.json");
            // Publish needs the old list to know what to remove, so the new one is set only
            // afterwards.
            Publish(files, memory.Published(), work / "data", folders.data);
            memory.SetPublished(files);
        }
        // Not reached after earlier mistakes: the placeholders were not run then, and what is
        // known of them would be lost.
        memory.ForgetAllBut(tasks);
    }
    // Saved even after mistakes, so finished work is kept. The stamp is saved only without any, so
    // the next run tries again and tells them again.
    memory.Save();
    if (report.mistakes.empty()) stamp.Save();
    return report;
}

}  // namespace content
