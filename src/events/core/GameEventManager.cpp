/*
 * Keeps the game events moving, prompted by fresh server data, changes of screen and a tick on the
 * maps. ProcessStates first hands the server's data to the events and then lets each take its own
 * step. Events report back through OnLaunch and OnRelease, which pass the news to listeners. A
 * release also saves the player and starts a delayed fetch, after which the same event may begin
 * its next period.
 */
#include "events/core/GameEventManager.h"

#include "core/context/Services.h"
#include "events/core/GameEventKind.h"
#include "events/core/family/GameEventResourceManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "protocol/backend/Competitions.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(GameEventManager, IGameEventDebugging);

void GameEventManager::InitializeByContext(IContext& context) {
    EventFamily::InitializeByContext(context);
    _ticks = context.Resolve<ITickSystem>();
    _ticks->Add(this);
    Account().RemoteEventsDataUpdated.Add(this, [this](const auto&) { ProcessEventStates(); });
    ResourcesArrived.Add(this, [this](TimedEvent& event) {
        // Pictures may also arrive for an event that has not started, and listeners must not take
        // that for a launch.
        if (event.IsLaunched()) OnGameEventLaunched.Guarded(static_cast<GameEventBase&>(event));
    });
}

void GameEventManager::ReleaseByContext(IContext& context) {
    if (_ticks) _ticks->Remove(this);
    EventFamily::ReleaseByContext(context);
}

std::shared_ptr<GameEventBase> GameEventManager::MakeEvent(std::shared_ptr<const GameEventConfig> row,
                                                           GameEventBase* former, RebuildReason) {
    if (row->Uid == "weeklyleaderboard") return nullptr;  // the weekly tournament reads that row itself
    const std::string type = base::ToText(GameEventGameplayType(row->GameplayType));
    const auto* kind = base::Registry<GameEventKind>::Find(type);
    // The kinds come from GAME_EVENT_KIND, so a type without such a registration cannot be built.
    if (!kind) throw base::BadData("Unknown game event type " + type);
    auto event = kind->make(std::move(row), *this, former);
    if (former) {
        // Migration must come before Reset, which may clear what the new object takes over.
        event->MigrateData(*former);
        former->Reset();
    }
    return event;
}

void GameEventManager::ReleaseGarbageStates(const ConfigDict<GameEventConfig>& table) {
    GameEventStateProxy(Context().Resolve<IPlayerManager>()->Player()->PlayerDO()).ReleaseGarbageGameEventStates(table);
}

void GameEventManager::ProcessStates() {
    // The loop runs over a copy, so it stays valid if an event's update changes the account's
    // list. Server data goes in first, so that the steps below are decided on it.
    for (const BCUserGameEventData& data : std::vector(Account().LastGameEventData())) ApplyRemoteData(data);
    for (const auto& event : GetEvents()) base::Guard([&] { event->TryProcessState(); });
}

void GameEventManager::ApplyRemoteData(const BCUserGameEventData& data) {
    if (data.EventId.empty()) return BDebug::LogError(LogCat::General, "gameDto has null Uid");
    if (auto* event = FindGameEventByUid(data.EventId)) base::Guard([&] { event->UpdateRemoteData(data); });
}

void GameEventManager::OnScreenChangingStarted() {
    if (IsNotReady()) return;
    ProcessEventStates();
    const auto location = Context().Resolve<IPlayerManager>()->CurrentLocation();
    // Without a current location this is false; otherwise the progress for the Best stage must
    // have reached 1.
    _allLevelsOfLocationAreComplete = location && location->GetStageProgress(int(Stage::Best)) >= 1;
    for (const auto& event : GetEvents()) event->UpdateRemoteDataIfNeeded();
    // The events have just been processed, so the tick waits a full interval again.
    _lastTimeTicked = base::Clock::Time();
}

void GameEventManager::Tick() {
    constexpr double tickInterval = 1;
    if (base::Clock::Time() - _lastTimeTicked <= tickInterval) return;
    // Leaving before the time is noted means that the first tick back on a map can act at once.
    if (!HasAny(ScreenType::Map, Screens().TargetScreen())) return;
    _lastTimeTicked = base::Clock::Time();
    LookForDueEvents();
}

void GameEventManager::LookForDueEvents() {
    for (const auto& event : GetEvents()) {
        // Noted before ProcessEventStates, which may change the status and so hide that the event
        // expired.
        const bool hasExpired = event->IsActive() && event->IsOver();
        if (!hasExpired && !event->ShouldBeReleased && !event->ShouldProcessForLaunch()) continue;
        ProcessEventStates();
        if (hasExpired) OnGameEventExpired.Guarded(*event);
        // One call processes the whole family, so there is no need to look for further due events
        // in this pass.
        return;
    }
}

void GameEventManager::FetchRemoteData() {
    for (const auto& event : GetEvents(&GameEventBase::IsActive)) event->TryFetchDataSilently(true);
}

// Its pack may be loaded only after the step; ResourcesArrived tells of it then.
void GameEventManager::OnLaunch(GameEventBase& event) {
    OnGameEventLaunched.Guarded(event);
    LookForNewIcons();
}

void GameEventManager::OnRelease(GameEventBase& event) {
    OnGameEventExpired.Guarded(event);
    Context().Resolve<IPlayerManager>()->Save();
    // The uid is handed over by value, and the renewal goes on by itself after this method
    // returns.
    RenewAfterRelease(*this, this, event.Uid());
}

// The server needs a moment to turn to the next period.
base::Async<> GameEventManager::RenewAfterRelease(base::Object&, GameEventManager* manager, std::string eventUid) {
    const int delay = manager->GetMetaConfig().MsecsUntilBraincloudDataUpdate;
    // A setting of 1500 waits 1.5 seconds; 0 or less falls back to 3.
    co_await base::Seconds(delay > 0 ? delay / 1000.0 : 3);
    if (manager->IsNotReady()) co_return;
    auto renewal = manager->Account().UpdateLastGameEventDataFor(eventUid);
    co_await renewal;
    // Looked up only after both waits, since a rebuild in the meantime may have replaced or
    // removed the event.
    auto* event = manager->FindGameEventByUid(eventUid);
    if (!event) co_return;
    for (const BCUserGameEventData& data : std::vector(manager->Account().LastGameEventData())) {
        if (data.EventId == eventUid) manager->ApplyRemoteData(data);
    }
    // Without this step the fresh data would lie unused until something else processed the events.
    event->TryProcessState();
    manager->Resources().LoadWhatIsNeeded();
}

}  // namespace Zelk
