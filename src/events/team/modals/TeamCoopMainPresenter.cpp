/*
 * Shows a team's score as bars, chests and a car, along with the list of members, and plays the
 * way from the score last shown to the current one. ShowFrame draws what needs no board, from the
 * earlier score or, once the event is finalized, from the current one. ShowBoard then fills the
 * list and starts AnimateProgress, which counts the score up, lets the chests change as they are
 * passed and sends the car after them. _shownScore is what the bars show at the moment; the count
 * starts from it and the bubbles reckon with it.
 */
#include "core/text/TextUtility.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/team/TeamCoopEvent.h"
#include "events/team/modals/CarAnimationView.h"
#include "events/team/modals/MilestoneChestView.h"
#include "events/team/modals/TeamEventMainPresenter.h"
#include "hud/social/ISocialManager.h"
#include "hud/social/TeamLogoView.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// How far the team has come, and who has brought it there. It opens as the player saw it last, and then catches up.
class TeamCoopMainPresenter : public TeamEventMainPresenter {
public:
    DESCRIBED;

protected:
    void OnCreate() override;
    void Clear() override;
    void OnContextInitialized(IContext& context) override;
    void ShowFrame(TeamEvent& event) override;
    void ShowLoading() override { _scrollView->ShowLoading(); }
    void ShowBoard(TeamEvent& event) override;

private:
    // Null once the event has been released, so code that has waited asks again instead of keeping
    // the pointer.
    TeamCoopEvent* Coop() const { return dynamic_cast<TeamCoopEvent*>(ShownEvent()); }
    void ShowScore(int score);
    base::Async<> AnimateProgress();
    void AnimateChestsUpTo(int score);
    void OnChestTapped(int index);
    bool ShouldOfferNudge(const TeamCoopEvent& event) const;
    void ReplaceTeamNameWithNudge(bool offer);
    base::Async<> Nudge();

    base::Ref<CarAnimationView> _carAnimationView;
    base::Ref<engine::Image> _carBackgroundImage, _smallEventIcon;
    base::Ref<engine::CanvasGroup> _paintedGray;
    std::vector<base::Ref<ProgressBar>> _milestoneProgressBars;  // the segments of the upright bar, the lowest first
    std::vector<base::Ref<MilestoneChestView>> _milestoneChestViews;
    base::Ref<MilestoneSpeechBubbleView> _speechBubbleView;
    base::Ref<ProgressBar> _smallProgressBar;
    base::Ref<engine::Label> _smallNumberText, _teamNameText;
    base::Ref<TeamLogoView> _teamLogoView;
    base::Ref<engine::Button> _nudgeButton;
    base::Ref<TeamEventLeaderboardScrollView> _scrollView;
    base::Ref<engine::SceneObject> _finalizedTextGroupGo;
    base::Ref<LocalizedText> _finalizedText;
    float _milestoneProgressToShowNudge = 0.9f, _progressBarAnimDuration = 1;

    base::Ref<ISocialManager> _social;
    base::Async<> _showAnimation, _progress;
    engine::Tween _count;
    int _shownScore = 0;
    // Set by ShowFrame and read by ShowBoard, so that a frame already drawn as final is not drawn
    // again when a board comes.
    bool _showsFinalState = false;
};
DESCRIBE(TeamCoopMainPresenter, BASE(TeamEventMainPresenter), FIELD(_carAnimationView), FIELD(_carBackgroundImage),
         FIELD(_smallEventIcon), FIELD(_paintedGray), FIELD(_milestoneProgressBars), FIELD(_milestoneChestViews),
         FIELD(_speechBubbleView), FIELD(_smallProgressBar), FIELD(_smallNumberText), FIELD(_teamNameText),
         FIELD(_teamLogoView), FIELD(_nudgeButton), FIELD(_scrollView), FIELD(_finalizedTextGroupGo),
         FIELD(_finalizedText), FIELD(_milestoneProgressToShowNudge), FIELD(_progressBarAnimDuration));

void TeamCoopMainPresenter::OnCreate() {
    TeamEventMainPresenter::OnCreate();
    _nudgeButton->Clicked.Add(this, [this] { Nudge(); });
    _teamLogoView->SetClickCallback({this, [this] { Choose(TeamEventChoice::Team); }});
    for (size_t i = 0; i < _milestoneChestViews.size(); i++)
        _milestoneChestViews[i]->Tapped.Add(this, [this, i] { OnChestTapped(int(i)); });
}

void TeamCoopMainPresenter::OnContextInitialized(IContext& context) {
    TeamEventMainPresenter::OnContextInitialized(context);
    _social = context.Resolve<ISocialManager>();
    _scrollView->Init(context);
}

void TeamCoopMainPresenter::ShowFrame(TeamEvent&) {
    TeamCoopEvent& event = *Coop();
    // This comes before Finalized is read, so an event that can be finalized now is drawn as final
    // at once.
    event.TryFinalize();
    _showsFinalState = event.Finalized();
    _showAnimation = GetComponent<engine::Animator>()->Done();

    _carBackgroundImage->sprite =
        EventSprite(event.Finished() ? "teamcoop_mainmodal_finished_bg" : "teamcoop_mainmodal_bg");
    _smallEventIcon->sprite = EventSprite("teamcoop_game_event_icon");
    _paintedGray->grey = _showsFinalState ? 1 : 0;
    _finalizedTextGroupGo->SetActive(_showsFinalState);
    if (_showsFinalState) _finalizedText->SetTextId(event.GetFinalizedText(), {event.MainTitle()});
    _infoButton->Owner().SetActive(!_showsFinalState);
    // The team in the event's own details comes first; the player's current team stands in only
    // when there are none.
    if (const auto* played = event.GetOwnTeamDetails()) {
        _teamLogoView->Setup(played->TeamIcon);
        _teamNameText->SetLiteral(played->TeamName);
    } else if (const auto* team = _social->CurrentTeam()) {
        _teamLogoView->Setup(team->Icon.View());
        _teamNameText->SetLiteral(team->Name.Or(""));
    }

    // A final frame takes the current states and leaves nothing to count; its chests show no score
    // and take no taps. Otherwise the states are those of the last showing, from which
    // AnimateProgress goes on.
    const auto states = _showsFinalState ? event.CurrentMilestoneStates() : event.PrevShownMilestoneStates();
    for (size_t i = 0; i < std::min(states.size(), _milestoneChestViews.size()); i++) {
        _milestoneChestViews[i]->Refresh(event.GetMilestoneScore(int(i)), !_showsFinalState, !_showsFinalState);
        _milestoneChestViews[i]->SetStateInstantly(states[i]);
    }
    ShowScore(_showsFinalState ? event.CurrentTeamTotalScore() : event.PrevShownTeamTotalScore());
    const auto resources = _services->Resolve<GameEventResourceManager>();
    _carAnimationView->CreateCar(resources->GetGenericAsset<engine::Template>(event.Uid(), "main_object"));
    // ShowScore has set _shownScore and CreateCar has found the skeleton, so both must come before
    // this.
    _carAnimationView->SetToMilestoneIndex(event.GetMilestoneIndexForScore(_shownScore));
    ReplaceTeamNameWithNudge(ShouldOfferNudge(event));
    ShowClaimButton(event.HasAnyRewardsToCollect(), *_scrollView);
}

void TeamCoopMainPresenter::ShowBoard(TeamEvent& event) {
    // A new board may come while the last count still runs. Stopping both leaves _shownScore where
    // the count had got to, and the next count goes on from there.
    _progress.Stop();
    _count.Kill();
    if (!_showsFinalState && event.ReadyToFinalize()) ShowFrame(event);
    ReplaceTeamNameWithNudge(ShouldOfferNudge(*Coop()));
    ShowClaimButton(event.HasAnyRewardsToCollect(), *_scrollView);
    _scrollView->HandleDataFetched(event, TeamEventLeaderboardType::MyTeam);
    _progress = AnimateProgress();
}

void TeamCoopMainPresenter::Clear() {
    // The base class stops the loading first, so no board can start a new count after the lines
    // that end the old one.
    TeamEventMainPresenter::Clear();
    _progress.Stop();
    _count.Kill();
    _scrollView->Clear();
    _speechBubbleView->HideAll();
}

// --- The way to the chests ---

void TeamCoopMainPresenter::ShowScore(int score) {
    const TeamCoopEvent* event = Coop();
    if (!event) return;
    _shownScore = score;
    // With chests at 100, 300 and 600 and a score of 150, the first bar is full, the second is at
    // (150 - 100) / (300 - 100) = 0.25, and the third, whose difference is negative, is at 0. The
    // small bar is for the next chest, so it shows 0.25 with the text 150/300.
    const auto shareOfWayTo = [&](int milestone) {
        const int from = event->GetMilestoneScore(milestone - 1), to = event->GetMilestoneScore(milestone);
        return score >= to ? 1.f : std::max(0.f, float(score - from) / float(to - from));
    };
    for (size_t i = 0; i < _milestoneProgressBars.size(); i++)
        _milestoneProgressBars[i]->SetProgress(shareOfWayTo(int(i)));
    const int next = event->GetMilestoneIndexForScore(score);
    _smallProgressBar->SetProgress(shareOfWayTo(next));
    _smallNumberText->text = ToCurrency(score) + "/" + ToCurrency(event->GetMilestoneScore(next));
}

base::Async<> TeamCoopMainPresenter::AnimateProgress() {
    while (!_showAnimation.IsDone()) co_await base::NextFrame();
    if (!Coop()) co_return;
    const int score = Coop()->CurrentTeamTotalScore();
    // Without a higher score there is nothing to count, but the chests and the car are still
    // brought up to date below.
    if (score > _shownScore) {
        AudioProxy::PlaySound("GameEventProgressBar");
        _count = engine::Tween::Value(this, _shownScore, score, _progressBarAnimDuration, [this](int counted) {
            ShowScore(counted);
            AnimateChestsUpTo(counted);
        });
        _count.SetEase(engine::Ease::OutCubic);
        co_await _count.Done();
    }
    if (!Coop()) co_return;
    AnimateChestsUpTo(score);
    _carAnimationView->AnimateToMilestoneIndex(Coop()->GetMilestoneIndexForScore(score));
}

// Runs at each step of the count. A chest changes only when the counted score has reached it: on
// the way from 90 to 120, the one at 100 stays as it was until 100. Repeated calls change nothing,
// since AnimateToState ignores the state it is in.
void TeamCoopMainPresenter::AnimateChestsUpTo(int score) {
    if (!Coop()) return;
    const auto states = Coop()->CurrentMilestoneStates();
    const size_t reached = size_t(Coop()->GetMilestoneIndexForScore(score));
    for (size_t i = 0; i < std::min({reached, states.size(), _milestoneChestViews.size()}); i++)
        _milestoneChestViews[i]->AnimateToState(states[i]);
}

void TeamCoopMainPresenter::OnChestTapped(int index) {
    const TeamCoopEvent* event = Coop();
    if (!event) return;
    const engine::SceneObject& chest = _milestoneChestViews[size_t(index)]->Owner();
    const int score = event->GetMilestoneScore(index);
    // The state of the view decides, not that of the event, so a chest answers as it looks, even
    // while the count has not reached it.
    switch (_milestoneChestViews[size_t(index)]->State()) {
    case PBGame::MilestoneState::ToBeReached:
        // The number is what the score on screen still lacks: 300 - 120 = 180.
        return _speechBubbleView->SetRewardAndText(event->GetMilestoneRewards(index),
                                                   "TEAM_COOP_CHEST_TO_BE_REACHED_LOC", score - _shownScore, chest);
    case PBGame::MilestoneState::ReachedWithoutYou:
        return _speechBubbleView->SetTextOnly("TEAM_COOP_CHEST_REACHED_WO_YOU_LOC", chest);
    case PBGame::MilestoneState::ReachedAndReadyToCollect:
        return Choose(TeamEventChoice::Claim, index);
    case PBGame::MilestoneState::Collected:
        return _speechBubbleView->SetRewardAndText(event->GetMilestoneRewards(index), "TEAM_COOP_CHEST_COLLECTED_LOC",
                                                   score, chest);
    }
}

// --- Calling the team ---

// The way since the last chest is measured against the next one's whole score, so the offer comes before the first.
bool TeamCoopMainPresenter::ShouldOfferNudge(const TeamCoopEvent& event) const {
    // With chests at 1000 and 2000, a score of 1950 gives 950 / 2000 = 0.475, which is under the
    // default 0.9, so there is no offer.
    const int score = event.CurrentTeamTotalScore(), next = event.GetMilestoneIndexForScore(score);
    const float ratio = float(score - event.GetMilestoneScore(next - 1)) / float(event.GetMilestoneScore(next));
    return !event.Finalized() && ratio >= _milestoneProgressToShowNudge && _social->CanNudgeTeamCoop();
}

void TeamCoopMainPresenter::ReplaceTeamNameWithNudge(bool offer) {
    // Nudge switches the button off while its request runs, so it is made usable again here.
    _nudgeButton->interactable = true;
    _nudgeButton->Owner().SetActive(offer);
    _teamNameText->Owner().SetActive(!offer);
}

base::Async<> TeamCoopMainPresenter::Nudge() {
    _nudgeButton->interactable = false;
    const auto sent = _social->NudgeTeamCoop();
    const SocialResult result = co_await sent;
    // If the result counts as true, the team's name comes back; otherwise the button stays and can
    // be tapped again.
    ReplaceTeamNameWithNudge(!result);
}

}  // namespace Zelk
