#pragma once

#include "base/Async.h"
#include "core/analytics/events/LiveOpsEvent.h"
#include "core/context/IContext.h"
#include "core/time/Schedule.h"

namespace Zelk {

class IConfig;
class IPlayerManager;
class TimedEventManager;

// A streak of wins, as an event's icon shows it.
struct MultiplierInfo {
    bool isActive = false;
    int lowest = 0, current = 0;
};

// What every event has, be it a competition, a race, the royale or a team's: a schedule, a level from which on it runs,
// a pack of pictures, and reports to live operations. Its manager replaces it whenever the player or a table changes,
// so whoever waits keeps its uid. Its coroutines end with it.
class TimedEvent : public base::Object {
public:
    // Of any row with Uid, RequiredLevelUid and a schedule. Throws BadData if that schedule can never run.
    template <class Row>
    TimedEvent(TimedEventManager& manager, const Row& row)
        : TimedEvent(manager, row.Uid, row.RequiredLevelUid, SchedulableConfig::Of(row)) {}

    const std::string& Uid() const { return _uid; }
    virtual bool IsLaunched() const = 0;
    bool AvailableForHighestPassedLevel() const;
    // Below 0 if this one matters more. Where it is 0, the uids decide.
    virtual int CompareTo(const TimedEvent& /*other*/) const { return 0; }
    virtual MultiplierInfo GetMultiplierInfo(bool /*includeCurrentAttempt*/) const { return {}; }

    // --- Its time. Where the schedule has no answer, it is Moment() ---
    const SchedulableConfig& Scheduling() const { return _scheduling; }
    base::Moment Now() const;
    virtual base::Moment GetCurrentStartTime() const;  // of the occurrence that began last
    virtual base::Moment GetCurrentEndTime() const;
    virtual base::Moment GetLastStartTime() const { return GetCurrentStartTime(); }
    virtual base::Moment GetLastEndTime() const { return GetCurrentEndTime(); }
    virtual base::Moment GetNextStartTime() const;
    virtual base::Moment GetNextEndTime() const;  // of the occurrence that runs, or else comes
    virtual double GetTimeLeft() const;           // in seconds, never below 0
    double GetTimeUntilLaunch() const;
    virtual bool DoesCurrentTimeSpanContain(base::Moment moment) const;
    virtual bool DoesMyTimeSpanContain(base::Moment moment) const { return DoesCurrentTimeSpanContain(moment); }
    bool ActiveTimeNow() const { return DoesMyTimeSpanContain(Now()); }
    // As saved states have it: whole seconds.
    static double UnixSeconds(base::Moment moment);

    // --- Its pack: see GameEventResourceManager ---
    const std::string& EventResourceId() const { return _resourceId; }
    virtual bool HasNoResources() const { return false; }
    virtual bool ShouldKeepResourceLoaded() const { return IsLaunched(); }
    virtual std::string RequiredLocationUid() const { return {}; }  // a city without whose bundles it is not offered

    // --- The reminder of its next start; none without a title ---
    virtual std::string GetStartNotificationTitle() const { return {}; }
    virtual std::string GetStartNotificationMessage() const { return {}; }

    // --- Live operations. The manager sends "snapshot" at the system's interval; "start" and "end" are the kind's ---
    void TriggerLiveOpsEvent(const std::string& category) const;

protected:
    // Uid, times, bucket and the player's id are filled in. False: nothing is sent.
    virtual bool DescribeForLiveOps(LiveOpsEvent& /*report*/) const { return IsLaunched(); }

    IContext& Context() const;
    IConfig& Config() const;
    IPlayerManager& PlayerManager() const;
    std::string TextOf(const std::string& textId) const;  // empty for an empty id
    void LetNextBegin() const;  // this running is out of hand, and another one may have its time

private:
    friend class TimedEventManager;
    TimedEvent(TimedEventManager& manager, std::string uid, std::string requiredLevelUid, SchedulableConfig scheduling);
    base::Async<> TriggerLiveOpsAnalyticsSnapshots(int intervalInSeconds);

    base::Ref<TimedEventManager> _manager;
    std::string _uid, _resourceId, _requiredLevelUid;
    SchedulableConfig _scheduling;
};

}  // namespace Zelk
