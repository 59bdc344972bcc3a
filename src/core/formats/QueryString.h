#pragma once

#include "base/OrderedMap.h"

#include <string>

namespace Zelk {

// What stands behind the "?" of a link. Values may hold anything, also what a player has typed.
using QueryArguments = base::OrderedMap<std::string, std::string>;

// "%41" becomes "A"; a plus sign stays.
std::string Unescape(std::string_view text);

std::string ToQueryString(const QueryArguments& arguments);
// With or without its "?". Of a repeated name the first one counts.
QueryArguments FromQueryString(std::string_view query);
// Those of a whole address, which may end in a fragment.
QueryArguments QueryOfLink(std::string_view link);

}  // namespace Zelk
