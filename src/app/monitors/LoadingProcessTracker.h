#pragma once

#include "config/IConfig.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/metrics/LoadingTimeMetricsManager.h"
#include "core/context/IContext.h"
#include "core/device/Preferences.h"
#include "core/log/ILoadingProcessTracker.h"
#include "services/analytics/PerformanceMetricsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

class ConfigsLoader;

// Tells analytics how long each step of the start and of each change of screens takes, for one player in ten. The table
// says for whom, from the next start on. The spans of loading times are fed from here too, for every player.
class LoadingProcessTracker : public base::Service, public ILoadingProcessTracker, public IContextInitializable {
public:
    explicit LoadingProcessTracker(std::shared_ptr<Preferences> preferences);

    // The screens join once they are there.
    void InitializeByContext(IContext& context) override;
    void Follow(IScreensManager& screens);
    // Now, and whenever the table changes.
    void UpdateSettings(IConfig& config);

    void LogStep(const std::string& commandName) override { LogStep(commandName, ""); }
    bool IsUserEnabled() const;

private:
    void OnConfigUpdated(const ConfigUpdate& update);
    void LogStep(const std::string& commandName, const std::string& source);  // who has asked for the screen
    void LogShowScreen(ScreenType, ScreensController*);
    void EndStep(ScreenType, ScreensController*);
    void FollowTables(ConfigsLoader& loader);
    std::string ScreenName() const;
    std::string PreviousScreenName() const;
    bool IsInitialLoadingScreenChange() const;
    void Send(const char* event, AnalyticsParameters parameters) const;

    std::shared_ptr<Preferences> _preferences;
    base::Ref<IContext> _context;
    base::Ref<LoadingTimeMetricsManager> _loadingTimes;
    base::Ref<IScreensManager> _screens;
    base::Ref<IConfig> _config;
    base::Ref<PerformanceMetricsManager> _performance;
    bool _isEnabled, _isFpsEnabled;
    int64_t _usersModLimit, _usersModThreshold;
    int _iterationId = 0, _step = 0;
    double _last;  // when the last step began
};

}  // namespace Zelk
