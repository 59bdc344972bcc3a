#include "app/monitors/LoadingProcessTracker.h"

#include "base/Clock.h"
#include "config/tables/System.h"

namespace Zelk {

namespace {

constexpr const char *trackerEnabledKey = "PT/Enabled", *fpsTrackerEnabledKey = "PT/FpsEnabled",
                     *trackerUsersModLimitKey = "PT/UsersModLimit",
                     *trackerUsersModThresholdKey = "PT/UsersModThreshold",
                     *fpsHitchThresholdKey = "PT/FpsHitchThreshol";  // devices have it so

int64_t AtLeastOne(int64_t stored, int64_t otherwise) { return stored < 1 ? otherwise : stored; }

}  // namespace

LoadingProcessTracker::LoadingProcessTracker(std::shared_ptr<Preferences> preferences)
    : _preferences(std::move(preferences)),
      _isEnabled(_preferences->GetInt(trackerEnabledKey, 1) == 1),
      _isFpsEnabled(_preferences->GetInt(fpsTrackerEnabledKey, 1) == 1),
      _usersModLimit(AtLeastOne(_preferences->GetInt(trackerUsersModLimitKey), 100)),
      _usersModThreshold(AtLeastOne(_preferences->GetInt(trackerUsersModThresholdKey), 10)),
      _last(base::Clock::Stopwatch()) {}

void LoadingProcessTracker::InitializeByContext(IContext& context) {
    _multiDevice = context.Resolve<MultiDevice>();
    _fpsTracker = context.Resolve<FPSTracker>();
    _fpsTracker->Setup(_isFpsEnabled, int(AtLeastOne(_preferences->GetInt(fpsHitchThresholdKey), 15)));
}

void LoadingProcessTracker::Follow(IScreensManager& screens) {
    _screens = &screens;
    screens.OnScreenChangingStarted.Add(this, &LoadingProcessTracker::LogShowScreen);
    screens.OnScreenChanged.Add(this, &LoadingProcessTracker::EndStep);
}

// The frame rate is that of the screen that is left, and so are the numbers that go with it.
void LoadingProcessTracker::LogShowScreen(ScreenType, ScreensController*) {
    if (_isFpsEnabled && _fpsTracker->GetStatistics().MaxFps > 0) Send("fps_metric", {});
    _fpsTracker->Restart();
    _iterationId++;
    _step = 0;
    LogStep("ShowScreen");
}

void LoadingProcessTracker::OnConfigUpdated(const ConfigUpdate& update) {
    if (update.Has<SystemConfig>()) UpdateSettings(*_config);
}

void LoadingProcessTracker::UpdateSettings(IConfig& config) {
    _config = &config;
    config.OnConfigUpdated.Add(this, &LoadingProcessTracker::OnConfigUpdated);
    auto settings = config.GetDefault<SystemConfig>();
    _preferences->SetInt(trackerEnabledKey, !settings->LoadingTrackingDisabled);
    _preferences->SetInt(fpsTrackerEnabledKey, !settings->FpsTrackingDisabled);
    for (auto [key, value] : {std::pair(trackerUsersModLimitKey, settings->LoadingTrackingLimit),
                              {trackerUsersModThresholdKey, settings->LoadingTrackingThreshold},
                              {fpsHitchThresholdKey, settings->HitchFpsThreshold}}) {
        if (value > 0) _preferences->SetInt(key, value);
    }
    _preferences->Save();
}

// The same answer at every start for the same player.
bool LoadingProcessTracker::IsUserEnabled() const {
    uint64_t number = 0;
    for (char letter : _multiDevice->GetDeviceId()) number = number * 31 + static_cast<unsigned char>(letter);
    return int64_t(number % uint64_t(_usersModLimit)) < _usersModThreshold;
}

void LoadingProcessTracker::LogStep(const std::string& commandName) {
    const double now = base::Clock::Stopwatch();
    if (_isEnabled) Send("loading", {{"command", commandName}, {"sinceLast", fmt::format("{:.3f}", now - _last)}});
    _step++;
    _last = now;
}

void LoadingProcessTracker::Send(const char* event, AnalyticsParameters parameters) const {
    if (!IsUserEnabled()) return;
    const ScreenType screen = _screens ? _screens->GetTransitionTargetScreenType() : ScreenType::None;
    parameters.Set("screen", screen == ScreenType::None ? "Main" : base::ToText(screen));
    parameters.Set("prevScreen", _screens ? _screens->GetTrackingPreviousScreenType() : "Splash");
    parameters.Set("context", "");
    const FpsStats fps = _fpsTracker->GetStatistics();
    for (auto [name, value] : {std::pair("seqId", _iterationId),
                               {"step", _step},
                               {"average_fps", fps.AverageFps},
                               {"min_fps", fps.MinFps},
                               {"max_fps", fps.MaxFps},
                               {"fps_hitch_count", fps.HitchOccurrences}}) {
        parameters.Set(name, value);
    }
    Analytics::LogEvent({event, std::move(parameters)});
}

}  // namespace Zelk
