#pragma once

#include "config/IConfig.h"

namespace Zelk {

// The groups of countries in CountriesTiersConfig, by which conditions tell markets apart.
class CountryTiers {
public:
    void Read(const IConfig& config);
    // The TierTag for a code in lower case; empty without the table.
    std::string TierOf(std::string_view countryCode) const;

private:
    struct Tier {
        std::string uid, tag;
        std::vector<std::string> codes;
    };
    std::vector<Tier> _tiers;  // the first is for all countries that no other one lists
};

}  // namespace Zelk
