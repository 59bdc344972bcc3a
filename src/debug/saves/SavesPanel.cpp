/*
 * Draws the save slots, a few rows for each, and passes every press on to LocalSavesManager. The
 * manager is kept with the panel and made at the first showing, so later showings use the list in
 * memory and do not read the folder again.
 */
#include "core/device/GameFacts.h"
#include "debug/panels/DebugPanelController.h"
#include "debug/saves/LocalSavesManager.h"

namespace Zelk {

static void ShowSavesPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    auto& saves = panel.Keep<std::unique_ptr<LocalSavesManager>>();
    if (!saves) {
        saves = std::make_unique<LocalSavesManager>(panel.Service<GameFacts>()->writableFolder / "SaveSlots");
        saves->LoadSlots();
    }
    panel.Row().Button("New slot", [&saves = *saves] { saves.Add("Slot"); });
    for (size_t i = 0; i < saves->Slots().size(); i++) {
        // Used only while drawing. The callbacks take the index instead, because adding or
        // deleting a slot can move the entries of the vector.
        const SlotDataContainer& slot = saves->Slots()[i];
        panel.Row(fmt::format("{}. {}", i + 1, slot.Name))
            .Field(slot.Name, [&saves = *saves, i](const std::string& name) { saves.Rename(i, name); });
        panel.Paragraph(slot.Version.empty() ? "empty"
                                             : fmt::format("{}   v{}   {}   {}", slot.GetDateString(), slot.Version,
                                                           slot.MaxLevel, slot.FileNameV2));
        DebugRow actions = panel.Row();
        actions.Button(fmt::format("Save {}", i + 1), [&saves = *saves, i, &context] { saves.Save(i, context); });
        // Without a version there is no data to load or clear, so those two buttons are left out.
        if (!slot.Version.empty()) {
            actions.Button(fmt::format("Load {}", i + 1), [&saves = *saves, i, &context] { saves.Load(i, context); });
            actions.Button("Clear", [&saves = *saves, i] { saves.Clear(i); });
        }
        actions.Button("Delete", [&saves = *saves, i] { saves.Delete(i); });
    }
}
DEBUG_PANEL("saves", ShowSavesPanel);

}  // namespace Zelk
