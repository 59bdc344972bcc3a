/*
 * Runs the debug screen as a stack of panels, with the menu at the bottom and only the top one
 * active. Init empties the stack and opens the menu, ShowPanel puts a registered panel on top, and
 * going back removes the top one or, at the last, leaves through the callback. ShowTop reads the
 * last entry, so it needs a stack that is not empty.
 */
#include "debug/screen/DebugScreenController.h"

#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

DESCRIBE(DebugScreenController, BASE(engine::Component), FIELD(_panelsRoot), FIELD(_title));

// Two buttons in each row, by the ids of the panels.
static void ShowMenu(DebugPanelController& menu) {
    // Holds a row that still has room for a second button. Three panels in the menu give a row of
    // two and a row of one; panels left out of it do not upset the pairs.
    std::optional<DebugRow> row;
    for (const auto& [id, order, panel] : base::Registry<DebugPanel>::All()) {
        if (!panel.isInMenu) continue;
        const bool isFirst = !row;
        if (isFirst) row = menu.Row();
        row->Button(id, [screen = &menu.Screen(), id = id] { screen->ShowPanel(id); });
        if (!isFirst) row.reset();
    }
    menu.Row().Button("settings of the player", [modals = menu.Service<IModalsBuilder>()] {
        modals->Open(ModalsType::SettingsModal, ShowMode::Immediate);
    });
}

void DebugScreenController::Init(IContext& context, std::function<void()> exitCallback) {
    // Static, so that the panel opened with it may go on referring to it after this call.
    static constexpr DebugPanel menu{ShowMenu, false};
    _context = &context;
    _closeCallback = std::move(exitCallback);
    for (const auto& panel : std::exchange(_panels, {})) panel->Destroy();
    Open("Debug", menu);
}

void DebugScreenController::ShowPanel(const std::string& panelId) {
    const DebugPanel* panel = base::Registry<DebugPanel>::Find(panelId);
    if (!panel) return base::LogWarning("Failed to open debug panel: {}", panelId);
    Open(panelId, *panel);
}

void DebugScreenController::Open(const std::string& title, const DebugPanel& panel) {
    engine::SceneObject& view = engine::Asset<engine::Template>("debug/Panel")->Instantiate(_panelsRoot.Get());
    // ShowTop uses this name as the title of the screen.
    view.SetName(title);
    _panels.emplace_back(&view);
    // The new panel is made the active one before its content is built.
    ShowTop();
    view.GetComponent<DebugPanelController>()->Init(*this, panel);
}

void DebugScreenController::OnBackClicked() {
    if (_panels.size() <= 1) return _closeCallback();
    _panels.back()->Destroy();
    _panels.pop_back();
    ShowTop();
    // The panel that was on top may have changed what this one shows.
    _panels.back()->GetComponent<DebugPanelController>()->Refresh();
}

void DebugScreenController::ShowTop() {
    for (const auto& panel : _panels) panel->SetActive(panel == _panels.back());
    _title->SetLiteral(_panels.back()->Name());
}

}  // namespace Zelk
