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
            for (const std::string star : {"star1", "star2", "star3"}) {
                const int* completions = stamp.MilestoneCompletion.Find(star);
                row.Need(completions && *completions >= 1, "GameEventsSettings", stamp.GameEventUid + " lacks " + star);
            }
        }
    });
}
CONTENT_RULE(CheckPassportStamps);

}  // namespace Zelk
