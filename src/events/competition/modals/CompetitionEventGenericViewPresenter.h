/*
 * Declares the main competition window's view and the model it draws. The controller creates the
 * model with CreateViewModel and passes it to Refresh, which stores a copy for the animation to
 * read later. One flag, IsQualification, decides which bar, score and holder are in use.
 */
#pragma once

#include "events/competition/CompetitionArt.h"
#include "events/competition/modals/CompetitionModals.h"
#include "events/competition/modals/LeagueTopRewardItem.h"
#include "level/hud/AnimatableNumberText.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

class CompetitionGameEvent;

struct CompetitionEventViewModel {
    static CompetitionEventViewModel CreateViewModel(CompetitionEventOpeningMode mode,
                                                     const CompetitionGameEvent& event, const IContext& context);

    CompetitionArt Art;
    std::string NameText, DescriptionText, LongText, BottomDescriptionText;
    bool IsQualification = false;  // or else it shows the leagues, each a third of its bar
    Zelk::League League = Zelk::League::Silver;
    // Shares of the whole bar. The ToSet values are where a bar starts, and the deltas are what
    // the animation adds, so a start of 0.5 with a delta of 0.25 ends at 0.75.
    float ProgressToSet = 0, ProgressDeltaToAnimate = 0, ForecastProgressToSet = 0, ForecastProgressDeltaToAnimate = 0;
    int CurScoreToSet = 0, TargetScoreToAnimate = 0, QualificationTarget = 0;
    bool CountsWins = false;  // towards the target, instead of points
    RewardDict QualificationReward, TopReward;
    // Gives the seconds left at the moment it is called, so the clock needs no new model as time
    // passes.
    std::function<double()> TimeLeftGetter;
};

class CompetitionEventGenericViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Refresh(const CompetitionEventViewModel& viewModel);

    // Public because the controller adds its click handlers to them.
    base::Ref<engine::Button> _goButton, _collectButton, _rewardInfoButton, _leagueRewardButton;

protected:
    void OnHide() override;

private:
    void ShowQualification();
    void ShowLeagues();
    base::Async<> AnimateProgress();
    void SetBusy(bool busy);
    // Expects the share the bar stands at and does nothing below a full one.
    void SwitchToCollectIfFilled(float progress);
    // Depends on the stored model, so Refresh has to assign that before using Bar or Score.
    ProgressBar& Bar() const { return _viewModel.IsQualification ? *_qualificationBar : *_leagueBar; }
    AnimatableNumberText& Score() const { return _viewModel.IsQualification ? *_qualificationScore : *_leagueScore; }

    base::Ref<engine::Label> _nameText, _descriptionText, _longText, _bottomDescription;
    base::Ref<engine::SceneObject> _qualificationHolder, _leaguesHolder, _fillEffect;
    base::Ref<ProgressBar> _qualificationBar, _leagueBar, _forecastBar;
    base::Ref<AnimatableNumberText> _qualificationScore, _leagueScore;
    base::Ref<engine::Image> _background, _eventIcon, _qualificationIcon, _scoreIcon;
    // Indexed by the value of League.
    std::vector<base::Ref<engine::Image>> _leagueIcons;
    base::Ref<GameEventReplaceableGo> _composition;
    base::Ref<UIRewardComponent> _qualificationReward;
    base::Ref<LeagueTopRewardItem> _topPrize;
    base::Ref<ClockCountdownText> _clock;
    float _progressBarAnimationSpeed = 0.2f;  // of the bar in a second

    // A copy, as AnimateProgress reads it long after the argument of Refresh may be gone.
    CompetitionEventViewModel _viewModel;
    // Kept so that Refresh and OnHide can stop a run that has not finished.
    base::Async<> _animation;
};

}  // namespace Zelk
