#pragma once

#include "base/Describe.h"
#include "match3/rules/Grid.h"
#include "tutorial/TutorialStep.h"

// Cells are written as levels do, "3,4": column and row, counted from 0 at the lower left.
template <>
struct base::ValueText<Zelk::Coords> {
    static bool Read(std::string_view text, Zelk::Coords& cell);
    static std::string Write(const Zelk::Coords& cell);
};

namespace Zelk {

ENUM(HandMovement, LeftToRight, RightToLeft, TopToDown, DownToTop, Tap);
ENUM(CompleteCondition, Move, Tap, SuperBoostActivated, BoostEnabled, BoostDisabled);
// What a level has beside its board, as its views call it for the TutorialElementsHighlighter.
ENUM(Match3Element, None, Goals, Ruvedu, Moves, HelpingHands, Hammer, SuperBoost, Vizo, BoostDescription, Vertical,
     Horizontal);

// Cells of the board, both corners included.
struct SwapRect {
    DESCRIBED;
    Coords BottomLeft, TopRight;
};

// One thing that a lesson shows and waits for.
struct SubStepSetup {
    DESCRIBED;
    Zelk::CompleteCondition CompleteCondition = Zelk::CompleteCondition::Move;
    std::string SpeechBubbleTextId;
    // Stands out, with all its cells, and is explained in the words of the help, unless there are others.
    std::string TileKind;
    std::vector<Match3Element> Highlight;
    Match3Element Arrow = Match3Element::None;  // it points there
    bool IsDimmed = true;                       // but for these, which may reach beyond the board
    std::vector<SwapRect> HighlightingRects;
    // No others may be used. If there are none: on a dimmed board those of the hand, or else those that stand out.
    std::vector<Coords> AllowedToMoveTiles;
    bool ShowHand = false;
    Coords TileCoords = Coords::OutOfGrid;  // where the hand begins; on a tile of that kind, unless it is given
    Zelk::HandMovement HandMovement = Zelk::HandMovement::LeftToRight;
    bool ShowHint = false;  // both tiles of the hand's swap lean towards each other, again and again
    bool DisableMenu = true;
    float SuperBoostValue = 0;  // above 0: the meter fills up to there; 1 is full
    float DelayBefore = 0, DelayTimeAfterCompletion = 0;
};

// A lesson within a level: content/settings/TutorialLessons.json has them by the `Prefab` of their rows.
struct Match3Tutorial {
    DESCRIBED;
    std::vector<std::string> RequiredBoosters;  // cost nothing until the level is won
    std::vector<SubStepSetup> SubSteps;

    // It shows a certain move, so the board must be as it was drawn.
    bool ShowsMoves() const;

    // A kind of tile that the help knows is a lesson of its own: one sentence about it.
    static std::optional<Match3Tutorial> Find(const std::string& name);
};

// Where a kind of tile lies, or a layer of a cell, by its name in the help.
CellSet CellsOfKind(const Grid& grid, const std::string& kind);

// The level has begun, its stories are told, and the board takes a move. No touch gets through meanwhile, but for the
// first time.
base::Async<> BoardAtRest(TutorialStep& step);
base::Async<> PlayMatch3Tutorial(TutorialStep& step, Match3Tutorial lesson);

}  // namespace Zelk
