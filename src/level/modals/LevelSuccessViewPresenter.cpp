/*
 * Draws a Result and plays it in. Setup fills texts and pictures, leaves the row of buttons to
 * SetupButtons and ends with Celebrate, which builds one sequence of timed steps. SetupButtons may
 * also be called alone later, without starting the sequence over. Taps are only passed on as
 * events, and the listener decides what follows.
 */
#include "level/modals/LevelSuccessViewPresenter.h"

#include "engine/assets/Assets.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Ease;
using engine::Tween;

DESCRIBE(LevelSuccessViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_subtitle), FIELD(_score),
         FIELD(_rewards), FIELD(_joy), FIELD(_star), FIELD(_rewardTemplate), FIELD(_next), FIELD(_skip),
         FIELD(_locationName), FIELD(_locationFlag), FIELD(_nextText), FIELD(_adText), FIELD(_triumph), FIELD(_ranks),
         FIELD(_badges), FIELD(_guide), FIELD(_figure), FIELD(_buttons), FIELD(_nextIcon), FIELD(_ad),
         FIELD(_noThanks));

void LevelSuccessViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    // Both raise the same event, so a tap on the covering layer during the animation goes on just
    // as the real button does.
    for (const auto& button : {_next, _skip}) button->Clicked.Add(this, [this] { OnExitButtonClicked(); });
    _ad->Clicked.Add(this, [this] { OnAdClicked(); });
    _noThanks->Clicked.Add(this, [this] { OnNoThanksClicked(); });
}

void LevelSuccessViewPresenter::Setup(const Result& result) {
    _title->text = result.Title;
    _subtitle->text = result.Difficulty;
    _subtitle->Owner().Parent()->SetActive(!result.Difficulty.empty());
    _star->sprite = engine::Asset<engine::Sprite>(result.HasStar ? "star" : "icon_trophy");
    _locationName->text = result.LocationName;
    const bool hasFlag = engine::Assets::Has<engine::Sprite>(result.LocationFlag);
    _locationFlag->Owner().SetActive(hasFlag);
    if (hasFlag) _locationFlag->sprite = engine::Asset<engine::Sprite>(result.LocationFlag);
    _rewardTemplate->Fill(*_rewards, result.Rewards);
    StagePaletteApplier::Apply(Owner(), result.PaletteStage);
    // Setup can run again on the same view, and the figure of the last errand would otherwise stay
    // beside the new one.
    _figure->DestroyChildren();
    if (result.ErrandFigure) result.ErrandFigure->Instantiate(_figure.Get());
    _guide->SetActive(!result.ErrandFigure);
    SetupButtons(result);
    Celebrate(result);
}

// With a video the two buttons share the row.
void LevelSuccessViewPresenter::SetupButtons(const Result& result) {
    const bool hasAd = !result.AdText.empty();
    _ad->Owner().SetActive(hasAd);
    _adText->text = result.AdText;
    _next->Owner().Rect()->SetSizeDelta({hasAd ? 370.0f : 500.0f, hasAd ? 150.0f : 180.0f});
    _next->Owner().Rect()->SetAnchoredPosition({hasAd ? -194.0f : 0.0f, 0});
    _nextText->text = result.NextText;
    _nextIcon->Owner().SetActive(!result.NextSprite.empty());
    if (!result.NextSprite.empty()) _nextIcon->sprite = engine::Asset<engine::Sprite>(result.NextSprite);
    _noThanks->Owner().SetActive(result.CanDecline);
    _locationName->Owner().Parent()->SetActive(!result.CanDecline);  // they stand in the same place
}

// One thing after the other: the star, the points, what there is to gain, the way on. The finger that has just skipped
// the end of the level cannot skip this too before the star is seen.
void LevelSuccessViewPresenter::Celebrate(const Result& result) {
    // An earlier sequence would go on scaling the same objects against this one.
    _celebration.Kill();
    engine::Sequence all;
    const auto pop = [&all](engine::SceneObject& object, float at, float overshoot, const char* sound) {
        // Shrunk right away and not at its turn, so that it stays unseen until then.
        object.SetLocalScale({0, 0, 1});
        all.Insert(at, Tween::Scale(object, 1, 0.42f).SetEase(Ease::OutBack, overshoot));
        if (sound) all.CallAt(at, [sound] { AudioProxy::PlaySound(sound); });
    };
    const bool hasChoice = result.CanDecline || !result.AdText.empty();  // a stray tap must not make it
    _joy->SetActive(false);
    // An earlier run with ranks has shrunk it to nothing.
    _triumph->SetLocalScale({1, 1, 1});
    _skip->Owner().SetActive(false);
    _score->SetScoreInstant(0);
    pop(_star->Owner(), 0.25f, 3, "StarLanding");
    all.CallAt(0.4f, base::Delegate<>(this, [this, score = result.Score, hasChoice] {
                   _joy->SetActive(true);
                   _skip->Owner().SetActive(!hasChoice);
                   _score->SetScoreAnimated(score, 0.7f);
               }));
    // Each reward starts 0.08 s after the one before. Three of them start at 0.68, 0.76 and 0.84 s
    // and the buttons follow at 0.94; without rewards the buttons come at 0.7.
    float at = 0.6f;
    for (auto* reward : _rewards->Children()) pop(*reward, at += 0.08f, 2, "CoinGain");
    pop(*_buttons, at + 0.1f, 1.7f, nullptr);
    all.Call(base::Delegate<>(this, [this] { _skip->Owner().SetActive(false); }));
    if (_ranks->Active()) {
        // The ranks start just as the star and score are gone: with three rewards these shrink
        // from 1.64 to 1.84 s, and the ranks pop up at 1.84.
        all.Insert(at + 0.8f, Tween::Scale(*_triumph, 0, 0.2f).SetEase(Ease::InBack));
        pop(*_ranks, at + 1, 1.2f, nullptr);
    }
    _celebration = all.SetOwner(this);
}

}  // namespace Zelk
