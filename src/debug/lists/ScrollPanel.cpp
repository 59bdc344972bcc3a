/*
 * Shows the list sandbox as a debug panel with no rows.
 */
#include "debug/panels/DebugPanelController.h"

namespace Zelk {

static void ShowScrollPanel(DebugPanelController& panel) { panel.View("debug/ListSandbox"); }
DEBUG_PANEL("scroll", ShowScrollPanel);

}  // namespace Zelk
