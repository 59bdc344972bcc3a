#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "engine/scene/SceneObject.h"
#include "player/Location.h"

// Puts something of a feature into a level's screen or into one of its windows. Of a slot's additions the lowest order
// is asked first:
//
//     static bool ShowRacePanel(const LevelSlotVisit& visit) {
//         if (!IsRacing(visit.services)) return false;
//         engine::Asset<engine::Template>("race/StartPanel")->Instantiate(&visit.holder);
//         return true;
//     }
//     LEVEL_ADDITION(StartPanel, 20, ShowRacePanel);
#define LEVEL_ADDITION(Slot, order, Function) \
    REGISTER(::Zelk::LevelAddition, #Slot " " #Function, {::Zelk::LevelSlot::Slot, Function}, order)

namespace Zelk {

class Level;

// The slots named Badges and Hud take all additions; each other one takes the first that accepts.
// clang-format off
ENUM(LevelSlot,
     StartPanel,         // 900 × 280 below the start window: the butler 10 (in a retry), a race 20, a competition 30
     StartRewards,       // 760 × 130 in place of its rewards: the butler's streak
     StartBadges,        // a column at its left edge, 150 × 150 each: the event's icon, the mascot's multiplier
     Hud,                // the whole safe area of the level, anew for each attempt
     SuccessFriends,     // 770 × 470 in place of star and score, once "level_leaderboard" is open
     SuccessEventRanks,  // the same place, in a level of the new pop-up city
     SuccessBadges,      // a column at the left edge: a competition's multiplier
     OutOfMovesBanner);  // 960 × 260 below the offer: the wheel, a promotion
// clang-format on

struct LevelSlotVisit {
    // The window gives way while this runs, and comes back afterwards, unless a MovesWonEvent was sent meanwhile.
    using Detour = std::function<void(std::function<base::Async<>()> way)>;

    IContext& services;  // the level's own for Hud, otherwise the game's
    const Level& level;
    engine::SceneObject& holder;  // emptied before the next visit
    bool isRetry = false;
    Detour detour = {};           // in the offer of more moves
    base::Delegate<> close = {};  // as the start window's button does
    int score = 0;                // of a win
};

struct LevelAddition {
    LevelSlot slot;
    bool (*fill)(const LevelSlotVisit& visit);  // false if it has nothing to show now
};

// Shows the holder if anything was put into it, and says so.
bool FillLevelSlot(LevelSlot slot, const LevelSlotVisit& visit);

// What a video before a level brings. Without this service the start window offers none.
class IStartLevelAdReward {
public:
    virtual ~IStartLevelAdReward() = default;
    // Grants a booster and shows it. True if the player has tapped Play there.
    virtual base::Async<bool> ShowAdReward(Stage stage) = 0;
};

}  // namespace Zelk
