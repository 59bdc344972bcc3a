/*
 * Declares the leaderboard window as a view that knows nothing of the server: a controller listens
 * to its events and feeds it view models. Refresh comes first and fills everything, RenewRows then
 * updates standing rows, and HandleContentChangeStarted and HandleSubmitEnded enclose a
 * submission. Derived windows replace the rows through MembersView and adjust the header, buttons
 * and final texts through the other virtual methods.
 */
#pragma once

#include "events/competition/leaderboard/CompetitionEventMultiplierWidget.h"
#include "events/competition/leaderboard/EventLeaderboardScrollView.h"
#include "ui/animators/ScaleAnimators.h"
#include "ui/effects/TMProHyperlinksClickHandler.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/themes/IEventLooks.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

// The window around a leaderboard: the event's picture and league, the countdown, a hint and the buttons. Every part
// but the members may be missing, so that other kinds of events can derive from it with views of their own.
class EventLeaderboardViewPresenter : public ModalsViewPresenter, public IEventProvider {
public:
    DESCRIBED;
    base::Event<> OnSubmitButton, OnOkayButton;
    base::Event<> OnRewardsButton, HeaderButtonClicked, RulesButtonClicked, OnInfoButton;  // not after the end

    virtual void Refresh(const EventLeaderboardViewModel& viewModel);
    // False means that the rows could not take the figures yet and nothing was changed.
    bool RenewRows(const EventLeaderboardViewModel& viewModel);
    void HandleContentChangeStarted();
    void HandleSubmitEnded(const EventLeaderboardViewModel& viewModel);
    void RefreshContentOnEnabling();
    // Call it before the window hides: OnHide clears the rows, and the scroll view then has
    // nothing left to note.
    void SetShownValues(CompetitionGameEvent& event) { MembersView().SetShownValues(event); }
    std::string GetEventUid() const override { return _viewModel.EventUid; }

protected:
    void OnContextInitialized(IContext& context) override;
    void OnHide() override;

    // A derived window without _leaderboardScrollView must override this, as the reference is
    // taken without a check.
    virtual IEventLeaderboardMembersView& MembersView() const { return *_leaderboardScrollView; }
    virtual void RefreshHeader();
    virtual void EnableButtons();  // when the rows stand
    virtual const char* WonFinalTextLoc() const { return "CGE_WON_FINAL_TEXT_LOC"; }
    virtual const char* LostFinalTextLoc() const { return "CGE_LOST_FINAL_TEXT_LOC"; }
    const EventLeaderboardViewModel& ViewModel() const { return _viewModel; }
    // Valid only once OnContextInitialized has run.
    IContext& Services() const { return *_services; }

    // Handed to the members view with each Refresh, for the prize boxes in its rows.
    base::Ref<InfoBubble> _rewardInfoController;

private:
    void Take(const EventLeaderboardViewModel& viewModel);
    void DisableButtons();
    void OnIntroComplete();
    void ShowHint(const CompetitionGameEvent& event);
    void ExplainSubmitting(engine::Button& at, const std::string& textId);
    void DrawEyeToRewardsOnce();

    base::Ref<EventLeaderboardScrollView> _leaderboardScrollView;
    base::Ref<engine::Button> _submitButton, _submitInfoButton, _submitInactiveButton;
    base::Ref<engine::Button> _okayButton, _centralOkayButton, _claimButton;
    base::Ref<engine::Button> _rewardsButton, _headerBGButton, _infoButton;
    base::Ref<TMProHyperlinksClickHandler> _rulesClickHandler;
    base::Ref<ThrobbingAnimator> _lotteryButtonThrobbingAnimator;
    base::Ref<LocalizedText> _claimButtonTextLoc, _finalTextLocalized, _bottomText, _leagueName;
    base::Ref<engine::Label> _eventName, _currentScoreText;
    base::Ref<engine::Image> _background, _eventIconImage, _eventBadge, _leagueHeader;
    base::Ref<GameEventReplaceableGo> _composition;
    base::Ref<ClockCountdownText> _clockCountdownText;
    base::Ref<CompetitionEventMultiplierWidget> _multiplierWidget;
    base::Ref<InfoBubble> _submitInfo;

    // Also the mark that the handlers are wired: while it is null, OnContextInitialized has yet to
    // do so.
    base::Ref<IContext> _services;
    EventLeaderboardViewModel _viewModel;
    // Chooses the hint that follows a submission, until the window hides.
    bool _submitJustEnded = false;
};

}  // namespace Zelk
