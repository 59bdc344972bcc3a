/*
 * Leads the player through deleting the account: a question, a warning, the wait for the server
 * and the final notice. OnYes moves from one step to the next, and UpdateState shows the panel
 * that belongs to the step. The answer to the request comes back through the notification center,
 * which the panel observes while it is enabled. Success freezes the game until the restart; a
 * failure either offers another try or gives up and closes the panel.
 */
#include "social/settings/DeleteAccountPanel.h"

#include "base/Clock.h"
#include "base/Json.h"
#include "core/commands/IAsyncCommandManager.h"
#include "core/device/IRestartable.h"
#include "core/device/ResetPlayer.h"
#include "engine/motion/Tween.h"
#include "services/identity/VantorRave.h"
#include "services/platform/NotificationCenter.h"
#include "ui/connection/CheckConnection.h"

#include <nlohmann/json.hpp>

namespace Zelk {

DESCRIBE(DeleteAccountPanel, BASE(ContextedUiBehaviour), FIELD(_window), FIELD(_confirmationPanel),
         FIELD(_warningPanel), FIELD(_processingPanel), FIELD(_donePanel), FIELD(_yesNoButtonHolder),
         FIELD(_closeButton), FIELD(_yesButton), FIELD(_noButton), FIELD(_doneButton));

void DeleteAccountPanel::OnCreate() {
    LazyInit();
    _yesButton->Clicked.Add(this, &DeleteAccountPanel::OnYes);
    // Closing is possible in the first two steps, before a request has been sent. UpdateState
    // hides these buttons afterwards.
    for (const auto& button : {_closeButton, _noButton}) button->Clicked.Add(this, [this] { Close(); });
    _doneButton->Clicked.Add(this,
                             [this] { _context->Resolve<IRestartable>()->Restart(); });  // which lets time run again
}

void DeleteAccountPanel::OnEnable() {
    const auto center = _context->Resolve<NotificationCenter>();
    center->AddObserver({this, &DeleteAccountPanel::OnAccountDeletionSucceed},
                        vantorCommon::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_SUCCEEDED);
    center->AddObserver({this, &DeleteAccountPanel::OnAccountDeletionFailed},
                        vantorCommon::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_FAILED);
    UpdateState(DeleteState::Default);
    // Close switches the touches off, so they have to come back for the next opening.
    _window->GetComponent<engine::CanvasGroup>()->catchesTouches = true;
    _window->SetLocalScale({0.7f, 0.7f, 1});
    // Runs on real time, and so does not depend on the scale of the game clock.
    engine::Tween::Scale(*_window, 1, 0.35f).SetEase(engine::Ease::OutBack).SetRealTime();
}

void DeleteAccountPanel::OnDisable() {
    // Without a context or a notification center there is nothing to leave, as may happen while
    // the game is being torn down.
    if (const auto center = _context ? _context->Find<NotificationCenter>() : nullptr) center->RemoveObservers(this);
}

void DeleteAccountPanel::UpdateState(DeleteState state) {
    _deleteState = state;
    _confirmationPanel->SetActive(state == DeleteState::Default);
    _warningPanel->SetActive(state == DeleteState::Warning);
    _processingPanel->SetActive(state == DeleteState::Processing);
    _donePanel->SetActive(state == DeleteState::Done);
    // The states are compared by their order in the enum: Default and Warning come before
    // Processing. A new state has to be put on the right side of it.
    _yesNoButtonHolder->SetActive(state < DeleteState::Processing);
    _closeButton->Owner().SetActive(state < DeleteState::Processing);
}

void DeleteAccountPanel::OnYes() {
    // Checked at both the question and the warning, since the connection may be lost between the
    // two taps.
    if (!CheckConnection(*_context)) {
        Close();
    } else if (_deleteState == DeleteState::Default) {
        UpdateState(DeleteState::Warning);
    } else {
        UpdateState(DeleteState::Processing);
        // Counts anew for each confirmed deletion, while the retries in OfferToTryAgain add to it.
        _failures = 0;
        RequestDeletion();
    }
}

void DeleteAccountPanel::RequestDeletion() {
    // Set before the request, so that the wipe after it does not restart the game under the final
    // notice. GiveUp takes it back.
    _context->Resolve<ResetPlayer>()->ShouldNotRestart = true;
    _context->Resolve<VantorRave>()->requestAccountDeletion();
}

base::Async<> DeleteAccountPanel::Close() {
    // No second tap may land on a button while the window shrinks, or Yes could still start a
    // deletion in a closing panel.
    _window->GetComponent<engine::CanvasGroup>()->catchesTouches = false;
    const auto shrinking =
        engine::Tween::Scale(*_window, 0.8f, 0.12f).SetEase(engine::Ease::InQuad).SetRealTime().Done();
    co_await shrinking;
    // Only after the animation, as a disabled object would vanish at once.
    Owner().SetActive(false);
}

// The player has been wiped by now. Nothing may go on until the restart.
void DeleteAccountPanel::OnAccountDeletionSucceed(const std::string&) {
    UpdateState(DeleteState::Done);
    // The clock stands still and the commands wait, so that the game does not go on with a player
    // who is no longer there.
    base::Clock::SetScale(0);
    _context->Resolve<IAsyncCommandManager>()->Pause();
}

void DeleteAccountPanel::OnAccountDeletionFailed(const std::string& argument) {
    // Only a missing network leaves the outcome open. Other results are a refusal, and the panel
    // gives up. An answer without a result is read as 0.
    const bool isUnanswered =
        base::ParseJson(argument).value("result", 0) == int(AccountDeletionRequestResult::NetworkUnavailable);
    isUnanswered ? void(OfferToTryAgain()) : GiveUp();
}

// The account may be gone or not, so nothing else may happen until the server has said so, or the player gives up.
base::Async<> DeleteAccountPanel::OfferToTryAgain() {
    // The counter rises first, so the first offer is made with 1, the next with 2. The panel stays
    // in Processing meanwhile.
    const auto choice = _context->Resolve<GenericModalFactory>()->OfferToTryAgain(++_failures);
    co_await choice ? RequestDeletion() : GiveUp();
}

void DeleteAccountPanel::GiveUp() {
    _context->Resolve<ResetPlayer>()->ShouldNotRestart = false;  // or a later sign-out would wipe and never restart
    Owner().SetActive(false);
    _context->Resolve<GenericModalFactory>()->ShowWithOkButton(
        "Error", _context->Resolve<ILocalizationManager>()->getLocalizedText("DELETION_ACCOUNT_ERROR"), {}, true,
        MessageMood::Serious);
}

}  // namespace Zelk
