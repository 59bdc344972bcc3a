/*
 * Keeps one open span for each phase, collects children in it, and moves it to a list of ended
 * spans when the phase ends. That list is sent at once if the switch for detailed analytics is
 * set, otherwise when it gets set.
 */
#include "core/analytics/metrics/LoadingTimeMetricsManager.h"

#include <cmath>

namespace Zelk {

// _levelLoadStart copies _stepStart, so _stepStart has to stay declared before it.
LoadingTimeMetricsManager::LoadingTimeMetricsManager(MetricsManagerHelper& metrics)
    : _metrics(&metrics), _stepStart(metrics.NowBasedOnPause()), _levelLoadStart(_stepStart) {
    StartPhase(_loading, "initial_loading");
    metrics.OnDetailedAnalyticsInitialization.Add(this, &LoadingTimeMetricsManager::SendEnded);
}

void LoadingTimeMetricsManager::LoadingStarted(const base::Text& screenName, const base::Text& prevScreenName,
                                               const base::Text& context) {
    std::string name = "screen_loading";
    if (screenName && prevScreenName && context) {
        name += fmt::format("/[{}]->[{}]/[{}]", *prevScreenName, *screenName, *context);
    }
    if (screenName && _alreadyEnteredScreenNames.insert(*screenName).second) name += "-firstEnter-";
    // A loading that is still open is replaced here and never sent.
    StartPhase(_loading, std::move(name));
    _stepStart = _loading->start;
}

void LoadingTimeMetricsManager::ReportInitialLoadingStep(const std::string& command) {
    // Each step runs from the end of the one before: the exchange moves _stepStart on even if
    // AddChild then drops the step.
    AddChild(_loading, command, std::exchange(_stepStart, _metrics->NowBasedOnPause()));
}

void LoadingTimeMetricsManager::ReportLoading() {
    _initialLoadingEnded = true;
    EndPhase(_loading);
}

void LoadingTimeMetricsManager::ConfigsLoadingStart(bool fromServer) {
    StartPhase(ConfigsPhase(fromServer), fromServer ? "all_configs_load_from_server" : "all_configs_load_vital");
}

void LoadingTimeMetricsManager::ReportConfigLoad(const std::string& spanName, double seconds, bool fromServer) {
    const std::chrono::milliseconds duration(std::llround(seconds * 1000));
    // Only the duration is known, so the start is counted back from now: 0.25 seconds puts it 250
    // ms ago.
    AddChild(ConfigsPhase(fromServer), spanName, _metrics->NowBasedOnPause() - duration);
}

double LoadingTimeMetricsManager::GetLevelLoadingDuration() const {
    // 1260 ms become 12.6, rounded 13, and so 1.3 seconds.
    return std::round(double((_metrics->NowBasedOnPause() - _levelLoadStart).count()) / 100) / 10;
}

void LoadingTimeMetricsManager::StartPhase(Phase& phase, std::string name) {
    phase = Span{std::move(name), _metrics->NowBasedOnPause(), {}};
}

void LoadingTimeMetricsManager::AddChild(Phase& phase, const std::string& name, base::Moment start) {
    // An undecided switch is not false, so children are kept until the answer comes.
    if (!phase || _metrics->DetailedAnalytics() == false) return;
    phase->children.push_back({name, start, _metrics->NowBasedOnPause()});
}

void LoadingTimeMetricsManager::EndPhase(Phase& phase) {
    if (!phase) return;
    phase->end = _metrics->NowBasedOnPause();
    _ended.push_back(std::move(*phase));
    phase.reset();
    if (_metrics->DetailedAnalytics().has_value()) SendEnded();
}

void LoadingTimeMetricsManager::SendEnded() {
    for (auto& span : std::exchange(_ended, {})) {
        // Children gathered before the answer was no are dropped here; the span itself still goes
        // out.
        if (_metrics->DetailedAnalytics() == false) span.children.clear();
        _metrics->SpanEnded.Guarded(span);
    }
}

}  // namespace Zelk
