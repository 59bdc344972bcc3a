/*
 * Answers questions about goals from their bits: which group one belongs to, which colour it
 * stands for, how it ranks and how it prints. The lists at the end derive from
 * GetAllSingularGoals; each is built on first use and then shared, so the returned references stay
 * valid while the program runs.
 */
#include "match3/rules/GoalType.h"

#include "base/Error.h"

#include <array>
#include <bit>

namespace Zelk {

using enum GoalType;

bool IsSpawnable(GoalType goal) {
    return HasAny(goal,
                  DropItems | Litters | Pinata | GoalType::TileKindTypes | Watermelon | Vase | MoneyBag | Penguin);
}

bool IsGoalTileHaveSkins(GoalType goal) {
    switch (goal) {
    case Chicken:
    case Bee:
    case Mole:
    case Squid:
    case BowlingPin:
    case SodaBottle:
    case DynamiteStick:
    case ShelfMug:
    case JellyFish:
        return true;
    default:
        return false;
    }
}

bool CanReplenish(GoalType goal) { return goal == Backgrounds || goal == Sand || goal == Petal; }

// Both start at bit 10 and run on in the same order.
static constexpr int FirstColorBit = 10;

TileKinds ToTileKind(GoalType goal) {
    // A mask of several colours passes the first test, hence the second. Red is bit 13, so it
    // gives 13 - 10 + 1 = 4.
    if (!IsTileKind(goal) || !std::has_single_bit(static_cast<uint64_t>(goal)))
        throw base::BadCall("goalType goal type has no conversion to tile kind");
    return static_cast<TileKinds>(std::countr_zero(static_cast<uint64_t>(goal)) - FirstColorBit + 1);
}

GoalType ToGoalType(TileKinds kind) {
    // The reverse of ToTileKind, but a kind outside the colours gives None instead of throwing.
    // Kind 4 gives bit 4 - 1 + 10 = 13, Red.
    if (kind < TileKinds::Green || kind > TileKinds::White) return None;
    return static_cast<GoalType>(int64_t{1} << (static_cast<int>(kind) - 1 + FirstColorBit));
}

float GetPriority(GoalType goal) {
    // By bit, from Score to SlotMachine.
    static constexpr std::array<int8_t, 55> priorities{
        1,  6,  7,  4,  3, 5, 9,  8,  10, 6,  2,  2,  2, 2, 2, 2,  2,  4,  12, 13, 14, 15, 16, 17, 18, 19, 20, 0,
        21, 22, 23, 24, 0, 0, 25, 26, 27, 28, 29, 30, 6, 5, 6, 31, 32, 33, 34, 35, 36, 6,  37, 38, 39, 40, 41};
    const auto bits = static_cast<uint64_t>(goal);
    const size_t bit = std::countr_zero(bits);
    // None and groups fail the single bit test and get 0, as does a goal whose bit lies past the
    // end of the table.
    return std::has_single_bit(bits) && bit < priorities.size() ? priorities[bit] : 0;
}

std::string ToShortString(GoalType goal) {
    const std::string_view name = base::NameOf(goal);
    if (IsTileKind(goal)) return std::string(name.substr(0, 2));
    std::string capitals;
    // DropItems becomes DI. Bee and Bush both become B, so the text cannot be turned back into a
    // goal.
    for (const char letter : name)
        if (letter >= 'A' && letter <= 'Z') capitals += letter;
    return capitals;
}

namespace GoalTypeExtensions {

static std::vector<GoalType> SingularGoalsIn(GoalType mask) {
    std::vector<GoalType> goals;
    for (const GoalType goal : GetAllSingularGoals())
        if (HasAny(goal, mask)) goals.push_back(goal);
    return goals;
}

const std::vector<GoalType>& GetAllSingularGoals() {
    static const std::vector<GoalType> goals = [] {
        std::vector<GoalType> singular;
        // At most one bit keeps None and the single goals and drops the groups.
        for (const GoalType goal : base::ValuesOf<GoalType>())
            if (std::popcount(static_cast<uint64_t>(goal)) <= 1) singular.push_back(goal);
        return singular;
    }();
    return goals;
}

const std::vector<GoalType>& GridBasedTypes() {
    // The prefix is needed: a bare GridBasedTypes here would mean this function, not the group.
    static const std::vector<GoalType> goals = SingularGoalsIn(GoalType::GridBasedTypes);
    return goals;
}

const std::vector<GoalType>& TileKindTypes() {
    static const std::vector<GoalType> goals = SingularGoalsIn(GoalType::TileKindTypes);
    return goals;
}

}  // namespace GoalTypeExtensions

}  // namespace Zelk
