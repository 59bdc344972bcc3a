/*
 * Loads the definitions of the themes that run at the server's time and answers what they put in a
 * place. An event's theme is asked first and alone; otherwise the first unlocked theme with an
 * answer wins. Locks are kept in the preferences, so answers are possible before Setup brings the
 * real test. InitializeByContext must come first, as the rest uses the services it resolves.
 */
#include "ui/themes/ThemeManager.h"

#include "config/tables/Map.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/time/Schedule.h"
#include "ui/themes/ThemeablePlacement.h"

namespace Zelk {

SERVICE(ThemeManager, IThemeManager);

// The themes load beside the rest of the start, so that the first screen and its curtain can wear one.
static base::Async<> InitThemeManager(IncrementalContext& game) {
    game.Resolve<ThemeManager>()->Initialize();
    co_return;
}
START_STEP("InitThemeManagerCommand", InitThemeManager);

using Theme = engine::Asset<ThemeDefinition>;

void ThemeManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _preferences = context.Resolve<Preferences>();
    _user = context.Resolve<MultiDevice>();
    _screens = context.Resolve<IScreensManager>();
    // Placements in views find the manager through this static pointer, and the line below makes
    // them ask again at each OnThemeUnlocked.
    ThemeablePlacement::Themes = this;
    OnThemeUnlocked.Add(&ThemeablePlacement::UpdateAll);
}

base::Async<> ThemeManager::Initialize() {
    _config->OnConfigUpdated.Add(this, &ThemeManager::OnConfigUpdated);
    // An older load still under way would otherwise put its themes among the new ones.
    _loading.Stop();
    return _loading = LoadThemes();
}

void ThemeManager::OnConfigUpdated(const ConfigUpdate& update) {
    if (update.Has<ThemeConfig>() || update.Has<ThemeMetaConfig>()) Initialize();
}

base::Async<> ThemeManager::LoadThemes() {
    const auto meta = _config->GetDefault<ThemeMetaConfig>();
    Schedule schedule(std::chrono::hours(meta->UtcHourToStart) + std::chrono::minutes(meta->UtcMinuteToStart),
                      SchedulableConfig::DayOf(meta->RelativeTimelineStart));
    // A pass of its own, so that the schedule knows all rows before it is asked about one.
    for (const auto& [uid, row] : _config->Get<ThemeConfig>()) schedule.Add(SchedulableConfig::Of(*row));
    std::vector<std::string> running;
    for (const auto& [uid, row] : _config->Get<ThemeConfig>()) {
        if (schedule.IsRunning(SchedulableConfig::Of(*row), base::Clock::ServerNow())) running.emplace_back(uid);
    }
    _themeDefinitions.clear();
    // Works on copied uids, so no table row is held across a co_await.
    for (const std::string& uid : running) {
        const Theme theme = co_await engine::Assets::Load<ThemeDefinition>(uid + "_theme_definition");
        if (theme) _themeDefinitions[uid] = theme;
    }
    // Raised even if no theme was found, so that placements drop what an earlier one showed.
    OnThemeUnlocked.Guarded();
}

// --- Locks ---

void ThemeManager::Setup(LockTest isLocked, IEventLooks* events) {
    _isLocked = std::move(isLocked);
    _events = events;
    SaveLockStatusLocally();
}

std::string ThemeManager::LockKey(const std::string& themeUid) const {
    // The user id keeps the players of one device apart: theme "Festival" and user "42" give
    // "ThemeLockStatus_Festival_42".
    return "ThemeLockStatus_" + themeUid + "_" + _user->GetUserId();
}

bool ThemeManager::IsLocked(const std::string& themeUid) const {
    // A theme with nothing saved for this player counts as locked.
    return _preferences->GetInt(LockKey(themeUid), 1) != 0;
}

void ThemeManager::SaveLockStatusLocally() {
    // Before Setup there is no test, and the saved states stay as they are.
    if (!_isLocked) return;
    bool anyUnlocked = false;
    for (const auto& [uid, theme] : _themeDefinitions) {
        const bool locked = _isLocked(uid);
        // Must read the saved state before the next line overwrites it. Only a change from locked
        // to unlocked counts; a theme that was open already raises nothing.
        anyUnlocked |= !locked && IsLocked(uid);
        _preferences->SetInt(LockKey(uid), locked);
    }
    // After the loop, because the listeners read the states just saved.
    if (anyUnlocked) OnThemeUnlocked.Guarded();
}

// --- Answers ---

// Of the first unlocked theme that has one, or else that of a theme which changes nothing.
template <class Ask>
auto ThemeManager::FirstAnswer(Ask ask) const {
    static const ThemeDefinition plain;
    // The "nothing" of whatever type is asked for: an empty name or a zero vector. With OnTrial
    // set, a question for a place already gets the trial's answer here, and the loop adds none.
    const auto none = ask(plain);
    for (const auto& [uid, theme] : _themeDefinitions) {
        if (auto answer = ask(*theme); answer != none && !IsLocked(uid)) return answer;
    }
    return none;
}

Theme ThemeManager::GetEventTheme(const std::string& requiredEventUid, bool onAnyScreen) const {
    if (!_events) return {};
    std::optional<EventLook> event;
    if (!requiredEventUid.empty()) {
        // A named event goes before the flag, and the flag before the screen.
        event = _events->GetEvent(requiredEventUid);
    } else if (onAnyScreen) {
        event = _events->GetAvailableSideMapEvent();
    } else if (HasAny(ScreenType::AlternateMapScreen, _screens->TargetScreen())) {
        event = _events->GetCurrentSideMapEvent();
    }
    return event ? event->theme : Theme();
}

std::string ThemeManager::GetThemedName(ThemePlacementId placementId, const std::string& additionalFilter,
                                        const std::string& eventUid, bool forceEventTheme) const {
    const auto ask = [&](const ThemeDefinition& theme) { return theme.GetThemedName(placementId, additionalFilter); };
    const Theme event = GetEventTheme(eventUid, forceEventTheme);
    // The event's answer is final even when empty, and its lock is not asked. An event without a
    // theme falls back to the running ones.
    return event ? ask(*event) : FirstAnswer(ask);
}

std::string ThemeManager::GetThemedTransition(const std::string& name) const {
    // Curtains go by the running themes alone; no event is asked here.
    return FirstAnswer([&](const ThemeDefinition& theme) { return theme.GetTransitionPrefab(name); });
}

engine::Vec4 ThemeManager::GetHSVAdjust(const std::string& eventUid, bool forceEventTheme) const {
    const Theme event = GetEventTheme(eventUid, forceEventTheme);
    return event ? event->HSVAdjust : FirstAnswer([](const ThemeDefinition& theme) { return theme.HSVAdjust; });
}

}  // namespace Zelk
