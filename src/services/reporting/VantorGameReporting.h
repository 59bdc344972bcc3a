#pragma once

#include "base/Event.h"
#include "base/Json.h"
#include "base/OrderedMap.h"

namespace Zelk {

// The publisher's own record of what players do. Every call becomes one report: {"call": its name, its arguments…}.
class VantorGameReporting : public base::Service {
public:
    using Details = base::OrderedMap<std::string, std::string>;

    // `additionalDetails` is an object with any members, or the JSON text of one.
    bool logCustomEvent(const std::string& name, int64_t value, int64_t level, const std::string& details1,
                        const std::string& details2, const std::string& details3, const base::Json& additionalDetails);
    bool logCustomEvent(const std::string& name, const Details& additionalDetails);
    void setCustomData(const base::OrderedMap<int64_t, std::string>& customData);

    void logLevelStart(const std::string& levelId);
    void logLevelFinished(const std::string& levelId);
    void setLastLevelPlayed(const std::string& lastLevel);
    void setPlayerSpend(float playerSpend);
    void logCustomPlacement(const std::string& placementName);
    void setSuppressPlacement(bool suppressPlacements);
    void logRewardedVideoSeenWithProvider(const std::string& provider, const std::string& videoLocation = {});

    base::Event<const base::Json&> Reported;

private:
    void Report(const base::Json& report);
};

}  // namespace Zelk
