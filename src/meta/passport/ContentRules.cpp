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
            for (const std::string star : {"star1", "star2", "star3"}) {
                row.Need(stamp.MilestoneCompletion.contains(star), "GameEventsSettings",
                         stamp.GameEventUid + " lacks " + star);
            }
        }
    });
}
CONTENT_RULE(CheckPassportStamps);

}  // namespace Zelk
