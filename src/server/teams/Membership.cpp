// Founding, joining, leading and leaving a team.
#include "protocol/backend/Accounts.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "server/Handlers.h"
#include "server/accounts/PlayersText.h"
#include "server/chat/Channel.h"
#include "server/chat/Mates.h"
#include "server/teams/Teams.h"

namespace Zelk::server {

namespace {

constexpr size_t shortestTeamName = 5, longestTeamName = 30, longestDescription = 200, longestIcon = 32;

// As this never returns, callers can test a pointer, refuse, and use the pointer on the next line.
[[noreturn]] void RefuseMember(const char* why) { throw BackendError(403, Overtaken, why); }

// With all that its made-up members have done up to now.
Team TeamNamed(Call& call, const std::string& teamId) {
    // The team is looked up twice: first to refuse an unknown id before its mates are stirred,
    // then again because catching up may have changed the members.
    if (!Teams::Find(call, teamId)) throw BackendError(404, BrainCloudError::NoSuchGroup, "there is no such team");
    Mates(call, teamId).CatchUp();
    return Teams::Find(call, teamId).value();
}

BCTeamData AsItIsNow(Call& call, const std::string& teamId) { return Teams::Describe(call, TeamNamed(call, teamId)); }

// The length is that of the name after PlayersName, and in decoded characters instead of bytes:
// "Äpfel" takes six bytes but counts as 5 and passes. Both bounds are themselves allowed.
std::string CheckedName(const std::string& typed) {
    const std::string name = PlayersName(typed, typed.size());
    const size_t length = base::FromUtf8(name).size();
    if (length < shortestTeamName || length > longestTeamName) throw base::BadData("the name is too short or too long");
    return name;
}

// The activity sent by the client is dropped, since Teams::Describe works it out from the members.
BCGroupSummaryData CheckedSummary(const BCGroupSummaryData& sent) {
    return {PlayersText(sent.Description, longestDescription), sent.RequiredLevel, PlayersText(sent.Icon, longestIcon),
            PlayersText(sent.Country, 2)};
}

// The reference points into the given team, so the caller must keep that team alive and its
// members unchanged while using it.
const TeamMember& SenderAsLeader(Call& call, const Team& team) {
    const TeamMember* sender = team.Find(call.Sender());
    if (!sender || !sender->Leads()) RefuseMember("only the owner and the admins may do this");
    return *sender;
}

// The owner has power over everybody else, an admin over plain members.
const TeamMember& SubordinateOfSender(Call& call, const Team& team, const std::string& profileId) {
    const TeamMember& sender = SenderAsLeader(call, team);
    const TeamMember* member = team.Find(profileId);
    if (!member) RefuseMember("this is no member");
    // Comparing addresses works because both point into the same list of members. An owner may act
    // on an admin, an admin on neither another admin nor the owner, and nobody on themselves.
    if (member == &sender || (member->Leads() && sender.role != BCGroupRole::OWNER))
        RefuseMember("their rank protects them");
    return *member;
}

BCTeamData CreateGroup(Call& call, const BCCreateGroupInput& input) {
    const std::string name = CheckedName(input.name);
    if (const auto own = Teams::Of(call, call.Sender())) {
        // A founder who asks again under the same name gets the team that exists, not a refusal,
        // and the other fields of the repeated request are ignored.
        const bool isRepeat = own->name == name && own->Find(call.Sender())->role == BCGroupRole::OWNER;
        if (!isRepeat) RefuseMember("one team a player");
        return Teams::Describe(call, *own);
    }
    // The team must be stored before its owner is added, because the member's row refers to it.
    // The id stays empty here, as Teams::Found assigns one.
    const std::string id = Teams::Found(call, {{}, name, CheckedSummary(input.summaryData), input.isOpenGroup});
    Teams::Add(call, id, call.Sender(), BCGroupRole::OWNER);
    Channel(call, id).Post(call.Sender(), MessageType::CreatedTeam, name);
    Mates(call, id).OnFounded(call.Sender());
    return AsItIsNow(call, id);
}

BCTeamData ReadGroup(Call& call, const BCGroupInput& input) { return AsItIsNow(call, input.groupId); }

BCTeamData JoinGroup(Call& call, const BCGroupInput& input) {
    const Team team = TeamNamed(call, input.groupId);
    // This comes before the check for another team, or a repeated request to join would be refused
    // for the very membership it had gained.
    if (team.Find(call.Sender())) return Teams::Describe(call, team);
    if (!Teams::IdOf(call, call.Sender()).empty()) RefuseMember("one team a player");
    if (Teams::IsBanned(call, team.id, call.Sender())) {
        throw BackendError(403, BrainCloudError::RemovedFromGroup, "the team has removed this player");
    }
    if (team.IsFull()) throw BackendError(403, BrainCloudError::GroupIsFull, "the team is full");
    if (!team.isPublic) RefuseMember("the team is not open");

    Mates mates(call, team.id);
    // The mates are woken before the new member is added and told of the joining after the
    // announcement, so that whatever they do about it follows the news.
    mates.WakeUp();
    Teams::Add(call, team.id, call.Sender());
    Channel(call, team.id).Announce(MessageType::JoinedTeam, call.Sender());
    mates.OnJoined(call.Sender());
    return AsItIsNow(call, team.id);
}

void LeaveOwnTeam(Call& call, const std::string& profileId) {
    const std::string teamId = Teams::IdOf(call, profileId);
    if (teamId.empty()) return;
    Mates(call, teamId).CatchUp();
    // The word goes out while the player is still a member and the team surely exists: Remove
    // deletes a team that loses its last one.
    Channel(call, teamId).Announce(MessageType::LeftTeam, profileId);
    Teams::Remove(call, profileId);
}

// One who is not in it has what they want, perhaps by a request whose reply was lost.
void LeaveGroup(Call& call, const BCGroupInput& input) {
    // The ids are compared so that a late request about a former team does not take the player out
    // of their present one.
    if (Teams::IdOf(call, call.Sender()) == input.groupId) LeaveOwnTeam(call, call.Sender());
}

BCTeamData EditGroup(Call& call, const BCTeamData& input) {
    namespace Key = ChatMessageAdditionalProperties;
    const Team team = TeamNamed(call, input.groupId);
    SenderAsLeader(call, team);
    const std::string name = CheckedName(input.name);
    const BCGroupSummaryData summary = CheckedSummary(input.summaryData);
    // The copy in team keeps the values from before this update, which the comparisons below need.
    // Any group type but "Private" makes the team public.
    call.db.Run("UPDATE teams SET name = ?, description = ?, icon = ?, country = ?, required_level = ?, is_public = ? "
                "WHERE id = ?",
                name, summary.Description, summary.Icon, summary.Country, summary.RequiredLevel,
                input.groupType != "Private", team.id);

    Channel channel(call, team.id);
    ChatProperties news{{Key::AdminName, TextProperty(channel.NameOf(call.Sender()))}};
    if (name != team.name) news[Key::TeamNewName] = TextProperty(name);
    if (summary.Description != team.summary.Description)
        news[Key::TeamNewDescription] = TextProperty(summary.Description);
    // The admin's name is always in the news, so a size above 1 means that the name or the
    // description has changed. A new icon is announced without a key of its own; a change of
    // country, required level or openness alone is stored silently.
    if (news.size() > 1 || summary.Icon != team.summary.Icon)
        channel.Post(call.Sender(), MessageType::TeamInfoEdited, name, news);
    return AsItIsNow(call, team.id);
}

BCTeamData UpdateGroupMember(Call& call, const BCGroupMemberInput& input) {
    namespace Key = ChatMessageAdditionalProperties;
    const Team team = TeamNamed(call, input.groupId);
    const TeamMember& member = SubordinateOfSender(call, team, input.profileId);
    // Ownership cannot be given away here, or a team would end up with two owners.
    if (input.role != BCGroupRole::ADMIN && input.role != BCGroupRole::MEMBER)
        throw base::BadData("this role cannot be given");
    // Nothing to change means no message either, so a repeated request does not fill the chat.
    if (member.role == input.role) return Teams::Describe(call, team);

    Teams::SetRole(call, member.profileId, input.role);
    Channel channel(call, team.id);
    channel.Post(call.Sender(), MessageType::AdminToggled, channel.NameOf(member.profileId),
                 {{Key::AdminName, TextProperty(channel.NameOf(call.Sender()))},
                  {Key::IsAdmin, RawJson{input.role == BCGroupRole::ADMIN ? "true" : "false"}}});
    return AsItIsNow(call, team.id);
}

BCTeamData RemoveGroupMember(Call& call, const BCGroupMemberInput& input) {
    const Team team = TeamNamed(call, input.groupId);
    // SubordinateOfSender checks this too, but the early answer below must not be given to plain
    // members.
    SenderAsLeader(call, team);
    // Whoever asks again has not heard that it is done.
    if (!team.Find(input.profileId) && Teams::IsBanned(call, team.id, input.profileId))
        return Teams::Describe(call, team);
    const TeamMember& member = SubordinateOfSender(call, team, input.profileId);
    // First the word, so that it still reaches whom it is about.
    Channel channel(call, team.id);
    channel.Post(call.Sender(), MessageType::KickFromTeam, channel.NameOf(member.profileId),
                 {{ChatMessageAdditionalProperties::AdminName, TextProperty(channel.NameOf(call.Sender()))}});
    // A ban is unique for a team and a player, and a second one is passed over instead of failing
    // the call. JoinGroup reads it to keep the player out.
    call.db.Run("INSERT OR IGNORE INTO team_bans (team_id, profile_id) VALUES (?, ?)", team.id, member.profileId);
    Teams::Remove(call, member.profileId);
    return AsItIsNow(call, team.id);
}

std::vector<BCTeamData> GetMyGroups(Call& call, const BCNothing&) {
    const std::string teamId = Teams::IdOf(call, call.Sender());
    if (teamId.empty()) return {};
    return {AsItIsNow(call, teamId)};
}

// The reply to a sign-in carries the same list as GetMyGroups, with one team or none.
void AddTeamOfPlayer(Call& call, BCAuthData& reply) { reply.TeamData = GetMyGroups(call, {}); }

void TakeOverMessagesOfGuest(Call& call, const std::string& guest) {
    call.db.Run("UPDATE team_members SET listens = 0 WHERE profile_id = ?", call.Sender());
    const std::string teamId = Teams::IdOf(call, call.Sender());
    // The guest's messages are looked for in the team the sender is in now, so any handing over of
    // the place must come first.
    if (!teamId.empty()) Channel(call, teamId).Rename(guest, call.Sender());
}

// The guest's place passes to the sender unless the sender has a team already or is banned from
// that one; then the guest just leaves. Rewriting the id in the row keeps role and date of
// joining. A player has one row at most, so the update would fail for a sender who is in a team.
void LeaveOrHandOverPlace(Call& call, const std::string& guest) {
    const bool isFree = Teams::IdOf(call, call.Sender()).empty();
    if (!isFree || Teams::IsBanned(call, Teams::IdOf(call, guest), call.Sender())) return LeaveOwnTeam(call, guest);
    call.db.Run("UPDATE team_members SET profile_id = ? WHERE profile_id = ?", call.Sender(), guest);
    TakeOverMessagesOfGuest(call, guest);
}

}  // namespace

SERVER_CALL(Backend::CreateGroup, CreateGroup);
SERVER_CALL(Backend::ReadGroup, ReadGroup);
SERVER_CALL(Backend::GetMyGroups, GetMyGroups);
SERVER_CALL(Backend::JoinGroup, JoinGroup);
SERVER_CALL(Backend::LeaveGroup, LeaveGroup);
SERVER_CALL(Backend::EditGroup, EditGroup);
SERVER_CALL(Backend::UpdateGroupMember, UpdateGroupMember);
SERVER_CALL(Backend::RemoveGroupMember, RemoveGroupMember);
SIGN_IN_ADDITION(AddTeamOfPlayer);
SERVER_HOOK(GuestSucceeded, TakeOverMessagesOfGuest);
SERVER_HOOK(GuestLeft, LeaveOrHandOverPlace);
SERVER_HOOK(ProgressReset, LeaveOwnTeam);
SERVER_HOOK(Deleting, LeaveOwnTeam);

}  // namespace Zelk::server
