#pragma once

#include "core/device/BuildFlags.h"

namespace Zelk {

// All that the program does, from its words to its exit code.
int RunProgram(BuildFlags flags, int count, char** words);

}  // namespace Zelk
