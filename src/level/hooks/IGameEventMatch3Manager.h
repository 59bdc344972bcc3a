#pragma once

#include "base/Async.h"
#include "config/tables/GameEventGameplayType.h"
#include "core/analytics/AnalyticsValue.h"
#include "core/context/IContext.h"
#include "engine/assets/Kinds.h"
#include "engine/scene/Template.h"
#include "level/modals/OutOfMovesContentData.h"
#include "ui/views/ScreenType.h"

#include <optional>

namespace Zelk {

class Level;
class TileResourceSelector;
struct LevelState;
struct SimulationInputParams;

// An attempt just before its board is made.
struct BoardSetup {
    const Level& level;
    LevelState& state;                // its grid and moves
    SimulationInputParams& params;    // which colours count for events
    TileResourceSelector& resources;  // the pictures of event tiles
};

// What a won level has brought an event, as the success window shows it.
struct EventWinScore {
    std::string sprite;
    int score = 0;
    bool isOnPlayNextButton = false;  // its picture stands beside "Next"
    std::string adPlacementUid = {};  // of a video that doubles it; empty if there is none
};

// Something that the player may do with a win, in place of going on: send the stealing mascot.
struct SuccessErrand {
    std::string buttonTextId;
    engine::Asset<engine::Template> figure;  // stands where the guide does
    base::Delegate<> accept, decline;        // at most one is called, when the window has closed
};

// What analytics is told about the events, at the start and the end of an attempt.
struct LevelEventsReport {
    AnalyticsParameters multipliers;  // by the uid of each event that takes part; 0 without a streak
    base::OrderedMap<GameEventGameplayType, int> scores;
    int raceScore = 0, butlerInitialStreak = 0;
};

// A feature's part in one showing of a level: an event, a streak, the stealing mascot, a story. It overrides what
// concerns it. The calls stand in the order in which they come, all on the main thread.
class IGameEventMatch3Manager {
public:
    virtual ~IGameEventMatch3Manager() = default;

    // --- Who it is ---
    // The lowest is told first and has the first say: races -300, the daily collection -100, the completion event 100.
    virtual int SortOrder() const { return 0; }
    virtual std::string ActiveGameEventUid() const { return {}; }  // empty while no event of its is active
    // None for all that is no scored event: races, the royale, teams, streaks.
    virtual GameEventGameplayType GetGameplayType() const { return GameEventGameplayType::None; }
    virtual bool IsAlternateMapScreen() const { return false; }  // its event has a map of its own

    // --- Once, when the screen is shown ---
    // The context has the level's services: GameController::Player() tells of each turn and what it has collected.
    virtual void Init(IContext& /*level*/) {}
    virtual engine::Asset<engine::Template> Background() const { return {}; }  // instead of the place's
    // The board's floor, two pictures as on a chessboard, instead of the level's.
    virtual std::vector<engine::Asset<engine::Sprite>> CellBgs() const { return {}; }

    // --- The start of each attempt ---
    // The pictures of the tiles, and so of the goals. Its start window asks for them too, so let nothing depend on
    // chance.
    virtual void Dress(const Level&, TileResourceSelector&) {}
    virtual void Setup(BoardSetup&) {}
    virtual std::string Title() const { return {}; }  // fades in above the board: a sight's name, an event's
    // The board stands, and stays locked until this is done.
    virtual base::Async<> BeforePlay(bool /*isRetry*/) { co_return; }
    virtual std::vector<std::string> GiftBoosters() { return {}; }  // placed before the player's own, for nothing

    // --- From the first move or booster on ---
    virtual void ProcessOnFirstMove() {}
    // Parks what a loss would cost, so that closing the game costs it too. It is saved at once.
    virtual void MakeScoresPenalizable() {}
    virtual void AddLosses(std::vector<LevelLoss>&) const {}  // all that ProcessOnLevelLose would take

    // --- The result: booked once, and saved together with the level's ---
    virtual void HandleDebugWin() {}           // a developer is about to force a win
    virtual void RestorePenalizableScore() {}  // whatever the result is
    virtual void FinalizeScore() {}
    // Read between FinalizeScore and ProcessOnLevelWin: so much flies to the event's counter afterwards.
    virtual int CollectedScores() const { return 0; }
    virtual void ProcessOnLevelWin() {}
    virtual void ProcessOnLevelLose() {}  // also left, after the first move
    // Neither won nor lost: left before the first move, or the board could not be shuffled.
    virtual void ProcessOnExit(bool /*wasStarted*/) {}
    virtual void OnLevelEnded(LevelOutcome) {}  // the board has shown the end too

    // --- After a win ---
    virtual std::optional<EventWinScore> WinScore() const { return {}; }
    virtual void SubmitScore(int /*score*/, bool /*append*/) {}  // once more, for a video
    virtual std::optional<SuccessErrand> ErrandAfterWin() { return {}; }
    virtual ScreenType ScreenAfterWin() const { return ScreenType::None; }  // its event's map, if that can be entered

    // --- After a loss ---
    virtual base::Async<> BeforeRetry() { co_return; }  // may show a window of its own first

    virtual void Report(LevelEventsReport&) const {}
};

}  // namespace Zelk
