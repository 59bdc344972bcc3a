/*
 * Fills one reusable window with a short message and tells the message's callback how it was left.
 * SetupMessage keeps the message and draws it as soon as the view is ready. A tap on OK travels
 * from the presenter's event to OnOk, while an intentional close is reported from OnPostHide. Both
 * take the callback from the stored message, so the order of copying, hiding and calling matters.
 */
#include "ui/modals/GenericModalController.h"

#include "ui/views/InvokeButtonClickOnBackButtonPress.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(GenericModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_message), FIELD(_okButton),
         FIELD(_okTexts), FIELD(_looks));

void GenericModalViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _okButton->Clicked.Add(this, [this] { OkClicked(); });  // the button has its own sound
}

void GenericModalViewPresenter::SetupView(const GenericMessage& message) {
    _title->text = message.title;
    _title->Owner().SetActive(!message.title.empty());
    _message->text = message.message;
    _okButton->Owner().SetActive(message.hasOk);
    for (const auto& text : _okTexts) text->SetTextId(message.okTextId);
    // Where nothing else leads out, the back key taps it; unless it would stay open and go elsewhere.
    const bool isWayOut = !message.hasClose && (message.closesOnOk || !message.callback);
    _okButton->GetComponent<InvokeButtonClickOnBackButtonPress>()->SetEnabled(isWayOut);
    CloseButton->Owner().SetActive(message.hasClose);
    const bool isSerious = message.mood == MessageMood::Serious;
    _okButton->decides = isSerious && message.hasClose;
    // A serious message that can be closed gives 2 | 4 = 6, one that cannot gives 2, and news
    // gives 1.
    if (_looks) _looks->SetCurrentState(!isSerious ? 1 : _okButton->decides ? 2 | 4 : 2);
}

void GenericModalController::OnSetView() { View().OkClicked.Add(this, &GenericModalController::OnOk); }

void GenericModalController::SetupMessage(GenericMessage message) {
    _message = std::move(message);
    DoWhenReady([this] { View().SetupView(_message); });
}

// The callback comes last: it may well show the next message.
void GenericModalController::OnOk() {
    // Hide runs OnPostHide, which empties the stored callback, so it is copied first.
    const auto callback = _message.callback;
    if (_message.closesOnOk || !callback) Hide();
    if (callback) callback(GenericModalButton::Ok);
}

void GenericModalController::OnPostHide() {
    const auto callback = std::exchange(_message.callback, nullptr);
    if (ClosedIntentionally() && callback) callback(GenericModalButton::Close);
}

// Two types share this controller, so whoever opens one names the type; otherwise the first one
// registered is taken.
MODAL(GenericModal, GenericModalController);
MODAL(NoConnectionModal, GenericModalController);

}  // namespace Zelk
