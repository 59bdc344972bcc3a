/*
 * Runs the main competition window and tells its opener whether the player chose to go on.
 * ShowCompetitionEventGeneric hands Setup a shared flag and waits for the window to close; the go
 * button sets the flag, while other ways of closing leave it false. Present builds a view model
 * from the live event and gives it to the view, both on showing and when the view returns. OnHide
 * then records on the event what the player has seen, depending on the mode.
 */
#include "core/device/Connectivity.h"
#include "events/competition/modals/CompetitionEventGenericViewPresenter.h"
#include "events/competition/modals/CompetitionModalController.h"
#include "events/core/flows/GameEventFlows.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/ModalSequences.h"

namespace Zelk {

// A competition's main window: how far the player is from qualifying, or in which league.
class CompetitionEventGenericModalController : public CompetitionModalController<CompetitionEventGenericViewPresenter> {
public:
    // Called by the builder's callback in ShowCompetitionEventGeneric; OnShow needs the uid and
    // mode set here.
    void Setup(const std::string& eventUid, CompetitionEventOpeningMode mode, std::shared_ptr<bool> goesOn) {
        SetEventUid(eventUid);
        _mode = mode;
        _goesOn = std::move(goesOn);
    }
    int DisplayPriority() const override { return -100; }

protected:
    void OnShow() override;
    void OnHide() override;
    // Builds the model anew, as the event may have changed or gone while another window was in
    // front.
    void OnViewReturned() override { Present(); }
    void PlayOpeningSound() override { AudioProxy::PlaySound("Placeables_ConstructionCompleted"); }

private:
    void Present();
    void OnGoButton();
    void OnCollectButton();
    void OnRewardInfoButton() { StepAsideFor(ShowCompetitionInfo(*_services, EventUid())); }
    void OnLeagueRewardButton() { StepAsideFor(ShowLeagueRewards(*_services, EventUid())); }

    CompetitionEventOpeningMode _mode = CompetitionEventOpeningMode::Qualification;
    // Shared with the waiting coroutine, so the answer outlives this controller.
    std::shared_ptr<bool> _goesOn;
};
MODAL(CompetitionEventGeneric, CompetitionEventGenericModalController);

void CompetitionEventGenericModalController::OnShow() {
    ModalsController::OnShow();
    _services->Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::CompetitionEventGeneric);
    using Self = CompetitionEventGenericModalController;
    View()._goButton->Clicked.Add(this, &Self::OnGoButton);
    View()._collectButton->Clicked.Add(this, &Self::OnCollectButton);
    View()._rewardInfoButton->Clicked.Add(this, &Self::OnRewardInfoButton);
    View()._leagueRewardButton->Clicked.Add(this, &Self::OnLeagueRewardButton);
    Present();
}

void CompetitionEventGenericModalController::Present() {
    // The event may be gone by the time the window shows or returns, and then there is nothing to
    // draw.
    if (!Event()) return HideSoon();
    View().Refresh(CompetitionEventViewModel::CreateViewModel(_mode, *Event(), *_services));
}

void CompetitionEventGenericModalController::OnGoButton() {
    // Offline, the player gets a floating text at the button and the window stays open. If the
    // event is gone, the press still counts as going on.
    if (Event() && !Connectivity::Reachable) {
        const std::string name = Event()->NameText();
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&View()._goButton->Owner(), "OFFLINE_EVENT_START",
                                                                     {name});
        return;
    }
    // Has to come before Hide, because OnHide lets go of the flag.
    if (_goesOn) *_goesOn = true;
    Hide();
}

void CompetitionEventGenericModalController::OnCollectButton() {
    // Claims only while there is a qualification to tell of. The flag stays false here, so
    // collecting does not count as going on.
    if (Event() && Event()->HasQualificationToTell()) _services->Resolve<GameEventFlows>()->ClaimRewardsFor(EventUid());
    Hide();
}

// Marks are set only on an event that still exists and is launched. Promotion and Demotion get
// MarkClean alone, while Intro and Qualification also record that they were shown.
void CompetitionEventGenericModalController::OnHide() {
    _goesOn.reset();
    CompetitionGameEvent* event = Event();
    if (!event || !event->IsLaunched()) return;
    event->MarkClean();
    if (_mode == CompetitionEventOpeningMode::Intro) event->MarkIntroDone();
    if (_mode == CompetitionEventOpeningMode::Qualification) event->MarkQualificationShown();
}

base::Async<bool> ShowCompetitionEventGeneric(IContext& context, std::string eventUid, CompetitionEventOpeningMode mode,
                                              ModalOptions options) {
    // Lives in the coroutine frame and in the modal, so it can be read after the window is gone.
    // The context is not used after the wait.
    const auto goesOn = std::make_shared<bool>(false);
    options.params = About(eventUid);
    const auto window = context.Resolve<IModalsBuilder>()->Open<CompetitionEventGenericModalController>(
        [=](auto& modal) { modal.Setup(eventUid, mode, goesOn); }, std::move(options));
    co_await window;
    co_return *goesOn;
}

}  // namespace Zelk
