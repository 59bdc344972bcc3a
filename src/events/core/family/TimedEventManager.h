#pragma once

#include "base/Event.h"
#include "config/IConfig.h"
#include "config/tables/Events.h"
#include "events/core/family/TimedEvent.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class GameEventResourceManager;
class IAccountManager;
class IScreensManager;

// Only the first two mean that no level is under way.
ENUM(RebuildReason, GameStarted, PlayerReplaced, TablesChanged)

// What the managers of all families of events share: the clock, the rebuild, the moments at which states are processed,
// and the fetch once a minute. Derive from EventFamily, and write SERVICE(…): the rest starts by itself.
class TimedEventManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    static constexpr double SilentFetchInterval = 60;
    static constexpr const char* WeeklyStoriesLockKey = "weeklystories";

    base::Event<> Rebuilt;                      // all event objects are new
    base::Event<TimedEvent&> ResourcesArrived;  // it passes the lookup filter from now on

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext&) override;

    // Also after each rebuild, whenever a change of screens begins, and while the player is on a map: within a minute
    // when an event begins or ends, and at once when a running has gone. Nothing before the first win.
    void ProcessEventStates();
    void ProcessSoon();
    // Once a minute while the game is online and in front, and when it or the connection comes back.
    virtual void FetchRemoteData() {}

    const std::vector<std::shared_ptr<TimedEvent>>& TimedEvents() const { return _events; }
    bool IsNotReady() const { return _events.empty(); }
    bool AllResourcesAvailable(const TimedEvent& event) const;

    base::Moment GetCurrentUtcDateTime() const;  // with the testers' offset
    const Schedule& Timeline() const { return _timeline; }
    const GameEventMetaConfig& GetMetaConfig() const { return *_metaConfig; }
    const std::string& HighestPassedLevelUid() const;
    bool AreWeeklyStoriesLocked() const;  // races, the royale and team events wait for that lock
    IContext& Context() const { return *_context; }
    IConfig& Config() const { return *_config; }
    GameEventResourceManager& Resources() const { return *_resources; }

protected:
    using EventList = std::vector<std::shared_ptr<TimedEvent>>;

    virtual bool DependsOn(const ConfigUpdate& update) const = 0;  // besides GameEventMetaConfig
    // Calls AddEvent for each row.
    virtual void BuildEvents(const EventList& formerEvents, RebuildReason reason) = 0;
    virtual void ProcessStates() = 0;
    virtual void OnScreenChangingStarted() { ProcessEventStates(); }
    virtual bool ShouldFetchOn(ScreenType) const { return true; }

    // What `make` throws is logged, and the other rows go on. It may give null.
    void AddEvent(const std::function<std::shared_ptr<TimedEvent>()>& make);
    // An event may begin, or its pictures arrive, while the player is at home.
    void LookForNewIcons();
    static TimedEvent* FindIn(const EventList& events, std::string_view uid);
    IScreensManager& Screens() const { return *_screens; }
    IAccountManager& Account() const { return *_account; }

private:
    friend class EventFamilies;
    void Setup();
    void OnApplicationPause(bool paused);
    void Rebuild(RebuildReason reason);
    std::vector<std::pair<base::Moment, bool>> Phases() const;  // each event's last start, and whether it still runs
    bool IsAtHome() const;
    void CatchUp();
    void SetPeriodicFetchState(double untilFirst = SilentFetchInterval);
    // Not methods, whose coroutines would keep the service alive.
    static base::Async<> FetchPeriodically(base::Object& owner, TimedEventManager* manager, double untilNext);
    static base::Async<> ProcessNextFrame(base::Object& owner, TimedEventManager* manager);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<IAccountManager> _account;
    base::Ref<IScreensManager> _screens;
    base::Ref<GameEventResourceManager> _resources;
    std::shared_ptr<const GameEventMetaConfig> _metaConfig = std::make_shared<GameEventMetaConfig>();
    Schedule _timeline{{}, {}};
    EventList _events;
    std::vector<std::pair<base::Moment, bool>> _processedPhases;
    base::Async<> _periodicFetch, _processing;
    bool _isSetUp = false, _appPaused = false;
};

// The manager of the events of one table, each made by MakeEvent from its row.
template <class TEvent, class TRow>
class EventFamily : public TimedEventManager {
public:
    using EventTest = std::function<bool(const TEvent&)>;

    // In the table's order. They stay alive with the answer, even through a rebuild.
    std::vector<std::shared_ptr<TEvent>> GetEvents(const EventTest& test = {}) const {
        std::vector<std::shared_ptr<TEvent>> found;
        for (const auto& event : TimedEvents()) {
            if (!test || test(static_cast<TEvent&>(*event))) found.push_back(std::static_pointer_cast<TEvent>(event));
        }
        return found;
    }
    // In whatever state; null if there is none, or if it is no T.
    template <class T = TEvent>
    T* FindGameEventByUid(std::string_view uid) const {
        return dynamic_cast<T*>(FindIn(TimedEvents(), uid));
    }
    // The same, if it passes the lookup filter.
    TEvent* GetOfferedEvent(std::string_view uid) const {
        TEvent* event = FindGameEventByUid(uid);
        return event && EventLookupFilter(*event) && AllResourcesAvailable(*event) ? event : nullptr;
    }
    // Of those that pass the test and the lookup filter.
    TEvent* GetHighestPriorityEvent(const EventTest& test = {}, bool skipResourceCheck = false) const {
        TEvent* best = nullptr;
        for (const auto& timed : TimedEvents()) {
            auto& event = static_cast<TEvent&>(*timed);
            if ((test && !test(event)) || !EventLookupFilter(event)) continue;
            if (!skipResourceCheck && !AllResourcesAvailable(event)) continue;
            if (!best || Precedes(event, *best)) best = &event;
        }
        return best;
    }
    static bool Precedes(const TEvent& a, const TEvent& b) {
        const int order = a.CompareTo(b);
        return order != 0 ? order < 0 : a.Uid() < b.Uid();
    }

protected:
    // `former` is the object that it replaces, or null. Throw BadData for a bad row; null passes over it silently.
    virtual std::shared_ptr<TEvent> MakeEvent(std::shared_ptr<const TRow> row, TEvent* former, RebuildReason) = 0;
    // Drops the saved states of events that have no row. Not asked for an empty table, which is a missing one.
    virtual void ReleaseGarbageStates(const ConfigDict<TRow>& table) = 0;
    // Besides having its pictures.
    virtual bool EventLookupFilter(const TEvent& event) const { return event.IsLaunched(); }
    bool DependsOn(const ConfigUpdate& update) const override { return update.Has<TRow>(); }

private:
    void BuildEvents(const EventList& formerEvents, RebuildReason reason) final {
        const ConfigDict<TRow> table = Config().template Get<TRow>();
        if (table.empty()) return;
        ReleaseGarbageStates(table);
        for (const auto& entry : table) {
            auto* former = static_cast<TEvent*>(FindIn(formerEvents, entry.first));
            AddEvent([&] { return MakeEvent(entry.second, former, reason); });
        }
    }
};

}  // namespace Zelk
