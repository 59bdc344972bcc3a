/*
 * Draws the window around the rows and turns button taps into events for its controller. Refresh
 * and HandleSubmitEnded both go through Take, which stores the view model, hides the buttons and
 * redraws the header, and then hand the rows to the members view. When that view raises
 * IntroComplete, OnIntroComplete shows the closing texts of an ended event and EnableButtons
 * brings back the buttons that fit. RenewRows leaves out Take, so the stored view model, header
 * and buttons stay as they are. OnHide clears the rows and the hint state for the next showing.
 */
#include "events/competition/leaderboard/EventLeaderboardViewPresenter.h"

#include "core/text/TextUtility.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/LeagueExtensions.h"
#include "events/competition/modals/CompetitionPalette.h"
#include "player/IAccountManager.h"

namespace Zelk {

DESCRIBE(EventLeaderboardViewPresenter, BASE(ModalsViewPresenter), FIELD(_leaderboardScrollView),
         FIELD(_rewardInfoController), FIELD(_submitButton), FIELD(_submitInfoButton), FIELD(_submitInactiveButton),
         FIELD(_okayButton), FIELD(_centralOkayButton), FIELD(_claimButton), FIELD(_rewardsButton),
         FIELD(_headerBGButton), FIELD(_infoButton), FIELD(_rulesClickHandler), FIELD(_lotteryButtonThrobbingAnimator),
         FIELD(_claimButtonTextLoc), FIELD(_finalTextLocalized), FIELD(_bottomText), FIELD(_leagueName),
         FIELD(_eventName), FIELD(_currentScoreText), FIELD(_background), FIELD(_eventIconImage), FIELD(_eventBadge),
         FIELD(_leagueHeader), FIELD(_composition), FIELD(_clockCountdownText), FIELD(_multiplierWidget),
         FIELD(_submitInfo));

template <class Part>
static void ShowIfThere(const base::Ref<Part>& part, bool shown) {
    if (part) part->Owner().SetActive(shown);
}

void EventLeaderboardViewPresenter::OnContextInitialized(IContext& context) {
    // A later call still swaps in its context, but returns before the wiring, as a second set of
    // handlers would raise each event twice.
    if (std::exchange(_services, &context)) return;  // several controllers may share the view
    const auto onTap = [this](const base::Ref<engine::Button>& button, auto handler) {
        if (button) button->Clicked.Add(this, handler);
    };
    // The end is checked at the tap and not at the wiring, since _viewModel changes with each
    // Take. The notification is held by reference, so it has to be a member that lives as long as
    // this view.
    const auto unlessEnded = [this](base::Event<>& notification) {
        return [this, &notification] {
            if (!_viewModel.IsEnded) notification();
        };
    };
    onTap(_submitButton, [this] { OnSubmitButton(); });
    for (const auto& okay : {_okayButton, _centralOkayButton, _claimButton}) onTap(okay, [this] { OnOkayButton(); });
    onTap(_submitInfoButton, [this] { ExplainSubmitting(*_submitInfoButton, "SUBMIT_ACTIVE_BUTTON_INFO_TEXT_LOC"); });
    onTap(_submitInactiveButton, [this] { ExplainSubmitting(*_submitInactiveButton, "SUBMIT_INFO_TEXT"); });
    onTap(_rewardsButton, unlessEnded(OnRewardsButton));
    onTap(_headerBGButton, unlessEnded(HeaderButtonClicked));
    onTap(_infoButton, unlessEnded(OnInfoButton));
    if (_rulesClickHandler) {
        _rulesClickHandler->onHyperlinkClickedEvent.Add(
            this, [showRules = unlessEnded(RulesButtonClicked)](const std::string&) { showRules(); });
    }
    MembersView().IntroComplete.Add(this, &EventLeaderboardViewPresenter::OnIntroComplete);
}

void EventLeaderboardViewPresenter::Take(const EventLeaderboardViewModel& viewModel) {
    // Must come first, because RefreshHeader reads _viewModel and not the argument.
    _viewModel = viewModel;
    if (_currentScoreText) _currentScoreText->text = ToCurrency(viewModel.ScoreToSubmit);
    DisableButtons();
    RefreshHeader();
}

void EventLeaderboardViewPresenter::Refresh(const EventLeaderboardViewModel& viewModel) {
    Take(viewModel);
    if (_clockCountdownText) _clockCountdownText->Init(viewModel.TimeLeftGetter);
    RefreshContentOnEnabling();
    DrawEyeToRewardsOnce();
    // The buttons hidden by Take come back only with IntroComplete. While the view model has no
    // items the scroll view does not raise it, so the window stays without them until a later
    // Refresh brings rows.
    MembersView().Refresh(viewModel, _rewardInfoController);
}

bool EventLeaderboardViewPresenter::RenewRows(const EventLeaderboardViewModel& viewModel) {
    if (!MembersView().Renew(viewModel)) return false;
    const CompetitionGameEvent* event = FindCompetition(*_services, viewModel.EventUid);
    // The hint is redrawn only where it already stands; before the introduction is over it is
    // hidden, and EnableButtons will show it.
    if (event && _bottomText && _bottomText->Owner().Active()) ShowHint(*event);  // it speaks of the player's place
    return true;
}

void EventLeaderboardViewPresenter::HandleContentChangeStarted() {
    DisableButtons();
    MembersView().HandleContentChangeStarted();
}

void EventLeaderboardViewPresenter::HandleSubmitEnded(const EventLeaderboardViewModel& viewModel) {
    // Set before the rows return, because ShowHint passes it to GetHintTextId once they stand. It
    // holds until OnHide.
    _submitJustEnded = true;
    Take(viewModel);
    MembersView().HandleContentChangeEnded(viewModel);
}

void EventLeaderboardViewPresenter::RefreshContentOnEnabling() {
    if (_multiplierWidget) _multiplierWidget->Refresh(true);
}

void EventLeaderboardViewPresenter::RefreshHeader() {
    const CompetitionArt& art = _viewModel.Art;
    const League league = _viewModel.League;
    if (auto* palette = GetComponent<CompetitionPalette>()) palette->Apply(art);
    if (_eventName) _eventName->text = _viewModel.EventName;
    if (_leagueName) _leagueName->SetTextId(ToNameLoc(league));
    if (_background) _background->sprite = art.Sprite("mainbackground");
    if (_eventIconImage) _eventIconImage->sprite = art.Sprite("icon");
    if (_eventBadge) _eventBadge->sprite = art.Sprite(ToBadgeSpriteName(league));
    if (_leagueHeader) _leagueHeader->sprite = art.Sprite(ToHeaderSpriteName(league));
    if (_composition) art.Show(*_composition, "animated_composition", league);
    // What would not answer a tap is not offered.
    ShowIfThere(_rewardsButton, !_viewModel.IsEnded);
    ShowIfThere(_infoButton, !_viewModel.IsEnded);
    ShowIfThere(_rulesClickHandler, !_viewModel.IsEnded);
}

void EventLeaderboardViewPresenter::DrawEyeToRewardsOnce() {
    static bool isDone = false;  // in this run of the game
    const auto animator = _lotteryButtonThrobbingAnimator;
    // These checks come before isDone is set, so a window without the animator, or a profile with
    // an email, does not use up the one showing.
    if (!animator || !_services->Resolve<IAccountManager>()->Profile().Data().FacebookEmail.empty()) return;
    if (std::exchange(isDone, true)) return;
    animator->SetEnabled(true);
    // Steps 0 and 1 leave the animator running, and the first step above 1 stops it. The callback
    // holds its own reference to the animator and does not need this view.
    animator->SetStepDoneCallback([animator](int step) {
        if (step > 1) animator->SetEnabled(false);
    });
}

// Leaves out the rewards, info and rules parts, which RefreshHeader shows or hides by IsEnded
// alone.
void EventLeaderboardViewPresenter::DisableButtons() {
    for (const auto& button :
         {_claimButton, _submitButton, _submitInfoButton, _submitInactiveButton, _okayButton, _centralOkayButton})
        ShowIfThere(button, false);
    ShowIfThere(_bottomText, false);
    ShowIfThere(_finalTextLocalized, false);
}

void EventLeaderboardViewPresenter::OnIntroComplete() {
    if (!_services) return;  // the game is restarting
    if (_viewModel.IsEnded) {
        ShowIfThere(_finalTextLocalized, true);
        if (_finalTextLocalized)
            _finalTextLocalized->SetTextId(_viewModel.IsWon ? WonFinalTextLoc() : LostFinalTextLoc(),
                                           {_viewModel.EventName});
        // With no reward there is nothing to collect, so the same button is labelled as the way
        // back to the map.
        if (_claimButtonTextLoc)
            _claimButtonTextLoc->SetTextId(_viewModel.OwnReward.empty() ? "GOTO_MAP" : "GENERIC_COLLECT");
    }
    EnableButtons();
}

void EventLeaderboardViewPresenter::EnableButtons() {
    if (_viewModel.IsEnded) return ShowIfThere(_claimButton, true);
    // The live event is asked here, as the view model is only a copy from an earlier moment. If
    // the event is gone, the buttons stay hidden.
    const CompetitionGameEvent* event = FindCompetition(*_services, _viewModel.EventUid);
    if (!event) return;
    // An event that submits by itself gets the central okay button alone. Otherwise the side okay
    // button shows, with submit and its info button when submitting is possible, or the inactive
    // button when it is not.
    const bool isManual = !event->ShouldAutoSubmit();
    const bool canSubmit = isManual && event->GetCurrentAction() == CompetitionEventAvailableAction::Submit;
    ShowIfThere(_centralOkayButton, !isManual);
    ShowIfThere(_okayButton, isManual);
    ShowIfThere(_submitButton, canSubmit);
    ShowIfThere(_submitInfoButton, canSubmit);
    ShowIfThere(_submitInactiveButton, isManual && !canSubmit);
    if (_bottomText) ShowHint(*event);
}

void EventLeaderboardViewPresenter::ShowHint(const CompetitionGameEvent& event) {
    const auto [textId, argument] = event.GetHintTextId(_submitJustEnded);
    // Both callers have made sure that _bottomText is there.
    _bottomText->Owner().SetActive(true);
    _bottomText->SetTextId(textId, {argument});
}

void EventLeaderboardViewPresenter::ExplainSubmitting(engine::Button& at, const std::string& textId) {
    // The bubble is moved only while hidden, so a tap does not shift one that is open. It points
    // half the button's scaled height above its position: a height of 80 at scale 0.5 gives 20.
    if (!_submitInfo->IsShown())
        _submitInfo->PointAt(at.Owner().Position() +
                             engine::Vec3(0, at.Owner().Rect()->Size().y / 2 * at.Owner().WorldScale().y, 0));
    _submitInfo->ShowHideTextButtonPressed(textId, {int64_t(_viewModel.SubmittedScore)});
}

void EventLeaderboardViewPresenter::OnHide() {
    if (!_services) return;
    // Clearing also stops an introduction under way, so the scroll view does not bring buttons
    // back into a hidden window.
    MembersView().Clear();
    if (_composition) _composition->Clear();
    _submitJustEnded = false;
}

}  // namespace Zelk
