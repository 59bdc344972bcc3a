/*
 * Maps a sight's type to its category name, its text ids and its substitute icon. One table serves
 * both directions: parsing walks it for a matching name, and the text functions look up the row of
 * a type. A new type needs a row there, or its category parses to None.
 */
#include "meta/sights/POIEntityType.h"

#include <algorithm>
#include <cctype>

namespace Zelk {

namespace {

struct POITypeTexts {
    POIEntityType type;
    const char *name, *explanation;
};

// A nullptr marks a text that the type lacks. None has no row, so the category "None" reaches the
// same result through the fallback of the parser.
constexpr POITypeTexts poiTypeTexts[]{
    {POIEntityType::Wonder, "POIENTITY_TYPE_WONDER", "POI_TYPE_MONUMENT"},
    {POIEntityType::People, "POIENTITY_TYPE_PEOPLE", "POI_TYPE_PEOPLE"},
    {POIEntityType::LandMark, "POIENTITY_TYPE_LANDMARK", "POI_TYPE_MONUMENT"},
    {POIEntityType::LandScape, "POIENTITY_TYPE_LANDSCAPE", "POI_TYPE_LANDSCAPE"},
    {POIEntityType::Gourmet, "POIENTITY_TYPE_GOURMET", nullptr},
    {POIEntityType::Adventure, "POIENTITY_TYPE_ADVENTURE", nullptr},
    {POIEntityType::Pop, "POIENTITY_TYPE_POP", nullptr},
    {POIEntityType::Silly, "POIENTITY_TYPE_SILLY", nullptr},
    {POIEntityType::Flavor, "POIENTITY_TYPE_FLAVOR", "POI_TYPE_FLAVOR"},
    {POIEntityType::Decoration, nullptr, nullptr},
    {POIEntityType::DailyEvent, "POI_TYPE_DAILY_EVENT", "POI_TYPE_DAILY_EVENT"},
    {POIEntityType::WeeklyStory, "POI_TYPE_WEEKLY_STORY", "POI_TYPE_WEEKLY_STORY"},
};

// A type without a row gets one with no texts, so callers handle both cases by the same test for
// null.
POITypeTexts TextsOfPOIType(POIEntityType type) {
    const auto* found = std::ranges::find(poiTypeTexts, type, &POITypeTexts::type);
    return found == std::end(poiTypeTexts) ? POITypeTexts{type, nullptr, nullptr} : *found;
}

}  // namespace

POIEntityType ParsePOIEntityType(std::string_view category) {
    // Takes an unsigned char because std::tolower is undefined for negative values, which a plain
    // char can hold.
    const auto small = [](unsigned char letter) { return std::tolower(letter); };
    for (const POITypeTexts& known : poiTypeTexts) {
        // Lengths must agree too: "LANDMARK" gives LandMark, but "Land" matches nothing.
        if (std::ranges::equal(category, base::ToText(known.type), {}, small, small)) return known.type;
    }
    return POIEntityType::None;
}

std::string ToLocalizationKey(POIEntityType type) {
    const char* key = TextsOfPOIType(type).name;
    return key ? key : "loc not found for " + base::ToText(type);
}

std::string ToExplanationLocalizationKey(POIEntityType type) {
    const char* key = TextsOfPOIType(type).explanation;
    // Gourmet has a name but no explanation, so it gives "type exp loc not found for Gourmet" here
    // and a proper id above.
    return key ? key : "type exp loc not found for " + base::ToText(type);
}

std::string ToNoImageIconName(POIEntityType type) {
    return type == POIEntityType::DailyEvent ? "Blogger_Icon" : "Fauna_Icon";
}

}  // namespace Zelk
