/*
 * Draws a round at rest and then plays what has changed. Setup shows a standing: the selected
 * step, the scenery's height, and a crowd thinned in proportion to the players who are out.
 * AnimateWin or AnimateLoss starts from that picture, and ResetState undoes it. Setup takes
 * passengers away but puts none back, so ResetState has to run between two showings. Setup and
 * AnimateWin share the crowd's order from OnCreate, so those who jump come right after those
 * already missing.
 */
#include "events/royale/balloon/RoyaleEventBalloonPanel.h"

#include "backend/avatars/BrainCloudAvatarsManager.h"
#include "events/royale/RoyaleEventVisualConfig.h"
#include "events/royale/balloon/RoyaleScenery.h"
#include "player/IAccountManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/TransformFollower.h"

#include <cmath>

namespace Zelk {

DESCRIBE(RoyaleEventBalloonPanel, BASE(engine::Component), FIELD(_stepsRectanglePanel), FIELD(_centralObjectHolder),
         FIELD(_charactersDefaultParent), FIELD(_charactersInJumpParent), FIELD(_ownParachuteCharacter),
         FIELD(_ownJumpSettings), FIELD(_jumpSettings), FIELD(_hiddenBalloonPositionY),
         FIELD(_balloonLoseMotionDuration), FIELD(_balloonWinMotionDuration), FIELD(_delayBeforeBalloonStarts),
         FIELD(_delayBeforePlayersJumpStarts), FIELD(_otherPlayersJumpDelay));

// With 4 players and a crowd of 10, 3 left gives 2.5 and so 2, while 1 left gives 7.5 and so 8.
// The clamp keeps the result usable as a bound for indices into the crowd. The total is a divisor
// and must be above 0.
int RoyaleEventBalloonPanel::CharactersGone(int playersLeft, int totalPlayers, int crowd) {
    return std::clamp(int(std::nearbyint((1 - float(playersLeft) / float(totalPlayers)) * float(crowd))), 0, crowd);
}

void RoyaleEventBalloonPanel::OnCreate() {
    _initialBalloonPosition = _centralObjectHolder->LocalPosition();
    for (auto* passenger : _charactersDefaultParent->GetComponentsInChildren<ParachuteCharacterView>()) {
        _passengers.emplace_back(passenger);
        if (passenger != _ownParachuteCharacter.Get()) _crowd.emplace_back(passenger);
    }
    std::ranges::stable_sort(_crowd, std::greater(), [this](const auto& passenger) {
        const engine::Vec3 apart = passenger->Owner().LocalPosition() - _ownParachuteCharacter->Owner().LocalPosition();
        return std::hypot(apart.x, apart.y);
    });
}

void RoyaleEventBalloonPanel::Setup(IContext& context, const std::string& eventUid, int totalPlayers,
                                    RoyaleStanding standing) {
    _totalPlayers = totalPlayers;
    _shown = standing;
    // The same event keeps its assets and faces. New ones have to be in place before the loop over
    // the layers below, which must find those of the new background too.
    if (std::exchange(_lastSetGameEventUid, eventUid) != eventUid) {
        ReplaceAssets(context, eventUid);
        SetupAvatars(context);
    }
    _ownParachuteCharacter->SetupAvatar(context.Resolve<IAccountManager>()->Profile().Avatar());
    // Steps count from 1, indices from 0: step 3 selects index 2, and step 0 gives -1.
    _stepsRectanglePanel->SetStepSelected(standing.step - 1);
    for (auto* layer : Owner().GetComponentsInChildren<RoyaleBalloonMovableObject>()) layer->SetToStep(standing.step);
    for (int i = 0; i < CharactersGone(standing.playersLeft); i++) _crowd[i]->PutOffscreen();
}

void RoyaleEventBalloonPanel::ReplaceAssets(IContext& context, const std::string& eventUid) {
    if (_backgroundObject) _backgroundObject->DestroyNow();
    if (_centralObject) _centralObject->DestroyNow();
    if (const auto view =
            RoyaleEventVisualConfig::ThemedView(context, eventUid, ThemePlacementId::RoyaleEvent_Main_BG)) {
        _backgroundObject = &view->Instantiate(&Owner());
        _backgroundObject->MoveToBack();
    }
    const auto balloon =
        context.Resolve<GameEventResourceManager>()->GetGenericAsset<engine::Template>(eventUid, "main_object");
    if (!balloon) return;
    _centralObject = &balloon->Instantiate(_centralObjectHolder.Get());
    // The passengers are not children of the balloon; their parent follows the deck's position and
    // rotation, so they outlast a change of balloon.
    const auto* deck = _centralObject->GetComponent<RoyaleEventCentralObjectView>()->_transformToFollow.Get();
    _charactersDefaultParent->GetComponent<TransformFollower>()->FollowThis(deck);
    _charactersDefaultParent->GetComponent<TransformRotationFollower>()->FollowThis(deck);
}

base::Async<> RoyaleEventBalloonPanel::SetupAvatars(IContext& context) {
    auto request = context.Resolve<BrainCloudAvatarsManager>()->GetNumberOfAvatars(int(_crowd.size()));
    const std::vector<std::string> addresses = co_await request;
    // With fewer addresses than passengers, the rest keep the picture they have.
    for (size_t i = 0; i < std::min(addresses.size(), _crowd.size()); i++) _crowd[i]->SetupAvatar(addresses[i]);
}

// Somebody jumps at every step, however few have dropped out.
void RoyaleEventBalloonPanel::AnimateWin(RoyaleStanding standing) {
    _stepsRectanglePanel->TweenStepSelected(standing.step - 1);
    // The holder stays put and the scenery sinks. This tween is just the wait: once under way, the
    // layers run on their own tweens, which the next SetToStep ends.
    _balloonMotion = engine::Tween::Wait(_delayBeforeBalloonStarts).SetOwner(this).OnComplete(this, [this, standing] {
        AudioProxy::PlaySound("RoyaleRise");
        LaunchBackgroundObjectsDown(standing.step);
    });
    _jumpSound = engine::Tween::Wait(_delayBeforePlayersJumpStarts).SetOwner(this).OnComplete(this, [] {
        AudioProxy::PlaySound("RoyaleJump");
    });
    const int first = CharactersGone(_shown.playersLeft);
    // With 100 players, a crowd of 20 and a fall from 100 to 90, first is 0 and end is 2. A fall
    // to 99 rounds to nobody, and first + 1 still sends one. Once the whole crowd is gone, the cap
    // leaves the loop empty.
    const int end = std::min(std::max(CharactersGone(standing.playersLeft), first + 1), int(_crowd.size()));
    for (int i = first; i < end; i++) {
        const float delay = _delayBeforePlayersJumpStarts + _otherPlayersJumpDelay * float(i - first);
        _crowd[i]->JumpOffScreen(delay, _jumpSettings, *_charactersInJumpParent);
    }
}

void RoyaleEventBalloonPanel::LaunchBackgroundObjectsDown(int step) {
    for (auto* layer : Owner().GetComponentsInChildren<RoyaleBalloonMovableObject>())
        layer->MoveToStep(step, _balloonWinMotionDuration);
}

void RoyaleEventBalloonPanel::AnimateLoss() {
    AudioProxy::PlaySound("RoyaleLost");
    _stepsRectanglePanel->MakeStepsFade();
    _ownParachuteCharacter->JumpOffScreen(0, _ownJumpSettings, *_charactersInJumpParent);
    _balloonMotion =
        engine::Tween::MoveLocalY(*_centralObjectHolder, _hiddenBalloonPositionY, _balloonLoseMotionDuration)
            .SetEase(engine::Ease::InQuad)
            .SetDelay(_delayBeforeBalloonStarts);
}

void RoyaleEventBalloonPanel::ResetState() {
    // Killed before the holder is put back, or a running motion would carry it off again.
    _balloonMotion.Kill();
    _jumpSound.Kill();
    _centralObjectHolder->SetLocalPosition(_initialBalloonPosition);
    for (const auto& passenger : _passengers) passenger->PutOnBoard();
}

}  // namespace Zelk
