/*
 * Runs the side map's leaderboard windows: what the button does, and how header and result look
 * during the event and after it. The controllers choose between the usual action and the way to
 * the event's map. The presenter reads everything from its view model; RefreshHeader sets the
 * parts that depend on whether the event has ended, then calls ShowResult for the final place and
 * prize. The Mayor and EndOfContent windows reuse the same controller.
 */
#include "events/competition/leaderboard/EventLeaderboardModalController.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "events/sidemap/SideMapGameEventFlow.h"
#include "events/sidemap/windows/SideMapLeaderboardViewPresenter.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/amounts/UIRewardComponent.h"

namespace Zelk {

// On the event's map its button offers the next level, as every leaderboard's does. Elsewhere it leads to that map.
class SideMapLeaderboardModalController : public EventLeaderboardModalController {
protected:
    void OnOkayButtonPressed() override {
        const SideMapGameEvent* event = FindSideMap(*_services, EventUid());
        const ScreenType screen = _services->Resolve<IScreensManager>()->TargetScreen();
        // TargetScreen is compared, so a change to the map that is already under way counts as
        // being there. A missing or inactive event also gets the usual action, as there is no map
        // to go to.
        if (!event || !event->IsActive() || screen == event->HomeScreen())
            return EventLeaderboardModalController::OnOkayButtonPressed();
        SideMapGameEventFlow::Of(*_services, EventUid())->GoToHomeScreen(*event, "SideMapLeaderboard");
        Hide();
    }
};
MODAL(SideMapLeaderboard, SideMapLeaderboardModalController);

class MayorLeaderboardModalController : public SideMapLeaderboardModalController {
    void OnShow() override {
        SideMapLeaderboardModalController::OnShow();
        // Notes under the bare event uid when the player last opened this window, in server time.
        _services->Resolve<IPlayerManager>()->Player()->UpdateLastInteractionTimestamp(
            EventUid(), TimedEvent::UnixSeconds(base::Clock::ServerNow()));
    }
};
MODAL(MayorLeaderboardModal, MayorLeaderboardModalController);

// Nothing differs from the side map's window but the type it is registered under.
class EndOfContentLeaderboardModalController : public SideMapLeaderboardModalController {};
MODAL(EndOfContentLeaderboardModal, EndOfContentLeaderboardModalController);

DESCRIBE(SideMapLeaderboardViewPresenter, BASE(EventLeaderboardViewPresenter), FIELD(_bgImage), FIELD(_rewardImage),
         FIELD(_subtitleText), FIELD(_figure), FIELD(_rewardBoxButton), FIELD(_rankTexts), FIELD(_wonHolder),
         FIELD(_loseHolder), FIELD(_rewardComponent), FIELD(_lostText));

void SideMapLeaderboardViewPresenter::OnContextInitialized(IContext& context) {
    EventLeaderboardViewPresenter::OnContextInitialized(context);
    _rewardBoxButton->Clicked.Add(this, &SideMapLeaderboardViewPresenter::ShowCurrentReward);
}

void SideMapLeaderboardViewPresenter::RefreshHeader() {
    EventLeaderboardViewPresenter::RefreshHeader();
    const EventLeaderboardViewModel& event = ViewModel();
    _bgImage->sprite = event.Art.Sprite("modal_background");
    // The figure belongs to the running event and is cleared once the result takes its place.
    event.IsEnded ? _figure->Clear() : void(event.Art.Show(*_figure, "ruvedu_info"));
    _subtitleText->text = event.EventDescription;
    _subtitleText->Owner().SetActive(!event.IsEnded);
    // The box can be opened while the event runs, and just if the own place earns something.
    _rewardBoxButton->Owner().SetActive(!event.IsEnded && !event.OwnReward.empty());
    ShowResult();
}

void SideMapLeaderboardViewPresenter::ShowResult() {
    const EventLeaderboardViewModel& event = ViewModel();
    // An event that has ended but whose items haven't come yet shows neither holder, so no one is
    // told of a loss too early.
    const bool isFinal = event.IsEnded && event.Items;
    _wonHolder->SetActive(isFinal && event.IsWon);
    _loseHolder->SetActive(isFinal && !event.IsWon);
    if (!isFinal) return;
    // The place is shown to winners and losers alike, so it is set before the losers leave the
    // method.
    for (const auto& text : _rankTexts) text->SetTextId("LEADERBOARD_RANK", {int64_t(event.OwnPlace)});
    if (!event.IsWon) return;
    // Several prizes stay in their box until it is claimed.
    const bool isSingle = event.OwnReward.size() < 2;
    // The ribbon follows the final place. An own reward with one prize, or none, counts as single;
    // from two prizes on the picture is shown instead.
    _rewardImage->sprite = event.Art.Sprite(EventLeaderboardItemView::PlaceToRibbonSpriteName(event.OwnPlace));
    // The parent is switched, so that whatever surrounds the picture goes with it. Exactly one of
    // this and the reward component is visible.
    _rewardImage->Owner().Parent()->SetActive(!isSingle);
    _rewardComponent->Owner().SetActive(isSingle);
    if (isSingle) _rewardComponent->SetupReward(event.OwnReward);
}

void SideMapLeaderboardViewPresenter::ShowCurrentReward() {
    // The reward is read at the moment of the tap, so it matches the place in the latest view
    // model.
    _rewardInfoController->ShowHideRewardButtonPressed(ViewModel().OwnReward, _rewardBoxButton->Owner().Position());
}

}  // namespace Zelk
