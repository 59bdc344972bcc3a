/*
 * Reads a replay from the clipboard, keeps it with the panel and writes it out, first as a whole
 * and then turn by turn.
 */
#include "debug/panels/DebugPanelController.h"
#include "engine/app/Clipboard.h"
#include "match3/rules/replay/ReplayLevelSystem.h"

namespace Zelk {

// Lists the turns of a replay, which the level's debug menu copies.
static void ShowReplayPanel(DebugPanelController& panel) {
    auto& replay = panel.Keep<std::optional<ReplayLevelSystem>>();
    panel.Row().Button("Paste", [&replay] {
        // Read into a local first, so that the replay on show is replaced only once the reading
        // has come to its end.
        ReplayLevelSystem pasted;
        pasted.SetFromBinaryData(engine::Clipboard::Text());
        replay = std::move(pasted);
    });
    if (!replay) return panel.Paragraph("Play a level, open its debug menu, and copy the replay.");
    panel.Paragraph(replay->ToString());
    for (size_t turn = 0; turn < replay->Records.size(); turn++) panel.Paragraph(replay->TurnToString(turn));
}
DEBUG_PANEL("replay", ShowReplayPanel);

}  // namespace Zelk
