/*
 * Builds the two reply forms of a player's progress from one Person. Both send unknown level and
 * location ids as absent texts and copy the rest, with the last activity in Unix seconds. Name,
 * picture and the two flags appear in neither form.
 */
#include "server/accounts/Person.h"

namespace Zelk::server {

namespace {

// An absent text leaves what the device has; an empty one would replace it.
base::Text IfKnown(const std::string& text) { return text.empty() ? base::Text() : base::Text(text); }

}  // namespace

BCSummaryFriendData Person::Summary() const {
    return {.Uid = profileId,
            .LastUnlockedLocationId = IfKnown(locationId),
            .HighestPassedLevelId = IfKnown(highestLevelId),
            .Trophies = trophies,
            .Country = country,
            .LastActivityTimestamp = int(lastActive),
            .HelpCount = helpCount};
}

SummaryFriendData Person::SocialSummary() const {
    return {.Trophies = trophies,
            .HighestPassedLevelId = IfKnown(highestLevelId),
            .LastActivityTimestamp = lastActive,
            .LastUnlockedLocationId = IfKnown(locationId),
            .Country = country,
            .ZelkUid = profileId};
}

}  // namespace Zelk::server
