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

    // False if that is what the source said before.
    bool Set(Source source, Patches patches);

    // The table with these changes: new rows beside all untouched ones. A patch that does not fit is logged; the rows
    // that it changed before that stay.
    std::shared_ptr<const void> Apply(const ConfigTable& table, std::shared_ptr<const void> rows) const;

    // For those who write a patch themselves: BadData if the game could not read it, or would pass over a part of it.
    static void Check(const ConfigTable& table, std::string_view patch);

    // All patches of a source as one JSON object. Throws BadData for a text that is none.
    static Patches FromText(std::string_view text);
    static std::string ToText(const Patches& patches);

private:
    Patches _patches[Sources];
};

}  // namespace Zelk
