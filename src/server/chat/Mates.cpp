/*
 * Gives the made-up members of a team a life of their own, though nothing here runs by itself. The
 * hourly planning and the methods that answer real players write deeds with a due time into
 * mate_plans, and CatchUp, when somebody calls it, takes out those that are due and carries them
 * out in order. Meanwhile _time stands at the moment of the deed at hand and not at the present,
 * so whatever follows from a deed is reckoned from there. Who acts and what they say is drawn with
 * _dice.
 */
#include "server/chat/Mates.h"

#include "base/Format.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/chat/Chatter.h"
#include "server/population/Habits.h"
#include "server/teams/Teams.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>

namespace Zelk::server {

// The subject's meaning depends on the deed: a message's id for Help and React, the words for Say,
// the name of another deed for CallAgain. In mate_hours, planned is a number of hours since 1970,
// not milliseconds. The key of mate_lines is what keeps a team from hearing a line twice.
SERVER_TABLES("chat mates", R"(
    CREATE TABLE mate_plans (team_id TEXT NOT NULL REFERENCES teams ON DELETE CASCADE, due_at INTEGER NOT NULL,
        deed TEXT NOT NULL, actor TEXT NOT NULL, subject TEXT NOT NULL);
    CREATE INDEX mate_plans_by_time ON mate_plans (team_id, due_at);
    CREATE TABLE mate_hours (team_id TEXT PRIMARY KEY REFERENCES teams ON DELETE CASCADE, planned INTEGER NOT NULL);
    CREATE TABLE mate_lines (team_id TEXT NOT NULL REFERENCES teams ON DELETE CASCADE, line TEXT NOT NULL,
        said_at INTEGER NOT NULL, PRIMARY KEY (team_id, line));
)");
// When each player last got the gifts of a newcomer.
SERVER_TABLES("chat welcomes", R"(
    CREATE TABLE mate_welcomes (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        given_at INTEGER NOT NULL);
)");
GOES_ALONG(mate_welcomes, profile_id);
COUNTS_AS_NOW(mate_welcomes, given_at);

// Here plan is the rowid of a row in mate_plans. SQLite may give the rowid of a deleted row to a
// new one, so the trigger has to clear the old entry, or the next insert with that number would
// break the primary key.
SERVER_TABLES("chat mates 2", R"(
    CREATE TABLE plans_made (plan INTEGER PRIMARY KEY, made_at INTEGER NOT NULL);
    CREATE TRIGGER plans_made_go_with_plans AFTER DELETE ON mate_plans BEGIN
        DELETE FROM plans_made WHERE plan = OLD.rowid;
    END;
)");
// In files of an earlier release, "chat mates 2" has added a column instead.
SERVER_TABLES("chat mates 3", R"(
    CREATE TABLE IF NOT EXISTS plans_made (plan INTEGER PRIMARY KEY, made_at INTEGER NOT NULL);
    CREATE TRIGGER IF NOT EXISTS plans_made_go_with_plans AFTER DELETE ON mate_plans BEGIN
        DELETE FROM plans_made WHERE plan = OLD.rowid;
    END;
    INSERT OR IGNORE INTO plans_made SELECT mate_plans.rowid, made_at
        FROM mate_plans NATURAL LEFT JOIN (SELECT NULL AS made_at) WHERE made_at NOT NULL;
)");
// Moves a plan along with the time it was made, so its delay stays the same: made at 500,000 and
// due at 560,000, with ?2 at 90,000, it becomes due at 150,000. The plans must be changed first,
// since that needs the old made_at.
IS_PUT_RIGHT(plans_made, made_at, R"(
    UPDATE mate_plans SET due_at = due_at - plans_made.made_at + ?2 FROM plans_made
        WHERE plan = mate_plans.rowid AND plans_made.made_at NOT BETWEEN ?1 AND ?2;
    UPDATE plans_made SET made_at = ?2 WHERE made_at NOT BETWEEN ?1 AND ?2;
)");
// Older plans do not tell when they were made, but none waits for longer than a week.
IS_PUT_RIGHT(mate_plans, due_at, R"(
    DELETE FROM mate_plans WHERE rowid NOT IN (SELECT plan FROM plans_made) AND due_at > ?2 + 7 * 24 * 3600 * 1000)");
// An earlier one is no matter: they catch up.
IS_PUT_RIGHT(mate_hours, planned, "UPDATE mate_hours SET planned = ?2 WHERE planned > ?2", std::chrono::hours(1));
IS_TAKEN_BACK(mate_lines, said_at);

namespace {

// In seconds, as Plan takes them. _time and the times in the tables are in milliseconds, so
// anything added to or compared with them needs the factor 1000.
constexpr int minute = 60, hour = 3600;
constexpr int64_t millisecondsOfHour = hour * 1000;
constexpr int hoursCaughtUp = 18;  // what lies further back would have left the history anyway
constexpr int quietBeforeVisitTalk = 20 * minute;
// How likely each is in an hour.
constexpr float talkChance = 0.7f, requestChance = 0.4f, postChance = 0.08f, purchaseChance = 0.06f,
                nudgeChance = 0.03f;
// Seconds until each of the mates comes whom a founded team gets.
constexpr int newcomers[] = {12,   30,       55,       2 * minute, 4 * minute, 9 * minute, 25 * minute,
                             hour, 3 * hour, 7 * hour, 16 * hour,  30 * hour,  50 * hour,  80 * hour};

}  // namespace

// The last message's number is part of the key, so that calls of the same moment do not draw the same.
Mates::Mates(Call& call, std::string teamId)
    : _call(call),
      _teamId(std::move(teamId)),
      _time(call.Milliseconds()),
      _dice(call.Kept<Cast>().DiceFor(
          fmt::format("mates {} {} {}", _teamId, _time, call.db.Number("SELECT max(id) FROM chat_messages")))) {}

// A real member is one with an account. In a team without any, the plans lie still until one is
// there again, so empty teams cost no work.
void Mates::CatchUp() {
    const bool hasRealMember =
        _call.db.First("SELECT 1 FROM team_members JOIN accounts USING (profile_id) WHERE team_id = ?", _teamId)
            .has_value();
    if (hasRealMember) WakeUp();
}

void Mates::WakeUp() {
    // Comes before the loop, because hours that were missed get plans in the past, which then have
    // to be done in turn with the older ones.
    const bool isNewHour = PlanHours();
    // Takes one plan at a time, since a deed may make further plans that are already due and
    // belong between the others. The plan is deleted as it is read, so it is not done twice. Of
    // plans for the same moment, the one made first goes first.
    while (const auto plan = _call.db.First(R"(DELETE FROM mate_plans WHERE rowid =
                   (SELECT rowid FROM mate_plans WHERE team_id = ? AND due_at <= ? ORDER BY due_at, rowid LIMIT 1)
                   RETURNING due_at, deed, actor, subject)",
                                            _teamId, _call.Milliseconds())) {
        _time = plan->Long(0);
        // A deed whose name is no longer known is dropped, as its plan is already deleted.
        if (const auto deed = base::Parse<MateDeed>(plan->Text(1))) Do(*deed, plan->Text(2), plan->Text(3));
    }
    // Back to the present, since PlanHours and the deeds have moved _time and what follows must
    // reckon from now.
    _time = _call.Milliseconds();
    // Going through the members and looking for newcomers is done once an hour and not with every
    // poll.
    if (!isNewHour) return;
    RemoveInactivePlayers();
    PlanNewcomers();
}

// Reckons from _time, which during catching up is the due time of the current deed. The deed is
// stored by name, and queries here look for names such as 'Say' and 'Join', so a renamed MateDeed
// must be changed there too and loses its old plans.
void Mates::Plan(MateDeed deed, int inSeconds, const std::string& actor, const std::string& subject) {
    _call.db.Run("INSERT INTO mate_plans (team_id, due_at, deed, actor, subject) VALUES (?, ?, ?, ?, ?)", _teamId,
                 _time + int64_t(inSeconds) * 1000, base::NameOf(deed), actor, subject);
    // Must follow the insert directly: another insert in between would change last_insert_rowid.
    _call.db.Run("INSERT INTO plans_made (plan, made_at) VALUES (last_insert_rowid(), ?)", _time);
}

// --- Their own day

bool Mates::PlanHours() {
    const int64_t thisHour = _call.Milliseconds() / millisecondsOfHour;
    const int64_t planned = _call.db.Number("SELECT planned FROM mate_hours WHERE team_id = ?", _teamId);
    // Also holds when the clock has been set back, so that hours are not planned twice.
    if (planned >= thisHour) return false;
    _call.db.Run("INSERT OR REPLACE INTO mate_hours (team_id, planned) VALUES (?, ?)", _teamId, thisHour);
    // With the present hour 1000 and 990 planned last, hours 991 to 1000 get their plans. If 900
    // was the last, it starts at 982, and what lies between is left out.
    for (int64_t one = std::max(planned + 1, thisHour - hoursCaughtUp); one <= thisHour; one++) {
        // Plans are spread from the start of their hour. In the present hour some may thus be due
        // already, and the loop in WakeUp does them at once; the others wait.
        _time = one * millisecondsOfHour;
        PlanHour();
    }
    return true;
}

// Each deed is drawn on its own and comes at most once an hour from here. A chance of 0.7 makes
// about 17 talks a day, one of 0.08 about two posts.
void Mates::PlanHour() {
    for (const auto& [deed, chance] : {std::pair(MateDeed::Talk, talkChance),
                                       {MateDeed::AskForLives, requestChance},
                                       {MateDeed::Post, postChance},
                                       {MateDeed::SharePurchase, purchaseChance},
                                       {MateDeed::Nudge, nudgeChance}}) {
        if (_dice.Chance(chance)) Plan(deed, _dice.Range(0, hour));
    }
}

// An owner stays until another real player is there to lead, so that no team vanishes under somebody's eyes; and so
// does whoever asks, since a clock that jumps ahead while the game is open makes a long absence of a moment.
void Mates::RemoveInactivePlayers() {
    const bool canBeLed = Teams::Find(_call, _teamId).value().IsPlayed();
    // The three plain question marks take the numbers 1 to 3, so ?4 is the time limit, used twice.
    // A player is absent only if both their last activity and their last poll lie before it.
    for (const Row& player : _call.db.Rows(R"(SELECT profile_id FROM team_members JOIN accounts USING (profile_id)
                                              WHERE team_id = ? AND (role != ? OR ?) AND last_active < ?4 AND
                                              profile_id NOT IN (SELECT profile_id FROM listeners WHERE polled_at >= ?4))",
                                           _teamId, int(BCGroupRole::OWNER), canBeLed,
                                           _time - std::chrono::milliseconds(Team::longestAbsence).count())) {
        if (_call.IsFrom(player.Text(0))) continue;
        Chat().Announce(MessageType::KickInactiveFromTeam, player.Text(0));
        Teams::RemoveAbsent(_call, player.Text(0));
    }
}

// --- What real players have done

void Mates::OnFounded(const std::string& founderId) {
    PlanNewcomers();
    // By then the first three newcomers, due after 12, 30 and 55 seconds, can be there to ask.
    if (IsFirstWelcomeOfDay(founderId)) Plan(MateDeed::AskForLives, _dice.Range(70, 100));
}

// The game shows only requests and gifts that are younger than the membership, so the newcomer gets one of each soon.
// Both are worth coins, so whoever goes from team to team is only greeted.
void Mates::OnJoined(const std::string& playerId) {
    const std::vector<std::string> greeters = Some(2);
    for (size_t i = 0; i < greeters.size(); i++) {
        // The first greeter begins after 2 seconds, the second after 11, so that they do not write
        // at once. DrawFresh gives them different lines.
        PlanAnswer(Chatter::Of(_call, _teamId).welcomes, 2 + 9 * int(i), playerId, greeters[i]);
    }
    if (!IsFirstWelcomeOfDay(playerId)) return;
    Plan(MateDeed::AskForLives, _dice.Range(25, 40));
    Plan(MateDeed::SharePurchase, _dice.Range(2 * minute, 4 * minute));
}

// Asks and notes in one step, so a second call for the same welcome gives false. A new player is
// inserted and an old entry renewed, either of which changes a row. Within 24 hours of the last
// welcome the WHERE stops the update, no row changes, and the answer is false. An entry from the
// future does not count.
bool Mates::IsFirstWelcomeOfDay(const std::string& playerId) {
    return _call.db.Run(R"(INSERT INTO mate_welcomes (profile_id, given_at) VALUES (?1, ?2)
                           ON CONFLICT DO UPDATE SET given_at = ?2 WHERE given_at NOT BETWEEN ?2 - ?3 AND ?2)",
                        playerId, _time, 24 * millisecondsOfHour) > 0;
}

void Mates::OnVisit() {
    // Whoever opens the chat should not find it deserted, so two to five mates come online if none
    // is.
    if (Online().empty()) {
        for (const std::string& mate : Some(_dice.Range(2, 5))) ComeOnline(mate);
    }
    // The time at which a line was last drawn, which is shortly before it is said.
    const int64_t lastLine = _call.db.Number("SELECT max(said_at) FROM mate_lines WHERE team_id = ?", _teamId);
    const bool isTalkComing =
        _call.db.Number("SELECT count(*) FROM mate_plans WHERE team_id = ? AND deed = 'Talk' AND due_at < ?", _teamId,
                        _time + 2 * minute * 1000) > 0;
    // If the last line was drawn 25 minutes ago and no talk is due within two minutes, one begins
    // 15 to 90 seconds from now. Without these conditions, opening the chat again and again would
    // set off talk after talk.
    if (!isTalkComing && _time - lastLine > quietBeforeVisitTalk * 1000) Plan(MateDeed::Talk, _dice.Range(15, 90));
}

void Mates::OnMessage(const BCMessageData& message) {
    const Chatter& chatter = Chatter::Of(_call, _teamId);
    const std::string author = AuthorOf(message);
    switch (TypeOf(message)) {
    case MessageType::AskForLives:
        // As many helpers as a request can take, if the team has that many mates, spread over 5 to
        // 50 seconds.
        return PlanHelps(message, MostHelpsOfRequest, 5, 50);
    case MessageType::IAPShared:
        return PlanAnswer(chatter.thanksForGifts, _dice.Range(5, 20), author);
    case MessageType::Attachment:
        PlanReactions(message, _dice.Range(1, 4));
        return PlanAnswer(chatter.compliments, _dice.Range(4, 12), author);
    case MessageType::IceBreakerAnswer:
        return PlanReactions(message, _dice.Range(1, 3));
    case MessageType::Regular:
        PlanReactions(message, _dice.Range(0, 3));
        // Nobody cuts into a mate's sentence, so several lines in a row get one answer.
        if (_call.db.Number("SELECT count(*) FROM mate_plans WHERE team_id = ? AND deed = 'Say' AND due_at < ?",
                            _teamId, _time + 15'000) == 0) {
            // Say a player writes at second 0 and a mate is to answer at second 8. Their next line
            // at second 3 finds that plan within 15 seconds and gets reactions at most. If no
            // answer fits, the list is empty and nobody speaks.
            PlanAnswer(chatter.AnswersTo(message.content.text), _dice.Range(2, 7), author);
        }
        return;
    default:
        return;
    }
}

void Mates::OnHelped(const std::string& askerId, const std::string& helperId) {
    // Real players say their own thanks, so only an asker from the cast goes on, and six times out
    // of ten. The asker is the speaker here and the helper the one addressed.
    if (_call.Kept<Cast>().Find(askerId) && _dice.Chance(0.6f)) {
        PlanAnswer(Chatter::Of(_call, _teamId).thanksForLives, _dice.Range(3, 12), helperId, askerId);
    }
}

// --- Plans that are made of several

// When some have gone, because nobody had been there for long, others come. But for whomever the leaders have removed
// nobody does.
void Mates::PlanNewcomers() {
    const Team team = Teams::Find(_call, _teamId).value();
    if (!team.IsFounded() || !team.IsPlayed()) return;
    // Counts mates who are there, who were banned and who are on their way. UNION counts a banned
    // one who is also a member once, while UNION ALL keeps every 'coming', though they are all
    // alike. Real players drop out because they have accounts.
    const int64_t known = _call.db.Number(
        R"(SELECT count(*) FROM (SELECT profile_id FROM team_members WHERE team_id = ?1
                                 UNION SELECT profile_id FROM team_bans WHERE team_id = ?1
                                 UNION ALL SELECT 'coming' FROM mate_plans WHERE team_id = ?1 AND deed = 'Join')
           WHERE profile_id NOT IN (SELECT profile_id FROM accounts))",
        _teamId);
    // Fills up to fourteen, starting with the shortest delays. With 11 known, three more come
    // after 12, 30 and 55 seconds. Planned ones count as known, so a later call does not plan them
    // again.
    for (int64_t i = known; i < std::ssize(newcomers); i++) Plan(MateDeed::Join, newcomers[i - known]);
}

void Mates::PlanHelps(const BCMessageData& request, int count, int fromSeconds, int toSeconds) {
    // Some names a mate once at most and leaves out the asker, so no helper is planned twice for a
    // request.
    for (const std::string& helper : Some(count, AuthorOf(request))) {
        Plan(MateDeed::Help, _dice.Range(fromSeconds, toSeconds), helper, request.msgId);
    }
}

void Mates::PlanReactions(const BCMessageData& message, int count) {
    for (const std::string& mate : Some(count, AuthorOf(message)))
        Plan(MateDeed::React, _dice.Range(3, 40), mate, message.msgId);
}

// Shows the mate typing before the line appears, longer for longer lines. With 45 bytes begun at
// second 10, it is said at 10 + 2 + 3 = 15. Returns that second, so that the next line can follow
// it.
int Mates::PlanLine(const std::string& line, int inSeconds, const std::string& actor) {
    const int said = inSeconds + 2 + int(line.size()) / 15;
    Plan(MateDeed::Type, inSeconds, actor);
    Plan(MateDeed::Say, said, actor, line);
    return said;
}

void Mates::PlanTalk(const std::vector<std::string>& lines, int inSeconds, const std::string& opener) {
    const std::string speakers[] = {opener, Anybody(opener)};
    for (size_t i = 0; i < lines.size() && !speakers[i % 2].empty(); i++) {
        const std::string line = base::Format(lines[i], Chat().NameOf(speakers[1 - i % 2]));
        // The next line starts 5 to 40 seconds after this one is said, so the delays add up
        // through the talk.
        inSeconds = PlanLine(line, inSeconds, speakers[i % 2]) + _dice.Range(5, 40);
    }
}

void Mates::PlanAnswer(const std::vector<std::string>& lines, int inSeconds, const std::string& toWhom,
                       const std::string& actor) {
    const std::string speaker = actor.empty() ? Anybody(toWhom) : actor;
    // Before DrawFresh, so that no line is used up when nobody is there to say it.
    if (speaker.empty()) return;
    // If all the lines have been used within the last 25 hours, the mate stays silent rather than
    // repeat one.
    if (const auto line = DrawFresh(lines))
        PlanLine(base::Format(lines[*line], Chat().NameOf(toWhom)), inSeconds, speaker);
}

// --- Who, and what

std::vector<std::string> Mates::Some(int count, const std::string& except) {
    const Cast& cast = _call.Kept<Cast>();
    // The moment of the deed and not the present, so that in catching up those act who would have
    // been playing then.
    const base::Moment time{std::chrono::milliseconds(_time)};
    const std::vector<std::string> online = Online();
    std::vector<std::pair<int, std::string>> drawn;
    // A fixed order, so that the same draws fall to the same mates.
    for (const Row& member :
         _call.db.Rows("SELECT profile_id FROM team_members WHERE team_id = ? AND profile_id != ? ORDER BY rowid",
                       _teamId, except)) {
        const auto mate = cast.Find(member.Text(0));
        if (!mate) continue;
        const bool isHere = Habits::IsPlaying(*mate, time) || std::ranges::count(online, mate->profileId) > 0;
        // The lowest numbers win. A mate who is here draws below 150 or so, an absent one up to
        // 1000, so those present mostly come first, while an absent one gets there in about 15 of
        // 100 draws.
        drawn.emplace_back(_dice.Range(0, isHere ? 150 : 1000), mate->profileId);
    }
    std::ranges::sort(drawn);
    std::vector<std::string> mates;
    // May give fewer than count, or none, in a small team. Callers have to bear that.
    for (int i = 0; i < count && i < std::ssize(drawn); i++) mates.push_back(drawn[size_t(i)].second);
    return mates;
}

std::string Mates::Anybody(const std::string& except) {
    const std::vector<std::string> one = Some(1, except);
    return one.empty() ? std::string() : one.front();
}

// A mate has to wait while a CallAgain plan with this deed as its subject exists for them. Gives
// an empty text if all have to wait, or if there is no mate.
std::string Mates::AnybodyWhoMayCall(MateDeed call) {
    for (const std::string& mate : Some(INT_MAX)) {
        if (!_call.db.First(R"(SELECT 1 FROM mate_plans WHERE team_id = ? AND actor = ? AND deed = 'CallAgain'
                               AND subject = ?)",
                            _teamId, mate, base::NameOf(call)))
            return mate;
    }
    return {};
}

// The plan serves as a mark: AnybodyWhoMayCall passes over this mate until it falls due and WakeUp
// takes it out of the table.
void Mates::WaitWithNext(MateDeed call, const std::string& actor, int seconds) {
    Plan(MateDeed::CallAgain, seconds, actor, std::string(base::NameOf(call)));
}

// A line is said up to a few minutes after it was drawn, hence an hour more than a day.
std::optional<size_t> Mates::DrawFresh(const std::vector<std::string>& lines) {
    _call.db.Run("DELETE FROM mate_lines WHERE team_id = ? AND said_at < ?", _teamId, _time - 25 * millisecondsOfHour);
    // Starts at a random line and goes once round. With four lines and a start at 2, the order is
    // 2, 3, 0, 1.
    const size_t first = size_t(_dice.Range(0, int(lines.size())));
    for (size_t i = 0; i < lines.size(); i++) {
        const size_t place = (first + i) % lines.size();
        // The insert is the test: it changes no row if the team has used this line lately. The
        // line is kept as it is before a name is put in, so saying it to somebody else counts as a
        // repetition too.
        if (_call.db.Run("INSERT OR IGNORE INTO mate_lines (team_id, line, said_at) VALUES (?, ?, ?)", _teamId,
                         lines[place], _time))
            return place;
    }
    return std::nullopt;
}

// A mate is online for as long as their going is planned.
std::vector<std::string> Mates::Online() const {
    std::vector<std::string> mates;
    for (const Row& row : _call.db.Rows(R"(SELECT actor FROM mate_plans JOIN team_members ON actor = profile_id
                                           WHERE mate_plans.team_id = ?1 AND team_members.team_id = ?1 AND deed = 'GoOffline')",
                                        _teamId)) {
        mates.push_back(row.Text(0));
    }
    return mates;
}

// Plans the deed for now, with no particular actor, and catches up at once. Other plans of the
// team that are due are carried out on the way, the earlier ones first. If several players are
// meant, each of their teams gets the deed, and a failure stops at that player.
static std::string LetMateAct(Call& call, const Words& words) {
    const auto deed = base::Parse<MateDeed>(words[1]);
    if (!deed) throw base::BadData("a mate cannot do this");
    for (const std::string& player : Accounts::MeantBy(call, words[0])) {
        const std::string teamId = Teams::IdOf(call, player);
        if (teamId.empty()) throw base::BadData("this player has no team");
        Mates mates(call, teamId);
        mates.Plan(*deed, 0, {}, words.size() > 2 ? words[2] : "");
        mates.CatchUp();
    }
    return {};
}
OPERATOR_COMMAND(
    "mate", "PLAYER DEED [TEXT]",
    "lets a made-up team mate of theirs Talk, Say TEXT, Type, Post, AskForLives, Help, SharePurchase, Nudge or Join",
    LetMateAct);

}  // namespace Zelk::server
