/*
 * Turns the table of country groups into a list with the fallback in front, which TierOf gives for
 * a code that it finds in no later group.
 */
#include "store/promotions/CountryTiers.h"

#include "config/tables/Events.h"
#include "core/log/BDebug.h"

namespace Zelk {

void CountryTiers::Read(const IConfig& config) {
    _tiers.clear();
    const auto rows = config.Get<CountriesTiersConfig>();
    if (rows.empty()) return BDebug::LogError(LogCat::Config, "Missing CountriesTiersConfig (not pushed to server?).");
    for (const auto& [uid, row] : rows) {
        if (row->Uid.empty()) continue;
        // Starts with one empty code to which signs are added: "us,ca" gives "us" and "ca", and an
        // empty column leaves a single empty code.
        Tier tier{row->Uid, row->TierTag, {""}};
        for (const char sign : row->Countries) {
            if (sign == ',' || sign == ';' || sign == '\n') {
                tier.codes.emplace_back();
            } else {
                tier.codes.back() += sign;
            }
        }
        _tiers.push_back(std::move(tier));
    }

    const auto forAll = std::ranges::find(_tiers, std::vector<std::string>{""}, &Tier::codes);
    if (forAll == _tiers.end()) {
        // With no group for all countries, the one with the greatest uid becomes the fallback.
        std::ranges::stable_sort(_tiers, std::greater(), &Tier::uid);
    } else {
        std::rotate(_tiers.begin(), forAll, forAll + 1);
    }
}

std::string CountryTiers::TierOf(std::string_view countryCode) const {
    for (size_t i = 1; i < _tiers.size(); i++) {
        if (std::ranges::count(_tiers[i].codes, countryCode) > 0) return _tiers[i].tag;
    }
    return _tiers.empty() ? "" : _tiers.front().tag;
}

}  // namespace Zelk
