/*
 * Turns what players do with teams into backend calls. Editing, changes to members and help go by
 * SendSurely, which repeats an unanswered request under one id, while creating, reading and
 * leaving go by Send and are not repeated for want of an answer. LeaveGroup also has the chat
 * disconnected first.
 */
#include "backend/braincloud/BrainCloudManager.h"

namespace Zelk {

base::Async<BCTeamData> BrainCloudManager::CreateGroup(std::string name, bool isPublic, BCGroupSummaryData summary) {
    return Send(Backend::CreateGroup, std::move(name), isPublic, std::move(summary));
}

base::Async<BCTeamData> BrainCloudManager::EditGroup(std::string teamUid, std::string name, bool isPublic,
                                                     BCGroupSummaryData summary) {
    return SendSurely(Backend::EditGroup, std::move(teamUid), std::move(name), isPublic ? "Public" : "Private",
                      std::move(summary));
}

base::Async<BCTeamData> BrainCloudManager::FetchTeamInfo(std::string teamUid) {
    if (_isAuthenticated && teamUid.empty()) {
        throw BackendError(BackendError::ClientStatus, BrainCloudError::MissingGroupId, "no team is named");
    }
    BCTeamData team = co_await Send(Backend::ReadGroup, teamUid);
    co_return team;
}

base::Async<BCTeamData> BrainCloudManager::ToggleAdminPrivileges(std::string teamUid, std::string memberUid,
                                                                 bool isLeader) {
    // isLeader is the role held now, so true makes a MEMBER and false an ADMIN.
    return SendSurely(Backend::UpdateGroupMember, teamUid, memberUid,
                      isLeader ? BCGroupRole::MEMBER : BCGroupRole::ADMIN);
}

base::Async<BCTeamData> BrainCloudManager::KickPlayerFromGroup(std::string teamUid, std::string memberUid) {
    return SendSurely(Backend::RemoveGroupMember, teamUid, memberUid);
}

base::Async<> BrainCloudManager::LeaveGroup(std::string teamUid) {
    if (_isAuthenticated) {
        // Listeners still have to use the team's channel, so they come before the pushes stop and
        // the team is left.
        OnLeavingGroup.Guarded(teamUid);
        DisableRTT();
    }
    return Send(Backend::LeaveGroup, teamUid);
}

std::string BrainCloudManager::GetChannelIdForTeam(const std::string& teamUid) const {
    // App 123 and team t1 give 123:gr:t1.
    return _settings.brainCloudAppId + ":gr:" + teamUid;
}

base::Async<std::optional<BCSendHelpError>> BrainCloudManager::SendHelp(BCSendHelpData help) {
    try {
        co_await SendSurely(Backend::SendHelp, help);
        co_return std::nullopt;
    } catch (const BackendError& error) {
        const auto reason = BCSendHelpError(error.ReasonCode);
        // A code that the enum does not name becomes BadRequest.
        co_return base::NameOf(reason).empty() ? BCSendHelpError::BadRequest : reason;
    }
}

}  // namespace Zelk
