/*
 * Lists the sights of the config tables and opens the gallery of the chosen one through its
 * manager.
 */
#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "debug/panels/DebugPanelController.h"
#include "meta/sights/POIManager.h"

namespace Zelk {

// Leads to a sight's gallery, which players never see.
static void ShowSightsPanel(DebugPanelController& panel) {
    const auto sights = panel.Service<POIManager>();
    std::vector<std::string> uids;
    for (const auto& [uid, row] : panel.Service<IConfig>()->Get<POIEntityConfig>()) uids.push_back(uid);
    const int sight = panel.Row("Sight").Choice(uids);
    // With nothing chosen the index is negative, and there is no button. The uid is copied, since
    // the list ends with this function.
    if (sight >= 0) panel.Row().Button("Gallery", [sights, uid = uids[size_t(sight)]] { sights->ShowGallery(uid); });
}
DEBUG_PANEL("sights", ShowSightsPanel);

}  // namespace Zelk
