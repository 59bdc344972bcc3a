#pragma once

#include "base/Json.h"

namespace base {

// ParseJson for those who can do without: null for what is no JSON, or beyond its bounds. Nobody is told what was
// wrong, since that could quote a secret.
Json ParseJsonOrNull(std::string_view text);

}  // namespace base
