/*
 * Turns an item's uid and its count, given as text, into the text a player sees. The count is
 * shaped first, as a duration for infinite items or as a formatted number for others, and then
 * stands alone, fills a slot in a special text or gives way to a name. No state is kept between
 * calls.
 */
#include "player/RewardsAmountStringFormatDefinitions.h"

#include "base/Numbers.h"
#include "core/text/TextUtility.h"
#include "player/InventoryIds.h"
#include "player/wallet/WalletCurrencies.h"

#include <charconv>

namespace Zelk {

namespace {

// Returns a text id, or null for items that show just their amount.
const char* SpecialText(std::string_view uid, bool shortVersion) {
    if (uid == InventoryItems::InfLife) {
        return shortVersion ? "REWARD_AMOUNT_FORMAT_INF_LIVES_SHORT" : "REWARD_AMOUNT_FORMAT_INF_LIVES";
    }
    if (uid == InventoryItems::Shirt) return "TSHIRT_NAME";
    if (uid == InventoryItems::Mug) return "MUG_NAME";
    if (uid == InventoryItems::Portrait) return "PORTRAIT_NAME";
    if (uid == InventoryItems::Hat) return "HAT_NAME";
    return nullptr;
}

}  // namespace

std::string RewardsAmountStringFormatDefinitions::PreProcessInfItem(const std::string& minutes,
                                                                    ILocalizationManager& localization) {
    int count = 0;
    const char* end = minutes.data() + minutes.size();
    auto [rest, error] = std::from_chars(minutes.data(), end, count);
    // The whole text must be a number that fits an int: "90m", "" and " 90" come back unchanged.
    if (error != std::errc() || rest != end) return minutes;
    // 45 stays in minutes, as do 0 and negative counts; 120 becomes 2 hours, and 90 becomes 1 hour
    // and 30 minutes.
    if (count <= 59) return localization.getLocalizedTextWithArgs("INF_LIVES_TIME_M", {int64_t(count)});
    if (count % 60 == 0) return localization.getLocalizedTextWithArgs("INF_LIVES_TIME_H", {int64_t(count / 60)});
    return localization.getLocalizedTextWithArgs("INF_LIVES_TIME_HM", {int64_t(count / 60), int64_t(count % 60)});
}

std::string RewardsAmountStringFormatDefinitions::LocalizeCurrencyCount(const std::string& uid,
                                                                        const std::string& count,
                                                                        ILocalizationManager& localization,
                                                                        bool shortVersion, bool addXSignIfNeeded) {
    bool isInfinite = InventoryItems::IsInfinite(uid);
    const auto number = base::ToNumber(count);
    // Infinite items are tested first, since their count is also a number but means minutes.
    std::string amount = isInfinite ? PreProcessInfItem(count, localization)
                         : number   ? ToCurrency(int64_t(*number))
                                    : count;
    const char* textId = SpecialText(uid, shortVersion);
    if (!textId) {
        return (addXSignIfNeeded && !isInfinite && !WalletCurrencies::IsCurrency(uid) ? "x" : "") + amount;
    }
    std::string text = localization.getLocalizedText(textId);
    // A text without the slot is a complete name, so the amount is left out.
    if (text.find("{0}") != std::string::npos) return base::Format(text, amount);
    // Getting the id itself back is taken as a missing translation, and the amount is shown
    // instead of a raw id.
    return text != textId ? text : amount;
}

}  // namespace Zelk
