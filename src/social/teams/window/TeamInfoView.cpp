#include "social/teams/window/TeamInfoView.h"

#include "core/text/TextUtility.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(TeamInfoView, BASE(engine::Component), FIELD(_closeButton), FIELD(_editButton), FIELD(_joinButton),
         FIELD(_leaveButton), FIELD(_teamMemberContextSpeechBubble), FIELD(_teamNameText), FIELD(_teamDescriptionText),
         FIELD(_teamMembersCountText), FIELD(_teamScoreText), FIELD(_teamActivityText), FIELD(_teamTypeText),
         FIELD(_teamActivityTextColor), FIELD(_teamLogoView), FIELD(_scrollRect), FIELD(_membersRoot),
         FIELD(_memberTemplate));

void TeamInfoView::ShowTeamInfo(const TeamPublicInfo& team, bool isMember, const std::string& viewerUid) {
    const bool isOpening = !IsShown() || team.Id != _teamPublicInfo.Id;
    _teamPublicInfo = team;
    _viewer = {};
    for (const RPC::TeamMemberData& member : team.Members) {
        if (member.Uid.View() == viewerUid) _viewer = TeamMemberInfo(member);
    }
    Owner().SetActive(true);
    _joinButton->Owner().SetActive(!isMember);
    _leaveButton->Owner().SetActive(isMember);
    _editButton->Owner().SetActive(_viewer.IsLeader || _viewer.IsOwner);
    ShowCard();
    ShowMembers(isOpening);
}

void TeamInfoView::Hide() {
    _teamMemberContextSpeechBubble->Hide();
    Owner().SetActive(false);
}

void TeamInfoView::ShowCard() {
    const TeamPublicInfo& team = _teamPublicInfo;
    _teamNameText->SetLiteral(team.Name);
    _teamDescriptionText->SetLiteral(team.Description);
    _teamMembersCountText->text = fmt::format("{}/{}", team.MembersNumber, team.MembersLimit);
    _teamScoreText->text = ToCurrency(team.Scores);
    _teamActivityText->SetTextId(team.GetActivityTextId());
    _teamActivityText->Owner().GetComponent<engine::Label>()->color =
        _teamActivityTextColor.at(std::min(size_t(team.Activity), _teamActivityTextColor.size() - 1));
    _teamTypeText->SetTextId(team.GetTeamTypeTextId());
    _teamLogoView->Setup(team.Thumbnail);
}

// The team is fetched again every minute, which must not throw a reader back to the top.
void TeamInfoView::ShowMembers(bool isOpening) {
    const std::string selected = _teamMemberContextSpeechBubble->ShownUid();
    _teamMemberContextSpeechBubble->Hide();
    _membersRoot->DestroyChildren();
    std::vector<RPC::TeamMemberData> members = _teamPublicInfo.Members;
    std::ranges::stable_sort(members, std::greater(), &RPC::TeamMemberData::Trophies);
    for (int place = 1; const RPC::TeamMemberData& data : members) {
        const TeamMemberInfo member(data);
        TeamMemberView& row = engine::Clone(*_memberTemplate, _membersRoot.Get());
        row.Owner().SetName(fmt::format("Member{}", place));
        row.Setup(member, place, member.Uid == _viewer.Uid, {this, [this, &row] { MemberClickedHandler(row); }});
        if (isOpening) row.PlayIntroAnimation(place);
        if (!selected.empty() && member.Uid == selected) MemberClickedHandler(row);
        place++;
    }
    if (isOpening) _scrollRect->SetVerticalPosition(1);
}

void TeamInfoView::MemberClickedHandler(TeamMemberView& row) {
    _teamMemberContextSpeechBubble->Hide();
    if (_viewer.Outranks(row.Member())) _teamMemberContextSpeechBubble->ShowFor(row);
}

}  // namespace Zelk
