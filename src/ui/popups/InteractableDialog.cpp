/*
 * Asks the player a question in a modal and hands the answer to the coroutine that waits.
 * AskPlayer shares one answer, at first None, with the controller, which gives the question to the
 * view when it shows and writes the answer at most once. The value is read after the modal's task
 * is done, so the order in which the controller notes and hides matters.
 */
#include "ui/popups/InteractableDialog.h"

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Fills the dialog's view from a question. Each setup covers texts, header, shine, places and
// colours, so nothing of an earlier question stays.
class GenericInteractableDialogViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _acceptButton, _declineButton;

    void SetupDialog(const InteractableDialog& question) {
        const auto write = [&](LocalizedText& label, const std::string& text) {
            question.areTextsReady ? label.SetRawText(text) : label.SetTextId(text);
        };
        write(*_dialogText, question.text);
        write(*_acceptButtonTitle, question.acceptTitle);
        write(*_declineButtonTitle, question.declineTitle);
        _header->SetActive(bool(question.header));
        // No header hides its holder; an empty one shows the holder without text. Any other is
        // used as a text id, even when areTextsReady is set.
        question.header.value_or("").empty() ? _headerText->ClearText() : _headerText->SetTextId(*question.header);
        _shineHolder->SetActive(question.highlightsAccept);
        // _isLoss tells whether the buttons are swapped now. Two losses in a row swap once, and an
        // ordinary question after them swaps back.
        if (std::exchange(_isLoss, question.isLoss) != question.isLoss) ChangePlaces(*_acceptButton, *_declineButton);
        _acceptButton->GetComponent<engine::Animator>()->SetEnabled(!question.isLoss);
        // In a loss the decline button has the large place, and so takes the green that accepting
        // has otherwise.
        Paint(*_acceptButton, question.isLoss ? "red" : "green", question.isLoss ? "berry-line" : "leaf-line");
        Paint(*_declineButton, question.isLoss ? "green" : "blue", question.isLoss ? "leaf-line" : "sky-line");
    }

private:
    // The large one is the one to tap.
    static void ChangePlaces(engine::Button& one, engine::Button& other) {
        engine::RectTransform &first = *one.Owner().Rect(), &second = *other.Owner().Rect();
        // Copied before the first is overwritten, or both would end up with the second's size and
        // place.
        const engine::Vec2 size = first.SizeDelta(), place = first.AnchoredPosition();
        first.SetSizeDelta(second.SizeDelta());
        first.SetAnchoredPosition(second.AnchoredPosition());
        second.SetSizeDelta(size);
        second.SetAnchoredPosition(place);
    }
    static void Paint(engine::Button& button, const std::string& colour, const char* outline) {
        button.GetComponent<engine::Image>()->sprite = engine::Asset<engine::Sprite>("button_" + colour);
        button.GetComponentInChildren<engine::Label>()->outlineColor = engine::Color::Parse(outline);
    }

    base::Ref<LocalizedText> _headerText, _dialogText, _acceptButtonTitle, _declineButtonTitle;
    base::Ref<engine::SceneObject> _header, _shineHolder;
    bool _isLoss = false;
};
DESCRIBE(GenericInteractableDialogViewPresenter, BASE(ModalsViewPresenter), FIELD(_acceptButton), FIELD(_declineButton),
         FIELD(_headerText), FIELD(_dialogText), FIELD(_acceptButtonTitle), FIELD(_declineButtonTitle), FIELD(_header),
         FIELD(_shineHolder));

// Holds the question until the view is there, and its share of the answer until one is noted.
class GenericInteractableDialogController : public BaseModalsController<GenericInteractableDialogViewPresenter> {
public:
    // Only stores; OnShow reads the question, so this has to be called before it.
    void SetupDialog(InteractableDialog question, std::shared_ptr<DialogAnswer> answer) {
        _question = std::move(question);
        _answer = std::move(answer);
    }

private:
    void OnShow() override {
        ModalsController::OnShow();
        View().SetupDialog(_question);
        View()._acceptButton->Clicked.Add(this, &GenericInteractableDialogController::Accept);
        View()._declineButton->Clicked.Add(this, &GenericInteractableDialogController::Decline);
    }
    void OnHide() override {
        // After a tap _answer is already null, so Accepted or Declined stays. If the modal goes in
        // another way without a tap, the answer remains None.
        if (ClosedIntentionally()) Note(DialogAnswer::Closed);
        _answer = nullptr;
    }
    void Accept() {
        // Noted before hiding, as OnHide drops the answer.
        Note(DialogAnswer::Accepted);
        Hide();
    }
    void Decline() {
        Note(DialogAnswer::Declined);
        Hide();
    }
    void Note(DialogAnswer answer) {
        // Taking the pointer out makes the first note the last: a second tap finds null and
        // changes nothing.
        if (const auto wanted = std::exchange(_answer, nullptr)) *wanted = answer;
    }

    InteractableDialog _question;
    std::shared_ptr<DialogAnswer> _answer;
};
MODAL(InteractableDialog, GenericInteractableDialogController);

base::Async<DialogAnswer> AskPlayer(IContext& context, InteractableDialog question) {
    // Shared, because the controller lets go of it in OnHide while this coroutine still has to
    // read it.
    const auto answer = std::make_shared<DialogAnswer>(DialogAnswer::None);
    const auto shown = context.Resolve<IModalsBuilder>()->Open<GenericInteractableDialogController>(
        [question, answer](auto& modal) { modal.SetupDialog(question, answer); });
    co_await shown;
    co_return *answer;
}

}  // namespace Zelk
