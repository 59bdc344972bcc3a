/*
 * Keeps the event objects of one family up to date, and decides when their states are processed
 * and remote data is fetched. InitializeByContext finds the services, Setup subscribes to changes
 * and makes the first Rebuild, and ReleaseByContext stops the coroutines and removes the handlers.
 * Rebuilds, changes of screens, the wait for the next frame and the periodic loop all lead to
 * ProcessEventStates, which ends by having the needed resources loaded. _processedPhases holds
 * what was current at the last processing online, so the loop processes again only when something
 * has begun or ended.
 */
#include "events/core/family/TimedEventManager.h"

#include "config/tables/System.h"
#include "core/device/Connectivity.h"
#include "events/core/family/EventFamilies.h"
#include "events/core/family/GameEventResourceManager.h"
#include "hud/frame/GenericHudManager.h"
#include "logic/locks/ILockManager.h"
#include "player/IAccountManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// In seconds; 0 for none.
static int GetLiveOpsAnalyticsInterval(const IConfig& config, const std::string& uid) {
    const auto system = config.GetDefault<SystemConfig>();
    const int* interval = system->LiveopsAnalytics.Find(uid);
    // Only a missing entry falls back to the default. An entry of 0 is found, and turns the
    // snapshots off for that event.
    if (!interval) interval = system->LiveopsAnalytics.Find("default");
    return interval ? *interval : 0;
}

void TimedEventManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _account = context.Resolve<IAccountManager>();
    _screens = context.Resolve<IScreensManager>();
    _resources = context.Resolve<GameEventResourceManager>();
    context.Resolve<EventFamilies>()->Add(*this);
    ResourcesArrived.Add(this, [this](TimedEvent&) { LookForNewIcons(); });
}

void TimedEventManager::ReleaseByContext(IContext&) {
    // Both coroutines hold a plain pointer to this manager, so they must stop before it goes.
    _periodicFetch.Stop();
    _processing.Stop();
    const auto former = std::exchange(_events, {});  // whoever hears that one goes may look for others
    if (_resources) _resources->Forget(*this);
    // The tests for null let a release pass even if the services were not all found.
    if (_config) _config->OnConfigUpdated.RemoveAll(this);
    if (_screens) _screens->OnScreenChangingStarted.RemoveAll(this);
    if (_screens) _screens->OnScreenChanged.RemoveAll(this);
    Connectivity::Changed.RemoveAll(this);
}

void TimedEventManager::Setup() {
    // A later call means another player. The handlers below are already in place, and adding them
    // again would run each twice.
    if (std::exchange(_isSetUp, true)) return Rebuild(RebuildReason::PlayerReplaced);
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<GameEventMetaConfig>() || DependsOn(update)) Rebuild(RebuildReason::TablesChanged);
    });
    _screens->OnScreenChangingStarted.Add(this, [this](ScreenType, ScreensController*) { OnScreenChangingStarted(); });
    _screens->OnScreenChanged.Add(this, [this](ScreenType, ScreensController*) { SetPeriodicFetchState(); });
    Connectivity::Changed.Add(this, [this](bool reachable) {
        // Catches up at once, because the loop started next waits a full interval before its first
        // round.
        if (reachable) CatchUp();
        SetPeriodicFetchState();
    });
    Rebuild(RebuildReason::GameStarted);
    SetPeriodicFetchState();
}

void TimedEventManager::Rebuild(RebuildReason reason) {
    // Comes first, since the clock reads its offset from here and the timeline its start: hour 9
    // and minute 30 give 9 h 30 min.
    _metaConfig = _config->GetDefault<GameEventMetaConfig>();
    const auto timeOfDay =
        std::chrono::hours(_metaConfig->UtcHourToStart) + std::chrono::minutes(_metaConfig->UtcMinuteToStart);
    // Must be replaced before the events are built, because AddEvent enters each schedule in it.
    _timeline = Schedule(timeOfDay, SchedulableConfig::DayOf(_metaConfig->RelativeTimelineStart));
    // The former objects live until BuildEvents returns, so new ones can take over from them,
    // while TimedEvents() already shows only the new list.
    BuildEvents(std::exchange(_events, {}), reason);
    _resources->SetupEvents(*this);
    ProcessEventStates();
    Rebuilt.Guarded();
}

void TimedEventManager::AddEvent(const std::function<std::shared_ptr<TimedEvent>()>& make) {
    std::shared_ptr<TimedEvent> event;
    // After a throw `event` is still null, so a bad row and one passed over on purpose leave by
    // the same way.
    base::Guard([&] { event = make(); });
    if (!event) return;
    _timeline.Add(event->Scheduling());
    const int interval = GetLiveOpsAnalyticsInterval(*_config, event->Uid());
    // The coroutine is not kept here: it ends with its event, so a rebuild leaves no old loop
    // behind.
    if (interval > 0) event->TriggerLiveOpsAnalyticsSnapshots(interval);
    _events.push_back(std::move(event));
}

void TimedEventManager::LookForNewIcons() {
    const auto hud = Context().Find<GenericHudManager>();
    if (hud && hud->IsHudVisible()) hud->RefreshHud();
}

TimedEvent* TimedEventManager::FindIn(const EventList& events, std::string_view uid) {
    const auto found = std::ranges::find(events, uid, &TimedEvent::Uid);
    return found == events.end() ? nullptr : found->get();
}

void TimedEventManager::ProcessEventStates() {
    if (IsNotReady() || HighestPassedLevelUid().empty()) return;
    // Noted before the processing, so that a change during it still shows as a difference in the
    // next round. What changes offline is not noted, and CatchUp finds it when the connection is
    // back.
    if (Connectivity::Reachable) _processedPhases = Phases();  // hardly anything begins offline
    ProcessStates();
    _resources->LoadWhatIsNeeded();
}

bool TimedEventManager::AllResourcesAvailable(const TimedEvent& event) const {
    return event.HasNoResources() || _resources->AllAssetsAvailable(event.EventResourceId());
}

base::Moment TimedEventManager::GetCurrentUtcDateTime() const {
    return base::Clock::ServerNow() + std::chrono::seconds(_metaConfig->DebugLocalTimeOffsetInSeconds);
}

const std::string& TimedEventManager::HighestPassedLevelUid() const {
    return _account->Profile().HighestPassedLevelId();
}

bool TimedEventManager::AreWeeklyStoriesLocked() const {
    return _context->Resolve<ILockManager>()->IsLocked(WeeklyStoriesLockKey, LockItemType::DailyTour);
}

void TimedEventManager::OnApplicationPause(bool paused) {
    constexpr double untilClockIsRight = 2;  // the server tells the time anew
    _appPaused = paused;
    // Before Setup only the flag is kept, and Setup heeds it when it starts the loop.
    if (_isSetUp) SetPeriodicFetchState(untilClockIsRight);  // the rivals have played on
}

std::vector<std::pair<base::Moment, bool>> TimedEventManager::Phases() const {
    std::vector<std::pair<base::Moment, bool>> phases;
    // Both halves are needed. An end flips the flag; if one running follows another between two
    // looks, the flag stays true and only the start differs.
    for (const auto& event : _events)
        phases.emplace_back(event->GetCurrentStartTime(), event->DoesCurrentTimeSpanContain(GetCurrentUtcDateTime()));
    return phases;
}

bool TimedEventManager::IsAtHome() const { return _isSetUp && HasAny(ScreenType::Map, _screens->TargetScreen()); }

// An event may begin or end while the player stands at home. In a level that waits for the next change of screens.
void TimedEventManager::CatchUp() {
    if (!_isSetUp) return;
    if (IsAtHome() && Phases() != _processedPhases) ProcessEventStates();
    FetchRemoteData();
}

void TimedEventManager::ProcessSoon() {
    // Calls made while one is waiting are folded into it: three events dropped in one frame are
    // processed once.
    if (_processing.IsDone()) _processing = ProcessNextFrame(*this, this);
}

base::Async<> TimedEventManager::ProcessNextFrame(base::Object&, TimedEventManager* manager) {
    co_await base::NextFrame();
    // Asked after the wait, since the player may have left the map by then.
    if (manager->IsAtHome()) base::Guard([manager] { manager->ProcessEventStates(); });
}

void TimedEventManager::SetPeriodicFetchState(double untilFirst) {
    if (_appPaused || !Connectivity::Reachable || !ShouldFetchOn(_screens->TargetScreen())) {
        _periodicFetch.Stop();
    } else if (_periodicFetch.IsDone()) {
        // A loop that already runs keeps its pace, so `untilFirst` counts only for a new one.
        // After a return to the game that is 2, and rounds come at about 2, 62 and 122 seconds.
        _periodicFetch = FetchPeriodically(*this, this, untilFirst);
    }
}

base::Async<> TimedEventManager::FetchPeriodically(base::Object&, TimedEventManager* manager, double untilNext) {
    for (;; untilNext = SilentFetchInterval) {
        co_await base::RealSeconds(untilNext);
        // Guarded, so that a round that throws does not end the loop.
        base::Guard([manager] { manager->CatchUp(); });
    }
}

}  // namespace Zelk
