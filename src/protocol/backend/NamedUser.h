#pragma once

#include <string_view>

namespace Zelk {

// Whoever signs in with a name and a password has a user id in two parts: what anybody can make of the name, and behind
// a dot what takes the password too. The ids of guests have no dot. This is the first part, and empty for a guest.
inline std::string_view NameInUserId(std::string_view userId) {
    const size_t dot = userId.find('.');
    return dot == std::string_view::npos ? "" : userId.substr(0, dot);
}

}  // namespace Zelk
