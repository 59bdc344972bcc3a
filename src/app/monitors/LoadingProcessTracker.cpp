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
      _usersModLimit(AtLeastOne(_preferences->GetInt(trackerUsersModLimitKey), 100)),
      _usersModThreshold(AtLeastOne(_preferences->GetInt(trackerUsersModThresholdKey), 10)),
      _last(base::Clock::Stopwatch()) {}

void LoadingProcessTracker::InitializeByContext(IContext& context) {
    _analytics = context.Resolve<IAnalytics>();
    _multiDevice = context.Resolve<MultiDevice>();
}

void LoadingProcessTracker::Follow(IScreensManager& screens) {
    _screens = &screens;
    screens.OnScreenChangingStarted.Add(this, &LoadingProcessTracker::StartNewSequence);
}

void LoadingProcessTracker::StartNewSequence(ScreenType, ScreensController*) {
    _iterationId++;
    _step = 0;
}

void LoadingProcessTracker::UpdateSettings(const IConfig& config) {
    auto settings = config.GetDefault<SystemConfig>();
    _preferences->SetInt(trackerEnabledKey, !settings->LoadingTrackingDisabled);
    _preferences->SetInt(fpsTrackerEnabledKey, !settings->FpsTrackingDisabled);
    for (auto [key, value] : {std::pair(trackerUsersModLimitKey, settings->LoadingTrackingLimit),
                              {trackerUsersModThresholdKey, settings->LoadingTrackingThreshold},
                              {fpsHitchThresholdKey, settings->HitchFpsThreshold}}) {
        if (value > 0) _preferences->SetInt(key, value);
    }
}

// The same answer at every start for the same player.
bool LoadingProcessTracker::IsUserEnabled() const {
    uint64_t number = 0;
    for (char letter : _multiDevice->GetDeviceId()) number = number * 31 + static_cast<unsigned char>(letter);
    return int64_t(number % uint64_t(_usersModLimit)) < _usersModThreshold;
}

void LoadingProcessTracker::LogStep(const std::string& commandName) {
    const double now = base::Clock::Stopwatch();
    if (_isEnabled && IsUserEnabled()) {
        const ScreenType screen = _screens ? _screens->GetCurrentScreenType() : ScreenType::None;
        _analytics->LogEvent("loading",
                             {{"command", commandName},
                              {"screen", screen == ScreenType::None ? "Main" : base::ToText(screen)},
                              {"prevScreen", _screens ? _screens->GetTrackingPreviousScreenType() : "Splash"},
                              {"seqId", std::to_string(_iterationId)},
                              {"step", std::to_string(_step)},
                              {"sinceLast", fmt::format("{:.3f}", now - _last)}});
    }
    _step++;
    _last = now;
}

}  // namespace Zelk
