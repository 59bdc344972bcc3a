/*
 * Checks the passport's stamp table: the rewards and texts it refers to, the place of each stamp,
 * and the milestones that its three stars need. CONTENT_RULE registers the check, and what it
 * reports names the event.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/City.h"

namespace Zelk {

static void CheckPassportStamps(TablesCheck& check) {
    check.Refers<PassportConfig>({{"GameEventsSettings.FullProgressReward", Named::RewardItem},
                                  {"GameEventsSettings.FallbackDisplayName", Named::Text},
                                  {"GameEventsSettings.HandwritingSubtitleLocKey", Named::Text},
                                  {"GameEventsSettings.HandwritingAuthorLocKey", Named::Text}});
    check.Each<PassportConfig>([](const PassportConfig& passport, RowCheck& row) {
        for (const auto& stamp : passport.GameEventsSettings) {
            row.Need(stamp.PositionIndex >= 0, "GameEventsSettings", stamp.GameEventUid + " has a negative position");
            int before = 0;  // the text PASSPORT_STAMP_STARS_HINT says so
            for (const std::string star : {"star1", "star2", "star3"}) {
                const int* completions = stamp.MilestoneCompletion.Find(star);
                // star1 must take at least 1, and a later star more than the one before: 1, 2, 3
                // passes, but 2, 2, 3 is reported for star2. A missing star is reported too, and
                // the next is then compared with the last one found.
                row.Need(completions && *completions > before, "GameEventsSettings",
                         stamp.GameEventUid + " needs a " + star + " that takes more wins than the last");
                before = completions ? *completions : before;
            }
        }
    });
}
CONTENT_RULE(CheckPassportStamps);

}  // namespace Zelk
