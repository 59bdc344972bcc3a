/*
 * Times the steps of loading and of screen changes and sends them to analytics for a chosen part
 * of the players. InitializeByContext must run before any step is logged, while the screens and
 * the tables join later through Follow and UpdateSettings. A screen change opens a new iteration,
 * LogStep counts and times the steps in it, and Send adds the common fields. The settings pass
 * through the preferences: the constructor reads them, and UpdateSettings only writes them.
 */
#include "app/monitors/LoadingProcessTracker.h"

#include "base/Clock.h"
#include "config/ConfigsLoader.h"
#include "config/tables/System.h"
#include "services/platform/VantorManager.h"

namespace Zelk {

namespace {

constexpr const char *trackerEnabledKey = "PT/Enabled", *fpsTrackerEnabledKey = "PT/FpsEnabled",
                     *trackerUsersModLimitKey = "PT/UsersModLimit",
                     *trackerUsersModThresholdKey = "PT/UsersModThreshold",
                     *fpsHitchThresholdKey = "PT/FpsHitchThreshol";  // devices have it so

// Zero and negative numbers give way to the default. IsUserEnabled divides by the limit, so a
// stored 0 must not get through.
int64_t AtLeastOne(int64_t stored, int64_t otherwise) { return stored < 1 ? otherwise : stored; }

}  // namespace

// A switch that was never stored counts as on, and the usual limit of 100 and threshold of 10
// choose one player in ten. The stopwatch is read here, so the first step is measured from the
// making of the tracker.
LoadingProcessTracker::LoadingProcessTracker(std::shared_ptr<Preferences> preferences)
    : _preferences(std::move(preferences)),
      _isEnabled(_preferences->GetInt(trackerEnabledKey, 1) == 1),
      _isFpsEnabled(_preferences->GetInt(fpsTrackerEnabledKey, 1) == 1),
      _usersModLimit(AtLeastOne(_preferences->GetInt(trackerUsersModLimitKey), 100)),
      _usersModThreshold(AtLeastOne(_preferences->GetInt(trackerUsersModThresholdKey), 10)),
      _last(base::Clock::Stopwatch()) {}

void LoadingProcessTracker::InitializeByContext(IContext& context) {
    _context = &context;
    _loadingTimes = context.Resolve<LoadingTimeMetricsManager>();
    _performance = context.Resolve<PerformanceMetricsManager>();
    context.Resolve<FPSTracker>()->Setup(_isFpsEnabled,
                                         int(AtLeastOne(_preferences->GetInt(fpsHitchThresholdKey), 15)));
    FollowTables(*context.Resolve<ConfigsLoader>());
}

// Start and end go straight to the metrics, so the tracker keeps no state for them; a report is
// first taken apart into its values.
void LoadingProcessTracker::FollowTables(ConfigsLoader& loader) {
    loader.OnLoadingStarted.Add(_loadingTimes.Get(), &LoadingTimeMetricsManager::ConfigsLoadingStart);
    loader.OnLoadingEnded.Add(_loadingTimes.Get(), &LoadingTimeMetricsManager::ReportAllConfigsLoad);
    loader.OnReport.Add(this, [this](const ConfigLoadReport& report) {
        _loadingTimes->ReportConfigLoad(report.Name(), report.seconds, report.fromServer);
    });
}

void LoadingProcessTracker::Follow(IScreensManager& screens) {
    _screens = &screens;
    screens.OnScreenChangingStarted.Add(this, &LoadingProcessTracker::LogShowScreen);
    screens.OnScreenChanged.Add(this, &LoadingProcessTracker::EndStep);
}

// The frame rate is that of the screen that is left, and so are the numbers that go with it.
void LoadingProcessTracker::LogShowScreen(ScreenType, ScreensController*) {
    const std::string source = _screens->GetTransitionSource();
    if (_isFpsEnabled) Send("fps_metric", {{"context", source}});
    // The "ShowScreen" below goes out as step 0 of the new iteration, and the next LogStep as step
    // 1.
    _iterationId++;
    _step = 0;
    // The start of the game is reported step by step in LogStep instead, so it opens no span of
    // its own here.
    if (!IsInitialLoadingScreenChange()) _loadingTimes->LoadingStarted(ScreenName(), PreviousScreenName(), source);
    if (HasAny(ScreenType::Levels, _screens->TargetScreen())) _loadingTimes->LevelLoadingStarted();
    LogStep("ShowScreen", source);
}

void LoadingProcessTracker::EndStep(ScreenType shown, ScreensController*) {
    LogStep("LoadingScreens_End");
    // Arriving at the loading screen is only a stop on the way, so the span stays open until
    // another screen is shown.
    if (shown != ScreenType::LoadingScreen) _loadingTimes->ReportLoading();
}

// Works before Follow too: without screens or without a target the name is "Main".
std::string LoadingProcessTracker::ScreenName() const {
    const ScreenType screen = _screens ? _screens->TargetScreen() : ScreenType::None;
    return screen == ScreenType::None ? "Main" : base::ToText(screen);
}

std::string LoadingProcessTracker::PreviousScreenName() const {
    // Before the screens have joined this is "Splash", which makes IsInitialLoadingScreenChange
    // true.
    return _screens ? _screens->GetTrackingPreviousScreenType() : "Splash";
}

bool LoadingProcessTracker::IsInitialLoadingScreenChange() const {
    const std::string previous = PreviousScreenName();
    return previous == "Splash" || previous == "LoadingScreen" || ScreenName() == "LoadingScreen";
}

void LoadingProcessTracker::OnConfigUpdated(const ConfigUpdate& update) {
    // _config is set by then, because UpdateSettings stores it before it subscribes. Updates that
    // leave this table alone cost nothing.
    if (update.Has<SystemConfig>()) UpdateSettings(*_config);
}

void LoadingProcessTracker::UpdateSettings(IConfig& config) {
    _config = &config;
    config.OnConfigUpdated.Add(this, &LoadingProcessTracker::OnConfigUpdated);
    auto settings = config.GetDefault<SystemConfig>();
    // The table says what is disabled and the preferences say what is enabled, hence the negation.
    _preferences->SetInt(trackerEnabledKey, !settings->LoadingTrackingDisabled);
    _preferences->SetInt(fpsTrackerEnabledKey, !settings->FpsTrackingDisabled);
    for (auto [key, value] : {std::pair(trackerUsersModLimitKey, settings->LoadingTrackingLimit),
                              {trackerUsersModThresholdKey, settings->LoadingTrackingThreshold},
                              {fpsHitchThresholdKey, settings->HitchFpsThreshold}}) {
        // A number of 0 or less in the table leaves the stored one as it is; it does not bring
        // back the default.
        if (value > 0) _preferences->SetInt(key, value);
    }
    _preferences->Save();
}

// The same answer at every start for the same player. Nobody is counted before the publisher's platform has started.
bool LoadingProcessTracker::IsUserEnabled() const {
    const auto publisher = _context->Find<VantorManager>();
    // With a limit of 100 and a threshold of 10, user 4307 leaves 7 and is counted, user 4310
    // leaves 10 and is not.
    return publisher && publisher->userID() % _usersModLimit < _usersModThreshold;
}

// The count and the time move on even when sending is off, and the initial loading is reported for
// every player. Only the event itself depends on _isEnabled and on the choice of players in Send.
void LoadingProcessTracker::LogStep(const std::string& commandName, const std::string& source) {
    const double now = base::Clock::Stopwatch();
    if (!_loadingTimes->InitialLoadingEnded()) _loadingTimes->ReportInitialLoadingStep(commandName);
    if (_isEnabled) {
        Send("loading",
             {{"command", commandName}, {"context", source}, {"sinceLast", fmt::format("{:.3f}", now - _last)}});
    }
    _step++;
    _last = now;
}

void LoadingProcessTracker::Send(const char* event, AnalyticsParameters parameters) const {
    if (!IsUserEnabled()) return;
    parameters.AddMissing(
        {{"screen", ScreenName()}, {"prevScreen", PreviousScreenName()}, {"seqId", _iterationId}, {"step", _step}});
    Analytics::LogEvent(_performance->WithPerformanceInfo({event, std::move(parameters)}));
}

}  // namespace Zelk
