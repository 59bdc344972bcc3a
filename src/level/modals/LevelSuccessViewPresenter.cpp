#include "level/modals/LevelSuccessViewPresenter.h"

#include "engine/assets/Assets.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Ease;
using engine::Tween;

DESCRIBE(LevelSuccessViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_subtitle), FIELD(_score),
         FIELD(_rewards), FIELD(_joy), FIELD(_star), FIELD(_rewardTemplate), FIELD(_next), FIELD(_skip),
         FIELD(_locationName), FIELD(_locationFlag));

void LevelSuccessViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    for (const auto& button : {_next, _skip}) button->Clicked.Add(this, [this] { OnExitButtonClicked(); });
}

void LevelSuccessViewPresenter::Setup(const Result& result) {
    _title->text = Localization->getLocalizedTextWithArgs("LEVEL_COMPLETED", {result.LevelName});
    _subtitle->text = result.Difficulty;
    _subtitle->Owner().Parent()->SetActive(!result.Difficulty.empty());
    _star->sprite = engine::Asset<engine::Sprite>(result.HasStar ? "star" : "icon_trophy");
    _locationName->text = result.LocationName;
    const bool hasFlag = engine::Assets::Has<engine::Sprite>(result.LocationFlag);
    _locationFlag->Owner().SetActive(hasFlag);
    if (hasFlag) _locationFlag->sprite = engine::Asset<engine::Sprite>(result.LocationFlag);
    _rewardTemplate->Fill(*_rewards, result.Rewards);
    StagePaletteApplier::Apply(Owner(), result.PaletteStage);
    Celebrate(result.Score);
}

// One thing after the other: the star, the points, what there is to gain, the way on. The finger that has just skipped
// the end of the level cannot skip this too before the star is seen.
void LevelSuccessViewPresenter::Celebrate(int score) {
    _celebration.Kill();
    engine::Sequence all;
    const auto pop = [&all](engine::SceneObject& object, float at, float overshoot, const char* sound) {
        object.SetLocalScale({0, 0, 1});
        all.Insert(at, Tween::Scale(object, 1, 0.42f).SetEase(Ease::OutBack, overshoot));
        if (sound) all.CallAt(at, [sound] { AudioProxy::PlaySound(sound); });
    };
    _joy->SetActive(false);
    _skip->Owner().SetActive(false);
    _score->SetScoreInstant(0);
    pop(_star->Owner(), 0.25f, 3, "StarLanding");
    all.CallAt(0.4f, base::Delegate<>(this, [this, score] {
                   _joy->SetActive(true);
                   _skip->Owner().SetActive(true);
                   _score->SetScoreAnimated(score, 0.7f);
               }));
    float at = 0.6f;
    for (auto* reward : _rewards->Children()) pop(*reward, at += 0.12f, 2, "CoinGain");
    pop(_next->Owner(), at + 0.2f, 1.7f, nullptr);
    all.Call(base::Delegate<>(this, [this] { _skip->Owner().SetActive(false); }));
    _celebration = all.SetOwner(this);
}

}  // namespace Zelk
