#pragma once

#include "content/Memory.h"
#include "content/Step.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace content {

// The tasks of one run, with the version of the code that does them.
struct Job {
    Task task;
    std::string version;
};

// Does the jobs on all cores, each after those whose parts it needs. What nothing changed for is not done again.
class Workers {
public:
    Workers(Memory& memory, std::filesystem::path work) : _memory(memory), _work(std::move(work)) {}

    // Called now and then from the thread that called Run.
    std::function<void(size_t done, size_t all, const std::string& name)> progress;

    void Run(const std::vector<Job>& jobs);

    std::map<std::string, Made> made;  // by the task's name
    std::vector<std::string> mistakes;
    size_t changed = 0;

private:
    struct Plan;
    void Work(Plan& plan);
    void Do(Plan& plan, size_t job);
    std::string KeyOf(Plan& plan, const Job& job);
    bool IsWhole(const Made& made) const;

    Memory& _memory;
    std::filesystem::path _work;
    std::map<std::string, std::string> _parts;  // name → hash
};

}  // namespace content
