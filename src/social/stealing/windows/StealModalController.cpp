/*
 * Runs the window of a single theft, from the search for a victim to the claimed coins, and tells
 * the caller how it ended. ShowStealModal shares a StealVisit with the controller, which writes
 * the victim and the choice into it, and reads the choice once the window has gone. Inside,
 * FindVictim, SendVizo and Claim follow each other as the player taps. Each is kept in _step, so
 * that hiding the window stops whichever is running.
 */
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/AskingAgain.h"
#include "core/log/BDebug.h"
#include "social/stealing/windows/StealViewPresenter.h"
#include "social/stealing/windows/StealWindows.h"
#include "ui/audio/AudioProxy.h"
#include "ui/connection/CheckConnection.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

// One showing of the window.
struct StealVisit {
    // First the uid the caller asked for, then that of the victim really shown; empty if none was
    // found.
    std::string victimUid;
    StealChoice choice = StealChoice::None;
};

// Sends Vizo, and shows what comes of it. The coins are paid as he leaves, so all that follows may be cut short.
class StealModalController : public BaseModalsController<StealViewPresenter> {
public:
    void SetVisit(std::shared_ptr<StealVisit> visit) { _visit = std::move(visit); }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;

private:
    base::Async<> FindVictim();
    void ShowVictimIn(const PreparedStealData* data);  // null without an answer
    base::Async<> SendVizo();
    base::Async<> Claim();
    void ChangeVictim();
    // FindVictim may still be asking the server, and a late answer would swap the victim and
    // unlock the buttons after Vizo has left, so it is stopped first.
    void OnSendClicked() {
        _step.Stop();
        _step = SendVizo();
    }
    void OnClaimClicked() { _step = Claim(); }

    base::Ref<StealingManager> _stealing;
    base::Ref<IFloatingTextManager> _texts;
    std::shared_ptr<StealVisit> _visit = std::make_shared<StealVisit>();
    base::Async<> _step;
    bool _isRevenge = false;
    int _coins = 0;
};
MODAL(Steal, StealModalController);

void StealModalController::Init(IContext& context) {
    ModalsController::Init(context);
    _stealing = context.Resolve<StealingManager>();
    _texts = context.Resolve<IFloatingTextManager>();
}

void StealModalController::OnShow() {
    ModalsController::OnShow();
    AudioProxy::PlaySound("StealMonkeyCelebration");
    View()._stealButton->Clicked.Add(this, &StealModalController::OnSendClicked);
    View()._claimButton->Clicked.Add(this, &StealModalController::OnClaimClicked);
    for (const auto& button : View()._changeTargetButtons)
        button->Clicked.Add(this, &StealModalController::ChangeVictim);
    _step = FindVictim();
}

void StealModalController::OnHide() {
    _step.Stop();
    if (IsReady()) View().StopPlaying();
    // Only a deliberate close without an earlier choice is a refusal. Sent and OtherVictim also
    // end in a close and must not be overwritten; a window that was taken away keeps None.
    if (!ClosedIntentionally() || _visit->choice != StealChoice::None) return;
    LogInteraction("vizo", "reject_to_send");
    _visit->choice = StealChoice::Declined;
}

// Without a victim Vizo can still be sent: the coins are the player's in any case.
base::Async<> StealModalController::FindVictim() {
    View().ShowLoading();
    // Asks until there is an answer or the window is gone. A failed try is shown too, which
    // unlocks the send button while the search goes on; the floating text comes only after the
    // first failure.
    for (int failures = 1; IsVisible(); failures++) {
        const auto data = co_await _stealing->FetchStealsData();
        if (!IsVisible()) co_return;
        ShowVictimIn(data.get());
        if (data) co_return;
        if (failures == 1) _texts->ShowFloatingText(WhyUnanswered());
        co_await UntilWorthAskingAgain(failures);
    }
}

void StealModalController::ShowVictimIn(const PreparedStealData* data) {
    std::optional<StealPerson> victim;
    if (data) victim = data->SelectTarget(_visit->victimUid);
    if (!victim)
        BDebug::LogError(LogCat::General, "Default target not found. Fetch data success: {}", data ? "True" : "False");
    // Replaces the requested uid, so that the theft goes to the person on screen. The empty uid
    // later tells SendVizo that there is no victim to mention.
    _visit->victimUid = victim ? victim->Uid : "";
    _isRevenge = victim && data->StolenFromMe(victim->Uid);
    View().ShowVictim(victim);
}

void StealModalController::ChangeVictim() {
    _visit->choice = StealChoice::OtherVictim;
    View().HideFromCloseButton();
}

base::Async<> StealModalController::SendVizo() {
    // Recorded before the first wait, so a window closed during the animation still counts as
    // sent. The theft starts before the jump and is awaited after it: both run side by side, and
    // the claim page comes when the slower one is done.
    _visit->choice = StealChoice::Sent;
    auto theft = _stealing->Steal(_visit->victimUid, _isRevenge);
    co_await View().PlayJumpOut();
    const std::optional<StealResultViewModel> result = co_await theft;
    if (!IsVisible()) co_return;
    // Without a result no coins were won, so there is nothing to claim.
    if (!result) co_return View().HideFromCloseButton();
    _coins = result->UserReceivedAmount;
    View().ShowClaimPage(*result, !_visit->victimUid.empty());
}

base::Async<> StealModalController::Claim() {
    co_await View().ShowRewardScreen(_coins);
    if (IsVisible()) View().HideFromCloseButton();
}

// The visit is shared because window and caller may end in either order. The tag is given priority
// before the window with that tag is opened. Unless the window ended as Closed, the choice in the
// visit is ignored and None is returned.
base::Async<StealChoice> ShowStealModal(IContext& context, std::string victimUid) {
    const auto visit = std::make_shared<StealVisit>(StealVisit{std::move(victimUid)});
    context.Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::Steal);
    auto window = context.Resolve<IModalsBuilder>()->Open<StealModalController>(
        [visit](auto& modal) { modal.SetVisit(visit); }, {.mode = ShowMode::Delayed, .tag = ModalsTags::Steal});
    const ModalEnd end = co_await window;
    co_return end == ModalEnd::Closed ? visit->choice : StealChoice::None;
}

}  // namespace Zelk
