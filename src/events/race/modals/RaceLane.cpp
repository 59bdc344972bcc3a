// A place in a race to a goal: the track, which the race's pack brings, and the prize behind the finish line.
#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "events/race/RaceEventVisualConfig.h"
#include "events/race/modals/RaceLeaderboardView.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

// The view "RaceProgressRenderer" of a race: a runner between start and finish, and the score.
class RaceProgressBarRenderer : public engine::Component {
public:
    DESCRIBED;
    void Refresh(const RaceCompetitionViewModel& race, int index);
    engine::Tween StartTransitionToActualState(const RaceCompetitionViewModel& race, int index);

private:
    void ShowProgress(float share);
    void ShowScore(int score, int goal) { _progressText->text = fmt::format("{}/{}", score, goal); }

    base::Ref<engine::RectTransform> _runner;  // its parent reaches from start to finish
    base::Ref<engine::RectTransform> _trail;
    base::Ref<engine::Label> _progressText;
    base::Ref<engine::Image> _skin, _foodItem;  // either may be missing
    engine::Asset<engine::Sprite> _ownSkin, _otherSkin;
    base::Ref<engine::Animator> _animator;
    std::string _animationPrefix;  // "Drive" plays Drive_1 in the first place
    float _progressAnimationSpeed = 0.3f, _progressTimeVictoryFirst = 0.5f, _progressTimeVictoryStep = 0.1f;
};
DESCRIBE(RaceProgressBarRenderer, BASE(engine::Component), FIELD(_runner), FIELD(_trail), FIELD(_progressText),
         FIELD(_skin), FIELD(_foodItem), FIELD(_ownSkin), FIELD(_otherSkin), FIELD(_animator), FIELD(_animationPrefix),
         FIELD(_progressAnimationSpeed), FIELD(_progressTimeVictoryFirst), FIELD(_progressTimeVictoryStep));

void RaceProgressBarRenderer::Refresh(const RaceCompetitionViewModel& race, int index) {
    const PlayerRowViewData& row = race.PlayersList[index];
    // Stops what an earlier transition of this lane has left running; its tweens would go on
    // writing over the resting values set below.
    engine::Tween::KillAll(*this);
    // The casts keep the fraction: 30 of 120 gives 0.25, where whole numbers would give 0. The
    // goal divides, so it must be above zero.
    ShowProgress(float(row.LastScore) / float(race.ScoreGoal));
    ShowScore(row.LastScore, race.ScoreGoal);
    if (_skin) _skin->sprite = row.IsOwn ? _ownSkin : _otherSkin;
    if (_foodItem) _foodItem->sprite = CurrencyIcon(race.StageCurrency);
    if (_animator) _animator->Play(fmt::format("{}_{}", _animationPrefix, index + 1));
}

// Both anchors of the runner get the same x, so it stands at that part of its parent's width
// without being stretched. A share above 1 is allowed: at 2.5 the runner is one and a half tracks
// past the finish, while the trail ends at the line.
void RaceProgressBarRenderer::ShowProgress(float share) {
    _runner->SetAnchors({{share, 0.5f}, {share, 0.5f}});
    _trail->SetAnchorMax({std::min(share, 1.0f), 1});
}

// A winner runs far past the line. Whoever has fallen back, or arrives too late for a prize, is there at once.
engine::Tween RaceProgressBarRenderer::StartTransitionToActualState(const RaceCompetitionViewModel& race, int index) {
    constexpr float victoryRun = 1.5f;
    const PlayerRowViewData& row = race.PlayersList[index];
    // Capped, so that the text stops at the goal and a winner's run past the line is added to
    // exactly 1: with a goal of 100, 130 becomes 100.
    const int goal = race.ScoreGoal, score = std::min(row.CurrentScore, goal);
    const float from = float(row.LastScore) / float(goal);
    float to = float(score) / float(goal), seconds = 0;
    if (score < goal) {
        // Speed is in tracks per second, so the time grows with the way: from 0.2 to 0.5 at 0.3
        // takes one second. A fall from 0.5 to 0.2 is cut to 0 and takes none.
        seconds = std::max(0.0f, to - from) / _progressAnimationSpeed;
    } else if (index < race.PrizeCount) {
        // The end moves from 1 to 2.5, and the time no longer depends on the distance: with the
        // default values the first place takes 0.5 seconds, the third 0.7.
        to += victoryRun;
        seconds = _progressTimeVictoryFirst + _progressTimeVictoryStep * float(index);
    }
    if (row.IsOwn && seconds > 0) AudioProxy::PlaySound("GameEventProgressBar");
    // The goal is copied into the callback, which runs on after this call, when the view model may
    // be gone.
    engine::Tween::Value(this, row.LastScore, score, seconds, [this, goal](int shown) { ShowScore(shown, goal); });
    return engine::Tween::Value(this, from, to, seconds, [this](float share) { ShowProgress(share); })
        .SetEase(engine::Ease::InOutQuad);
}

class RaceCompetitionPlayerView : public RacePlayerView {
public:
    DESCRIBED;
    void Refresh(const RaceCompetitionViewModel& race, int index) override;
    void StartTransitionToActualState(const RaceCompetitionViewModel& race, int index) override;

protected:
    void OnCreate() override;

private:
    enum class Prize { Open, Claim, RaceOver };
    static Prize PrizeAt(int score, const RaceCompetitionViewModel& race, int index);
    void ShowPrize(Prize prize);
    void OnArrived(Prize prize);

    base::Ref<EventPictureRenderer> _track;
    base::Ref<engine::Button> _claimButton;
    base::Ref<engine::SceneObject> _raceOverMark, _finishImageGo;

    // Looked up anew in each Refresh, since the track comes with the picture of the race; null if
    // there is no picture or it has no renderer, so check it before use.
    base::Ref<RaceProgressBarRenderer> _progressRenderer;
    Prize _prize = Prize::Open;
};
DESCRIBE(RaceCompetitionPlayerView, BASE(RacePlayerView), FIELD(_track), FIELD(_claimButton), FIELD(_raceOverMark),
         FIELD(_finishImageGo));

void RaceCompetitionPlayerView::OnCreate() {
    RacePlayerView::OnCreate();
    _claimButton->Clicked.Add(this, [this] { ClaimClicked(); });
}

RaceCompetitionPlayerView::Prize RaceCompetitionPlayerView::PrizeAt(int score, const RaceCompetitionViewModel& race,
                                                                    int index) {
    // A full score alone is not enough: with three prizes, indices 0 to 2 can leave Open, and
    // index 3 stays there.
    if (score < race.ScoreGoal || index >= race.PrizeCount) return Prize::Open;
    return race.PlayersList[index].IsOwn ? Prize::Claim : Prize::RaceOver;
}

void RaceCompetitionPlayerView::Refresh(const RaceCompetitionViewModel& race, int index) {
    RacePlayerView::Refresh(race, index);
    const engine::SceneObject* track = ShowRacePicture(*_track, race.RaceEventUid, "RaceProgressRenderer");
    _progressRenderer = track ? track->GetComponent<RaceProgressBarRenderer>() : nullptr;
    if (_progressRenderer) _progressRenderer->Refresh(race, index);
    _finishImageGo->SetActive(index == 0 && race.HasPrizeFor(index));
    // Judged by the last seen score, to match the resting runner; the current score counts in the
    // transition.
    ShowPrize(PrizeAt(race.PlayersList[index].LastScore, race, index));
}

void RaceCompetitionPlayerView::ShowPrize(Prize prize) {
    _prize = prize;
    _claimButton->Owner().SetActive(prize == Prize::Claim);
    _raceOverMark->SetActive(prize == Prize::RaceOver);
}

void RaceCompetitionPlayerView::StartTransitionToActualState(const RaceCompetitionViewModel& race, int index) {
    const Prize prize = PrizeAt(race.PlayersList[index].CurrentScore, race, index);
    // Without a lane there is no run to wait for: the prize changes at once, with neither wobble
    // nor sound.
    if (!_progressRenderer) return ShowPrize(prize);
    _progressRenderer->StartTransitionToActualState(race, index).OnComplete(this, [this, prize] { OnArrived(prize); });
}

void RaceCompetitionPlayerView::OnArrived(Prize prize) {
    // A place that already rested at the goal may run again, but Refresh has shown its prize, so
    // it is not announced twice.
    if (prize == _prize) return;
    ShowPrize(prize);
    engine::Tween::Play(_showRewardButton->Owner(), "wobble");
    if (prize == Prize::Claim) AudioProxy::PlaySound("ScoreTargetReached");
}

}  // namespace Zelk
