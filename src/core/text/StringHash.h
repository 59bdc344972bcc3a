#pragma once
#include <cstdint>
#include <string_view>

namespace Zelk {

// File names and saves hold these numbers, so the way to them must never change.
int32_t StringHash(std::string_view text);

}  // namespace Zelk
