/*
 * Turns goal counts into the list that goal views are built from: type, picture, total and what is
 * left. GetGoalsViewData walks the tile kinds and then the grid-based types, keeps those with a
 * total above zero and asks SpriteOf for the picture of each. Some goals borrow their total from
 * the remaining count when a linked goal is set instead. Nothing is kept between calls except the
 * constant tables.
 */
#include "hud/GoalViewHelper.h"

#include "base/OrderedMap.h"

#include <algorithm>
#include <cctype>
#include <ranges>

namespace Zelk {

// Most goals look like what is collected for them.
std::string GoalViewHelper::SpriteOf(GoalType goal) {
    // Built on the first call and shared by later ones. A row here wins over the name rule below,
    // so a goal needs one only when its picture is not called after it, or when it lacks the usual
    // prefix.
    static const base::OrderedMap<GoalType, const char*> sprites{{GoalType::Backgrounds, "goal_grass"},
                                                                 {GoalType::DropItems, "suitcase"},
                                                                 {GoalType::Stickers, "crate_1"},
                                                                 {GoalType::IceCubes, "ice_1"},
                                                                 {GoalType::Sand, "sand"},
                                                                 {GoalType::Ivy, "ivy"},
                                                                 {GoalType::Chains, "chain_1"},
                                                                 {GoalType::Egg, "egg"},
                                                                 {GoalType::ShelfMug, "mug"},
                                                                 {GoalType::Animal, "animal"},
                                                                 {GoalType::Litters, "litter"},
                                                                 {GoalType::Pinata, "pinata"},
                                                                 {GoalType::ColorCrate, "crate_1"},
                                                                 {GoalType::Watermelon, "watermelon_3"},
                                                                 {GoalType::Vase, "vase_2"},
                                                                 {GoalType::MoneyBag, "money_bag"},
                                                                 {GoalType::Penguin, "penguin"},
                                                                 {GoalType::Bird, "bird"},
                                                                 {GoalType::Banana, "banana"},
                                                                 {GoalType::Sheep, "sheep"},
                                                                 {GoalType::Skunk, "skunk"},
                                                                 {GoalType::Chicken, "chicken"},
                                                                 {GoalType::Bee, "bee"},
                                                                 {GoalType::Mole, "mole"},
                                                                 {GoalType::Squid, "squid_purple"},
                                                                 {GoalType::Toad, "toad"},
                                                                 {GoalType::StealingHatScore, "stealing_hat_label"},
                                                                 {GoalType::BowlingPin, "bowling_1"},
                                                                 {GoalType::Bush, "bush_3"},
                                                                 {GoalType::SodaBottle, "soda_bottle_red"},
                                                                 {GoalType::MagicHat, "magic_hat_0"},
                                                                 {GoalType::Safe, "safe_1"},
                                                                 {GoalType::FlowerPot, "flower_pot_1"},
                                                                 {GoalType::Tnt, "booster_bomb"},
                                                                 {GoalType::IceBar, "ice_bar"},
                                                                 {GoalType::DynamiteStick, "dynamite_red"},
                                                                 {GoalType::GiantPinata, "giant_pinata"},
                                                                 {GoalType::MetalBar, "metal_bar"},
                                                                 {GoalType::JellyFish, "jellyfish_purple"},
                                                                 {GoalType::DestructibleWall, "stone_wall"},
                                                                 {GoalType::GoldenScarab, "golden_scarab"},
                                                                 {GoalType::Gondola, "gondola"},
                                                                 {GoalType::TukTuk, "tuk_tuk_yellow"},
                                                                 {GoalType::FireWorks, "fireworks"},
                                                                 {GoalType::SlotMachine, "slot_machine"}};
    // Find gives a pointer to the stored name, or null when the goal has no row and the name has
    // to be made up.
    if (const auto* sprite = sprites.Find(goal)) return *sprite;
    // The picture is the type's name in small letters behind a prefix. Petal, for one, has no row:
    // it becomes petal and gets goal_ in front, unless IsTileKind counts it among the tiles. A new
    // goal type without a row therefore needs a picture that follows this pattern.
    std::string name(base::NameOf(goal));
    // The letter is taken as unsigned char because tolower is undefined for negative values other
    // than EOF.
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return (IsTileKind(goal) ? "tile_" : "goal_") + name;
}

// The first state holds the amounts set at the start, the second what remains of them. An entry's
// total comes from the first, except for the linked goals, and its remaining count from the
// second. The order of the result is the order in which the items are laid out by those who clone
// them one by one.
std::vector<GoalViewData> GoalViewHelper::GetGoalsViewData(const GoalState& all, const GoalState& left) {
    // These show what has to be taken off to reach the goal, though the level does not count it itself.
    static constexpr std::pair<GoalType, GoalType> linked[] = {{GoalType::Backgrounds, GoalType::Bush},
                                                               {GoalType::Petal, GoalType::FlowerPot},
                                                               {GoalType::Pinata, GoalType::GiantPinata}};
    std::vector<GoalViewData> goals;
    const auto add = [&](GoalType goal) {
        // The giant one gets no entry of its own. It still counts through the linked table, where
        // it can bring up the entry for Pinata.
        if (goal == GoalType::GiantPinata) return;
        int total = all.GetGoalValue(goal);
        for (const auto& [shown, counted] : linked) {
            // Applies just when the shown goal has no total of its own and its partner has one.
            // With Backgrounds at 0, Bush at 3 and 12 Backgrounds left, the total becomes 12, and
            // so does the remaining count. A goal that the level does set keeps its own total.
            if (total < 1 && goal == shown && all.GetGoalValue(counted) > 0) total = left.GetGoalValue(goal);
        }
        // Drops goals that are not asked for. A linked goal with nothing left also ends at a total
        // of 0 and gets no entry, even though its partner is set.
        if (total > 0) goals.push_back({goal, SpriteOf(goal), total, left.GetGoalValue(goal)});
    };
    // Both lists are walked from the back, so the last tile kind comes first, and the tile kinds
    // stand before the grid-based goals. Changing the order of those lists changes the order on
    // screen.
    for (const GoalType goal : std::views::reverse(GoalTypeExtensions::TileKindTypes())) add(goal);
    for (const GoalType goal : std::views::reverse(GoalTypeExtensions::GridBasedTypes())) add(goal);
    return goals;
}

}  // namespace Zelk
