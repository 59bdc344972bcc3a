#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Zelk {

std::string ToBase64(std::string_view bytes);
// The text may be broken into lines. Nothing for what is no such text.
std::optional<std::string> FromBase64(std::string_view lines);

}  // namespace Zelk
