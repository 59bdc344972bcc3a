/*
 * Three popups for level tools: an error text, a list of levels to pick from and a progress view
 * with two bars. InitializeByContext wires the buttons of each and has to come before its use.
 * Showing and hiding switch the owning scene object on and off, while callbacks are kept as
 * members until they are used, replaced or dropped.
 */
#include "debug/editor/EditorPopups.h"

#include "core/messages/MessageDispatcher.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(M3EditorExceptionPopup, BASE(engine::Component), FIELD(_closeBgButton), FIELD(_closeButton),
         FIELD(_exceptionText));
DESCRIBE(M3EditorLevelSelectionPopup, BASE(engine::Component), FIELD(_closeButton), FIELD(_buttonTemplate));
DESCRIBE(M3EditorProgressPopup, BASE(engine::Component), FIELD(_mainTitle), FIELD(_firstBar), FIELD(_secondBar),
         FIELD(_cancelButton), FIELD(_skipButton));

// --- What went wrong ---

void M3EditorExceptionPopup::InitializeByContext(IContext&) {
    for (const auto& button : {_closeBgButton, _closeButton}) {
        button->Clicked.Add(this, &M3EditorExceptionPopup::Hide);
    }
}

void M3EditorExceptionPopup::Show(const std::string& text) {
    _exceptionText->SetLiteral(text);
    Owner().SetActive(true);
}

void M3EditorExceptionPopup::Hide() { Owner().SetActive(false); }

// --- One of many levels ---

void M3EditorLevelSelectionPopup::InitializeByContext(IContext&) {
    _closeButton->Clicked.Add(this, &M3EditorLevelSelectionPopup::OnCloseButton);
}

void M3EditorLevelSelectionPopup::ShowLevelSelection(const std::vector<std::string>& levels,
                                                     std::function<void(const std::string&)> callback) {
    OnCloseButton();  // the buttons of an earlier list go
    _selectCallback = std::move(callback);
    for (const std::string& level : levels) {
        // Cloned beside the template, under the same parent, and switched on once its name and
        // label are set.
        auto& button = engine::Clone(*_buttonTemplate, _buttonTemplate->Owner().Parent());
        button.Owner().SetName(level);
        button.GetComponentInChildren<engine::Label>(true)->SetLiteral(level);
        // The level is captured by copy, since the loop's reference is gone by the time of the
        // tap.
        button.Clicked.Add(this, [this, level] { Select(level); });
        button.Owner().SetActive(true);
        _levelSelectionButtons.emplace_back(&button.Owner());
    }
    Owner().SetActive(true);
}

void M3EditorLevelSelectionPopup::Select(const std::string& levelName) {
    // Taken out first, because OnCloseButton clears the member. Calling it last lets the callback
    // open a new list without that being closed again.
    const auto callback = std::exchange(_selectCallback, nullptr);
    OnCloseButton();
    if (callback) callback(levelName);
}

void M3EditorLevelSelectionPopup::OnCloseButton() {
    _selectCallback = nullptr;
    Owner().SetActive(false);
    // The member is emptied before the buttons are destroyed, so closing twice does no harm and
    // the next list starts from nothing.
    for (const auto& button : std::exchange(_levelSelectionButtons, {})) button->Destroy();
}

// --- Progress ---

void M3EditorProgressPopup::InitializeByContext(IContext& context) {
    _eventDispatcher = context.Resolve<MessageDispatcher>();
    _cancelButton->Clicked.Add(this, &M3EditorProgressPopup::OnCancelButton);
    _skipButton->Clicked.Add(this, [this] { _skipCallback(); });
    // Stays hidden until SetSkipCallback supplies something to call; calling an empty
    // std::function would throw.
    _skipButton->Owner().SetActive(false);
    Hide();
}

void M3EditorProgressPopup::SetSkipCallback(std::function<void()> callback) {
    _skipCallback = std::move(callback);
    _skipButton->Owner().SetActive(true);
}

// Also opens the popup itself, so the first progress report is enough to show it.
void M3EditorProgressPopup::ShowBar(ProgressBar& bar, const std::string& text, float progress) {
    Owner().SetActive(true);
    bar.Owner().SetActive(true);
    bar.SetProgress(progress);
    bar.GetComponentInChildren<engine::Label>()->SetLiteral(text);
}

void M3EditorProgressPopup::Hide() {
    for (const auto& bar : {_firstBar, _secondBar}) bar->Owner().SetActive(false);
    // OnCancelButton disables the button, so it is made ready here for the next process. The title
    // and the callbacks are left as they were.
    _cancelButton->interactable = true;
    Owner().SetActive(false);
}

void M3EditorProgressPopup::OnCancelButton() {
    _cancelButton->interactable = false;
    // Exchanged so that one callback runs at most once. The event below goes out even if none was
    // set, which lets listeners rely on it alone.
    if (const auto cancel = std::exchange(_cancelCallback, nullptr)) cancel();
    _eventDispatcher->TriggerEventNextFrame(ProcessCancelledEvent{});
}

}  // namespace Zelk
