// The window that invites to a race, and on its second page explains it.
#include "core/device/Connectivity.h"
#include "events/race/RaceEventVisualConfig.h"
#include "events/race/modals/RaceModalController.h"
#include "events/race/modals/RaceModals.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Shows the two pages and the waiting state, and leaves it to the controller to decide what the
// start button does.
class RaceCompetitionInfoModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // Handed out whole, since the controller listens to its clicks and also lets the floating text
    // appear at it.
    engine::Button& PlayStartButton() const { return *_playStartButton; }

    void Refresh(IContext& context, const RaceEvent& race, const RaceOpening& opening);
    void SetWaiting(bool isWaiting);  // for the server, and cannot be closed meanwhile

protected:
    void OnCreate() override;

private:
    void ShowHelpScreen(bool shown);

    base::Ref<engine::Button> _playStartButton, _helpButton, _closeHelpScreen;
    base::Ref<LocalizedText> _playStartButtonLocText;
    base::Ref<engine::Label> _headerText, _raceBody;
    base::Ref<engine::Label> _stageNumber, _stageName;  // only for races with stages
    base::Ref<EventPictureRenderer> _eventPictureRenderer;
    base::Ref<UIRewardComponent> _firstPrize;
    base::Ref<ClockCountdownText> _clockText;
    base::Ref<engine::SceneObject> _infoScreen, _helpScreen, _loadingButtonObject;
};
DESCRIBE(RaceCompetitionInfoModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_playStartButton), FIELD(_helpButton),
         FIELD(_closeHelpScreen), FIELD(_playStartButtonLocText), FIELD(_headerText), FIELD(_raceBody),
         FIELD(_stageNumber), FIELD(_stageName), FIELD(_eventPictureRenderer), FIELD(_firstPrize), FIELD(_clockText),
         FIELD(_infoScreen), FIELD(_helpScreen), FIELD(_loadingButtonObject));

void RaceCompetitionInfoModalViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _helpButton->Clicked.Add(this, [this] { ShowHelpScreen(true); });
    _closeHelpScreen->Clicked.Add(this, [this] { ShowHelpScreen(false); });
}

void RaceCompetitionInfoModalViewPresenter::ShowHelpScreen(bool shown) {
    _helpScreen->SetActive(shown);
    _infoScreen->SetActive(!shown);
}

void RaceCompetitionInfoModalViewPresenter::Refresh(IContext& context, const RaceEvent& race,
                                                    const RaceOpening& opening) {
    ShowHelpScreen(false);
    // StartRace closes the window after a successful join without ending the waiting state, so it
    // must be undone here in case the same window is shown again.
    SetWaiting(false);
    _playStartButtonLocText->SetTextId(opening.reason == RaceInfoOpeningReason::Play ? "GENERIC_PLAY_BUTTON"
                                                                                     : "GENERIC_START_BUTTON");
    _headerText->text = race.EventNameText();
    // With a rank from a previous race the text speaks to somebody who has lost before; without
    // one the usual intro is used.
    _raceBody->text = opening.ownPreviousRaceRank ? race.GetIntroTextForPreviouslyLost(*opening.ownPreviousRaceRank)
                                                  : race.CurrentIntroText();
    if (_stageNumber) _stageNumber->text = std::to_string(race.GetCurrentStageIndex() + 1);
    if (_stageName) _stageName->text = race.StageNameText();
    ShowStagePicture(*_eventPictureRenderer, race, "event_picture", "Wave");
    // Index 0 is the first place.
    _firstPrize->SetupReward(race.Stage().GetRewardAt(0));
    _clockText->Init(SecondsLeftOfRace(context, race.Uid()));
    // The info page is active while its parts are filled, and only then does the window turn to
    // the help page, if the opening asks for it.
    ShowHelpScreen(opening.showHelp);
}

// The start button and the loading object take turns, so there is nothing to click twice while the
// answer is awaited.
void RaceCompetitionInfoModalViewPresenter::SetWaiting(bool isWaiting) {
    CloseButton->interactable = !isWaiting;
    _playStartButton->Owner().SetActive(!isWaiting);
    _loadingButtonObject->SetActive(isWaiting);
}

// Decides what the start button does by the connection, the reason for opening and the time left,
// and carries the player on to the race after joining.
class RaceCompetitionInfoModalController : public RaceModalController<RaceCompetitionInfoModalViewPresenter> {
public:
    // Must be called before OnShow, which hands the opening to the view; OpenRaceInfo does it in
    // its set-up.
    void SetOpening(const RaceOpening& opening) { _opening = opening; }

protected:
    void OnShow() override;
    bool IsInvitationOpen() const override { return Race() && Race()->GetTimeLeft() > 0; }

private:
    void TryProcessStartButtonClick();
    base::Async<> StartRace(std::string uid);

    RaceOpening _opening;
};
MODAL(RaceEventInfo, RaceCompetitionInfoModalController);
MODAL(FoodEventInfo, RaceCompetitionInfoModalController);
MODAL(DiscoEventInfo, RaceCompetitionInfoModalController);

base::Async<ModalEnd> OpenRaceInfo(IContext& context, const std::string& raceUid, const RaceOpening& opening,
                                   ModalOptions options) {
    // Captures copies of the uid and the opening, so it does not depend on the references of the
    // caller should it run later.
    const auto setUp = [raceUid, opening](RaceCompetitionInfoModalController& modal) {
        modal.SetEventUid(raceUid);
        modal.SetOpening(opening);
    };
    options.params = About(raceUid);
    return context.Resolve<IModalsBuilder>()->Open<RaceCompetitionInfoModalController>(setUp, std::move(options));
}

void RaceCompetitionInfoModalController::OnShow() {
    RaceModalController::OnShow();
    View().PlayStartButton().Clicked.Add(this, &RaceCompetitionInfoModalController::TryProcessStartButtonClick);
    if (Race()) return View().Refresh(*_services, *Race(), _opening);
    // Without a race there is nothing to show. Hiding is posted so that it does not happen in the
    // middle of OnShow, and the reference is tested as the window may be gone by then.
    base::Post([self = base::Ref(this)] {
        if (self) self->Hide();
    });
}

// The connection is checked before the reason, so even an opening for Play stays put with a
// message when offline. A race whose active time is over closes the window with a message, and
// only the last case asks the server.
void RaceCompetitionInfoModalController::TryProcessStartButtonClick() {
    const RaceEvent* race = Race();
    if (!race) return Hide();
    if (!Connectivity::Reachable) {
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&View().PlayStartButton().Owner(),
                                                                     "OFFLINE_EVENT_START", {race->EventNameText()});
    } else if (_opening.reason == RaceInfoOpeningReason::Play) {
        Hide();
        Flows().EnterLevelFlow();
    } else if (!race->ActiveTimeNow()) {
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText("RACE_PANEL_OVER");
        Hide();
    } else {
        StartRace(EventUid());
    }
}

// Without an answer the player is still here, and can start again; and so can who is refused while the race runs.
base::Async<> RaceCompetitionInfoModalController::StartRace(std::string uid) {
    View().SetWaiting(true);
    auto joining = Flows().Join(uid);
    const bool hasJoined = co_await joining;
    // If the window has gone during the wait, nothing more is opened from here.
    if (!IsVisible()) co_return;
    // Closes if the race is gone, or if the join failed and the time is over. A failed join in a
    // race that still runs gets the start button back instead.
    if (!Race() || (!hasJoined && !Race()->ActiveTimeNow())) co_return Hide();
    if (!hasJoined) co_return View().SetWaiting(false);
    if (Race()->Type() != RaceEventType::Collect) {
        // Concerns the next modal with this tag, so it has to come before the race window is asked
        // for.
        _services->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::RaceEvent);
        Flows().ShowRaceEventModal(uid, ShowMode::Delayed);
        co_return Hide();
    }
    // A Collect race shows its reward for joining first, with this window already closed. The race
    // window follows only if ShowJoinReward answers true.
    Hide();
    auto reward = Flows().ShowJoinReward(uid);
    if (co_await reward) Flows().ShowRaceEventModal(uid, ShowMode::Delayed);
}

}  // namespace Zelk
