#pragma once

#include "core/analytics/metrics/MetricsManagerHelper.h"

#include <array>
#include <set>

namespace Zelk {

// Measures the start, each change of screens, and the loading of the tables. Each of these phases is a span; with
// detailed analytics it carries its steps or tables. Phases that end before the switch is set wait for it.
class LoadingTimeMetricsManager : public base::Service {
public:
    // The initial loading begins.
    explicit LoadingTimeMetricsManager(MetricsManagerHelper& metrics);

    // A later loading begins: without names for a restart.
    void LoadingStarted(const base::Text& screenName = {}, const base::Text& prevScreenName = {},
                        const base::Text& context = {});
    // The time since the last step.
    void ReportInitialLoadingStep(const std::string& command);
    void ReportLoading();
    bool InitialLoadingEnded() const { return _initialLoadingEnded; }

    void ConfigsLoadingStart(bool fromServer);
    void ReportConfigLoad(const std::string& spanName, double seconds, bool fromServer);
    void ReportAllConfigsLoad(bool fromServer) { EndPhase(ConfigsPhase(fromServer)); }

    void LevelLoadingStarted() { _levelLoadStart = _metrics->NowBasedOnPause(); }
    double GetLevelLoadingDuration() const;  // in seconds, to one decimal

private:
    using Phase = std::optional<Span>;

    Phase& ConfigsPhase(bool fromServer) { return fromServer ? _serverConfigs : _vitalConfigs; }
    void StartPhase(Phase& phase, std::string name);
    void AddChild(Phase& phase, const std::string& name, base::Moment start);
    void EndPhase(Phase& phase);
    void SendEnded();

    base::Ref<MetricsManagerHelper> _metrics;
    Phase _loading, _vitalConfigs, _serverConfigs;
    std::vector<Span> _ended;
    std::set<std::string> _alreadyEnteredScreenNames;
    base::Moment _stepStart, _levelLoadStart;
    bool _initialLoadingEnded = false;
};

}  // namespace Zelk
