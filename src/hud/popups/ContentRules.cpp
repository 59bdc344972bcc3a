/*
 * Checks the rows of the pop-up table as content, so that mistakes in it show up as failed rules.
 * AutoPopupManager is more lenient: it logs an unknown handler and passes over it.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckAutoPopups(TablesCheck& check) {
    check.Each<AutoPopupPriorityConfig>([](const AutoPopupPriorityConfig& popups, RowCheck& row) {
        // The manager finds a row by its screens, so a row without one would not be used.
        row.Need(!popups.Screens.empty(), "Screens", "needs a screen");
        // The manager stops once the count is at or above the limit: at 0 that holds before the
        // first window, while a value below 0 skips the comparison.
        row.Need(popups.MaxAutoPopupsInARow != 0, "MaxAutoPopupsInARow", "0 would show none; -1 shows all");
        for (const auto& entry : popups.Priorities) {
            // These are the names given to POPUP_HANDLER. The list is kept by hand, so a new or
            // renamed handler has to be changed here too before a table row may use it.
            row.NeedOneOf(entry.HandlerName, "Priorities",
                          {"AdLootboxModalPriorityHandler",
                           "DailyTriviaModalPriorityHandler",
                           "FurryPalsModalPriorityHandler",
                           "GameEventEndModalPriorityHandler",
                           "GameEventQualificationModalPriorityHandler",
                           "GameEventStartModalPriorityHandler",
                           "LostDeedsPriorityHandler",
                           "LostTeamPriorityHandler",
                           "MayorEventModalPriorityHandler",
                           "PassportLocationClaimPriorityHandler",
                           "PassportModalCityReopen",
                           "PopupCityEventCompletedPriorityHandler",
                           "PopupCityEventModalPriorityHandler",
                           "PromotionPriorityHandlerHigh",
                           "PromotionPriorityHandlerLow",
                           "RaceEventModalPriorityHandler",
                           "RoyaleEventModalPriorityHandler",
                           "StoreGachaPriorityHandler",
                           "TeamCoopEventModalPriorityHandler",
                           "TeamPrizeModalPriorityHandler",
                           "TipJarModalCollectPriorityHandler",
                           "TipJarModalOpenStorePriorityHandler",
                           "UnfinishedAttemptPriorityHandler",
                           "VipOrderPriorityHandler",
                           "WeeklyTournamentEndModalPriorityHandler",
                           "WonCardsPriorityHandler"});
        }
    });
}
CONTENT_RULE(CheckAutoPopups);

}  // namespace Zelk
