#pragma once

#include <string>

namespace Zelk {

// A random one: 36 characters in lower case, with hyphens.
std::string NewGuid();

}  // namespace Zelk
