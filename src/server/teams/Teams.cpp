/*
 * Stores teams, their members and bans, and hands them out as Team values, which are copies: after
 * a change the team must be read again. The population's teams are copied into the tables once, on
 * first need, and the lookups see to that before they read. Describe turns a Team into what the
 * client receives. Remove keeps two rules: a team without members is deleted, and one whose owner
 * goes gets another. RemoveAbsent also notes the places, so that they can be given back if the
 * time of the loss proves wrong.
 */
#include "server/teams/Teams.h"

#include "server/Handlers.h"
#include "server/chat/Channel.h"
#include "server/population/Population.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk::server {

// Members refer to no account, since most of them are made up.
SERVER_TABLES("teams", R"(
    CREATE TABLE teams (id TEXT PRIMARY KEY, name TEXT NOT NULL, description TEXT NOT NULL, icon TEXT NOT NULL,
        country TEXT NOT NULL, required_level INTEGER NOT NULL, is_public INTEGER NOT NULL);
    CREATE TABLE team_members (profile_id TEXT PRIMARY KEY, team_id TEXT NOT NULL REFERENCES teams ON DELETE CASCADE,
        role INTEGER NOT NULL, joined_at INTEGER NOT NULL, listens INTEGER NOT NULL DEFAULT 0);
    CREATE INDEX team_members_by_team ON team_members (team_id);
    CREATE TABLE team_bans (team_id TEXT NOT NULL REFERENCES teams ON DELETE CASCADE, profile_id TEXT NOT NULL,
        PRIMARY KEY (team_id, profile_id));
    CREATE TABLE team_numbers (last INTEGER NOT NULL);
)");
// Some made-up teams used to be closed, though every team reads as open to all.
SERVER_TABLES("teams 2", "UPDATE teams SET is_public = 1 WHERE id LIKE 'made-up-team-%'");
GOES_ALONG(team_members, profile_id);
IS_COPIED(team_bans, profile_id, "team_id");
COUNTS_AS_NOW(team_members, joined_at);

// A player may have several rows here, one for each time a place was noted. They vanish with their
// team.
SERVER_TABLES("teams 3", R"(
    CREATE TABLE former_places (profile_id TEXT NOT NULL, team_id TEXT NOT NULL REFERENCES teams ON DELETE CASCADE,
        role INTEGER NOT NULL, joined_at INTEGER NOT NULL, lost_at INTEGER NOT NULL);
)");
GOES_ALONG(former_places, profile_id);
MAY_LIE_AHEAD(former_places, joined_at);
// The newest note goes in first, then older ones for the same team overwrite the role, so the
// oldest role wins. Say A, the owner, was removed and B, an admin, took over: A returns as owner
// and B's note makes B an admin again. If A is in another team by now, the second statement makes
// one of the returned members owner. The notes are deleted last because both statements read them.
IS_PUT_RIGHT(former_places, lost_at, R"(
    INSERT INTO team_members (profile_id, team_id, role, joined_at)
        SELECT profile_id, team_id, role, joined_at FROM former_places
        WHERE lost_at NOT BETWEEN ?1 AND ?2
            AND (profile_id IN (SELECT profile_id FROM accounts) OR profile_id LIKE 'made-up-%')
        ORDER BY rowid DESC ON CONFLICT DO UPDATE SET role = excluded.role WHERE team_id = excluded.team_id;
    -- An owner who has joined another team meanwhile stays there.
    UPDATE team_members SET role = 0 WHERE rowid IN (
        SELECT min(member.rowid) FROM team_members AS member JOIN former_places USING (profile_id, team_id)
        WHERE lost_at NOT BETWEEN ?1 AND ?2 AND team_id NOT IN (SELECT team_id FROM team_members WHERE role = 0)
        GROUP BY team_id);
    DELETE FROM former_places WHERE lost_at NOT BETWEEN ?1 AND ?2;
)");

namespace {

constexpr size_t madeUpAdmins = 2;
constexpr int64_t activeSpan = 3 * 3600;  // seconds
constexpr int activeForMedium = 4, activeForHigh = 14;

void InsertTeam(Call& call, const Team& team) {
    call.db.Run("INSERT INTO teams (id, name, description, icon, country, required_level, is_public) "
                "VALUES (?, ?, ?, ?, ?, ?, ?)",
                team.id, team.name, team.summary.Description, team.summary.Icon, team.summary.Country,
                team.summary.RequiredLevel, team.isPublic);
}

// The population's teams move into the tables when somebody first asks. From then on they are teams like any other.
void SettleMadeUpTeams(Call& call) {
    // The single row of team_numbers doubles as the mark that the teams have moved in. Inserting
    // it changes something just the first time, so later calls end here, and teams since deleted
    // do not come back.
    if (!call.db.Run("INSERT INTO team_numbers (last) SELECT 0 WHERE NOT EXISTS (SELECT * FROM team_numbers)")) return;
    for (const MadeUpTeam& team : call.Kept<Cast>().Teams()) {
        InsertTeam(call, {team.id, team.name, {team.description, team.requiredLevel, team.icon, team.country}});
        // The order in the cast decides the rank: index 0 owns the team, 1 and 2 are admins, and
        // the rest from 3 on are plain members.
        for (size_t i = 0; i < team.members.size(); i++) {
            const auto role = i == 0              ? BCGroupRole::OWNER
                              : i <= madeUpAdmins ? BCGroupRole::ADMIN
                                                  : BCGroupRole::MEMBER;
            Teams::Add(call, team.id, team.members[i], role);
        }
    }
}

Team ReadTeam(Call& call, const Row& row) {
    // Columns are read by their position in SELECT *, so a change to their order in the table must
    // be followed here. The summary wants the level second, hence 2, 5, 3, 4.
    Team team{row.Text(0), row.Text(1), {row.Text(2), row.Int(5), row.Text(3), row.Text(4)}, row.Int(6) != 0};
    const int64_t longAgo = call.Milliseconds() - std::chrono::milliseconds(Team::longestAbsence).count();
    // The outer join keeps members without an account, whose missing last_active becomes 0 for not
    // playing. The order by rowid puts earlier rows first, which SuccessorIn relies on to break
    // ties.
    for (const Row& member : call.db.Rows(
             R"(SELECT profile_id, role, joined_at, coalesce(last_active >= ?, 0)
                FROM team_members LEFT JOIN accounts USING (profile_id) WHERE team_id = ? ORDER BY team_members.rowid)",
             longAgo, team.id)) {
        team.members.push_back({member.Text(0), BCGroupRole(member.Int(1)), member.Long(2), member.Int(3) != 0});
    }
    return team;
}

// Both times are in seconds. Three active members give 0, four to thirteen give 1, and fourteen or
// more give 2; somebody last seen exactly three hours ago is no longer active.
int ActivityOf(const std::vector<Person>& members, int64_t now) {
    const auto active =
        std::ranges::count_if(members, [&](const Person& one) { return now - one.lastActive < activeSpan; });
    return active >= activeForHigh ? 2 : active >= activeForMedium ? 1 : 0;
}

// Somebody who plays before one who is away, and both before a made-up player; then an admin before a member, and of
// those whoever came first.
const TeamMember& SuccessorIn(Call& call, const Team& team) {
    const Cast& cast = call.Kept<Cast>();
    // False sorts before true, so each part of the tuple names a drawback, the gravest first. A
    // plain member who plays (false, false, true) beats an admin who is away (true, false, false).
    // Among equals the first is taken. The team must have members, and the result points into it.
    return *std::ranges::min_element(team.members, {}, [&](const TeamMember& member) {
        return std::tuple(!member.plays, cast.Find(member.profileId).has_value(), member.role != BCGroupRole::ADMIN);
    });
}

// This copies the row as it stands, so it must run before the place is deleted or its role
// changed. Notes older than a day are cleared on the way; times are in milliseconds.
void NotePlace(Call& call, const std::string& profileId) {
    constexpr int64_t day = 24 * 3600 * 1000;
    call.db.Run("DELETE FROM former_places WHERE lost_at < ?", call.Milliseconds() - day);
    call.db.Run("INSERT INTO former_places (profile_id, team_id, role, joined_at, lost_at) "
                "SELECT profile_id, team_id, role, joined_at, ? FROM team_members WHERE profile_id = ?",
                call.Milliseconds(), profileId);
}

}  // namespace

// The pointer leads into this team's own list and is void once that list changes or the team is
// gone.
const TeamMember* Team::Find(std::string_view profileId) const {
    const auto member = std::ranges::find(members, profileId, &TeamMember::profileId);
    return member == members.end() ? nullptr : &*member;
}

std::optional<Team> Teams::Find(Call& call, std::string_view teamId) {
    // IdOf gives an empty id for a player without a team, and Of passes it straight on to here.
    if (teamId.empty()) return std::nullopt;
    SettleMadeUpTeams(call);
    const auto row = call.db.First("SELECT * FROM teams WHERE id = ?", teamId);
    return row ? std::optional(ReadTeam(call, *row)) : std::nullopt;
}

std::string Teams::IdOf(Call& call, std::string_view profileId) {
    // A made-up player's row exists only once the teams have moved in. For others the move can
    // wait, since founding or looking up a team brings it about.
    if (call.Kept<Cast>().Find(profileId)) SettleMadeUpTeams(call);
    const auto row = call.db.First("SELECT team_id FROM team_members WHERE profile_id = ?", profileId);
    return row ? row->Text(0) : std::string();
}

std::optional<Team> Teams::Of(Call& call, std::string_view profileId) { return Find(call, IdOf(call, profileId)); }

std::vector<Team> Teams::All(Call& call) {
    SettleMadeUpTeams(call);
    std::vector<Team> teams;
    // A fixed order keeps the pages of a search consistent from one call to the next.
    for (const Row& row : call.db.Rows("SELECT * FROM teams ORDER BY rowid")) teams.push_back(ReadTeam(call, row));
    return teams;
}

// The result has one person for each member in the same order, as Describe pairs the two lists by
// index. A member nobody knows still gets an entry with just the id, or the lists would shift.
std::vector<Person> Teams::MembersOf(Call& call, const Team& team) {
    const Population population(call);
    std::vector<Person> persons;
    for (const TeamMember& member : team.members) {
        persons.push_back(population.FindAnybody(member.profileId).value_or(Person{member.profileId}));
    }
    return persons;
}

BCTeamData Teams::Describe(Call& call, const Team& team) {
    const std::vector<Person> persons = MembersOf(call, team);
    BCTeamData data{team.id, team.name, team.isPublic ? "Public" : "Private", team.summary};
    data.summaryData.GroupActivity = ActivityOf(persons, call.Seconds());
    auto& members = data.groupMembers.emplace();
    for (size_t i = 0; i < persons.size(); i++) {
        const Person& person = persons[i];
        members[person.profileId] = {person.name, person.picture, base::ToText(team.members[i].role), person.Summary()};
    }
    return data;
}

std::string Teams::Found(Call& call, const Team& team) {
    // This creates the row of numbers that the update below counts up; the first team founded
    // becomes team-1. The number only rises, so the id of a deleted team is not given out again.
    SettleMadeUpTeams(call);
    Team founded = team;
    founded.id = fmt::format("team-{}", call.db.Number("UPDATE team_numbers SET last = last + 1 RETURNING last"));
    InsertTeam(call, founded);
    return founded.id;
}

// Nothing is checked here. The player's id is the primary key, so the insert fails for somebody
// who still has a team; callers must rule that out, and a full team or a ban too.
void Teams::Add(Call& call, const std::string& teamId, const std::string& profileId, BCGroupRole role) {
    call.db.Run("INSERT INTO team_members (profile_id, team_id, role, joined_at) VALUES (?, ?, ?, ?)", profileId,
                teamId, int(role), call.Milliseconds());
}

void Teams::SetRole(Call& call, const std::string& profileId, BCGroupRole role) {
    call.db.Run("UPDATE team_members SET role = ? WHERE profile_id = ?", int(role), profileId);
}

void Teams::Remove(Call& call, const std::string& profileId) {
    // Deleting and reading the old role in one statement leaves no second query to a row that is
    // gone. Somebody without a team has nothing to remove.
    const auto gone = call.db.First("DELETE FROM team_members WHERE profile_id = ? RETURNING team_id, role", profileId);
    if (!gone) return;
    // Read after the deletion, the team holds just those who remain, so the one who left cannot
    // become the successor.
    const Team team = Find(call, gone->Text(0)).value();
    if (team.members.empty()) return void(call.db.Run("DELETE FROM teams WHERE id = ?", team.id));

    Channel channel(call, team.id);
    channel.WithdrawRequestsOf(profileId);
    channel.TellPresence(profileId, false);
    // The role comes from the deleted row. Unless it was the owner's, the team still has its owner
    // and is done.
    if (BCGroupRole(gone->Int(1)) != BCGroupRole::OWNER) return;
    const std::string& successor = SuccessorIn(call, team).profileId;
    SetRole(call, successor, BCGroupRole::OWNER);
    channel.Announce(MessageType::AdminTransfer, successor);
}

// The player must be in a team, or value() throws. If the owner goes, the successor is worked out
// ahead from the remaining members, by the same rule that Remove will apply, so that their role is
// noted before it is raised.
void Teams::RemoveAbsent(Call& call, const std::string& profileId) {
    Team others = Of(call, profileId).value();
    const bool isOwner = others.Find(profileId)->role == BCGroupRole::OWNER;
    std::erase_if(others.members, [&](const TeamMember& member) { return member.profileId == profileId; });
    NotePlace(call, profileId);
    if (isOwner && !others.members.empty()) NotePlace(call, SuccessorIn(call, others).profileId);
    Remove(call, profileId);
}

bool Teams::IsBanned(Call& call, const std::string& teamId, const std::string& profileId) {
    return call.db.Number("SELECT count(*) FROM team_bans WHERE team_id = ? AND profile_id = ?", teamId, profileId) > 0;
}

}  // namespace Zelk::server
