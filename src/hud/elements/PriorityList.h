#pragma once

#include <algorithm>
#include <cctype>
#include <string>
#include <vector>

// How a row of HudConfig is read, for the game and for the check of the tables.
namespace Zelk {

inline bool NamesSide(std::string_view side, std::string_view lowerCaseName) {
    return std::ranges::equal(side, lowerCaseName, {}, [](unsigned char letter) { return char(std::tolower(letter)); });
}

// An empty entry keeps its place.
inline std::vector<std::string> SplitPriorityList(std::string_view list) {
    std::vector<std::string> uids;
    for (size_t start = 0; start < list.size();) {
        const size_t end = std::min(list.find(',', start), list.size());
        std::string& uid = uids.emplace_back(list.substr(start, end - start));
        uid.erase(0, uid.find_first_not_of(" \t"));
        uid.erase(uid.find_last_not_of(" \t") + 1);
        start = end + 1;
    }
    return uids;
}

}  // namespace Zelk
