// What the game asks about team events: the boards of its team, and nudges.
#include "protocol/backend/OrdinaryRefusals.h"
#include "server/Handlers.h"
#include "server/chat/Mates.h"
#include "server/teamevents/MadeUpScores.h"
#include "server/teamevents/TeamNudges.h"

#include <algorithm>
#include <climits>

namespace Zelk::server {

// What somebody has given a team stays with it when they leave.
SERVER_TABLES("team events", R"(
    CREATE TABLE team_event_scores (episode_id TEXT NOT NULL, team_id TEXT NOT NULL, profile_id TEXT NOT NULL,
        score INTEGER NOT NULL, PRIMARY KEY (episode_id, team_id, profile_id));
    CREATE INDEX team_event_scores_by_player ON team_event_scores (profile_id);
    CREATE TABLE team_event_closed (episode_id TEXT NOT NULL, team_id TEXT NOT NULL, PRIMARY KEY (episode_id, team_id));
)");
GOES_ALONG(team_event_scores, profile_id);

// When the score of a made-up mate was last worked out. Where it is 0, nobody knows.
SERVER_TABLES("team events 2", R"(
    CREATE TABLE scores_counted (score INTEGER PRIMARY KEY, counted_at INTEGER NOT NULL);
    INSERT INTO scores_counted SELECT rowid, 0 FROM team_event_scores WHERE profile_id LIKE 'made-up-%';
    CREATE TABLE team_event_ends (episode_id TEXT NOT NULL, team_id TEXT NOT NULL, closed_at INTEGER NOT NULL,
        PRIMARY KEY (episode_id, team_id));
)");
// In files of an earlier release, "team events 2" has added columns instead.
SERVER_TABLES("team events 3", R"(
    CREATE TABLE IF NOT EXISTS scores_counted (score INTEGER PRIMARY KEY, counted_at INTEGER NOT NULL);
    INSERT OR IGNORE INTO scores_counted SELECT team_event_scores.rowid, counted_at
        FROM team_event_scores NATURAL LEFT JOIN (SELECT NULL AS counted_at) WHERE counted_at NOT NULL;
    CREATE TABLE IF NOT EXISTS team_event_ends (episode_id TEXT NOT NULL, team_id TEXT NOT NULL,
        closed_at INTEGER NOT NULL, PRIMARY KEY (episode_id, team_id));
    INSERT OR IGNORE INTO team_event_ends SELECT episode_id, team_id, closed_at
        FROM team_event_closed NATURAL LEFT JOIN (SELECT NULL AS closed_at) WHERE closed_at NOT NULL;
)");
// The column named score holds the rowid of a row in team_event_scores, not points. The scores
// must go first, because the second statement removes the list by which they are found. Until a
// team's event is decided, its next board works out the missing ones of present mates again.
IS_PUT_RIGHT(scores_counted, counted_at, R"(
    DELETE FROM team_event_scores
        WHERE rowid IN (SELECT score FROM scores_counted WHERE counted_at NOT BETWEEN ?1 AND ?2);
    DELETE FROM scores_counted WHERE counted_at NOT BETWEEN ?1 AND ?2;
)");
IS_TAKEN_BACK(team_event_ends, closed_at);

namespace {

enum TeamEventRefusal { NoSuchTeamEvent = 1, ImpossibleScore };

// Refuses an event that has not begun, and one of the other kind, so that a battle cannot be
// reached through the calls for the cooperative event or the other way round.
TeamEpisode EpisodeNamed(Call& call, const std::string& eventId, bool isBattle, int version = -1) {
    const auto episode = TeamEpisode::Find(call, eventId, version);
    if (!episode) throw BackendError(400, PeriodRefused, "this team event does not run");
    if (episode->IsBattle() != isBattle) throw BackendError(400, NoSuchTeamEvent, "there is no such team event");
    return *episode;
}

// Without a version the search gives the running that began last, which may already be over.
TeamEpisode RunningEpisode(Call& call, const std::string& eventId, bool isBattle) {
    const TeamEpisode episode = EpisodeNamed(call, eventId, isBattle);
    if (!episode.span.Contains(call.now)) throw BackendError(400, PeriodRefused, "this team event is over");
    return episode;
}

// After the end that is the team in which the sender has scored: whoever was away for long has lost his place there.
Team TeamInEvent(Call& call, const TeamEpisode& episode) {
    // Taken before the team catches up, so it still names the sender's team even if that should
    // cost him his place.
    const std::string current = Teams::IdOf(call, call.Sender());
    if (!current.empty()) Mates(call, current).CatchUp();
    if (call.now >= episode.span.end) {
        // The comparison yields 1 or 0, so a score in the current team comes first whatever its
        // height; failing that, the highest score in another team decides.
        const auto scored =
            call.db.First(R"(SELECT team_id FROM team_event_scores WHERE episode_id = ? AND profile_id = ?
                                             ORDER BY team_id = ? DESC, score DESC)",
                          episode.Id(), call.Sender(), current);
        // If that team no longer exists, a bare one with its id is enough to read the stored
        // scores.
        if (scored) return Teams::Find(call, scored->Text(0)).value_or(Team{.id = scored->Text(0)});
    }
    // Reached while the episode runs, and after its end by those who have not scored.
    if (auto team = Teams::Of(call, call.Sender())) return std::move(*team);
    throw BackendError(400, Overtaken, "the player is in no team");
}

// False if it was no lower before.
bool KeepHighestScore(Call& call, const TeamEpisode& episode, const Team& team, const std::string& profileId,
                      int score) {
    // With 40 stored, 35 changes no row and gives false, while 50 gives true. A score of 0 is not
    // stored; the board adds such members by itself. The update keeps the rowid, to which
    // scores_counted refers; replacing the row would give it a new one.
    return score > 0 &&
           call.db.Run(R"(INSERT INTO team_event_scores (episode_id, team_id, profile_id, score) VALUES (?, ?, ?, ?)
                          ON CONFLICT DO UPDATE SET score = excluded.score WHERE excluded.score > score)",
                       episode.Id(), team.id, profileId, score) > 0;
}

// From then on all see the same places.
bool IsDecided(Call& call, const TeamEpisode& episode, const Team& team) {
    return call.db.First("SELECT 1 FROM team_event_ends WHERE episode_id = ? AND team_id = ?", episode.Id(), team.id)
        .has_value();
}

bool HasReachedLastChest(Call& call, const TeamEpisode& episode, const Team& team) {
    const auto& chests = episode.event->MilestoneConfigs;
    // Counts the stored scores of everybody, also of those who have left. An event without chests
    // cannot be decided this way.
    return !chests.empty() &&
           call.db.Number("SELECT sum(score) FROM team_event_scores WHERE episode_id = ? AND team_id = ?", episode.Id(),
                          team.id) >= chests.back().Scores;
}

// The mates' scores are stored, so that none falls when the team changes. The first call after the end is the last.
void BringMatesUpToDate(Call& call, const TeamEpisode& episode, const Team& team) {
    // Besides freezing the scores, this keeps the insert at the end from meeting a row with the
    // same key.
    if (IsDecided(call, episode, team)) return;
    for (const auto& [profileId, score] : MadeUpScores(call, episode).OfMates(team)) {
        // The time is renewed only when the score has risen. A lower result, as when a larger team
        // leaves less for each, changes nothing.
        if (KeepHighestScore(call, episode, team, profileId, score))
            call.db.Run(R"(INSERT OR REPLACE INTO scores_counted (score, counted_at)
                           SELECT rowid, ? FROM team_event_scores
                           WHERE episode_id = ? AND team_id = ? AND profile_id = ?)",
                        call.Milliseconds(), episode.Id(), team.id, profileId);
    }
    // Comes after the mates' scores are stored, so that they count towards the last chest.
    // Reaching it decides the event even while the episode runs, and scores sent in later are then
    // ignored.
    if (call.now >= episode.span.end || HasReachedLastChest(call, episode, team))
        call.db.Run("INSERT INTO team_event_ends (episode_id, team_id, closed_at) VALUES (?, ?, ?)", episode.Id(),
                    team.id, call.Milliseconds());
}

BCTeamEventMembersData MemberOnBoard(Call& call, const Person& person, int score) {
    return {person.profileId,       score,
            person.picture,         person.name,
            person.SocialSummary(), EventExtraData{score, TeamNudges::LastReceivedBy(call, person.profileId)}};
}

// Brings the stored scores up to date before reading them, and may thereby freeze them. A score
// that is still to count must therefore be stored before this is called.
BCTeamEventData BoardOfTeam(Call& call, const TeamEpisode& episode, const Team& team) {
    BringMatesUpToDate(call, episode, team);
    BCTeamEventData board;
    board.LocalLeaderboardId = episode.Id();
    board.LocalLeaderboardVersion = episode.Version();
    board.OwnTeamUid = team.id;

    const Population population(call);
    // Added up in 64 bits and cut to the range of an int only at the end.
    int64_t total = 0;
    // The id settles equal scores, so that their places do not change from call to call.
    for (const Row& row : call.db.Rows(R"(SELECT profile_id, score FROM team_event_scores
                                          WHERE episode_id = ? AND team_id = ? ORDER BY score DESC, profile_id)",
                                       episode.Id(), team.id)) {
        total += row.Long(1);
        // The points are already in the total: somebody who can no longer be found has no line on
        // the board, but the team keeps what he gave.
        if (const auto person = population.FindAnybody(row.Text(0)))
            board.Members.push_back(MemberOnBoard(call, *person, row.Int(1)));
    }
    board.TeamScore = int(std::min<int64_t>(total, INT_MAX));
    // Members without a stored score follow with 0, so they stand below all who have scored.
    for (const Person& person : Teams::MembersOf(call, team)) {
        if (std::ranges::find(board.Members, person.profileId, &BCTeamEventMembersData::PlayerId) ==
            board.Members.end())
            board.Members.push_back(MemberOnBoard(call, person, 0));
    }
    board.CurrentPeriod = OnTheWire(episode.span);
    // Goes by the clock alone. A team that is decided early by its last chest still gets a board
    // that is not final.
    board.IsFinal = call.now >= episode.span.end;
    if (episode.IsBattle()) board.Teams = MadeUpScores(call, episode).OfRivals(team.id);
    board.Teams.push_back({team.id, team.name, *board.TeamScore, team.summary});
    return board;
}

// The question names its episode, or else that of the board in the save.
template <class Input>
int VersionIn(const Input& input) {
    // A version of 0 counts as not given. If both are 0, TeamEpisode::Find takes the running that
    // began last.
    return input.periodVersion != 0 ? input.periodVersion : input.localLeaderboardVersion;
}

BCTeamEventData GetCoopBoard(Call& call, const BCTeamCoopInput& input) {
    const TeamEpisode episode = EpisodeNamed(call, input.eventId, false, VersionIn(input));
    return BoardOfTeam(call, episode, TeamInEvent(call, episode));
}

BCTeamEventData GetBattleBoard(Call& call, const BCTeamVsTeamInput& input) {
    const TeamEpisode episode = EpisodeNamed(call, input.eventId, true, VersionIn(input));
    const Team team = TeamInEvent(call, episode);
    const BCTeamEventData board = BoardOfTeam(call, episode, team);
    // The board is complete by now, so a nudge that comes of this can show on the next one at the
    // earliest.
    TeamNudges::LetMateNudge(call, episode, team.id, board);
    return board;
}

// What was won in time may come late, until the first board after the end has frozen the scores.
template <bool isBattle>
BCTeamEventData SubmitTeamScore(Call& call, const BCTeamScoreInput& input) {
    if (input.score < 0) throw BackendError(400, ImpossibleScore, "a score cannot be negative");
    // A named version may be over, which lets late scores in; without one the episode must still
    // be running, or old points could land in a wrong one.
    const TeamEpisode episode = input.periodVersion != 0
                                    ? EpisodeNamed(call, input.eventId, isBattle, input.periodVersion)
                                    : RunningEpisode(call, input.eventId, isBattle);
    const Team team = TeamInEvent(call, episode);
    // Stored before the board is made, since the first board after the end freezes the scores and
    // would shut this one out. Once decided, the score is dropped without an error and the sender
    // gets the board as it stands.
    if (!IsDecided(call, episode, team)) KeepHighestScore(call, episode, team, call.Sender(), input.score);
    return BoardOfTeam(call, episode, team);
}

BCTeamEventStatus GetBattleStatus(Call& call, const BCTeamEventInput& input) {
    // An event that is unknown, over or no battle gives 0 here, where the other calls refuse it
    // with an error.
    const auto episode = TeamEpisode::Find(call, input.eventId);
    return {episode && episode->IsBattle() && episode->span.Contains(call.now) ? 1 : 0};
}

BCTeamNudgeResponseData NudgeTeamMate(Call& call, const BCNudgeInput& input) {
    const Team team = TeamInEvent(call, RunningEpisode(call, input.eventId, true));
    // Checked against the team in the running event, so neither the sender nor a player outside it
    // can be nudged.
    if (input.playerId == call.Sender() || !team.Find(input.playerId))
        throw BackendError(400, Overtaken, "only a team mate can be nudged");
    // A nudge that comes too soon is an ordinary answer with its own code, not an exception.
    if (TeamNudges::TrySend(call, team.id, call.Sender(), input.playerId)) return {200, TeamNudgeError::NoError};
    return {400, TeamNudgeError::NudgedRecently};
}

// The team keeps the points, but no longer under that player's id.
void DisownTeamScores(Call& call, const std::string& profileId) {
    // The rowid makes each new id unique, so row 17 becomes "gone 17" and several scores of one
    // player do not collide under the table's key.
    call.db.Run("UPDATE team_event_scores SET profile_id = 'gone ' || rowid WHERE profile_id = ?", profileId);
}

}  // namespace

SERVER_CALL(Backend::FetchTeamCoopEvent, GetCoopBoard);
// The flag is all that sets this apart from the submission for battles; through it an event of the
// wrong kind is refused.
SERVER_CALL(Backend::SubmitTeamCoopEventScore, SubmitTeamScore<false>);
SERVER_CALL(Backend::FetchTeamVsTeamEvent, GetBattleBoard);
SERVER_CALL(Backend::SubmitTeamVsTeamEventScore, SubmitTeamScore<true>);
SERVER_CALL(Backend::FetchTeamVsTeamStatus, GetBattleStatus);
SERVER_CALL(Backend::NudgeTeamMember, NudgeTeamMate);
// After a reset the player can score anew in a running episode, beside the disowned points, which
// still count for the team.
SERVER_HOOK(ProgressReset, DisownTeamScores);
SERVER_HOOK(Deleting, DisownTeamScores);

}  // namespace Zelk::server
