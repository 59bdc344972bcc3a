#include "level/hud/GoalViewHelper.h"

#include "base/OrderedMap.h"

#include <algorithm>
#include <cctype>
#include <ranges>

namespace Zelk {

// Most goals look like what is collected for them.
std::string GoalViewHelper::SpriteOf(GoalType goal) {
    static const base::OrderedMap<GoalType, const char*> sprites{{GoalType::Backgrounds, "goal_grass"},
                                                                 {GoalType::GameEventScore, "event_label"},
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
                                                                 {GoalType::ColorCrate, "goal_colorcrate"},
                                                                 {GoalType::Watermelon, "watermelon_3"},
                                                                 {GoalType::Vase, "vase_2"},
                                                                 {GoalType::MoneyBag, "money_bag"},
                                                                 {GoalType::Penguin, "penguin"},
                                                                 {GoalType::Bird, "goal_bird"},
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
    if (const auto* sprite = sprites.Find(goal)) return *sprite;
    std::string name(base::NameOf(goal));
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return (IsTileKind(goal) ? "tile_" : "goal_") + name;
}

GoalType GoalViewHelper::LinkedGoal(GoalType goal) {
    if (goal == GoalType::Backgrounds) return GoalType::Bush;
    if (goal == GoalType::Petal) return GoalType::FlowerPot;
    return goal == GoalType::Pinata ? GoalType::GiantPinata : GoalType::None;
}

std::vector<GoalViewData> GoalViewHelper::GetGoalsViewData(const GoalState& all, const GoalState& left,
                                                           StickerSkin skin) {
    std::vector<GoalViewData> goals;
    const auto add = [&](GoalType goal) {
        const int total = all.GetGoalValue(goal), missing = left.GetGoalValue(goal);
        if (goal == GoalType::GiantPinata || (total < 1 && all.GetGoalValue(LinkedGoal(goal)) < 1)) return;
        const bool isSlate = goal == GoalType::Stickers && skin == StickerSkin::Slate;
        goals.push_back({goal, isSlate ? "slate_1" : SpriteOf(goal), total > 0 ? total : missing, missing});
    };
    for (const GoalType goal : std::views::reverse(GoalTypeExtensions::TileKindTypes())) add(goal);
    for (const GoalType goal : std::views::reverse(GoalTypeExtensions::GridBasedTypes())) add(goal);
    return goals;
}

std::vector<GoalViewData> GoalViewHelper::GetGoalsWithScore(const GoalState& all, const GoalState& left,
                                                            StickerSkin skin) {
    auto goals = GetGoalsViewData(all, left, skin);
    if (const int target = all.GetGoalValue(GoalType::Score); target > 0) {
        goals.push_back({GoalType::Score, "icon_trophy", target, left.GetGoalValue(GoalType::Score)});
    }
    return goals;
}

}  // namespace Zelk
