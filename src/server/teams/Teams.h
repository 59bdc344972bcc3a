#pragma once

#include "protocol/backend/Teams.h"
#include "server/Call.h"
#include "server/accounts/Person.h"

#include <algorithm>

namespace Zelk::server {

struct TeamMember {
    std::string profileId;
    BCGroupRole role = BCGroupRole::MEMBER;
    int64_t joinedAt = 0;  // Unix milliseconds
    bool plays = false;    // a real player who has not been away for too long

    bool Leads() const { return role == BCGroupRole::OWNER || role == BCGroupRole::ADMIN; }
};

// A team as it is now, whether a player or the population has founded it.
struct Team {
    static constexpr size_t mostMembers = 50;
    static constexpr std::chrono::days longestAbsence{30};

    std::string id, name;
    BCGroupSummaryData summary;
    bool isPublic = true;
    std::vector<TeamMember> members = {};  // those who came first stand first

    const TeamMember* Find(std::string_view profileId) const;
    bool IsFull() const { return members.size() >= mostMembers; }
    bool IsPlayed() const { return std::ranges::any_of(members, &TeamMember::plays); }
    bool IsFounded() const { return id.starts_with("team-"); }  // by a player, and not by the population
};

namespace Teams {

std::optional<Team> Find(Call& call, std::string_view teamId);
std::string IdOf(Call& call, std::string_view profileId);  // empty without a team
std::optional<Team> Of(Call& call, std::string_view profileId);
std::vector<Team> All(Call& call);  // the oldest first
// In the order of `members`, with their trophies of this moment.
std::vector<Person> MembersOf(Call& call, const Team& team);
BCTeamData Describe(Call& call, const Team& team);

// These ask for no rights and announce nothing.
std::string Found(Call& call, const Team& team);  // gives it its id
void Add(Call& call, const std::string& teamId, const std::string& profileId, BCGroupRole role = BCGroupRole::MEMBER);
void SetRole(Call& call, const std::string& profileId, BCGroupRole role);
// With their open requests for lives. An owner is succeeded, which is announced, and an empty team is no more.
void Remove(Call& call, const std::string& profileId);
// The same for somebody who has only been away for long. If the clock was wrong, all get their places back.
void RemoveAbsent(Call& call, const std::string& profileId);
bool IsBanned(Call& call, const std::string& teamId, const std::string& profileId);

}  // namespace Teams

}  // namespace Zelk::server
