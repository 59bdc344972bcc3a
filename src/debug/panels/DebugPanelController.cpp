/*
 * Builds debug panels from rows of widgets and keeps them up to date. Init runs the panel's
 * function once, and a refresh makes OnUpdate destroy the rows and run it again. What was typed,
 * chosen or kept lives in maps of the controller, outside the rows, and so survives this. Rows
 * write into those maps and register their changing labels in _values.
 */
#include "debug/panels/DebugPanelController.h"

#include "debug/screen/DebugScreenController.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutGroup.h"
#include "ui/widgets/choices/Dropdown.h"
#include "ui/widgets/choices/Toggle.h"

namespace Zelk {

DESCRIBE(DebugPanelController, BASE(engine::Component), FIELD(_rows));

// --- Rows ---

engine::SceneObject& DebugRow::AddPart(const char* view, const std::string& name) {
    engine::SceneObject& part = engine::Asset<engine::Template>(view)->Instantiate(_row);
    if (!name.empty()) part.SetName(name);
    auto& share = part.GetOrAddComponent<engine::LayoutSize>();
    // No preferred width and equal flexible ones make the parts of a row split it evenly, whatever
    // they contain.
    share.preferred.x = 0;
    share.flexible.x = 1;
    return part;
}

DebugRow& DebugRow::Text(const std::string& text) {
    AddPart("debug/Text", "Text").GetComponent<engine::Label>()->SetLiteral(text);
    return *this;
}

DebugRow& DebugRow::Value(std::function<std::string()> value) {
    auto* label = AddPart("debug/Text", "Value").GetComponent<engine::Label>();
    // Filled in at once, so the label need not wait for the next update to show its value.
    label->SetLiteral(value());
    _panel->_values.emplace_back(label, std::move(value));
    return *this;
}

DebugRow& DebugRow::Button(const std::string& caption, std::function<void()> action) {
    engine::SceneObject& button = AddPart("widgets/Button", caption);
    button.GetComponentInChildren<engine::Label>()->SetLiteral(caption);
    button.GetComponent<engine::Button>()->Clicked.Add(_panel, [panel = _panel, action = std::move(action)] {
        // This only sets a flag, and the rows are rebuilt in the next OnUpdate, so the button is
        // not destroyed while its own handler runs. Coming before the action, it holds even if
        // that throws.
        panel->Refresh();
        action();
    });
    return *this;
}

DebugRow& DebugRow::Switch(bool isOn, std::function<void(bool)> switched) {
    auto* toggle = AddPart("widgets/Toggle", "Switch").GetComponent<Toggle>();
    toggle->SetIsOn(isOn);
    toggle->Switched.Add(_panel, std::move(switched));
    return *this;
}

TypedText DebugRow::Field(const std::string& text, const std::string& key) {
    auto& typed = _panel->_typed[key.empty() ? _row->Name() : key];
    // The given text counts only the first time. After that the remembered one wins, even if it
    // was emptied.
    if (!typed) typed = std::make_shared<std::string>(text);
    auto* input = AddPart("widgets/TextField", "Field").GetComponent<engine::TextInput>();
    input->SetText(*typed);
    // The handler, the map and the returned TypedText share one string, so buttons read the
    // current text without asking the widget.
    input->Changed.Add(_panel, [typed](const std::string& now) { *typed = now; });
    return TypedText(typed);
}

DebugRow& DebugRow::Field(const std::string& text, std::function<void(const std::string&)> ended) {
    auto* input = AddPart("widgets/TextField", "Field").GetComponent<engine::TextInput>();
    input->SetText(text);
    if (input->hint) input->hint->text = "set";
    // The tap that leaves the field may be one on a button, so the rows must stay as they are.
    input->Ended.Add(_panel, [before = text, ended = std::move(ended)](const std::string& now) mutable {
        // Leaving the field unchanged calls nothing: with "5" at first, "7" is reported once, and
        // leaving it again with "7" is not.
        if (std::exchange(before, now) != now) ended(now);
    });
    return *this;
}

int DebugRow::Choice(std::vector<std::string> options) {
    int& chosen = _panel->_chosen[_row->Name()];
    // The options may have become fewer since the last run: a remembered 5 among three options
    // becomes 2. Without options it is 0, and the caller gets -1.
    chosen = std::min(chosen, std::max(int(options.size()) - 1, 0));
    const int now = options.empty() ? -1 : chosen;
    // The reference stays good after this call, because the map belongs to the panel and does not
    // move its entries.
    Choice(std::move(options), now, [&chosen](int other) { chosen = other; });
    return now;
}

DebugRow& DebugRow::Choice(std::vector<std::string> options, int chosen, std::function<void(int)> choose) {
    auto* dropdown = AddPart("widgets/Dropdown", "Choice").GetComponent<Dropdown>();
    dropdown->SetOptions(std::move(options), chosen);
    dropdown->Chosen.Add(_panel, [panel = _panel, choose = std::move(choose)](int other) {
        panel->Refresh();
        choose(other);
    });
    return *this;
}

// --- Panels ---

void DebugPanelController::Init(DebugScreenController& screen, const DebugPanel& panel) {
    _screen = &screen;
    _panel = &panel;
    Show();
}

IContext& DebugPanelController::Services() const { return _screen->Context(); }

void DebugPanelController::Show() {
    // Cleared before the function runs, so a Refresh called within it still leads to another run.
    _isOutdated = false;
    // These labels are about to be destroyed with their rows. The loop below needs DestroyNow, as
    // it ends only when no child is left.
    _values.clear();
    while (!_rows->Children().empty()) _rows->Children().back()->DestroyNow();
    _panel->show(*this);
}

void DebugPanelController::OnUpdate() {
    // Rebuilding comes first, so the loop below meets only labels of the current rows. A value
    // function must not add values itself, since that would change the vector during the loop.
    if (_isOutdated) Show();
    for (const auto& [label, value] : _values) label->SetLiteral(value());
}

DebugRow DebugPanelController::Row(const std::string& caption) {
    DebugRow row(*this, engine::Asset<engine::Template>("debug/Row")->Instantiate(_rows.Get()));
    // Field and Choice use this name as their key, so it is set before any part is added. Rows
    // with the same caption share what they remember.
    row._row->SetName(caption);
    if (!caption.empty()) row.Text(caption);
    return row;
}

void DebugPanelController::Paragraph(const std::string& text) {
    View("debug/Paragraph").GetComponent<engine::Label>()->SetLiteral(text);
}

engine::SceneObject& DebugPanelController::View(const char* name) {
    // The view hangs under _rows like any row, so the next Show destroys it and callers should not
    // hold on to it.
    return engine::Asset<engine::Template>(name)->Instantiate(_rows.Get());
}

}  // namespace Zelk
