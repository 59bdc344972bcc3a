#pragma once

#include "config/ConfigTable.h"

namespace Zelk {

// Changes to single rows that come from outside, as JSON under the names of the fields:
//     "BoosterConfig" → {"bomb": {"Thumbnail": "big_bomb"}, "new one": {…}}
class ConfigOverrides {
public:
    // The later one wins where both change the same field.
    enum class Source { LiveOps, Backend };
    static constexpr size_t Sources = 2;
    using Patches = base::OrderedMap<std::string, std::string>;  // by table, with or without its "FB"

    void Set(Source source, Patches patches) { _patches[size_t(source)] = std::move(patches); }

    // The table with these changes: new rows beside all untouched ones. A patch that does not fit is logged; what it
    // changed before that stays.
    std::shared_ptr<const void> Apply(const ConfigTable& table, std::shared_ptr<const void> rows) const;

private:
    Patches _patches[Sources];
};

}  // namespace Zelk
