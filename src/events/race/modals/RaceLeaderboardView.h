#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "events/race/modals/RaceCompetitionViewModel.h"
#include "ui/images/AsyncAvatar.h"

namespace Zelk {

// Whoever holds one place of a race, and that place's prize. Its kinds show the score: as a lane, or as a card.
class RacePlayerView : public engine::Component {
public:
    DESCRIBED;
    base::Event<> ClaimClicked;
    base::Event<int, engine::Vec3> PrizeClicked;  // the place's index, and where a bubble should point

    // At rest, as the player saw it last.
    virtual void Refresh(const RaceCompetitionViewModel& race, int index);
    virtual void StartTransitionToActualState(const RaceCompetitionViewModel& race, int index) = 0;

protected:
    void OnCreate() override;

    base::Ref<engine::Button> _showRewardButton;

private:
    base::Ref<engine::Label> _nameText;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::SceneObject> _ownPlayerBg, _otherPlayerBg, _friendMark, _rewardInfoTarget;
    engine::Color _normalNicknameColor, _friendNickNameColor;
    int _index = 0;
};

// A fixed set of places. Nobody moves between them: a runner simply shows in the new one.
class RaceLeaderboardView : public engine::Component {
public:
    DESCRIBED;
    const std::vector<base::Ref<RacePlayerView>>& PlayerViews() const { return _playerViews; }

    void Refresh(const RaceCompetitionViewModel& race);
    void TryStartTransitionToActualState(const RaceCompetitionViewModel& race);

private:
    std::vector<base::Ref<RacePlayerView>> _playerViews;
};

}  // namespace Zelk
