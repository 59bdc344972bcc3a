#pragma once

#include "content/Step.h"
#include "content/Workers.h"

#include <string>
#include <vector>

namespace content {

struct Report {
    size_t changed = 0, all = 0;            // tasks
    std::vector<std::string> mistakes;      // if there are any, the game's data stayed as they were
    std::vector<std::string> placeholders;  // what the content names and nobody has made yet
};

// Turns the content folder into the game's data folder. Work in progress is kept beside that, in "<data>.work".
Report Compile(const Folders& folders, decltype(Workers::progress) progress = {});

}  // namespace content
