/*
 * Turns a competition into a view model and plays it in the main window. CreateViewModel fills the
 * qualification half or the league half of the model, with start values and the deltas to animate
 * kept apart. Refresh draws the start values, then AnimateProgress moves the bars and the score by
 * the deltas. If the qualification bar is full, at the start or after the animation,
 * SwitchToCollectIfFilled swaps the texts and the go button for the collect state.
 */
#include "events/competition/modals/CompetitionEventGenericViewPresenter.h"

#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/LeagueExtensions.h"
#include "events/competition/modals/CompetitionPalette.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(CompetitionEventGenericViewPresenter, BASE(ModalsViewPresenter), FIELD(_goButton), FIELD(_collectButton),
         FIELD(_rewardInfoButton), FIELD(_leagueRewardButton), FIELD(_nameText), FIELD(_descriptionText),
         FIELD(_longText), FIELD(_bottomDescription), FIELD(_qualificationHolder), FIELD(_leaguesHolder),
         FIELD(_fillEffect), FIELD(_qualificationBar), FIELD(_leagueBar), FIELD(_forecastBar),
         FIELD(_qualificationScore), FIELD(_leagueScore), FIELD(_background), FIELD(_eventIcon),
         FIELD(_qualificationIcon), FIELD(_scoreIcon), FIELD(_leagueIcons), FIELD(_composition),
         FIELD(_qualificationReward), FIELD(_topPrize), FIELD(_clock), FIELD(_progressBarAnimationSpeed));

// Starts the window from before the last gain. With progress 30, target 40 and a last gain of 10,
// the score starts at 20 and runs to 30; with a ratio of 0.75 and a last delta of 0.25, the bar
// starts at 0.5.
static void DescribeQualification(CompetitionEventViewModel& model, const CompetitionGameEvent& event) {
    const int progress = event.QualificationProgress(), target = event.QualificationTarget();
    model.IsQualification = true;
    model.CountsWins = event.SpecialType() == SpecialCompetitionEventType::Casual;
    model.LongText = base::Format(event.DetailsText(), target);
    model.ProgressDeltaToAnimate = event.ProgressRatioLastDelta();
    model.ProgressToSet = event.ProgressRatio() - model.ProgressDeltaToAnimate;
    // std::clamp needs an upper bound not below the lower one, hence the inner max for a negative
    // target. With progress 45, gain 10 and target 40 the score starts at 35 and stops at 40.
    model.CurScoreToSet = std::clamp(progress - event.QualificationLastGain(), 0, std::max(0, target));
    model.TargetScoreToAnimate = std::min(progress, target);
}

static void DescribeLeague(CompetitionEventViewModel& model, CompetitionEventOpeningMode mode, int score,
                           ILocalizationManager& texts) {
    using Mode = CompetitionEventOpeningMode;
    // The bar holds three leagues, so a league whose value is 1 starts at one third.
    constexpr float oneLeagueRatio = 1.f / 3;
    const std::string league = texts.getLocalizedText(ToNameLoc(model.League));
    model.LongText = texts.getLocalizedTextWithArgs("YOUR_CURRENT_LEAGUE_LOC", {league});
    model.ProgressToSet = float(model.League) * oneLeagueRatio;
    model.CurScoreToSet = mode == Mode::Intro ? 0 : score;

    // These two modes return early, which leaves the forecast at 0 and the bottom text empty.
    if (mode == Mode::Promotion || mode == Mode::Demotion) {
        const bool rises = mode == Mode::Promotion;
        model.NameText = texts.getLocalizedText(rises ? "YOU_ARE_PROMOTED_NAME_LOC" : "YOU_ARE_DEMOTED_NAME_LOC");
        model.DescriptionText =
            texts.getLocalizedText(rises ? "YOU_ARE_PROMOTED_DESC_LOC" : "YOU_ARE_DEMOTED_DESC_LOC");
        model.ProgressDeltaToAnimate = rises ? oneLeagueRatio : -oneLeagueRatio;
        return;
    }
    // The forecast reaches one league beyond the current one. For league value 1, Intro starts it
    // at 1/3 and animates it to 2/3; other modes reaching this line set it to 2/3 at once with no
    // delta.
    model.ForecastProgressDeltaToAnimate = mode == Mode::Intro ? oneLeagueRatio : 0;
    model.ForecastProgressToSet = model.ProgressToSet + oneLeagueRatio - model.ForecastProgressDeltaToAnimate;
    const std::string next = texts.getLocalizedText(ToShortNameLoc(GetNextLeague(model.League)));
    model.BottomDescriptionText = texts.getLocalizedTextWithArgs(
        model.League == League::Fire ? "YOUR_LEAD_FIRE_GOAL_LOC" : "YOUR_LEAD_GOAL_LOC", {next});
}

CompetitionEventViewModel CompetitionEventViewModel::CreateViewModel(CompetitionEventOpeningMode mode,
                                                                     const CompetitionGameEvent& event,
                                                                     const IContext& context) {
    // Designated initialisers must keep the order of the struct's fields. The type is written
    // Zelk::League below because the field League hides it in this scope.
    CompetitionEventViewModel model{.Art = {context, event.Uid()},
                                    .NameText = event.NameText(),
                                    .DescriptionText = event.DescriptionText(),
                                    .League = event.CachedLeague(),
                                    .QualificationTarget = event.QualificationTarget(),
                                    .QualificationReward = event.Prizes().GetQualificationReward(),
                                    .TopReward = event.Prizes().GetEndReward(Zelk::League::Fire, 0),
                                    .TimeLeftGetter = SecondsLeftOf(context, event.Uid())};
    if (mode == CompetitionEventOpeningMode::Qualification) {
        DescribeQualification(model, event);
    } else {
        // Takes whichever score is ahead: a current 120 against a submitted 90 gives 120.
        const int score = std::max(event.CurrentScore(), event.EventLeaderboard().GetSubmittedScore());
        DescribeLeague(model, mode, score, *context.Resolve<ILocalizationManager>());
    }
    return model;
}

// Can be called again while the window is open, so it puts back whatever an earlier animation or
// collect state changed.
void CompetitionEventGenericViewPresenter::Refresh(const CompetitionEventViewModel& viewModel) {
    // Stopped first, or the earlier animation would go on moving the bars with values of the new
    // model.
    _animation.Stop();
    // Must be set before Bar, Score and the two Show methods are used, as they read the stored
    // model.
    _viewModel = viewModel;
    const CompetitionArt& art = viewModel.Art;
    GetComponent<CompetitionPalette>()->Apply(art);
    _nameText->text = viewModel.NameText;
    _descriptionText->text = viewModel.DescriptionText;
    _longText->text = viewModel.LongText;
    _background->sprite = art.Sprite("mainbackground");
    _eventIcon->sprite = art.Sprite("icon");
    // While qualifying, the player's league plays no part and the composition is shown as for
    // Silver.
    art.Show(*_composition, "animated_composition", viewModel.IsQualification ? League::Silver : viewModel.League);
    _topPrize->Setup(art, 1, viewModel.TopReward);
    _clock->Init(viewModel.TimeLeftGetter);

    _qualificationHolder->SetActive(viewModel.IsQualification);
    _leaguesHolder->SetActive(!viewModel.IsQualification);
    viewModel.IsQualification ? ShowQualification() : ShowLeagues();
    Bar().SetProgress(viewModel.ProgressToSet);
    Score().SetScoreInstant(viewModel.CurScoreToSet);
    _collectButton->Owner().SetActive(false);
    _fillEffect->SetActive(false);
    // Brings the go button back, so it has to come before the switch to collect, which hides that
    // button again.
    SetBusy(false);
    // Covers a bar that is full from the start, where no animation would follow to make the
    // switch.
    SwitchToCollectIfFilled(viewModel.ProgressToSet);
    _animation = AnimateProgress();
}

void CompetitionEventGenericViewPresenter::ShowQualification() {
    _qualificationIcon->sprite =
        _viewModel.CountsWins ? engine::Asset<engine::Sprite>("star") : _viewModel.Art.Sprite("score_icon_outline");
    _qualificationScore->SetMaxScore(_viewModel.QualificationTarget);
    _qualificationReward->SetupReward(_viewModel.QualificationReward);
}

void CompetitionEventGenericViewPresenter::ShowLeagues() {
    _scoreIcon->sprite = _viewModel.Art.Sprite("score_icon_outline");
    // An icon's position in the list is the numeric value of its league, so the order set up in
    // the asset has to follow the enum.
    for (size_t league = 0; league < _leagueIcons.size(); league++)
        _leagueIcons[league]->sprite = _viewModel.Art.Sprite(ToBadgeSpriteName(League(league)));
    _bottomDescription->text = _viewModel.BottomDescriptionText;
    _forecastBar->SetProgress(_viewModel.ForecastProgressToSet);
}

base::Async<> CompetitionEventGenericViewPresenter::AnimateProgress() {
    constexpr float windowArrives = 0.45f;
    const float gain = _viewModel.ProgressDeltaToAnimate, forecast = _viewModel.ForecastProgressDeltaToAnimate;
    // Without a positive delta nothing is animated and the buttons stay usable. Demotion comes
    // here too: its delta is negative and its forecast is 0.
    if (gain <= 0 && forecast <= 0) co_return;
    SetBusy(true);
    co_await base::Seconds(windowArrives);

    // Bar, score and forecast share one duration and so finish together. At the default speed of
    // 0.2, a gain of 0.25 takes 1.25 seconds.
    const float duration = std::max(gain, forecast) / _progressBarAnimationSpeed;
    const float reached = _viewModel.ProgressToSet + std::max(0.f, gain);
    if (forecast > 0) _forecastBar->AnimateProgressTo(_viewModel.ForecastProgressToSet + forecast, duration);
    if (gain > 0) {
        Bar().AnimateProgressTo(reached, duration);
        Score().SetScoreAnimated(_viewModel.TargetScoreToAnimate, duration);
        AudioProxy::PlaySound("GameEventProgressBar");
    }
    co_await base::Seconds(duration);
    // The same order as in Refresh: first the go button returns, then a full bar replaces it with
    // collect.
    SetBusy(false);
    SwitchToCollectIfFilled(reached);
}

// The close button stays, so that nobody has to wait for the bar.
void CompetitionEventGenericViewPresenter::SetBusy(bool busy) {
    _rewardInfoButton->interactable = _leagueRewardButton->interactable = !busy;
    _goButton->Owner().SetActive(!busy);
}

void CompetitionEventGenericViewPresenter::SwitchToCollectIfFilled(float progress) {
    constexpr float filled = 0.9999f;  // two shares may add up to a hair less than 1
    // A league bar can fill up as well, but collecting belongs to qualification alone.
    if (!_viewModel.IsQualification || progress < filled) return;
    _fillEffect->SetActive(true);
    // Overwrites texts that Refresh took from the model; the next Refresh puts the model's own
    // back.
    _nameText->text = Localization->getLocalizedText("WELL_DONE_BUDDY_LOC");
    _descriptionText->text = Localization->getLocalizedText("YOU_ARE_DESC_SUBTITLE_LOC");
    _longText->text = Localization->getLocalizedText("YOU_ARE_QUALIFIED_LOC");
    _goButton->Owner().SetActive(false);
    _collectButton->Owner().SetActive(true);
}

void CompetitionEventGenericViewPresenter::OnHide() {
    // The animation goes first, so that it cannot touch the clock, composition or bars while they
    // are being cleared.
    _animation.Stop();
    _clock->Uninit();
    _composition->Clear();
    for (const auto& bar : {_qualificationBar, _leagueBar, _forecastBar}) bar->Clean();
}

}  // namespace Zelk
