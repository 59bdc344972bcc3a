/*
 * Lists the members of the schedule types and gives each one its outside key. Members begin with a
 * capital and keys with a small letter, so every field here has a Named. The smaller types nest in
 * the larger ones: a BrainCloudLeaderboardConfig can hold a current Period and lists of
 * PacerConfig and TScheduled.
 */
#include "protocol/backend/Periods.h"

namespace Zelk {

// It is the value type of the TConfigs maps. A Period has TConfigVers instead, which maps to plain
// numbers.
DESCRIBE(TConfig, FIELD(ActiveUpUntil).Named("activeUpUntil"), FIELD(TConfigCode).Named("tConfigCode"));
// Its three holders keep it optional, so an absent block can be told from one whose minutes are
// all 0.
DESCRIBE(TStates, FIELD(EnrolMins).Named("enrolMins"), FIELD(DisallowMins).Named("disallowMins"),
         FIELD(MinMins).Named("minMins"), FIELD(CompMins).Named("compMins"), FIELD(BufferMins).Named("bufferMins"),
         FIELD(AnnouncementMins).Named("announcementMins"));
DESCRIBE(PacerConfig, FIELD(Score).Named("score"), FIELD(PacerLeaderboardTag).Named("pacerLeaderboardTag"),
         FIELD(PacerId).Named("pacerId"));
// Both ends are plain numbers that start at 0. For ContainsTime without offsets, a period from
// 1000 to 2000 holds 1000 and 1999 but not 2000, and one left without an end holds no present
// time.
DESCRIBE(Period, FIELD(VersionId).Named("versionId"), FIELD(StartingAt).Named("startingAt"),
         FIELD(EndingAt).Named("endingAt"), FIELD(RotationType).Named("rotationType"),
         FIELD(NumDaysToRotate).Named("numDaysToRotate"), FIELD(TConfigVers).Named("tConfigVers"),
         FIELD(TState).Named("tState"), FIELD(TAutoJoin).Named("tAutoJoin"), FIELD(TAutoClaim).Named("tAutoClaim"),
         FIELD(TRegistrationStart).Named("tRegistrationStart"), FIELD(TRegistrationEnd).Named("tRegistrationEnd"),
         FIELD(TPlayStart).Named("tPlayStart"), FIELD(TPlayEnd).Named("tPlayEnd"),
         FIELD(TProcessingStartAt).Named("tProcessingStartAt"), FIELD(TProcessingJobId).Named("tProcessingJobId"),
         FIELD(TRegistrationStartJobId).Named("tRegistrationStartJobId"),
         FIELD(TPlayStartJobId).Named("tPlayStartJobId"), FIELD(TPlayEndJobId).Named("tPlayEndJobId"),
         FIELD(TStates).Named("tStates"));
// Unlike a Period, it has no version id.
DESCRIBE(TScheduled, FIELD(StartingAt).Named("startingAt"), FIELD(EndingAt).Named("endingAt"),
         FIELD(TConfigs).Named("tConfigs"), FIELD(TStates).Named("tStates"), FIELD(TAutoJoin).Named("tAutoJoin"),
         FIELD(TAutoClaim).Named("tAutoClaim"));
// Each member is optional, and its equality tells an absent value from a 0.
DESCRIBE(TScheduledTime, FIELD(VersionId).Named("versionId"), FIELD(StartingAt).Named("startingAt"),
         FIELD(EndingAt).Named("endingAt"));
DESCRIBE(BrainCloudLeaderboardConfig, FIELD(LeaderboardId).Named("leaderboardId"), FIELD(DbVersion).Named("dbVersion"),
         FIELD(ResetAt).Named("resetAt"), FIELD(LeaderboardType).Named("leaderboardType"),
         FIELD(RotationType).Named("rotationType"), FIELD(RetainedCount).Named("retainedCount"),
         FIELD(PacerEnabled).Named("pacerEnabled"), FIELD(PacerConfig).Named("pacerConfig"), FIELD(Data).Named("data"),
         FIELD(NumDaysToRotate).Named("numDaysToRotate"), FIELD(EntryType).Named("entryType"),
         FIELD(TConfigs).Named("tConfigs"), FIELD(TStates).Named("tStates"), FIELD(TAutoJoin).Named("tAutoJoin"),
         FIELD(TAutoClaim).Named("tAutoClaim"), FIELD(TEnabled).Named("tEnabled"),
         FIELD(TTemplateOnly).Named("tTemplateOnly"), FIELD(Expiry).Named("expiry"),
         FIELD(CurrentVersionId).Named("currentVersionId"), FIELD(CurrentPeriod).Named("currentPeriod"),
         FIELD(TScheduled).Named("tScheduled"));

}  // namespace Zelk
