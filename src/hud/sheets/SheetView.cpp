#include "hud/sheets/SheetView.h"

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(SheetChoiceView, BASE(engine::Component), FIELD(_picture), FIELD(_title), FIELD(_subtitle));
DESCRIBE(SheetLink, BASE(engine::Component), FIELD(page));
DESCRIBE(SheetView, BASE(engine::Component), FIELD(_picture), FIELD(_choices), FIELD(_choiceTemplate));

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
    BindButtons();
    AddChoices(sheet.choices);
    return _answer.Future();
}

// The fixed texts too: the consent is asked before widgets have a context from which they could fetch their own.
void SheetView::Write(const Sheet& sheet, ILocalizationManager& texts) {
    for (auto* label : GetComponentsInChildren<engine::Label>(true)) {
        const std::string& name = label->Owner().Name();
        if (const std::string* text = sheet.texts.Find(name)) label->SetLiteral(*text);
        if (const std::string* id = sheet.textIds.Find(name)) label->text = texts.getLocalizedText(*id);
        const auto* fixed = label->GetComponent<LocalizedText>();
        if (fixed && label->text.empty()) label->text = texts.getLocalizedText(fixed->id);
    }
}

void SheetView::BindButtons() {
    for (auto* button : GetComponentsInChildren<engine::Button>(true)) {
        if (const auto outcome = base::Parse<Outcome>(button->Owner().Name())) {
            button->Clicked.Add(this, [this, outcome] { End({*outcome}); });
        } else if (const auto* link = button->GetComponent<SheetLink>()) {
            button->Clicked.Add(this, [this, page = link->page] { PageRequested(page); });
        }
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
    if (std::exchange(_isAnswered, true)) return;
    SlideAway();
    _answer.Resolve(answer);
}

base::Async<> SheetView::SlideAway() {
    GetComponent<engine::CanvasGroup>()->interactable = false;
    auto* animator = GetComponent<engine::Animator>();
    animator->Play("Hide");
    co_await animator->Done();
    Owner().Destroy();
}

}  // namespace Zelk
