#pragma once

#include <string>

namespace base {

// The functions that led here, the innermost first, one a line. A log listener runs within the call that logs, so it
// gets the stack of a line by asking for its own.
std::string StackText();

}  // namespace base
