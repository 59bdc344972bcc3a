#pragma once

#include "base/Object.h"
#include "match3/rules/Coords.h"
#include "match3/rules/Random.h"
#include "player/LevelFinishedEvent.h"
#include "ui/views/ScreenType.h"

#include <optional>
#include <string>
#include <vector>

// What a level tells the whole game. How things stand is told in the next frame, what the player has done at once.
// Within the level its parts know each other and use events.
namespace Zelk {

class IContext;

// --- Its course ---

// Its services can be asked for.
struct LevelContextInitialized {
    IContext* context;
};
struct LevelStarted {
    std::string levelUid;
    int stage;
};
// The board begins to open.
struct BoardRevealStarted {};
// The first of the level's own moves, or a booster before it.
struct FirstLevelMoveEvent {};
struct RemainingMovesChanged {
    int moves;
};
struct InputLockedEvent {
    bool isLocked;
};
// The player has spent or gained something that must be saved.
struct LevelPlayStateChanged {};
// Known, while the board still plays.
struct LevelResultPredicted {
    LevelOutcome outcome = LevelOutcome::Lose;
    bool AllowRecording = false;
    Zelk::ScreenType ScreenType = Zelk::ScreenType::None;
};
// The board has come to rest and takes no more moves. Bought ones may open it again.
struct LevelEndedEvent {
    Zelk::LevelOutcome LevelOutcome = Zelk::LevelOutcome::Lose;
    bool AllowShowOutOfMovesModal = false;
    int ShuffleCount = 0;
};
// The player has left before it was won or lost.
struct LevelEndedUnfinishedEvent {
    std::string levelUid;
    LevelOutcome outcome;
};
// It is lost for good.
struct LevelExitFromOutOfMovesEvent {
    bool IsDebug = false;
};

// --- More moves ---

struct MoreMovesAddedEvent {
    int moves = 0;
    std::vector<std::string> boosters = {};                   // that come with them
    std::vector<std::pair<std::string, int64_t>> price = {};  // empty if they were not bought now
    bool isPurchase = false;
};

// On the wheel, to which a banner under the offer of more moves has led.
struct MovesWonEvent {
    int moves = 0;
};
struct GachaSpinPurchasedEvent {
    bool isPaid = false;
    std::vector<std::pair<std::string, int64_t>> price = {};
};

// --- Boosters ---

// One that the game puts on the board.
struct AutoBoostInstance {
    std::string Name;
    std::optional<Coords> CellPos = {};
    std::optional<bool> IsHorizontal = {};  // of a line breaker
};
// There is no room for them yet: they come after the move that makes some.
struct PendingAutoBoosterAddedEvent {
    std::vector<AutoBoostInstance> boosters;
};
struct EquippedAutoBoostAppliedEvent {
    AutoBoostInstance booster;
    bool spend = false;  // it is the player's own, no gift
};
struct BoosterSpentEvent {
    std::string booster;  // ends in "_inf" if it cost nothing
    std::string levelUid;
    std::string place;  // "prelevel" or "level"
};
// From a shop or a prize, while a level is played.
struct BoosterBoughtEvent {
    std::string booster;
    bool isEnalbedAutoActivateBoosterMode = false;  // it is taken in hand at once
};
// One of the bar is taken in hand, and laid down again.
struct BoostButtonPressedEvent {};
struct BoostEnabledEvent {};
struct BoostDisabledEvent {};
struct BoostDescriptionPanelEvent {
    bool isShown = false;
};
struct BoosterInputCancelled {};  // by a touch beside the board

struct SuperBoostReadyEvent {};
struct SuperBoostInvokedEvent {
    NetRandomGenerationValues random;
    Coords target;
};

}  // namespace Zelk
