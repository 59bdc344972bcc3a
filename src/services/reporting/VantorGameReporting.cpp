#include "services/reporting/VantorGameReporting.h"

#include "core/context/Services.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(VantorGameReporting);

void VantorGameReporting::Report(const base::Json& report) { Reported.Guarded(report); }

bool VantorGameReporting::logCustomEvent(const std::string& name, int64_t value, int64_t level,
                                         const std::string& details1, const std::string& details2,
                                         const std::string& details3, const base::Json& additionalDetails) {
    if (name.empty()) return false;
    Report({{"call", "logCustomEvent"},
            {"name", name},
            {"value", value},
            {"level", level},
            {"details1", details1},
            {"details2", details2},
            {"details3", details3},
            {"additionalDetails", additionalDetails}});
    return true;
}

bool VantorGameReporting::logCustomEvent(const std::string& name, const Details& additionalDetails) {
    auto details = base::Json::object();
    for (const auto& [key, value] : additionalDetails) details[key] = value;
    return logCustomEvent(name, 0, 0, "", "", "", details);
}

void VantorGameReporting::setCustomData(const base::OrderedMap<int64_t, std::string>& customData) {
    auto slots = base::Json::object();
    for (const auto& [slot, value] : customData) slots[std::to_string(slot)] = value;
    Report({{"call", "setCustomData"}, {"customData", slots}});
}

void VantorGameReporting::logLevelStart(const std::string& levelId) {
    Report({{"call", "logLevelStart"}, {"levelID", levelId}});
}

void VantorGameReporting::logLevelFinished(const std::string& levelId) {
    Report({{"call", "logLevelFinished"}, {"levelID", levelId}});
}

void VantorGameReporting::setLastLevelPlayed(const std::string& lastLevel) {
    Report({{"call", "setLastLevelPlayed"}, {"lastLevel", lastLevel}});
}

void VantorGameReporting::setPlayerSpend(float playerSpend) {
    Report({{"call", "setPlayerSpend"}, {"playerSpend", playerSpend}});
}

void VantorGameReporting::logCustomPlacement(const std::string& placementName) {
    Report({{"call", "logCustomPlacement"}, {"placementName", placementName}});
}

void VantorGameReporting::setSuppressPlacement(bool suppressPlacements) {
    Report({{"call", "setSuppressPlacement"}, {"suppressPlacements", suppressPlacements}});
}

void VantorGameReporting::logRewardedVideoSeenWithProvider(const std::string& provider,
                                                           const std::string& videoLocation) {
    Report({{"call", "logRewardedVideoSeenWithProvider"}, {"provider", provider}, {"videoLocation", videoLocation}});
}

}  // namespace Zelk
