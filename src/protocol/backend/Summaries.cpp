/*
 * Numbers the fields of the public summaries and compares two of them. The two player summaries
 * number the same facts differently, Trophies being 4 in one and 1 in the other, so their numbers
 * cannot be exchanged.
 */
#include "protocol/backend/Summaries.h"

#include <tuple>

namespace Zelk {

DESCRIBE(BCSummaryFriendData, FIELD(1, Uid), FIELD(2, LastUnlockedLocationId), FIELD(3, HighestPassedLevelId),
         FIELD(4, Trophies), FIELD(5, Country), FIELD(6, LastActivityTimestamp), FIELD(7, HelpCount),
         FIELD(8, LastLevelPassedId));
DESCRIBE(SummaryFriendData, FIELD(1, Trophies), FIELD(2, HighestPassedLevelId), FIELD(3, LastActivityTimestamp),
         FIELD(4, LastLevelPassedId), FIELD(5, LastUnlockedLocationId), FIELD(6, Country), FIELD(7, ZelkUid));
DESCRIBE(BCGroupSummaryData, FIELD(1, Description), FIELD(2, RequiredLevel), FIELD(3, Icon), FIELD(4, Country),
         FIELD(5, GroupActivity));

bool BCSummaryFriendData::operator==(const BCSummaryFriendData& other) const {
    // Ties seven members by reference, without copying. A member added to the type goes unnoticed
    // in comparisons until it is added here.
    auto compared = [](const BCSummaryFriendData& summary) {
        return std::tie(summary.Uid, summary.LastUnlockedLocationId, summary.HighestPassedLevelId, summary.Trophies,
                        summary.Country, summary.LastActivityTimestamp, summary.HelpCount);
    };
    return compared(*this) == compared(other);
}

}  // namespace Zelk
