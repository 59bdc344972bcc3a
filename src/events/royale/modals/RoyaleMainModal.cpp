// The window of a round: where it stands, and what has happened since the last look.
#include "core/text/TextUtility.h"
#include "events/royale/balloon/RoyaleEventBalloonPanel.h"
#include "events/royale/modals/RoyaleEventTutorialView.h"
#include "events/royale/modals/RoyaleModalController.h"
#include "events/royale/modals/RoyaleModals.h"
#include "level/hud/AnimatableNumberText.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/animators/FireworkController.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

// Shows a change in two stages. Refresh draws the standing the player saw last and puts the new
// one aside; when the opening clip ends, OnShowAnimationFinished moves numbers and balloon on to
// it. Without a change, or when time is out, Refresh draws the current standing and nothing is
// left to play.
class RoyaleEventMainModalPresenter : public RoyaleModalPresenter {
public:
    DESCRIBED;
    engine::Button& InfoButton() const { return *_infoModalButton; }
    void Refresh(IContext& context, const RoyaleEvent& royale) override;

protected:
    void OnHide() override;

private:
    void ShowTexts(const RoyaleEvent& royale);
    void OnShowAnimationFinished();  // its clip calls this

    base::Ref<engine::Label> _mainTitleText, _descriptionText, _finalStateText, _prizeNumberText;
    base::Ref<engine::SceneObject> _finalStatePanel;
    base::Ref<AnimatableNumberText> _stepsFinishedText, _playersLeftText;
    base::Ref<ClockCountdownText> _clockCountdownText;
    base::Ref<RoyaleEventBalloonPanel> _balloonPanel;
    base::Ref<RoyaleEventTutorialView> _royaleEventTutorialView;
    base::Ref<FireworkController> _fireworks;
    base::Ref<engine::Button> _infoModalButton;
    float _stepsTextAnimDuration = 0.5f, _playersNumberTextAnimDuration = 1;

    // Empty when there is nothing to play.
    std::optional<RoyaleStanding> _standingToAnimate;
    bool _hasLost = false;
};
DESCRIBE(RoyaleEventMainModalPresenter, BASE(RoyaleModalPresenter), FIELD(_mainTitleText), FIELD(_descriptionText),
         FIELD(_finalStateText), FIELD(_prizeNumberText), FIELD(_finalStatePanel), FIELD(_stepsFinishedText),
         FIELD(_playersLeftText), FIELD(_clockCountdownText), FIELD(_balloonPanel), FIELD(_royaleEventTutorialView),
         FIELD(_fireworks), FIELD(_infoModalButton), FIELD(_stepsTextAnimDuration),
         FIELD(_playersNumberTextAnimDuration), METHOD(OnShowAnimationFinished));

void RoyaleEventMainModalPresenter::Refresh(IContext& context, const RoyaleEvent& royale) {
    OnHide();  // it may be shown again before it has left
    const RoyaleEventChangeType change = royale.ChangeType();
    RoyaleStanding shown{royale.CurrentStep(), royale.CurrentPlayersLeftInRound()};
    _hasLost = change == RoyaleEventChangeType::Loss;
    // The exchange swaps the roles: with step 2 and 80 players shown last, and step 3 with 61 now,
    // the window opens on 2 and 80 and keeps 3 and 61 for the animation.
    if (change != RoyaleEventChangeType::None && change != RoyaleEventChangeType::TimeIsOut)
        _standingToAnimate = std::exchange(shown, {royale.LastShownStep(), royale.LastShownPlayersLeftInRound()});

    ShowTexts(royale);
    _clockCountdownText->Init(SecondsLeftOfRoyale(context, royale));
    _stepsFinishedText->SetMaxScore(RoyaleEvent::LastStep);
    _stepsFinishedText->SetScoreInstant(shown.step);
    _playersLeftText->SetMaxScore(royale.TotalPlayers());
    _playersLeftText->SetScoreInstant(shown.playersLeft);
    // Relies on OnHide above having put all passengers back, as Setup only takes them away.
    _balloonPanel->Setup(context, royale.Uid(), royale.TotalPlayers(), shown);
    if (royale.ShouldShowTutorial()) _royaleEventTutorialView->Launch();
}

void RoyaleEventMainModalPresenter::ShowTexts(const RoyaleEvent& royale) {
    // The description starts as a key and is translated below, while finalState already holds
    // finished text. Only a loss or the end of time fills it, and while it is empty its panel
    // stays hidden.
    std::string description = "GameEvent_royale_challenge_text", finalState;
    switch (royale.ChangeType()) {
    case RoyaleEventChangeType::WinStep:
        description = "GameEvent_royal_main_modal_next_step_advance";
        break;
    case RoyaleEventChangeType::WinRound:
        description = "GameEvent_royal_main_modal_round_won";
        break;
    case RoyaleEventChangeType::Loss:
        finalState = TextOf("GameEvent_royal_main_modal_failure");
        break;
    case RoyaleEventChangeType::TimeIsOut:
        finalState = TextOf("GameEvent_royal_main_modal_finished_by_time", {royale.MainTitle()});
        break;
    case RoyaleEventChangeType::None:
        break;
    }
    _mainTitleText->text = royale.MainTitle();
    _descriptionText->text = TextOf(description);
    _finalStatePanel->SetActive(!finalState.empty());
    _finalStateText->text = finalState;
    _prizeNumberText->text = ToCurrency(royale.PrizePoolSize());
}

void RoyaleEventMainModalPresenter::OnShowAnimationFinished() {
    // Taken out as it is read, so a second call from the clip plays nothing twice.
    const auto standing = std::exchange(_standingToAnimate, std::nullopt);
    if (!standing) return;
    _stepsFinishedText->SetScoreAnimated(standing->step, _stepsTextAnimDuration);
    _playersLeftText->SetScoreAnimated(standing->playersLeft, _playersNumberTextAnimDuration);
    // The last step means the round is won, which adds a sound and fireworks to the usual
    // animation.
    if (standing->step >= RoyaleEvent::LastStep) {
        AudioProxy::PlaySound("RoyaleWon");
        _fireworks->ShowFirework();
    }
    // After a loss the player jumps and the balloon leaves; the new standing then reaches only the
    // two number texts.
    _hasLost ? _balloonPanel->AnimateLoss() : _balloonPanel->AnimateWin(*standing);
}

void RoyaleEventMainModalPresenter::OnHide() {
    // Cleared so that a clip ending after the window is hidden finds nothing to play.
    _standingToAnimate.reset();
    _fireworks->HideFirework();
    _royaleEventTutorialView->Finish();
    _balloonPanel->ResetState();
}

// Ties the round's window to its event: it decides whether there is a round to show, redraws the
// view when the invitation ends or comes back, and reports a viewing as finished after closing.
class RoyaleEventMainModalController : public RoyaleModalController {
protected:
    bool HasSomethingToShow() const override { return Royale() && Royale()->Joined(); }
    void OnShow() override;
    void OnMainButton() override;
    void OnPostHide() override;
    // A round that is still open counts only while its time has not run out.
    bool IsInvitationOpen() const override {
        return Royale() && Royale()->IsRoundOpen() && !Royale()->HasRunOutOfTime();
    }
    // Without a royale there is nothing left to draw, so the window closes.
    void OnInvitationOver() override { Royale() ? View().Refresh(*_services, *Royale()) : Hide(); }
    void OnInvitationBack() override { View().Refresh(*_services, *Royale()); }

private:
    void ShowInfo() { OpenRoyaleWindow(*_services, ModalsType::RoyaleEventInfoModal, EventUid()); }

    // Set in OnShow and read in OnPostHide, so that only a showing that had a joined round counts
    // as a viewing.
    bool _isBeingViewed = false;
};
MODAL(RoyaleEventMainModal, RoyaleEventMainModalController);

void RoyaleEventMainModalController::OnShow() {
    RoyaleModalController::OnShow();
    // The cast relies on this modal's view being a RoyaleEventMainModalPresenter.
    static_cast<RoyaleEventMainModalPresenter&>(View()).InfoButton().Clicked.Add(
        this, &RoyaleEventMainModalController::ShowInfo);
    _isBeingViewed = HasSomethingToShow();
    // The visit and the snapshot are recorded only for a joined round.
    if (!_isBeingViewed) return;
    _services->Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::RoyaleEventMainModal);
    Royale()->TriggerLiveOpsEvent("snapshot");
}

// After a won round the prize comes first, and leads on by itself.
void RoyaleEventMainModalController::OnMainButton() {
    // Worked out before Hide, so that closing the window cannot change the answer. A won round or
    // one without time left just closes.
    const bool leadsToLevel = Royale() && !Royale()->RoundWon() && Royale()->GetTimeLeftInCurrentInstance() > 0;
    Hide();
    if (leadsToLevel) Flows().EnterLevelFlow();
}

void RoyaleEventMainModalController::OnPostHide() {
    // The exchange comes first in the condition, so the flag is cleared even when the royale is
    // gone, and one showing is finished at most once.
    if (std::exchange(_isBeingViewed, false) && Royale()) Flows().FinishViewing(EventUid());
    RoyaleModalController::OnPostHide();
}

}  // namespace Zelk
