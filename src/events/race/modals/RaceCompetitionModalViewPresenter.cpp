/*
 * Fills the window with the standings of a race and passes its clicks on as events, without
 * deciding what they lead to. OnContextInitialized comes first, as the other methods use
 * _services. RefreshRemoteDataIndependent then sets the title, the clock and _raceUid, by which
 * the bubbles find the race, and RefreshRemoteDataDependent adds the leaderboard and the result.
 * Parts that only some races have are tested for null before use, or are reached only through a
 * button that is.
 */
#include "events/race/modals/RaceCompetitionModalViewPresenter.h"

#include "events/race/RaceEventManager.h"
#include "events/race/RaceEventVisualConfig.h"

namespace Zelk {

DESCRIBE(RaceCompetitionModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_raceEventNameText), FIELD(_mainText),
         FIELD(_clockCountdownText), FIELD(_loadingState), FIELD(_loadedState), FIELD(_leaderboardView),
         FIELD(_eventPictureRenderer), FIELD(_pictureName), FIELD(_infoButton), FIELD(_continueButton),
         FIELD(_claimButton), FIELD(_hideSpeechBubbleButton), FIELD(_rewardInfo), FIELD(_startAgainButton),
         FIELD(_flagGo), FIELD(_stageInfoButton), FIELD(_stageNumber), FIELD(_stageInfo), FIELD(_stageInfoTarget),
         FIELD(_regularBannerHolder), FIELD(_winBannerHolder), FIELD(_looseBannerHolder), FIELD(_rankNumberText));

void RaceCompetitionModalViewPresenter::OnContextInitialized(IContext& context) {
    using Self = RaceCompetitionModalViewPresenter;
    // The context is stored on every call, but the listeners are added only on the first, so that
    // a click is not reported twice.
    if (std::exchange(_services, &context)) return;
    _infoButton->Clicked.Add(this, [this] { InfoButtonEvent(); });
    _continueButton->Clicked.Add(this, [this] { ContinueButtonEvent(); });
    _claimButton->Clicked.Add(this, [this] { ClaimButtonEvent(); });
    _hideSpeechBubbleButton->Clicked.Add(this, &Self::HideBubbles);
    _clockCountdownText->TimerExpired.Add(this, [this] { TimerExpired(); });
    if (_startAgainButton) _startAgainButton->Clicked.Add(this, [this] { StartAgainButtonEvent(); });
    if (_stageInfoButton) _stageInfoButton->Clicked.Add(this, &Self::ShowStageInfo);
    // A claim on a row of the leaderboard has the same effect as the claim button itself.
    for (const auto& place : _leaderboardView->PlayerViews()) {
        place->ClaimClicked.Add(this, [this] { ClaimButtonEvent(); });
        place->PrizeClicked.Add(this, &Self::ShowReward);
    }
}

void RaceCompetitionModalViewPresenter::SetLoadingStateActive(bool isLoading) {
    _loadingState->SetActive(isLoading);
    _loadedState->SetActive(!isLoading);
}

void RaceCompetitionModalViewPresenter::RefreshRemoteDataIndependent(const RaceEvent& race) {
    _raceUid = race.Uid();
    // A view with a stage number takes the name of the stage as its title, and others the name of
    // the event. The index counts from 0, so the second stage, index 1, reads as 2.
    _raceEventNameText->text = _stageNumber ? race.StageNameText() : race.EventNameText();
    if (_stageNumber) _stageNumber->text = std::to_string(race.GetCurrentStageIndex() + 1);
    _clockCountdownText->Init(SecondsLeftOfRace(*_services, _raceUid));
    // Idle for now; ShowResult picks the mood once the result is known.
    ShowStagePicture(*_eventPictureRenderer, race, _pictureName, "Idle");
}

void RaceCompetitionModalViewPresenter::RefreshRemoteDataDependent(const RaceEvent& race,
                                                                   const RaceCompetitionViewModel& standings) {
    SetLoadingStateActive(false);
    _leaderboardView->Refresh(standings);
    if (_flagGo) _flagGo->SetActive(standings.FlagActive);
    ShowResult(race);
}

// Expects the leaderboard to have been refreshed with the same standings just before, as the
// controller does.
void RaceCompetitionModalViewPresenter::StartTransitionToActualState(const RaceCompetitionViewModel& standings) {
    _leaderboardView->TryStartTransitionToActualState(standings);
}

// Leaves exactly one of the three buttons active: claim for a won race, start again for a lost one
// with time left, continue for the rest. With 60 seconds left a lost race offers a new start if
// the view has that button; at 0, or without the button, it offers continue.
void RaceCompetitionModalViewPresenter::ShowResult(const RaceEvent& race) {
    const bool isWon = race.IsWon(), isLost = race.IsOver() && !isWon;
    const bool startsAgain = _startAgainButton && isLost && race.GetTimeLeft() > 0;
    _mainText->text = race.CurrentMainModalText();
    _claimButton->Owner().SetActive(isWon);
    _continueButton->Owner().SetActive(!isWon && !startsAgain);
    if (_startAgainButton) _startAgainButton->Owner().SetActive(startsAgain);
    ShowStagePicture(*_eventPictureRenderer, race, _pictureName, isWon ? "Celebration" : isLost ? "Sad" : "Idle");

    for (const auto& text : _rankNumberText) text->SetTextId("DISCORUSH_RANK_NUMBER_ITEM", {race.GetOwnPlace()});
    // The three banners come together: a view that has the regular one must have the other two, as
    // they are used without a test.
    if (!_regularBannerHolder) return;
    _regularBannerHolder->SetActive(!isWon && !isLost);
    _winBannerHolder->SetActive(isWon);
    _looseBannerHolder->SetActive(isLost);
}

// --- One bubble at a time ---

void RaceCompetitionModalViewPresenter::ShowReward(int placeIndex, engine::Vec3 position) {
    // Found by uid at the moment of the click, since the race may have ended and gone while the
    // window was open. Places without a reward open no bubble.
    const RaceEvent* race = FindRace(*_services, _raceUid);
    if (!race || !race->Stage().HasRewardAt(placeIndex)) return;
    if (_stageInfo) _stageInfo->HideRewardInfo();
    _rewardInfo->ShowHideRewardButtonPressed(race->Stage().GetRewardAt(placeIndex), position);
}

// Reached only through _stageInfoButton, so a view with that button must also have _stageInfo and
// _stageInfoTarget.
void RaceCompetitionModalViewPresenter::ShowStageInfo() {
    const RaceEvent* race = FindRace(*_services, _raceUid);
    if (!race) return;
    _rewardInfo->HideRewardInfo();
    _stageInfo->PointAt(_stageInfoTarget->Position());
    _stageInfo->ShowHideTextButtonPressed("FOODCARNIVAL_STAGE_INFO",
                                          {race->GetCurrentStageIndex() + 1, race->TotalRaceStages()});
}

// Serves the button that closes the bubbles as well as OnHide, so that none is left open with the
// window.
void RaceCompetitionModalViewPresenter::HideBubbles() {
    _rewardInfo->HideRewardInfo();
    if (_stageInfo) _stageInfo->HideRewardInfo();
}

}  // namespace Zelk
