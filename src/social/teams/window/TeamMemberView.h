#pragma once

#include "engine/ui/Button.h"
#include "social/teams/TeamRecords.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// One row of a team's members.
class TeamMemberView : public engine::Component {
public:
    DESCRIBED;

    void Setup(const TeamMemberInfo& member, int place, bool isLocal, base::Delegate<> clickCallback);
    // The lower a row stands, the further it has to come.
    void PlayIntroAnimation(int place);
    const TeamMemberInfo& Member() const { return _member; }

private:
    base::Ref<engine::Label> _name, _scoreText, _placeText;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<LocalizedText> _helpsCountText;
    base::Ref<engine::Image> _background, _placeImage;
    engine::Asset<engine::Sprite> _localBackground;
    std::vector<engine::Asset<engine::Sprite>> _placeSprites;  // the last is for all further places
    base::Ref<engine::SceneObject> _ownerHolder, _leaderHolder, _rootRect;
    base::Ref<engine::Button> _actionButton;
    float _baseLength = 0.2f, _lengthPerIndex = 0.04f, _baseDistance = 200, _distancePerIndex = 90;
    TeamMemberInfo _member;
};

// What may be done with a member. It follows their row, and goes when that does.
class TeamMemberContextSpeechBubble : public engine::Component {
public:
    DESCRIBED;

    void ShowFor(TeamMemberView& row);
    void Hide() { Owner().SetActive(false); }
    std::string ShownUid() const;  // empty while it is hidden
    base::Event<const TeamMemberInfo&> AdminRequested, KickRequested;

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void Choose(const base::Event<const TeamMemberInfo&>& action);

    base::Ref<engine::RectTransform> _anchorRoot;
    base::Ref<engine::Button> _promoteButton, _depromoteButton, _kickButton, _closeButton;
    engine::Vec2 _offset;
    base::Ref<TeamMemberView> _teamMemberView;
};

}  // namespace Zelk
