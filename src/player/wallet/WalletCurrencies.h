/*
 * Sorts ids into groups that other code relies on. Wallets picks the wallet for an id by the lists
 * CurrenciesUids and ResourcesUids, and the priority is a position in the same two lists joined
 * end to end. Adding an id to one of them thus gives it a wallet and a rank at once, while moving
 * it within its list changes the rank alone. The stars are in neither, so they have no wallet and
 * no rank of their own.
 */
#pragma once

#include <algorithm>
#include <array>
#include <climits>
#include <string_view>

namespace Zelk {

// The four currencies of the player's wallet.
struct WalletCurrencies {
    static constexpr const char* RegularCurrency = "regular";
    static constexpr const char* PremiumCurrency = "premium";
    static constexpr const char* LifeCurrency = "life";
    static constexpr const char* VipCurrency = "vip";
    static constexpr std::array<std::string_view, 4> CurrenciesUids{RegularCurrency, PremiumCurrency, LifeCurrency,
                                                                    VipCurrency};

    // Texts with the names of the first two.
    static constexpr const char* RegularCurrencyLocKey = "RESOURCE_REGULAR_NAME";
    static constexpr const char* PremiumCurrencyLocKey = "RESOURCE_PREMIUM_NAME";

    static bool IsCurrency(std::string_view id) {
        return std::find(CurrenciesUids.begin(), CurrenciesUids.end(), id) != CurrenciesUids.end();
    }
};

// What travelling brings, and the stars, which are in no wallet.
struct WalletResources {
    static constexpr const char* ArtCurrency = "art";
    static constexpr const char* AdventureCurrency = "adventure";
    static constexpr const char* CultureCurrency = "culture";
    static constexpr const char* GreenCurrency = "green";
    static constexpr const char* TravelCurrency = "travel";
    static constexpr const char* WorkerCurrency = "worker";
    static constexpr std::array<std::string_view, 6> ResourcesUids{ArtCurrency,   AdventureCurrency, CultureCurrency,
                                                                   GreenCurrency, TravelCurrency,    WorkerCurrency};

    static constexpr const char* ClassicCurrency = "classic";
    static constexpr const char* MediumCurrency = "medium";
    static constexpr const char* HardCurrency = "hard";
    static constexpr const char* PopupCityClassicCurrency = "popup_city_classic";

    static bool IsStarCurrency(std::string_view id) {
        return id == ClassicCurrency || id == MediumCurrency || id == HardCurrency || id == PopupCityClassicCurrency;
    }
};

// In which order prices and rewards show their currencies, lowest first; other ids come last.
struct CurrenciesPriorityProvider {
    // regular gives 0 and vip 3; the resources go on from there, so art gives 4 and worker 9. Ids
    // outside both lists, such as classic, share INT_MAX and have no order among themselves.
    static int GetPriorityOfCurrency(std::string_view id) {
        // For an id that is not in the list, std::find stops at the end and this gives the list's
        // size, 4 or 6, which the checks below take as not found.
        auto position = [&](const auto& ids) { return int(std::find(ids.begin(), ids.end(), id) - ids.begin()); };
        int currencies = int(WalletCurrencies::CurrenciesUids.size());
        if (int place = position(WalletCurrencies::CurrenciesUids); place < currencies) return place;
        int place = position(WalletResources::ResourcesUids);
        return place < int(WalletResources::ResourcesUids.size()) ? currencies + place : INT_MAX;
    }
};

}  // namespace Zelk
