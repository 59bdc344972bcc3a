#pragma once

#include "base/Enum.h"
#include "player/LevelOutcome.h"

#include <string>
#include <vector>

namespace Zelk {

// The offer; the two warnings on the way out; no offer, for a board without moves; a look at the board.
ENUM(OutOfMovesViewContentMode, Gains, SecondModal, ThirdModal, ShuffleLost, ShowMatch3Board);
// What a player may lose by giving up. The first warning tells of those up to the stealing mascot, the second of
// others.
ENUM(OutOfMovesContentTypes, RuveduPerks, RoyaleEvent, CollectionEvent, SideMapEvent, Stealing, CompetitionEvent,
     RaceEvent, CompletionEvent, WeeklyTournament);

// One thing that giving up takes, beside the level itself.
struct LevelLoss {
    OutOfMovesContentTypes Type;
    std::string Sprite;
    std::string Amount = {};
    std::string EventUid = {};  // as analytics calls it; empty: by its type
    std::string WarningTextId = "OOM_LOSE_ALL_OF_THIS";
    bool IsStreak = false;

    // Wins in a row that multiply an event's points.
    static LevelLoss Streak(OutOfMovesContentTypes type, std::string sprite, int multiplier, std::string eventUid);
};

// How a level stands that has no move left.
struct OutOfMovesContentData {
    LevelOutcome CurrentOutcome = LevelOutcome::OutOfMoves;
    int PurchasePlus5Counter = 0;   // in this attempt
    std::vector<LevelLoss> Losses;  // as GameEventMatch3ManagersCollection tells them

    std::vector<LevelLoss> LossesOf(OutOfMovesViewContentMode mode) const;  // none but for a warning
    std::string WarningTextId(OutOfMovesViewContentMode mode) const;
    // "oom_screen_2 [RuveduPerks,lanterntrail]"
    std::string AnalyticsNameOf(OutOfMovesViewContentMode mode) const;
};

}  // namespace Zelk
