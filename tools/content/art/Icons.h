#pragma once

#include "content/Step.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace content {

// A picture from an open icon set, as content/art/ATLAS/icons.json asks for it: "fluent-emoji:airplane",
// "flag-icons:de".
struct Icon {
    std::string atlas, sprite;
    std::string set, name;
    std::filesystem::path list;
    int line = 0;

    std::string Part() const { return "icons/" + set + "/" + name + ".svg"; }
};

std::vector<Icon> ReadIcons(const std::filesystem::path& art);

// For each set one task that takes the wanted pictures out of its package.
std::vector<Task> PlanIcons(const std::vector<Icon>& icons, const Folders& folders);

}  // namespace content
