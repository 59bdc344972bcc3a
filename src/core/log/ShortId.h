#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace Zelk {

// A user id or a token as a log may show it: enough to tell two apart, too little to open an account.
inline std::string ShortId(std::string_view id) {
    return id.empty() ? "" : std::string(id.substr(0, std::min<size_t>(6, id.size() / 2))) + "...";
}

}  // namespace Zelk
