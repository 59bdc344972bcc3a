/*
 * Registers a check of the location table: which columns must refer to existing texts, sprites and
 * rewards, and what each row must keep to by itself.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Map.h"

namespace Zelk {

static void CheckPlacesOnGlobe(TablesCheck& check) {
    check.Refers<LocationConfig>({{"LocationText", Named::Text},
                                  {"CityListImageName", Named::Sprite},
                                  {"CityListLockedImage", Named::Sprite},
                                  {"IconName", Named::Sprite},
                                  {"FlagImage", Named::Sprite},
                                  {"CompletionReward", Named::Reward}});
    check.Each<LocationConfig>([](const LocationConfig& place, RowCheck& row) {
        // For "city2" the last non-digit is at 3, and 3 + 1 differs from the size 5, so what is
        // compared here is the place just after that character.
        row.Need(place.Uid.find_last_of("0123456789") + 1 != place.Uid.size(), "",
                 "must not end in a digit: its levels' numbers follow");
        // An empty name is not looked up here; NeedSet below covers that column.
        if (!place.TransitionPrefab.empty())
            row.Names(Named::View, "curtains/" + place.TransitionPrefab, "TransitionPrefab");
        row.NeedNotNegative({"CityOrder"});
        row.NeedSet(
            {"CityListImageName", "CityListLockedImage", "IconName", "FlagImage", "MarkerPoint", "TransitionPrefab"});
    });
}
CONTENT_RULE(CheckPlacesOnGlobe);

}  // namespace Zelk
