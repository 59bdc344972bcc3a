#pragma once

#include <string>

namespace Zelk {

// Tables write a new line as a backslash and an n.
inline std::string BreakLines(std::string text) {
    for (size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "\n");
    return text;
}

}  // namespace Zelk
