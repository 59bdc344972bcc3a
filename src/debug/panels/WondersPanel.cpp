/*
 * Lets a tester choose a city and restore its wonders up to a given one. The cities are gathered
 * from the table of placeables, each once, in the order in which they first appear. A wonder's
 * button has DebugStages pass the levels it needs, and then asks the manager to restore.
 */
#include "config/tables/Map.h"
#include "debug/panels/DebugPanelController.h"
#include "debug/progress/DebugStages.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/ILocationManager.h"

namespace Zelk {

namespace {

void ShowWondersPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    const auto manager = panel.Service<WondersManager>();
    std::vector<std::string> cities;
    for (const auto& [uid, row] : panel.Service<IConfig>()->Get<MapPlaceableConfig>()) {
        if (std::ranges::count(cities, row->LocationUid) == 0) cities.push_back(row->LocationUid);
    }
    const int city = panel.Row("City").Choice(cities);
    // A negative index means that no city is chosen, so it must not reach the lookups below.
    if (city < 0) return;

    if (!panel.Service<ILocationManager>()->IsLocationUnlocked(cities[size_t(city)]))
        panel.Paragraph("Nothing can stand in this city before its event runs.");

    // A wonder stands only once its level is passed, so each button passes what is missing.
    const auto wonders = manager->WondersOf(cities[size_t(city)]);
    for (size_t last = 0; last < wonders.size(); last++) {
        panel.Row(wonders[last].Uid)
            .Text(wonders[last].Restored ? "restored" : "")
            .Button("Restore to here", [=, &context] {
                DebugStages(context).PassLocation(wonders[last].LocationUid, wonders[last].TargetStars, Stage::Better);
                for (size_t i = 0; i <= last; i++) {
                    // The captured list dates from when the panel was built, so each wonder is
                    // asked for anew. For the third button the indices 0, 1 and 2 are tried in
                    // turn, and those that cannot be restored are passed over.
                    const auto wonder = manager->GetWonderByUid(wonders[i].Uid);
                    if (wonder && wonder->CanBeRestored()) manager->TryToRestoreWonder(wonder->Uid, true, false);
                }
            });
    }
}

}  // namespace

DEBUG_PANEL("wonders", ShowWondersPanel);

}  // namespace Zelk
