/*
 * Gives the player boosters, one kind or all of them, and lists how many of each there are. The
 * choices come from the booster table, and the amounts are read anew on each update, so a gift
 * shows at once.
 */
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "debug/panels/DebugPanelController.h"
#include "player/IPlayerManager.h"
#include "player/Inventory.h"

namespace Zelk {

static void ShowBoostersPanel(DebugPanelController& panel) {
    const auto players = panel.Service<IPlayerManager>();
    // "All" takes place 0, so the boosters begin at 1, and so do both loops below.
    std::vector<std::string> boosters{"All"};
    for (const auto& [uid, row] : panel.Service<IConfig>()->Get<BoosterConfig>()) boosters.push_back(uid);
    const int chosen = panel.Row("Booster").Choice(boosters);
    DebugRow give = panel.Row("How many");
    const TypedText count = give.Field("5");
    give.Button("Give", [players, boosters, chosen, count] {
        for (size_t i = 1; i < boosters.size(); i++) {
            if (chosen == 0 || chosen == int(i)) {
                // Anything but a whole number counts as 0.
                players->PlayerInventory().AddBooster(boosters[i], count.Number().value_or(0));
            }
        }
        // Saved once, after the last booster was added.
        players->Save();
    });
    for (size_t i = 1; i < boosters.size(); i++) {
        panel.Row(boosters[i]).Value([players, uid = boosters[i]] {
            return fmt::to_string(players->PlayerInventory().GetBoosterAmount(uid));
        });
    }
}
DEBUG_PANEL("boosters", ShowBoostersPanel);

}  // namespace Zelk
