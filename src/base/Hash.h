#pragma once

#include <string>
#include <string_view>

namespace base {

// 128 bits as 32 hexadecimal digits, the same on every machine: tells whether two contents are the same.
std::string Hash(std::string_view bytes);

}  // namespace base
