#pragma once

#include "core/text/ILocalizationManager.h"

namespace Zelk {

// Amounts of anything that can be given, as rewards and prices show them.
struct RewardsAmountStringFormatDefinitions {
    // A count of minutes as a duration. What is no number stays as it is.
    static std::string PreProcessInfItem(const std::string& minutes, ILocalizationManager& localization);

    // "25", "x3" for a thing where the sign is asked for, "1h 30m" for a time grant, or a name for what comes by mail.
    static std::string LocalizeCurrencyCount(const std::string& uid, const std::string& count,
                                             ILocalizationManager& localization, bool shortVersion,
                                             bool addXSignIfNeeded);
};

}  // namespace Zelk
