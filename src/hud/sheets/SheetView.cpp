/*
 * Fills a sheet with its texts, picture and choices, connects its controls by the names of their
 * objects, and delivers one answer. Show prepares all this and returns a future that End resolves.
 * A plain button, a choice, a passed check and a derived sheet all finish through End, which also
 * starts the closing animation. If a check objects, Raise shows why, and the sheet stays open.
 */
#include "hud/sheets/SheetView.h"

#include "engine/scene/Template.h"
#include "engine/ui/TextInput.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(SheetChoiceView, BASE(engine::Component), FIELD(_picture), FIELD(_title), FIELD(_subtitle));
DESCRIBE(SheetLink, BASE(engine::Component), FIELD(page));
DESCRIBE(SheetView, BASE(engine::Component), FIELD(_picture), FIELD(_choices), FIELD(_choiceTemplate),
         FIELD(_objection));

// A picture that is an address, or unknown, leaves the one of the view.
static void ShowSheetPicture(engine::Image& image, const std::string& sprite) {
    if (engine::Assets::Has<engine::Sprite>(sprite)) image.sprite = engine::Asset<engine::Sprite>(sprite);
}

void SheetChoiceView::Setup(const SheetChoice& choice) {
    ShowSheetPicture(*_picture, choice.picture);
    _title->SetLiteral(choice.title);
    _subtitle->SetLiteral(choice.subtitle);
}

base::Async<Answer> SheetView::Show(const Sheet& sheet, ILocalizationManager& texts) {
    Write(sheet, texts);
    if (_picture) ShowSheetPicture(*_picture, sheet.picture);
    // Set before BindButtons, which decides by it whether the Accept button answers directly or
    // goes through the check.
    _check = sheet.check;
    _texts = &texts;
    BindButtons();
    BindFields();
    // Comes after Write and BindButtons, so neither of them goes over the cloned lines.
    AddChoices(sheet.choices);
    return _answer.Future();
}

// The fixed texts too: the consent is asked before widgets have a context from which they could fetch their own.
void SheetView::Write(const Sheet& sheet, ILocalizationManager& texts) {
    for (auto* label : GetComponentsInChildren<engine::Label>(true)) {
        const std::string& name = label->Owner().Name();
        if (const std::string* text = sheet.texts.Find(name)) label->SetLiteral(*text);
        // Written after the literal text, so an id wins if the sheet has both under one name. The
        // label's own fixed text counts only if it is still empty after that.
        if (const std::string* id = sheet.textIds.Find(name)) label->text = texts.getLocalizedText(*id);
        const auto* fixed = label->GetComponent<LocalizedText>();
        if (fixed && label->text.empty()) label->text = texts.getLocalizedText(fixed->id);
    }
}

void SheetView::BindButtons() {
    for (auto* button : GetComponentsInChildren<engine::Button>(true)) {
        if (const auto outcome = base::Parse<Outcome>(button->Owner().Name())) {
            // Only Accept is held up by a check; the other outcomes close the sheet at once.
            const bool isChecked = _check && outcome == Outcome::Accept;
            if (isChecked) _accept = button;
            button->Clicked.Add(this, [this, outcome, isChecked] { isChecked ? void(Accept()) : End({*outcome}); });
        } else if (const auto* link = button->GetComponent<SheetLink>()) {
            button->Clicked.Add(this, [this, page = link->page] { PageRequested(page); });
        }
    }
}

// The Enter key leads through them, and accepts in the last one.
void SheetView::BindFields() {
    for (auto* field : GetComponentsInChildren<engine::TextInput>(true)) {
        // The last field clicks the button itself, so Enter takes the same way as a tap.
        field->Submitted.Add(
            this, [this, next = field->next](const std::string&) { next ? next->Focus() : _accept->Click(); });
    }
}

base::Async<> SheetView::Accept() {
    TypedTexts typed;
    for (auto* field : GetComponentsInChildren<engine::TextInput>()) typed[field->Owner().Name()] = field->Text();
    // Locked while the check runs, so that a second tap does not start another one. An objection
    // with an empty textId means that the texts have passed.
    _accept->interactable = false;
    auto checking = _check(std::move(typed));
    const Objection objection = co_await checking;
    _accept->interactable = true;
    objection.textId.empty() ? End({Outcome::Accept}) : Raise(objection);
}

void SheetView::Raise(const Objection& objection) {
    _objection->Owner().SetActive(true);
    _objection->text = _texts->getLocalizedText(objection.textId);
    for (auto* field : GetComponentsInChildren<engine::TextInput>()) {
        // The field is found by the same object name under which Accept has sent its text. If none
        // matches, only the message appears.
        if (field->Owner().Name() != objection.field) continue;
        if (field->password) field->SetText({});  // nobody sees where the mistake is
        field->Focus();
        // Goes to the field that has just got the focus, so that typing replaces the old text.
        engine::Keyboard::Press(engine::Key::SelectAll);
    }
}

void SheetView::AddChoices(const std::vector<SheetChoice>& choices) {
    for (int index = 0; index < std::ssize(choices); index++) {
        auto& line = engine::Clone(*_choiceTemplate, _choices.Get());
        line.Owner().SetName("Choice" + std::to_string(index));
        line.Setup(choices[index]);
        line.GetComponent<engine::Button>()->Clicked.Add(this, [this, index] { End({Outcome::Accept, index}); });
    }
}

void SheetView::End(Answer answer) {
    // The first answer counts. Later calls do nothing, be it a second tap during the animation or
    // FilmSheet, which calls this with every update once the film is over.
    if (std::exchange(_isAnswered, true)) return;
    // Not awaited: the caller need not wait for the animation to get the answer.
    SlideAway();
    _answer.Resolve(answer);
}

base::Async<> SheetView::SlideAway() {
    // No more taps while the sheet leaves; the object is destroyed only when the animation is
    // done.
    GetComponent<engine::CanvasGroup>()->interactable = false;
    auto* animator = GetComponent<engine::Animator>();
    animator->Play("Hide");
    co_await animator->Done();
    Owner().Destroy();
}

}  // namespace Zelk
