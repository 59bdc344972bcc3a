/*
 * Shows the cheers in two stages: first the head with the scene's title, then the button with the
 * reward in place of the head. Setup only stores its values, so it has to come before the window
 * is shown; OnShow and ShowNextEpisodeButton then hand them to the view.
 */
#include "meta/episodes/screen/SceneCompletionModalController.h"

#include "engine/motion/Tween.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

MODAL(SceneCompletionModal, SceneCompletionModalController);
DESCRIBE(SceneCompletionModalViewPresenter, BASE(ModalsViewPresenter), FIELD(SceneTitle), FIELD(ButtonText),
         FIELD(Reward), FIELD(NextEpisodeHighlight), FIELD(_head), FIELD(_button), FIELD(_buttonAnimator),
         FIELD(_showDurationSeconds), FIELD(_showCurve));

void SceneCompletionModalViewPresenter::OnShow() {
    ModalsViewPresenter::OnShow();
    _buttonAnimator->SetEnabled(false);
    _button->SetActive(false);
    _head->SetActive(true);
}

base::Async<> SceneCompletionModalViewPresenter::ShowNextEpisodeButton() {
    // An active button has been shown already, so a repeated call starts no second tween.
    if (_button->Active()) co_return;
    _head->SetActive(false);
    _button->SetActive(true);
    _button->SetLocalScale({0, 0, 1});
    co_await engine::Tween::Scale(*_button, 1, _showDurationSeconds).SetEase(_showCurve).Done();
    // The animator stays off until the button has reached its full size, so that it does not play
    // during the growth.
    _buttonAnimator->SetEnabled(true);
}

void SceneCompletionModalController::Setup(std::string sceneTextId, base::OrderedMap<std::string, int> reward) {
    _sceneTextId = std::move(sceneTextId);
    _reward = std::move(reward);
}

void SceneCompletionModalController::OnShow() {
    ModalsController::OnShow();
    View().SceneTitle->SetTextId(_sceneTextId);
    AudioProxy::PlaySound("SceneComplete");
}

void SceneCompletionModalController::ShowNextEpisodeButton(bool hasNextEpisode) {
    // The call comes from the photograph's callback, by which time this window may have been
    // closed.
    if (!IsVisible()) return;
    View().ButtonText->SetTextId(hasNextEpisode ? "SCENE_NEXT" : "SCENE_LAST");
    View().NextEpisodeHighlight->SetActive(hasNextEpisode);
    View().ShowNextEpisodeButton();
    View().Reward->SetupReward(_reward);
}

}  // namespace Zelk
