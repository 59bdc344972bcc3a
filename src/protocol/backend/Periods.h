#pragma once

#include "base/Clock.h"
#include "base/Describe.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

// How the backend tells when something runs. Times are Unix milliseconds. The game reads little more than the start
// and end of a period; the rest is carried as it came.

struct TConfig {
    DESCRIBED;
    int ActiveUpUntil = 0;
    std::string TConfigCode;
};

struct TStates {
    DESCRIBED;
    int EnrolMins = 0, DisallowMins = 0, MinMins = 0, CompMins = 0, BufferMins = 0, AnnouncementMins = 0;
};

struct PacerConfig {
    DESCRIBED;
    int Score = 0;
    RawJson PacerLeaderboardTag;
    std::string PacerId;
};

struct Period {
    DESCRIBED;
    int VersionId = 0;
    int64_t StartingAt = 0, EndingAt = 0;
    std::string RotationType;
    int NumDaysToRotate = 0;
    base::OrderedMap<std::string, int> TConfigVers;
    std::string TState;
    bool TAutoJoin = false, TAutoClaim = false;
    int64_t TRegistrationStart = 0, TRegistrationEnd = 0, TPlayStart = 0, TPlayEnd = 0, TProcessingStartAt = 0;
    std::string TProcessingJobId, TRegistrationStartJobId, TPlayStartJobId, TPlayEndJobId;
    std::optional<Zelk::TStates> TStates;
};

struct TScheduled {
    DESCRIBED;
    int64_t StartingAt = 0, EndingAt = 0;
    base::OrderedMap<std::string, TConfig> TConfigs;
    std::optional<Zelk::TStates> TStates;
    bool TAutoJoin = false, TAutoClaim = false;
};

struct TScheduledTime {
    DESCRIBED;
    std::optional<int> VersionId;
    std::optional<int64_t> StartingAt, EndingAt;

    bool operator==(const TScheduledTime&) const = default;
};

// Every reply about an event has these two fields:
//
//     std::optional<TScheduledTime> CurrentPeriod;  the running that it is about
//     bool IsFinal = false;                         nothing in it changes any more
//
// and every question names a running by its VersionId, which is the minute of its start; 0 is the one that runs.

// One rotating leaderboard.
struct BrainCloudLeaderboardConfig {
    DESCRIBED;
    std::string LeaderboardId;
    int DbVersion = 0;
    int64_t ResetAt = 0;
    std::string LeaderboardType;
    std::string RotationType;  // the game knows "DAILY", "WEEKLY" and "ADHOC"
    int RetainedCount = 0;
    std::optional<bool> PacerEnabled;
    std::vector<Zelk::PacerConfig> PacerConfig;
    RawJson Data;
    int NumDaysToRotate = 0;
    std::string EntryType;
    base::OrderedMap<std::string, TConfig> TConfigs;
    std::optional<Zelk::TStates> TStates;
    bool TAutoJoin = false, TAutoClaim = false, TEnabled = false, TTemplateOnly = false;
    std::optional<int64_t> Expiry;
    int CurrentVersionId = 0;
    std::optional<Period> CurrentPeriod;
    std::vector<Zelk::TScheduled> TScheduled;
};

// For a Period, a TScheduled or a TScheduledTime. The start belongs to it and the end does not; an absent one is 1970.
template <class Window>
bool ContainsTime(const Window& window, base::Moment time, int startOffsetInSeconds = 0, int endOffsetInSeconds = 0) {
    const int64_t now = time.time_since_epoch().count();
    return std::optional<int64_t>(window.StartingAt).value_or(0) <= now - startOffsetInSeconds * int64_t(1000) &&
           now - endOffsetInSeconds * int64_t(1000) < std::optional<int64_t>(window.EndingAt).value_or(0);
}

}  // namespace Zelk
