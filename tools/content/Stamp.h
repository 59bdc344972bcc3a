#pragma once

#include "content/Step.h"

#include <filesystem>
#include <string>

namespace content {

// Tells at a glance whether there is anything to do since the last good run: a hash of the dates and sizes of all files
// that a run reads and writes.
class Stamp {
public:
    Stamp(const Folders& folders, std::filesystem::path file);

    bool IsCurrent() const;
    // After a good run. What was read is remembered as it was before that run, so a change during it is seen next time.
    void Save() const;

private:
    std::string Now() const;

    const Folders& _folders;
    std::filesystem::path _file;
    std::string _read;
    bool _isFresh = false;
};

}  // namespace content
