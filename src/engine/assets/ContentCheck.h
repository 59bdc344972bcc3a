#pragma once

#include <string>
#include <vector>

namespace engine {

// What only the game itself can tell about its content, since only it knows all components and their fields: the
// content compiler's second half. Each line names file and line as the content folder has them.
struct ContentCheck {
    std::vector<std::string> mistakes;      // unknown components, fields, paths and methods; motions that make no sense
    std::vector<std::string> placeholders;  // assets of any kind that a field names, and that nobody has made yet

    // Reads every view and motion of the content that Assets has just opened.
    static ContentCheck Run();
};

}  // namespace engine
