#pragma once

#include "engine/ui/ScrollView.h"
#include "hud/social/TeamLogoView.h"
#include "social/teams/window/TeamMemberView.h"

namespace Zelk {

// A team's page: its card, its members by trophies, and the buttons that the viewer's rank allows. It changes nothing.
class TeamInfoView : public engine::Component {
public:
    DESCRIBED;

    // A page that is shown already is refreshed where it stands.
    void ShowTeamInfo(const TeamPublicInfo& team, bool isMember, const std::string& viewerUid);
    void Hide();
    bool IsShown() const { return Owner().Active(); }
    const TeamPublicInfo& Team() const { return _teamPublicInfo; }

    base::Ref<engine::Button> _closeButton, _editButton, _joinButton, _leaveButton;
    base::Ref<TeamMemberContextSpeechBubble> _teamMemberContextSpeechBubble;

private:
    void ShowCard();
    void ShowMembers(bool isOpening);
    void MemberClickedHandler(TeamMemberView& row);

    base::Ref<engine::Label> _teamNameText, _teamDescriptionText, _teamMembersCountText, _teamScoreText;
    base::Ref<LocalizedText> _teamActivityText, _teamTypeText;
    std::vector<engine::Color> _teamActivityTextColor;  // by TeamActivity
    base::Ref<TeamLogoView> _teamLogoView;
    base::Ref<engine::ScrollView> _scrollRect;
    base::Ref<engine::SceneObject> _membersRoot;
    base::Ref<TeamMemberView> _memberTemplate;

    TeamPublicInfo _teamPublicInfo;
    TeamMemberInfo _viewer;  // without a rank for a stranger
};

}  // namespace Zelk
