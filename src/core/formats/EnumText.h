#pragma once

#include "base/Enum.h"
#include "base/Log.h"
#include "base/OrderedMap.h"

#include <algorithm>
#include <cctype>

namespace Zelk {

// For names from tables, where an unknown one means the value 0. (base::Parse tells that it is unknown.)
template <base::NamedEnum E>
E TryParseToEnum(std::string_view name, bool ignoreCase = false) {
    if (name.empty()) base::LogError("Trying to parse null string to Enum");
    if (auto exact = base::Parse<E>(name)) return *exact;
    if (!ignoreCase) return E{};
    auto lower = [](unsigned char letter) { return std::tolower(letter); };
    for (const auto& item : EnumerationOf(E{}).Items()) {
        if (std::ranges::equal(item.name, name, {}, lower, lower)) return E(item.value);
    }
    return E{};
}

// Of several names for one value, the first counts.
template <base::NamedEnum E, class Value>
base::OrderedMap<E, Value> ParseEnumDictionary(const base::OrderedMap<std::string, Value>& source) {
    base::OrderedMap<E, Value> parsed;
    for (const auto& [name, value] : source) parsed.try_emplace(TryParseToEnum<E>(name), value);
    return parsed;
}

}  // namespace Zelk
