/*
 * Holds the list of steps that Register fills, and finds content files in a fixed order.
 */
#include "content/Step.h"

#include <algorithm>

namespace content {

std::vector<std::unique_ptr<Step>>& Steps() {
    // Built on first use, so Register objects in different source files may add to it in whatever
    // order they are initialized.
    static std::vector<std::unique_ptr<Step>> steps;
    return steps;
}

std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, const std::string& extension) {
    std::vector<std::filesystem::path> files;
    std::error_code none;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, none)) {
        if (entry.path().extension() == extension && entry.is_regular_file()) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}

}  // namespace content
