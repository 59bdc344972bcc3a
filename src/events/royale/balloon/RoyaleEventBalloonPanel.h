#pragma once

#include "core/context/IContext.h"
#include "events/royale/balloon/ParachuteCharacterView.h"
#include "events/royale/balloon/StepRectanglesPanel.h"

namespace Zelk {

struct RoyaleStanding {
    int step = 0, playersLeft = 0;
};

// The picture of a round: a balloon that rises step by step, and from which those who are out jump off.
class RoyaleEventBalloonPanel : public engine::Component {
public:
    DESCRIBED;
    // How many of a crowd of that size stand for those who are out. Halves go to the even neighbour.
    static int CharactersGone(int playersLeft, int totalPlayers, int crowd);

    void Setup(IContext& context, const std::string& eventUid, int totalPlayers, RoyaleStanding standing);
    void AnimateWin(RoyaleStanding standing);
    void AnimateLoss();
    void ResetState();  // nothing that was under way reaches the next showing

protected:
    void OnCreate() override;

private:
    void ReplaceAssets(IContext& context, const std::string& eventUid);
    base::Async<> SetupAvatars(IContext& context);
    int CharactersGone(int playersLeft) const { return CharactersGone(playersLeft, _totalPlayers, int(_crowd.size())); }
    void LaunchBackgroundObjectsDown(int step);

    base::Ref<StepRectanglesPanel> _stepsRectanglePanel;
    base::Ref<engine::SceneObject> _centralObjectHolder, _charactersDefaultParent, _charactersInJumpParent;
    base::Ref<ParachuteCharacterView> _ownParachuteCharacter;
    JumpSettings _ownJumpSettings, _jumpSettings;
    float _hiddenBalloonPositionY = 0, _balloonLoseMotionDuration = 3, _balloonWinMotionDuration = 2;
    float _delayBeforeBalloonStarts = 0.5f, _delayBeforePlayersJumpStarts = 1, _otherPlayersJumpDelay = 0.01f;

    std::vector<base::Ref<ParachuteCharacterView>> _passengers;  // as they are drawn, with the player
    std::vector<base::Ref<ParachuteCharacterView>> _crowd;       // as they leave: the farthest from the player first
    base::Ref<engine::SceneObject> _backgroundObject, _centralObject;
    engine::Vec3 _initialBalloonPosition;
    std::string _lastSetGameEventUid;
    int _totalPlayers = 1;
    RoyaleStanding _shown;
    engine::Tween _balloonMotion, _jumpSound;
};

}  // namespace Zelk
