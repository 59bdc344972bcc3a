#pragma once

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "player/LevelOutcome.h"

#include <string>
#include <vector>

namespace Zelk {

// The offer; the two warnings on the way out; no offer, for a board without moves; a look at the board.
ENUM(OutOfMovesViewContentMode, Gains, SecondModal, ThirdModal, ShuffleLost, ShowMatch3Board);
// What a player may lose by giving up.
ENUM(OutOfMovesContentTypes, RuveduPerks, RoyaleEvent, CollectionEvent, CompetitionEvent, RaceEvent, DiscoRush,
     CompletionEvent, TeamCoopEvent, SideMapEvent);

// How a level stands that has no move left.
struct OutOfMovesContentData {
    LevelOutcome CurrentOutcome = LevelOutcome::OutOfMoves;
    int PurchasePlus5Counter = 0;  // in this attempt

    // What is at stake beside the level.
    bool IsRaceEventStreakBroken = false, IsButlerStreakBroken = false;
    int GameEventScoreLost = 0, CompletionGameEventScoreLost = 0, DiscoRushLostScore = 0;
    int CompetitionStreakLost = 0;  // a multiplier: 1 is no streak
    int CompetitionScoreLost = 0;   // a run that has not been submitted; it counts for more than the streak
    int RoyaleEventStreakScore = -1, TeamEventLostScore = -1;  // -1: there is no such event
    int SideMapScoreLost = 0;                                  // only if it is more than the way to the next milestone
    int ScoreMultiplierLost = 1;                               // of any running streak

    base::OrderedMap<OutOfMovesContentTypes, std::string> EventSprites;  // in place of the usual pictures
    base::OrderedMap<OutOfMovesContentTypes, std::string> EventUids;  // as analytics calls them; others by their type

    struct Loss {
        OutOfMovesContentTypes Type;
        std::string Amount;
        std::string Sprite = {};
    };
    // What that warning tells of, two things at most; none for any other mode.
    std::vector<Loss> LossesOf(OutOfMovesViewContentMode mode) const;
    // What the level's menu warns of.
    std::vector<Loss> LossesOnLeaving() const;
    std::string WarningTextId(OutOfMovesViewContentMode mode) const;
    // "oom_screen_2 [RuveduPerks,lanterntrail]"
    std::string AnalyticsNameOf(OutOfMovesViewContentMode mode) const;
};

}  // namespace Zelk
