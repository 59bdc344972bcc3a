/*
 * Draws the home screen: it places a scene's view, fits it to the screen, and animates the intro,
 * the exit button and the stars that fly to a build button. OnCreate passes taps and long presses
 * on as events, so that what they mean is decided by whoever listens. Setup must have run before
 * Scene() is used, since that dereferences the view Setup creates. Setup and OnLateUpdate share
 * _fittedTo, through which a new scene is fitted again even if the screen has kept its size. The
 * exit button's tween is kept in a member so that showing and hiding can cut each other short.
 */
#include "meta/episodes/screen/EpisodeScreenViewPresenter.h"

#include "core/device/IVibrationsWrapper.h"
#include "engine/ui/RectTransform.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/DoFlyAnimator.h"
#include "ui/effects/OverlayEffectRenderer.h"

#include <algorithm>

namespace Zelk {

using engine::Tween;

DESCRIBE(EpisodeScreenViewPresenter, BASE(ScreensViewPresenter), FIELD(CTADelay), FIELD(EditModeTopBarDelay),
         FIELD(DelayForBuildAllButton), FIELD(PlusButtonsShowDelay), FIELD(PlusButtonsAcceleration),
         FIELD(DelayForInfo), FIELD(BuildButtonsShowDelay), FIELD(DelayBetweenTasks), FIELD(IntroShowHudTime),
         FIELD(OnScreenButtonsCount), FIELD(NotReadyTextId), FIELD(SceneTaskCompleteSoundId), FIELD(BatchBuildSoundId),
         FIELD(SnapshotTaskSoundId), FIELD(_sceneHolder), FIELD(_starTemplate), FIELD(_starImpactFx), FIELD(_animator),
         FIELD(_bgButton), FIELD(_exitButton), FIELD(_bgPressedDetector), FIELD(_batchBuildButton), FIELD(_cityTitle),
         FIELD(_sceneTitle), FIELD(_exitButtonDuration), FIELD(_starFlyDuration), FIELD(_starDelay),
         FIELD(_starSoundId), FIELD(_sceneLift));

// The detector gets two callbacks, for the beginning and the end of a press, and both raise the
// one event OnLongPress, with true and then false.
void EpisodeScreenViewPresenter::OnCreate() {
    ScreensViewPresenter::OnCreate();
    _exitButton->Clicked.Add(this, [this] { OnExitButtonClicked(); });
    _bgButton->Clicked.Add(this, [this] { OnBackgroundClicked(); });
    _bgPressedDetector->Init({this, [this] { OnLongPress(true); }}, {this, [this] { OnLongPress(false); }});
}

// Brings the screen back to a plain state, whatever an earlier showing left behind. The exit
// button is switched off at once, without its tween, and the tween is killed first so that it does
// not go on scaling the button.
void EpisodeScreenViewPresenter::OnShow() {
    ScreensViewPresenter::OnShow();
    _animator->Play("Idle");
    _exitButtonTween.Kill();
    _exitButton->Owner().SetActive(false);
    HideBuildButtons();
}

void EpisodeScreenViewPresenter::Setup(const engine::Asset<engine::Template>& scene, const SceneTasks& tasks,
                                       const std::vector<std::string>& completedTasks) {
    // The same template is not enough: the standing view must also show these tasks with these
    // completed ones. Otherwise it is built anew, even for the same scene.
    if (_sceneView && scene == _shownScene && _sceneView->Shows(tasks, completedTasks)) return;
    const auto former = _sceneView;
    _shownScene = scene;
    _sceneView = scene->Instantiate(_sceneHolder.Get()).GetComponent<EpisodeSceneView>();
    _sceneView->ShowTasks(tasks, completedTasks);
    // The former view goes only after the new one has its tasks, so the holder is not left without
    // a scene in between.
    if (former) former->Dismiss();
    _fittedTo = {};
}

// A scene is painted large enough for most screens, and grows to cover the others. On a short screen it moves up, out
// from under the HUD's buttons.
void EpisodeScreenViewPresenter::OnLateUpdate() {
    const engine::Vec2 screen = Owner().Rect()->Size();
    // Runs each frame but works only after a new scene or a change of screen size. Resetting
    // _fittedTo is what asks for another fit.
    if (!_sceneView || screen == _fittedTo) return;
    _fittedTo = screen;
    const engine::Vec2 painted = _sceneView->Owner().Rect()->Size();
    // The larger ratio wins, so that both sides are covered, and 1 keeps a scene from shrinking.
    // For a painting of 1000 by 2000, a screen of 1200 by 1900 gives 1.2, and one of 1000 by 1900
    // gives 1.
    const float scale = std::max({1.0f, screen.x / painted.x, screen.y / painted.y});
    _sceneView->Owner().SetLocalScale({scale, scale, 1});
    // Half of the height that overhangs, up to _sceneLift. With a lift of 120, 2000 painted on a
    // screen of 1900 moves by 50, and on one of 1600 by 120 instead of 200. Moving further than
    // half would bare the lower edge.
    _sceneView->Owner().Rect()->SetAnchoredPosition(
        {0, std::clamp((painted.y * scale - screen.y) / 2, 0.0f, _sceneLift)});
}

void EpisodeScreenViewPresenter::ShowIntro(const std::string& cityTextId, const std::string& sceneTextId) {
    _cityTitle->SetTextId(cityTextId);
    _sceneTitle->SetTextId(sceneTextId);
    _animator->Play("Intro");
}

// --- Buttons ---

void EpisodeScreenViewPresenter::ShowExitButton() {
    engine::SceneObject& button = _exitButton->Owner();
    // Only a button that was off starts from nothing. One that is still shrinking grows again from
    // the size it has, without a jump.
    if (!button.Active()) button.SetLocalScale({0, 0, 1});
    button.SetActive(true);
    // A hide that is under way would otherwise switch the button off at its end.
    _exitButtonTween.Kill();
    _exitButtonTween = Tween::Scale(button, 1, _exitButtonDuration).SetEase(engine::Ease::OutBack);
}

void EpisodeScreenViewPresenter::HideExitButton() {
    if (!_exitButton->Owner().Active()) return;
    _exitButtonTween.Kill();
    _exitButtonTween = Tween::Scale(_exitButton->Owner(), 0, _exitButtonDuration).SetEase(engine::Ease::InQuad);
    // The button stays active until it has shrunk, which is also how ShowExitButton can tell a
    // running hide from a finished one.
    _exitButtonTween.OnComplete(this, [this] { _exitButton->Owner().SetActive(false); });
}

void EpisodeScreenViewPresenter::HideBuildButtons(const BuildButton* except) {
    for (auto* button : Owner().GetComponentsInChildren<BuildButton>()) {
        if (button != except) button->Hide();
    }
}

void EpisodeScreenViewPresenter::PlaySoundAndHaptics() {
    AudioProxy::PlaySound("GenericButtonTap");
    if (_vibrations) _vibrations->PlayHaptic(ImpactPreset::LightImpact);
}

// --- Stars ---

base::Async<> EpisodeScreenViewPresenter::FlyStars(engine::Vec2 from, BuildButton& to, std::function<void()> onLeft,
                                                   std::function<void(int)> onLanded) {
    // The callbacks can run after the screen has gone, so they hold references that are checked,
    // not plain pointers. onLanded is called even then, and the caller's count stays complete.
    DoFlySettings flight;
    flight.icon = engine::Asset<engine::Sprite>("star");
    flight.fromPos = from;
    flight.toPos = DoFlyAnimator::PlaceOf(*to.StarTarget);
    flight.stepsCount = to.StarCost();
    flight.startDelay = 0;
    // Keeps the departures within about a second. With a _starDelay of 0.12, 5 stars leave 0.12
    // apart, but 20 leave 0.05 apart. The inner max avoids a division by zero for a button that
    // costs nothing.
    flight.stepDelay = std::min(_starDelay, 1.0f / float(std::max(1, to.StarCost())));
    flight.flightDuration = _starFlyDuration;
    flight.minPrepOffset = 0.15f;
    flight.maxPrepOffset = 0.3f;
    flight.factoryMethod = [star = _starTemplate] {
        // The star hangs under the animator's object, not under this screen, so the release method
        // has to destroy it.
        return star ? &star->Clone(&DoFlyAnimator::Instance().Owner()) : nullptr;
    };
    flight.releaseMethod = [](engine::SceneObject& star) { star.Destroy(); };
    flight.onSingleStartCallback = [from, onLeft] {
        OverlayEffectRenderer::Instance().SpawnEffect(OverlayEffect::CurrencyHit, from);
        onLeft();
    };
    flight.onTargetReachedCallback = [self = base::Ref(this), target = to.StarTarget, onLanded](int index) {
        if (self && target) self->ShowStarImpact(*target);
        onLanded(index);
    };
    // Without a cost nothing is launched, and neither callback is called.
    if (flight.stepsCount > 0) co_await DoFlyAnimator::Instance().Launch(std::move(flight));
}

void EpisodeScreenViewPresenter::ShowStarImpact(const engine::SceneObject& target) {
    _starImpactFx->Owner().SetPosition(target.Position());
    _starImpactFx->Play();
    AudioProxy::PlaySound(_starSoundId);
    if (_vibrations) _vibrations->PlayHaptic(ImpactPreset::LightImpact);
}

}  // namespace Zelk
