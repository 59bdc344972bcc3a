/*
 * Answers an event's questions about time by asking the manager's Timeline for the last or the
 * next occurrence, with the manager's clock as the present. The constructor throws for schedules
 * that cannot run, so the other methods need not test for them. Where the timeline has no
 * occurrence, a default one stands in, and its empty moments are what callers must test for. The
 * reports to live operations are built from the same times.
 */
#include "events/core/family/TimedEvent.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "core/text/TextUtility.h"
#include "core/time/CalendarText.h"
#include "events/core/family/TimedEventManager.h"
#include "level/LevelHelper.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"

namespace Zelk {

static double SecondsOrZero(std::chrono::milliseconds span) {
    // 1500 ms become 1.5, and a moment that has passed gives 0 instead of a negative span.
    return std::max(0.0, std::chrono::duration<double>(span).count());
}

TimedEvent::TimedEvent(TimedEventManager& manager, std::string uid, std::string requiredLevelUid,
                       SchedulableConfig scheduling)
    : _manager(&manager),
      _uid(std::move(uid)),
      _resourceId(RemoveDigits(_uid)),
      _requiredLevelUid(std::move(requiredLevelUid)),
      _scheduling(std::move(scheduling)) {
    // AddEvent guards the making of events, so a throw here costs this one row and not the table.
    if (_scheduling.type == SchedulingType::None) throw base::BadData("Scheduling type is None for game event " + _uid);
    if (_scheduling.type == SchedulingType::Absolute && !_scheduling.absoluteStart) {
        throw base::BadData("Absolute time is null for game event " + _uid);
    }
    if (_scheduling.durationInDays < 1) throw base::BadData("Game event " + _uid + " has no duration");
    // Days are counted by their commas: two commas make 3 days. A mismatch is only logged, and the
    // event is still made.
    const auto listedDays = std::ranges::count(_scheduling.weekdays, ',') + 1;
    if (_scheduling.type == SchedulingType::Weekday && listedDays != _scheduling.durationInDays) {
        BDebug::LogError(LogCat::General, "Duration in days {} does not fit number of days in {}",
                         _scheduling.durationInDays, _scheduling.weekdays);
    }
}

bool TimedEvent::AvailableForHighestPassedLevel() const {
    const std::string& passed = _manager->HighestPassedLevelUid();
    // An event without a required level is thus unavailable, not open to everyone.
    if (_requiredLevelUid.empty() || passed.empty()) return false;
    // Equality counts: with the required level at place 20, having passed 20 is enough, and 19 is
    // not.
    return LevelHelper::GetLevelSortOrder(Config(), _requiredLevelUid) <=
           LevelHelper::GetLevelSortOrder(Config(), passed);
}

base::Moment TimedEvent::Now() const { return _manager->GetCurrentUtcDateTime(); }

base::Moment TimedEvent::GetCurrentStartTime() const {
    return _manager->Timeline().Last(_scheduling, Now()).value_or(Occurrence()).start;
}

base::Moment TimedEvent::GetCurrentEndTime() const {
    return _manager->Timeline().Last(_scheduling, Now()).value_or(Occurrence()).end;
}

base::Moment TimedEvent::GetNextStartTime() const {
    return _manager->Timeline().Next(_scheduling, Now()).value_or(Occurrence()).start;
}

base::Moment TimedEvent::GetNextEndTime() const {
    const base::Moment now = Now();
    const auto last = _manager->Timeline().Last(_scheduling, now);
    // While an occurrence runs, its own end is the next one. At the very moment of that end it no
    // longer counts, and the following occurrence answers.
    if (last && now < last->end) return last->end;
    return _manager->Timeline().Next(_scheduling, now).value_or(Occurrence()).end;
}

// The qualified name bypasses overrides: a subclass with its own GetCurrentEndTime must override
// this method too if the time left is to follow it.
double TimedEvent::GetTimeLeft() const { return SecondsOrZero(TimedEvent::GetCurrentEndTime() - Now()); }

double TimedEvent::GetTimeUntilLaunch() const { return SecondsOrZero(GetCurrentStartTime() - Now()); }

bool TimedEvent::DoesCurrentTimeSpanContain(base::Moment moment) const {
    if (_scheduling.type == SchedulingType::Debug) return true;
    // The occurrence is picked by the present, not by `moment`. A moment inside an earlier
    // occurrence therefore gives false, although the event ran then.
    const auto last = _manager->Timeline().Last(_scheduling, Now());
    return last && last->Contains(moment);
}

double TimedEvent::UnixSeconds(base::Moment moment) {
    // Saved starts are compared for equality with computed ones, so fractions must go: 12.9
    // becomes 12.
    return double(std::chrono::floor<std::chrono::seconds>(moment).time_since_epoch().count());
}

void TimedEvent::TriggerLiveOpsEvent(const std::string& category) const {
    // During a running both belong to the same occurrence. Between two, the start is that of the
    // past one and the end that of the coming one.
    const base::Moment start = GetLastStartTime(), end = GetNextEndTime();
    if (start == base::Moment() || end == base::Moment()) return;
    LiveOpsEvent report{.category = category,
                        .gameEventUid = _uid,
                        .vantorBucketId = Context().Resolve<IAccountManager>()->VantorBucketId(),
                        .eventId = Context().Resolve<BrainCloudManager>()->ProfileId(),
                        .startTime = ToUniversalIso8601(start),
                        .endTime = ToUniversalIso8601(end)};
    // The kind is asked last, so it finds the common fields filled in, can add its own, and can
    // still hold the report back.
    if (DescribeForLiveOps(report)) report.Log();
}

base::Async<> TimedEvent::TriggerLiveOpsAnalyticsSnapshots(int intervalInSeconds) {
    // Waits before it reports, so the first snapshot comes one interval after the event was made.
    // The interval must be above 0, which AddEvent checks; the loop has no other end than that of
    // the event.
    while (true) {
        co_await base::Seconds(intervalInSeconds);
        TriggerLiveOpsEvent("snapshot");
    }
}

IContext& TimedEvent::Context() const { return _manager->Context(); }
IConfig& TimedEvent::Config() const { return _manager->Config(); }
IPlayerManager& TimedEvent::PlayerManager() const { return *Context().Resolve<IPlayerManager>(); }

// Put off to the next frame, so that the caller, which may be midway through dropping its state,
// finishes first.
void TimedEvent::LetNextBegin() const { _manager->ProcessSoon(); }

std::string TimedEvent::TextOf(const std::string& textId) const {
    return textId.empty() ? textId : Context().Resolve<ILocalizationManager>()->getLocalizedText(textId);
}

}  // namespace Zelk
