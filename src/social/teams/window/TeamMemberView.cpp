#include "social/teams/window/TeamMemberView.h"

#include "core/text/TextUtility.h"
#include "engine/motion/Tween.h"

namespace Zelk {

DESCRIBE(TeamMemberView, BASE(engine::Component), FIELD(_name), FIELD(_scoreText), FIELD(_placeText),
         FIELD(_asyncAvatar), FIELD(_helpsCountText), FIELD(_background), FIELD(_placeImage), FIELD(_localBackground),
         FIELD(_placeSprites), FIELD(_ownerHolder), FIELD(_leaderHolder), FIELD(_rootRect), FIELD(_actionButton),
         FIELD(_baseLength), FIELD(_lengthPerIndex), FIELD(_baseDistance), FIELD(_distancePerIndex));
DESCRIBE(TeamMemberContextSpeechBubble, BASE(engine::Component), FIELD(_anchorRoot), FIELD(_promoteButton),
         FIELD(_depromoteButton), FIELD(_kickButton), FIELD(_closeButton), FIELD(_offset));

void TeamMemberView::Setup(const TeamMemberInfo& member, int place, bool isLocal, base::Delegate<> clickCallback) {
    _member = member;
    _name->SetLiteral(member.Name);
    _asyncAvatar->Setup({member.Avatar, member.Country});
    _scoreText->text = ToCurrency(member.Scores);
    _helpsCountText->SetTextId("TEAM_MEMBER_HELPS", {member.Helps});
    _placeText->text = std::to_string(place);
    _placeImage->sprite = _placeSprites.at(size_t(std::clamp(place, 1, int(_placeSprites.size())) - 1));
    if (isLocal) _background->sprite = _localBackground;
    _ownerHolder->SetActive(member.IsOwner);
    _leaderHolder->SetActive(member.IsLeader && !member.IsOwner);
    _actionButton->Clicked.Add(std::move(clickCallback));
}

void TeamMemberView::PlayIntroAnimation(int place) {
    _rootRect->Rect()->SetAnchoredPosition({_baseDistance + _distancePerIndex * float(place), 0});
    engine::Tween::MoveAnchored(*_rootRect, {0, 0}, _baseLength + _lengthPerIndex * float(place))
        .SetEase(engine::Ease::OutSine);
}

void TeamMemberContextSpeechBubble::OnCreate() {
    for (const auto& button : {_promoteButton, _depromoteButton})
        button->Clicked.Add(this, [this] { Choose(AdminRequested); });
    _kickButton->Clicked.Add(this, [this] { Choose(KickRequested); });
    _closeButton->Clicked.Add(this, &TeamMemberContextSpeechBubble::Hide);
}

void TeamMemberContextSpeechBubble::ShowFor(TeamMemberView& row) {
    _teamMemberView = &row;
    _promoteButton->Owner().SetActive(!row.Member().IsLeader);
    _depromoteButton->Owner().SetActive(row.Member().IsLeader);
    Owner().SetActive(true);
    OnLateUpdate();
}

std::string TeamMemberContextSpeechBubble::ShownUid() const {
    return IsActive() && _teamMemberView ? _teamMemberView->Member().Uid : std::string();
}

void TeamMemberContextSpeechBubble::OnLateUpdate() {
    if (!_teamMemberView) return Hide();
    _anchorRoot->Owner().SetPosition(_teamMemberView->Owner().Position());
    _anchorRoot->SetAnchoredPosition(_anchorRoot->AnchoredPosition() + _offset);
}

void TeamMemberContextSpeechBubble::Choose(const base::Event<const TeamMemberInfo&>& action) {
    Hide();
    if (_teamMemberView) action(TeamMemberInfo(_teamMemberView->Member()));
}

}  // namespace Zelk
