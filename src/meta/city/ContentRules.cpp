/*
 * Checks the content tables of the cities against each other: levels and their markers, the assets
 * of a map, wonders, background masks and decorations. CONTENT_RULE registers each rule; a rule
 * walks the rows of a table and reports on the row at hand through its RowCheck, mostly going on
 * after a failed demand so that one run shows several mistakes. The level rules share
 * LevelsOfCity, whose order by SortOrder decides which markers are neighbours. The names that are
 * demanded here are built from city uids and numbers, so renaming a city touches its levels and
 * its assets alike.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/City.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/Quests.h"
#include "config/tables/Shop.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Zelk {

using CityLevels = std::vector<std::shared_ptr<const ProgressionLevelConfig>>;

// A VIP level is called "paris_qx101". Its name is that of the level after which it stands.
static constexpr int lastOrdinaryNumber = 100;
// Goes by the uid alone, while CheckCityLevelNames goes by the number. The two agree once a uid
// has passed the check for typos.
static bool IsVipLevel(const ProgressionLevelConfig& level) { return level.Uid.find("qx") != std::string::npos; }

// "paris_qx101" gives 101 and "paris7" gives 7. Only the first run of digits counts.
static int FirstNumberIn(std::string_view text) {
    // Without a digit find_first_of gives npos, which min turns into the length. The text is then
    // empty, from_chars leaves the number alone, and the result is -1.
    text.remove_prefix(std::min(text.find_first_of("0123456789"), text.size()));
    int number = -1;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// Ordinary and VIP levels come together, in the order of the road. A city without levels gives an
// empty list, which its callers take for a valid answer. Each call goes through the whole table of
// levels.
static CityLevels LevelsOfCity(const IConfig& tables, const std::string& city) {
    CityLevels levels;
    for (const auto& [uid, level] : tables.Get<ProgressionLevelConfig>()) {
        if (level->LocationUid == city) levels.push_back(level);
    }
    // SortOrder puts a VIP level with 12.5 between the levels with 12 and 13. Levels with equal
    // values keep the order in which the table gave them.
    std::ranges::stable_sort(levels, {}, &ProgressionLevelConfig::SortOrder);
    return levels;
}

// The predecessor is found by its name, not by its place in the list: a VIP level named "12" looks
// for the ordinary level named "12". Its own SortOrder can then be checked against that level
// without relying on the very value in question.
static void CheckVipLevel(const ProgressionLevelConfig& level, const CityLevels& ofItsCity, RowCheck& row) {
    const auto before = std::ranges::find_if(
        ofItsCity, [&](const auto& other) { return other->Name == level.Name && !IsVipLevel(*other); });
    row.Demand(before != ofItsCity.end(), "Name",
               "VIP level uid {0} with name {1} should have name of previous actual level", level.Name);
    // The demand above has reported it, and there is no level from which a sort order could be
    // derived.
    if (before == ofItsCity.end()) return;
    // Halfway to the next whole number: after a level with sort order 12 the VIP level must have
    // 12.5.
    const float expected = (*before)->SortOrder + 0.5f;
    // Both sides are compared in rounded tenths, so 12.5 and 12.500001 both become 125 and a tiny
    // error of the float does not count as a mistake.
    row.Demand(std::nearbyint(level.SortOrder * 10) == std::nearbyint(expected * 10), "SortOrder",
               "VIP level uid {0} with sort order {1} expected to have sort order {2} based on previous level {3} with "
               "sort order {4}",
               level.SortOrder, expected, (*before)->Uid, (*before)->SortOrder);
}

// The levels of the main road belong to no city, and none of this holds for them.
static void CheckCityLevelNames(TablesCheck& check) {
    check.Each<ProgressionLevelConfig>([&](const ProgressionLevelConfig& level, RowCheck& row) {
        if (level.LocationUid.empty()) return;
        // The uid is built anew from the number and compared as a whole, which also finds leading
        // zeros and wrong separators. "paris07" gives 7, hence "paris7" is expected; a uid without
        // digits gives -1 and can't match either.
        const int number = FirstNumberIn(level.Uid);
        // 100 is still an ordinary number, 101 is the first of a VIP level.
        const bool isVip = number > lastOrdinaryNumber;
        const std::string expected = fmt::format("{}{}{}", level.LocationUid, isVip ? "_qx" : "", number);
        row.Demand(level.Uid == expected, "", "Typo in {2}level {0}, expected {1}", expected, isVip ? "VIP " : "");
        // A VIP level bears the name of another level, so the demand below, that the name be its
        // own number, must not reach it.
        if (isVip) return CheckVipLevel(level, LevelsOfCity(check.Tables(), level.LocationUid), row);
        row.Demand(level.Name == std::to_string(number), "Name", "Mismatch of level uid {0} and its name {1}",
                   level.Name);
    });
}
CONTENT_RULE(CheckCityLevelNames);

// Takes the list by value, because it strikes off what it finds. The ordinary levels must be
// numbered from 1 without a gap; VIP levels have numbers of their own and are removed first.
static void CheckLevelNumbers(const std::string& city, CityLevels levels, RowCheck& row) {
    std::erase_if(levels, [](const auto& level) { return IsVipLevel(*level); });
    // The count is taken before the loop, as the list shrinks within it. With paris1, paris2 and
    // paris4 it is 3: paris3 is reported as missing, and paris4 is left over for the loop below.
    for (size_t number = 1, count = levels.size(); number <= count; number++) {
        const std::string expected = city + std::to_string(number);
        const bool isThere = std::erase_if(levels, [&](const auto& level) { return level->Uid == expected; }) > 0;
        row.Demand(isThere, "", "Expected to find level {1} of {0} in LevelConfig", expected);
    }
    // Whatever was not struck off has a number beyond the count or a uid of another form.
    for (const auto& level : levels)
        row.Demand(false, "", "Did not expected to find level {1} of {0} in LevelConfig", level->Uid);
}

// Measures from each marker to the one before it in the order of the road, VIP levels included. A
// distance below 50 or above 1200 fails, one from 50 up to but not including 220 only warns, and
// the rest passes in silence: 40 fails, 100 warns, 220 is fine.
static void CheckMarkerDistances(const IConfig& tables, const CityLevels& levels, RowCheck& row) {
    constexpr float overlapping = 50, crowded = 220, farthest = 1200;
    std::shared_ptr<const LevelViewConfig> last;
    for (const auto& level : levels) {
        auto marker = tables.Get<LevelViewConfig>(level->Uid);
        // A marker without a position is treated like a missing one, so that the distance below
        // can read both positions.
        if (marker && !marker->Position) marker = nullptr;
        row.Need(marker != nullptr, "", level->Uid + " needs a Position in LevelViewConfig");
        if (marker && last) {
            const float distance =
                std::hypot(marker->Position->X - last->Position->X, marker->Position->Y - last->Position->Y);
            const std::string pair = fmt::format("{} and {} distance: {}", last->Uid, marker->Uid, distance);
            row.Demand(distance >= overlapping, "", "Possible overlap of level markers: {1}", pair);
            row.Demand(distance <= farthest, "", "Too big distance between level markers: {1}", pair);
            // The lower bound keeps a pair that has already failed as overlapping from being
            // warned about as well.
            if (distance >= overlapping && distance < crowded)
                row.Warn("", "Possible overlap of level markers: " + pair);
        }
        // This may be null. The next level is then not measured, since a distance across the gap
        // would say nothing about two neighbours.
        last = marker;
    }
}

// Has two passes: the markers' references to sights, then the levels and distances of each city.
// An empty reference is allowed, as not every marker needs a sight.
static void CheckCityMaps(TablesCheck& check) {
    check.Each<LevelViewConfig>([](const LevelViewConfig& marker, RowCheck& row) {
        const std::string& sight = marker.PoiEntityUid;
        row.Demand(sight.empty() || row.Exists<POIEntityConfig>(sight), "PoiEntityUid",
                   "POIEntityUid {1} not found in POIEntityConfig for LevelConfig {0}", sight);
    });
    check.Each<LocationConfig>([&](const LocationConfig& city, RowCheck& row) {
        // An announced city may still lack levels and positions.
        if (city.IsComingSoon) return;
        const CityLevels levels = LevelsOfCity(check.Tables(), city.Uid);
        CheckLevelNumbers(city.Uid, levels, row);
        CheckMarkerDistances(check.Tables(), levels, row);
    });
}
CONTENT_RULE(CheckCityMaps);

// A city with levels is shown as a map, and one asset that is missing would keep the player out of it.
static void CheckCityPacks(TablesCheck& check) {
    // A city without levels is passed over, so none of these assets is asked of it. Beyond the
    // assets, the pictures of the map and its fragments must add up to the same height.
    check.Each<LocationConfig>([&](const LocationConfig& city, RowCheck& row) {
        if (LevelsOfCity(check.Tables(), city.Uid).empty()) return;
        row.Need(city.IsSideMapLocation && city.IsOutGlobeLocation, "",
                 "has levels, so it needs both IsSideMapLocation and IsOutGlobeLocation");
        row.Names(Named::View, "places/" + city.Uid + "_LevelBackgroundPrefab", "");
        row.Names(Named::Sprite, city.Uid + "_FlagSprite", "");
        row.Names(Named::Sprite, city.Uid + "_CityGenericDropItemSprite", "");
        row.Names(Named::RowOf<NarrativeDialogConfig>, "intro_city_dialog_" + city.Uid, "");

        // Two sums of the same height: painted from the numbered pictures, walkable from the
        // fragments listed in the row.
        float painted = 0, walkable = 0;
        for (int number = 1; number <= city.NumberOfFragments; number++) {
            // Pictures count from 1 with at least two digits, as in "_01" and "_12".
            row.Names(Named::Sprite, fmt::format("{}_{:02}", city.AssetPrefix, number), "AssetPrefix");
            // Only the last picture may differ in height, and only if the row gives its size.
            // Three pictures without a FragmentSize and with a last one of 1024 make 2048 + 2048 +
            // 1024 = 5120.
            const bool isOdd = number == city.NumberOfFragments && city.LastFragmentSize;
            painted += isOdd ? city.LastFragmentSize->Y : city.FragmentSize ? city.FragmentSize->Y : 2048;
        }
        for (const auto& fragment : city.Fragments) walkable += fragment.Size ? fragment.Size->Y : 0;
        // A sum of 0 fails too, otherwise a city with neither pictures nor fragments would pass as
        // equal.
        row.Need(painted > 0 && painted == walkable, "Fragments", "must be as high as the pictures of the map");
    });
}
CONTENT_RULE(CheckCityPacks);

// A wonder may also be built through the quest that brings its blueprint.
static void CheckBlueprintOf(const IConfig& tables, const MapPlaceableConfig& wonder, RowCheck& row) {
    // An empty uid is reported here and let through by the next demand, so one mistake gives one
    // message.
    row.Demand(!wonder.BlueprintUid.empty(), "BlueprintUid", "BlueprintUid is empty for background mask {0}");
    row.Demand(wonder.BlueprintUid.empty() || row.Exists<POIEntityConfig>(wonder.BlueprintUid), "BlueprintUid",
               "Couldn't find POIEntity {1} for placeable {0}", wonder.BlueprintUid);
    // The quest is optional; without one there is no objective to look for.
    if (wonder.QuestUid.empty()) return;
    const auto quest = tables.Get<QuestConfig>(wonder.QuestUid);
    row.Demand(quest != nullptr, "QuestUid", "Couldn't find Quest {1} for placeable {0}", wonder.QuestUid);
    // A missing quest passes here, because it has just been reported and its objectives can't be
    // read.
    row.Demand(!quest || std::ranges::count(quest->ObjectivesFb, wonder.BlueprintObjectiveUid,
                                            &FBConfig::QuestObjectiveConfig::Uid) > 0,
               "BlueprintObjectiveUid", "Couldn't find Objective {1} for placeable {0}", wonder.BlueprintObjectiveUid);
}

static void CheckWonders(TablesCheck& check) {
    check.Refers<MapPlaceableConfig>({{"LocationUid", Named::RowOf<LocationConfig>},
                                      {"LevelUid", Named::RowOf<ProgressionLevelConfig>},
                                      {"UnlockAtLevelUid", Named::RowOf<ProgressionLevelConfig>},
                                      {"RewardFb", Named::RewardItem}});
    // Adds what plain references can't express: the blueprint, the reserved uid, and that no two
    // wonders share a level. Wonders without a level are left out of the last one, or their empty
    // uids would count as repeated.
    check.Each<MapPlaceableConfig>([&](const MapPlaceableConfig& wonder, RowCheck& row) {
        CheckBlueprintOf(check.Tables(), wonder, row);
        row.Need(wonder.Uid != "fake_wonder", "", "is the tutorial's own");
        if (!wonder.LevelUid.empty()) row.NeedUnique(wonder.LevelUid, "LevelUid");
    });
}
CONTENT_RULE(CheckWonders);

// A mask and its glow, which is called the same with "_blur", share one of a fragment's three slots.
static void CheckBackgroundMasks(TablesCheck& check) {
    check.Refers<MapBackgroundMaskConfig>({{"MaskUid", Named::Sprite}});
    // Lives across all rows, since the masks of one fragment are spread over several of them.
    std::map<std::string, std::set<std::string>> slotsOfFragments;
    check.Each<MapBackgroundMaskConfig>([&](const MapBackgroundMaskConfig& mask, RowCheck& row) {
        const std::string& wonder = mask.PlaceableUid;
        row.Demand(!wonder.empty(), "PlaceableUid", "PlaceableUid is empty for background mask {0}");
        row.Demand(wonder.empty() || row.Exists<MapPlaceableConfig>(wonder), "PlaceableUid",
                   "Couldn't find placeable {1} for background mask {0}", wonder);
        for (const auto& placement : mask.MaskData) {
            auto& slots = slotsOfFragments[placement.FragmentUid];
            // Without "_blur" find gives npos and the whole uid is kept. "tower", "tower_blur" and
            // "bridge" thus take two slots, the set holding "tower" and "bridge".
            slots.insert(mask.Uid.substr(0, mask.Uid.find("_blur")));
            // The slots are counted as the rows come, so the complaint falls on the row that
            // brings the fourth name and on later ones for that fragment, not on the first three.
            row.Need(slots.size() <= 3, "MaskData", placement.FragmentUid + " has more than three masks");
            for (const auto* pair : {&placement.Offset, &placement.Scale}) {
                // Either may be left out; BuildingsView then takes the whole fabric.
                row.Need(pair->empty() || pair->size() == 2, "MaskData", "needs two values in Offset and in Scale");
            }
        }
    });
}
CONTENT_RULE(CheckBackgroundMasks);

// The first call checks where the references lead, the second that the needed fields are filled in
// at all, including one inside AnimationData. The animals have no column for their level: their
// Uid is itself that of a level.
static void CheckMapDecorations(TablesCheck& check) {
    check.Refers<AnimatedDecorationConfig>({{"LocationUid", Named::RowOf<LocationConfig>},
                                            {"Prefab", Named::View},
                                            {"RelatedPlaceable", Named::RowOf<MapPlaceableConfig>}});
    check.Each<AnimatedDecorationConfig>([](const AnimatedDecorationConfig&, RowCheck& row) {
        row.NeedSet({"LocationUid", "Position", "Size", "VisualBoxSize", "Prefab", "AnimationData",
                     "AnimationData.StartAnimation"});
    });
    check.Refers<AnimalsOnMapConfig>({{"Uid", Named::RowOf<ProgressionLevelConfig>}});
}
CONTENT_RULE(CheckMapDecorations);

}  // namespace Zelk
