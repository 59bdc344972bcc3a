/*
 * Keeps a log of nudges between team members and posts each new one into the team's chat. TrySend
 * is the one way in for players and made-up mates alike, so the daily limits bind both.
 * LetMateNudge picks a made-up sender by the board and a daily roll of the dice, and AnsweredBy
 * counts from the same log how many nudges have had time to take effect.
 */
#include "server/teamevents/TeamNudges.h"

#include "server/Handlers.h"
#include "server/chat/Mates.h"
#include "server/population/Population.h"

#include <algorithm>

namespace Zelk::server {

// Each index serves one question with its span of time: what somebody has sent, and what somebody
// has received.
SERVER_TABLES("team nudges", R"(
    CREATE TABLE team_nudges (sender TEXT NOT NULL, receiver TEXT NOT NULL, sent_at INTEGER NOT NULL);
    CREATE INDEX team_nudges_by_sender ON team_nudges (sender, sent_at);
    CREATE INDEX team_nudges_by_receiver ON team_nudges (receiver, sent_at);
)");
GOES_ALONG(team_nudges, sender);
GOES_ALONG(team_nudges, receiver);
// Made-up mates have nudged nobody yet.
IS_PUT_RIGHT(team_nudges, sent_at, R"(
    DELETE FROM team_nudges WHERE sent_at NOT BETWEEN ?1 AND ?2 AND sender NOT IN (SELECT profile_id FROM accounts);
    UPDATE team_nudges SET sent_at = ?2 WHERE sent_at NOT BETWEEN ?1 AND ?2;
)",
             std::chrono::seconds(1));

namespace {

constexpr int64_t secondsOfDay = 86400, secondsToAnswer = 600;
constexpr int mostNudgesADay = 3;
constexpr std::chrono::hours matesPatience(6);
constexpr float chanceOfMatesNudge = 0.5f;

int64_t SecondsOf(base::Moment moment) { return moment.time_since_epoch() / std::chrono::seconds(1); }

// Rows go in both directions, so a nudge to the deleted player no longer counts towards its
// sender's three a day either.
void ForgetNudges(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM team_nudges WHERE sender = ? OR receiver = ?", profileId, profileId);
}

}  // namespace

SERVER_HOOK(Deleting, ForgetNudges);

bool TeamNudges::TrySend(Call& call, const std::string& teamId, const std::string& senderId,
                         const std::string& receiverId) {
    // The window is open at its far end: a nudge exactly 86400 seconds old no longer blocks
    // anything. Rows later than now are left out, here and in LastReceivedBy.
    const int64_t dayAgo = call.Seconds() - secondsOfDay;
    const int64_t sent =
        call.db.Number("SELECT count(*) FROM team_nudges WHERE sender = ? AND sent_at > ? AND sent_at <= ?", senderId,
                       dayAgo, call.Seconds());
    if (sent >= mostNudgesADay || LastReceivedBy(call, receiverId) > double(dayAgo)) return false;

    call.db.Run("INSERT INTO team_nudges (sender, receiver, sent_at) VALUES (?, ?, ?)", senderId, receiverId,
                call.Seconds());
    // The mates catch up before the post, so that what they did earlier is not written after it.
    Mates(call, teamId).CatchUp();
    ChatProperties properties;
    properties[ChatMessageAdditionalProperties::TeamVsTeamRecipientUid] = TextProperty(receiverId);
    Channel(call, teamId).Post(senderId, MessageType::NudgeTeamVsTeamEvent, "", std::move(properties));
    return true;
}

double TeamNudges::LastReceivedBy(Call& call, const std::string& profileId) {
    return double(call.db.Number("SELECT max(sent_at) FROM team_nudges WHERE receiver = ? AND sent_at <= ?", profileId,
                                 call.Seconds()));
}

// The last ten minutes do not count yet. With a start at 1000, an end at 10000 and now at 5000,
// nudges from 1000 to 4400 count; at 1300 the upper bound is 700, below the start, and the result
// is 0.
int TeamNudges::AnsweredBy(Call& call, const std::string& profileId, const Occurrence& span) {
    return int(call.db.Number("SELECT count(*) FROM team_nudges WHERE receiver = ? AND sent_at BETWEEN ? AND ?",
                              profileId, SecondsOf(span.start),
                              SecondsOf(std::min(call.now, span.end)) - secondsToAnswer));
}

void TeamNudges::LetMateNudge(Call& call, const TeamEpisode& episode, const std::string& teamId,
                              const BCTeamEventData& board) {
    if (!episode.span.Contains(call.now) || call.now < episode.span.start + matesPatience) return;
    const Population population(call);
    // The key holds the number of the day and not the time, so that asking often within a day does
    // not mean a new key for each call.
    const std::string occasion = episode.Id() + call.Sender() + std::to_string(call.Seconds() / secondsOfDay);
    if (!population.DiceFor(occasion).Chance(chanceOfMatesNudge)) return;

    // The board has the best first, and those on a rewarded place are left in peace.
    const auto own = std::ranges::find(board.Members, call.Sender(), &BCTeamEventMembersData::PlayerId);
    // Places count from 0: with three rewards, index 2 is left in peace and index 3 goes on. A
    // sender who is not on the board gets the index after the last.
    if (own - board.Members.begin() < std::ssize(episode.event->TopPlayersRewards)) return;
    const auto mate = std::find_if(board.Members.begin(), own, [&](const BCTeamEventMembersData& member) {
        return population.Find(member.PlayerId).has_value();
    });
    // The search stopped at the sender's own place, so a mate found here stands above them.
    // Repeated calls are harmless, since TrySend refuses a second nudge within a day.
    if (mate != own) TrySend(call, teamId, mate->PlayerId, call.Sender());
}

}  // namespace Zelk::server
