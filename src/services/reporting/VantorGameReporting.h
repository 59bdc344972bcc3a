#pragma once

#include "base/OrderedMap.h"
#include "core/context/IContext.h"
#include "services/analytics/SinkFile.h"

#include <optional>

namespace Zelk {

// The publisher's own record of what players do. Every call becomes one report in analytics/publisher.jsonl:
// {"call": its name, its arguments…}.
class VantorGameReporting : public base::Service, public IContextInitializable {
public:
    struct CustomEvent {
        std::string name;
        int64_t value = 0, level = 0;
        base::Text details1, details2, details3;
    };

    void InitializeByContext(IContext& context) override;

    // False for an event without a name. `additionalDetails` is called on another thread.
    bool logCustomEventSerialized(CustomEvent event, std::function<AnalyticsParameters()> additionalDetails);
    bool logCustomEvent(const std::string& name, AnalyticsParameters additionalDetails);
    void setCustomData(const base::OrderedMap<int64_t, std::string>& customData);

    void logLevelStart(const std::string& levelId) { Report("logLevelStart", {{"levelID", levelId}}); }
    void logLevelFinished(const std::string& levelId) { Report("logLevelFinished", {{"levelID", levelId}}); }
    void setLastLevelPlayed(const std::string& lastLevel) { Report("setLastLevelPlayed", {{"lastLevel", lastLevel}}); }
    void setPlayerSpend(float playerSpend) { Report("setPlayerSpend", {{"playerSpend", playerSpend}}); }
    void logCustomPlacement(const std::string& name) { Report("logCustomPlacement", {{"placementName", name}}); }
    void setSuppressPlacement(bool suppress) { Report("setSuppressPlacement", {{"suppressPlacements", suppress}}); }
    void logRewardedVideoSeenWithProvider(const std::string& provider, const std::string& videoLocation = {});

private:
    void Report(const char* call, const AnalyticsParameters& arguments);

    std::optional<SinkFile> _file;
};

}  // namespace Zelk
