/*
 * Plays the lessons that take place on a match-3 board. The conditions at the top decide when a
 * lesson is due, and Find fetches it from the data or makes one out of a tile's help text.
 * PlayMatch3Tutorial then takes its sub-steps in order: it waits for the board to rest, and Teach
 * completes the data for the board as it stands, skips what cannot be done, shows the rest and
 * waits for the condition. A Classroom carries the level's parts and the number of the attempt
 * through all of this, and once that attempt is over the remaining sub-steps fall away.
 */
#include "tutorial/lessons/Match3Tutorial.h"

#include "base/Clock.h"
#include "config/tables/System.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "core/log/BDebug.h"
#include "engine/scene/Scene.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "level/HintSystem.h"
#include "level/LevelController.h"
#include "level/boosters/SuperBoostSystem.h"
#include "match3/rules/TileRules.h"
#include "match3/view/looks/TilePreview.h"

namespace Zelk {

using engine::Rect;

DESCRIBE(SwapRect, FIELD(BottomLeft), FIELD(TopRight));
DESCRIBE(SubStepSetup, FIELD(CompleteCondition), FIELD(SpeechBubbleTextId), FIELD(TileKind), FIELD(Highlight),
         FIELD(Arrow), FIELD(IsDimmed), FIELD(HighlightingRects), FIELD(AllowedToMoveTiles), FIELD(ShowHand),
         FIELD(TileCoords), FIELD(HandMovement), FIELD(ShowHint), FIELD(DisableMenu), FIELD(SuperBoostValue),
         FIELD(DelayBefore), FIELD(DelayTimeAfterCompletion));
DESCRIBE(Match3Tutorial, FIELD(RequiredBoosters), FIELD(SubSteps));

namespace {

struct TutorialLessons {
    DESCRIBED;
    base::OrderedMap<std::string, Match3Tutorial> Lessons;
};
DESCRIBE(TutorialLessons, FIELD(Lessons));

// --- When a lesson is due ---

bool IsLevelPlayed(const TutorialSetup& setup) { return setup.IsInLevel(ScreenType::Levels); }
// Used as an exit condition, this drops a lesson once its level is won, even if it never played.
bool IsLevelWon(const TutorialSetup& setup) { return setup.IsWon(); }
TUTORIAL_SETUP("Match3TutorialSetup", IsLevelPlayed, IsLevelWon);

// Narrower than the condition above, which accepts any of the level screens.
bool IsRoadLevelPlayed(const TutorialSetup& setup) { return setup.IsInLevel(ScreenType::LevelScreen); }
TUTORIAL_SETUP("SettingsIntroSetup", IsRoadLevelPlayed, IsLevelWon);

// Something beside the board for the first time, in a level that teaches nothing else.
bool IsElementNew(const TutorialSetup& setup) {
    const auto level = setup.Context.Resolve<IPlayerManager>()->CurrentLevel();
    const auto screens = setup.Context.Resolve<IScreensManager>();
    if (!level || screens->IsTransitionInProgress()) return false;
    // The tutorial's name doubles as the type of the element it explains, so "Vizo" waits for an
    // active element of type "Vizo".
    const auto elements = TutorialElementsHighlighter::GetElementsOfType(setup.Name);
    const auto rows = setup.Context.Resolve<IConfig>()->Get<TutorialConfig>();
    // A level with its own row in TutorialConfig is left to that row, whether or not its lesson
    // has already played.
    return std::ranges::any_of(elements, &TutorialElementsHighlighter::IsActive) &&
           std::ranges::none_of(rows, [&](const auto& row) { return row.second->LevelUid == level->LevelUid(); });
}
// With this exit condition only the completed mark in the player's record retires the tutorial.
bool IsNeverPast(const TutorialSetup&) { return false; }
TUTORIAL_SETUP("Match3ElementSetup", IsElementNew, IsNeverPast);
JUST_IN_TIME_TUTORIAL("HelpingHands", "Match3ElementSetup", 10);
JUST_IN_TIME_TUTORIAL("Vizo", "Match3ElementSetup", 20);

// --- The level in which it plays. The step ends before any of this goes ---

class Classroom {
public:
    // Throws if the shown screen is no level or its context is not there yet, which ends the step
    // before anything is shown.
    explicit Classroom(const IContext& context) {
        auto* screen = dynamic_cast<LevelController*>(context.Resolve<IScreensManager>()->ShownController());
        if (!screen || !screen->LevelContext()) throw base::NotFound("there is no level to teach in");
        const IContext& level = *screen->LevelContext();
        game = level.Resolve<GameController>();
        board = level.Resolve<GridController>();
        boosts = level.Resolve<BoostButtonsController>();
        superBoost = level.Resolve<SuperBoostSystem>();
        hints = board->GetComponent<HintSystem>();
        view = engine::Scene::Current().FindComponent<LevelScreenView>();
        // The number is a snapshot. After a restart the game counts another attempt, and this room
        // and its copies are no longer on.
        attempt = game->AttemptNumber();
    }

    // The player has neither left nor begun again, nor won by the last move.
    bool IsOn() const { return game && game->AttemptNumber() == attempt && !game->GameEnded(); }
    bool IsMenuOpen() const { return view && view->ExitMenu().IsExitPanelVisible(); }
    // Reads the game without testing it, so ask IsOn first, as BoardAtRest does.
    bool IsAtRest() const { return !game->IsInputLocked() && !game->Player().IsPlaying() && !IsMenuOpen(); }

    // Cell centres lie on whole numbers, so half a cell is added on each side. Cells (2,3) to
    // (4,3) span from (1.5,2.5) to (4.5,3.5), three cells wide and one high.
    Rect PlaceOf(const SwapRect& cells) const {
        const auto corner = [&](Coords cell, float side) {
            return board->ToWorldPosition({float(cell.X) + side, float(cell.Y) + side});
        };
        return Rect::FromCorners(corner(cells.BottomLeft, -0.5f), corner(cells.TopRight, 0.5f));
    }

    Rect PlaceOfBoard() const {
        // The first cell is (0,0), so twice the centre is the last one: a centre of (4,4) gives
        // (8,8), and a board eight cells wide has its centre at 3.5 and ends at 7.
        const engine::Vec2 last = board->GetCenter() * 2.0f;
        return PlaceOf({{0, 0}, {int(last.x), int(last.y)}});
    }

    // Release empties the list instead of restoring an earlier one, so two of these holds must not
    // overlap.
    base::Hold LeaveOnly(std::vector<Coords> cells) const {
        game->AllowedToMoveTiles = std::move(cells);
        return base::Hold([game = game] {
            if (game) game->AllowedToMoveTiles.clear();
        });
    }
    // Taking the hold needs a living level. Giving it back does not, because the level may be gone
    // by the time the step ends. The same goes for the menu below.
    base::Hold NoHints() const {
        hints->SetHintsActiveAndEnabled(false);
        return base::Hold([hints = hints] {
            if (hints) hints->SetHintsActiveAndEnabled(true);
        });
    }
    base::Hold NoMenu() const {
        view->SetMenuButtonInteractable(false);
        return base::Hold([view = view] {
            if (view) view->SetMenuButtonInteractable(true);
        });
    }

    base::Ref<GameController> game;
    base::Ref<GridController> board;
    base::Ref<BoostButtonsController> boosts;
    base::Ref<SuperBoostSystem> superBoost;
    base::Ref<HintSystem> hints;
    base::Ref<LevelScreenView> view;
    int attempt = 0;
};

// Rounded rectangles that together leave no dark corner between these cells.
std::vector<SwapRect> Cover(const CellSet& cells) {
    std::vector<SwapRect> found;
    // Both corners are included, and a single missing cell is enough to say no.
    const auto isFull = [&](Coords low, Coords high) {
        for (int x = low.X; x <= high.X; x++)
            for (int y = low.Y; y <= high.Y; y++)
                if (!cells.Contains({x, y})) return false;
        return true;
    };
    // A full 2x2 block gives two rows, two columns and one square, five rectangles in all. The
    // square covers the spot in the middle where the rounded ends of the lines would leave a dark
    // corner. A lone cell comes out twice, once for each direction, which does no harm.
    for (const Coords cell : cells) {
        // The lines that begin here, and the square.
        for (const Coords way : {Coords(1, 0), Coords(0, 1)}) {
            // A cell with a predecessor in this direction belongs to a line already found from its
            // first cell, so each line is added once.
            if (cells.Contains(cell - way)) continue;
            Coords end = cell;
            while (cells.Contains(end + way)) end = end + way;
            found.push_back({cell, end});
        }
        // Larger blocks are covered by overlapping squares, one from each cell that has its right,
        // upper and diagonal neighbours in the set.
        if (isFull(cell, cell + Coords(1, 1))) found.push_back({cell, cell + Coords(1, 1)});
    }
    return found;
}

// The one around which the others lie.
Coords MiddleOf(const CellSet& cells) {
    Coords sum;
    for (const Coords cell : cells) sum = sum + cell;
    // Keeps the factor at 1 or more. With no cells the loop below does not run, and the answer
    // stays OutOfGrid.
    const int count = std::max(1, cells.Count());
    Coords middle = Coords::OutOfGrid;
    for (const Coords cell : cells) {
        // Compares each cell times the count with the sum, which avoids dividing and rounding. For
        // (0,0), (1,0) and (5,0) the sum is (6,0) and the count 3, so the squared distances are
        // 36, 9 and 81, and (1,0) wins. On a tie the earlier cell stays.
        const auto away = [&](Coords at) { return (Coords(at.X * count, at.Y * count) - sum).SqrMagnitude(); };
        if (middle == Coords::OutOfGrid || away(cell) < away(middle)) middle = cell;
    }
    return middle;
}

// The way from the first cell to the second, with Y growing upwards. A tap has no way, so `from ==
// to` is how the code below tells a tap from a swap.
Coords WayOf(HandMovement movement) {
    switch (movement) {
    case HandMovement::LeftToRight:
        return {1, 0};
    case HandMovement::RightToLeft:
        return {-1, 0};
    case HandMovement::TopToDown:
        return {0, -1};
    case HandMovement::DownToTop:
        return {0, 1};
    case HandMovement::Tap:
        return {};
    }
    return {};
}

TutorialOverlay::Place PlaceOf(Match3Element element) {
    // The element is looked up once, but its rectangle is read at each call. If it was not found
    // or has gone since, the place is empty.
    const auto* found = TutorialElementsHighlighter::GetElementOfType(base::ToText(element));
    const base::Ref<engine::SceneObject> object = found ? &found->Owner() : nullptr;
    return [object] { return object ? engine::Canvas::ScreenRect(*object->Rect()) : Rect(); };
}

// --- One thing at a time ---

// Both tiles lean towards each other every three seconds.
base::Async<> Demonstrate(base::Object&, Classroom room, Coords from, Coords to) {
    PossibleMove move;
    move.FirstCell = from;
    move.SecondCell = to;
    // Runs until the attempt is over or Teach stops it.
    while (room.IsOn()) {
        room.hints->ShowPossibleMove(move, true, 1.1f, 2);
        co_await base::Seconds(3);
    }
}

// Builds the test that Teach asks each frame. For a move the count of remaining moves is noted
// right here, so call this just before the player gets his turn: with 20 noted, any other number
// counts as done.
std::function<bool()> IsDone(const Classroom& room, const SubStepSetup& setup) {
    switch (setup.CompleteCondition) {
    case CompleteCondition::Move:
        return [game = room.game, moves = room.game->RemainingMoves()] { return game->RemainingMoves() != moves; };
    case CompleteCondition::SuperBoostActivated:
        return [boost = room.superBoost] { return !boost->AllowedToUse(); };
    case CompleteCondition::BoostEnabled:
        return [boosts = room.boosts] { return bool(boosts->CurrentBoost()); };
    case CompleteCondition::BoostDisabled:
        return [boosts = room.boosts] { return !boosts->CurrentBoost(); };
    case CompleteCondition::Tap:
        break;
    }
    // A tap is never done by this test, since Teach takes it from the overlay itself.
    return [] { return false; };
}

// Chance, or an earlier move, may have taken away what a lesson wants. Then it must not insist.
bool CanBeDone(const Classroom& room, const SubStepSetup& setup) {
    const Coords from = setup.TileCoords, to = from + WayOf(setup.HandMovement);
    if (setup.CompleteCondition == CompleteCondition::BoostEnabled) {
        // The booster follows from the button the arrow points at. Anything but Hammer or
        // Vertical, including no arrow, means the horizontal one.
        const char* booster = setup.Arrow == Match3Element::Hammer     ? "shovel"
                              : setup.Arrow == Match3Element::Vertical ? "vertical"
                                                                       : "horizontal";
        return room.boosts->IsAvailable(booster);
    }
    // Only a move that the hand demonstrates names definite cells to try out. Other conditions are
    // taken as possible.
    if (setup.CompleteCondition != CompleteCondition::Move || !setup.ShowHand) return true;
    Match3SimulationPlayer& player = room.game->Player();
    // Both cells must exist before the simulation may use them, as a move at the edge can point
    // off the board.
    if (!player.Level().grid.GetCell(from) || !player.Level().grid.GetCell(to)) return false;
    // From (3,4) LeftToRight tries a swap with (4,4), while Tap tries a double tap on (3,4)
    // itself. If the simulation records nothing, the move would have no effect and the lesson is
    // skipped.
    const PlayerInput input = from == to ? PlayerInputDoubleTap(from) : PlayerInputSwap(from, to);
    return player.SimulateSync(input)->record.IsNotEmpty();
}

// Both line breakers do the same kind of harm. A tile that is none of these power-ups gives None.
DamageSource HarmDoneBy(TileSpeciality powerUp) {
    switch (powerUp) {
    case TileSpeciality::RowBreaker:
    case TileSpeciality::ColumnBreaker:
        return DamageSource::LineBreakerArrow;
    case TileSpeciality::Bomb:
        return DamageSource::Bomb;
    case TileSpeciality::Propeller:
        return DamageSource::Propeller;
    default:
        return DamageSource::None;
    }
}

// What no match can harm is shown together with the power-ups that do.
CellSet WithItsRemedy(CellSet kind, const Grid& grid) {
    // Gathers what can harm any of the cells, by the rules of the tile in each one's main cell.
    DamageSource harm = DamageSource::None;
    for (const Coords at : kind) {
        harm |= RulesOf(grid.GetMainCellReference(*grid.GetCell(at), false).Tile.Speciality).AllowedDamageSource;
    }
    // If a match, on the tile or beside it, can harm at least one of them, the kind is shown
    // alone. If only a bomb can, the bombs on the board are lit as well.
    if (HasAny(harm, DamageSource::Match | DamageSource::AdjacentGeneral)) return kind;
    for (const Cell& cell : grid.Cells()) {
        if (HasAny(harm, HarmDoneBy(cell.Tile.Speciality))) kind.Add(cell.Coords());
    }
    return kind;
}

// What stands in the data only by its kind, or not at all, on this board.
SubStepSetup FillIn(SubStepSetup setup, const Grid& grid) {
    // Everything to be lit is first gathered cell by cell, from the kind, its remedy and the given
    // rectangles. It is then cut into new rectangles, which replace the given ones.
    CellSet lit = WithItsRemedy(CellsOfKind(grid, setup.TileKind), grid);
    for (const Cell& cell : grid.Cells()) {
        const Coords at = cell.Coords();
        for (const auto& [low, high] : setup.HighlightingRects)
            if (at.X >= low.X && at.Y >= low.Y && at.X <= high.X && at.Y <= high.Y) lit.Add(at);
    }
    setup.HighlightingRects = Cover(lit);
    const bool needsBoard = setup.Highlight.empty() && setup.CompleteCondition != CompleteCondition::Tap;
    // With nothing to light, dimming would darken the very board on which the player has to act.
    if (needsBoard && lit.IsEmpty()) setup.IsDimmed = false;
    const engine::Asset<TileMechanicHelpListSettings> help("TileMechanicHelp");
    const auto* info = help->Entries.Find(setup.TileKind);
    // A text given in the data wins over the general help for the tile.
    if (setup.SpeechBubbleTextId.empty() && info) setup.SpeechBubbleTextId = info->DescriptionLocKey;

    const Coords from = setup.TileCoords, to = from + WayOf(setup.HandMovement);
    const bool isPlaceGiven = from != Coords::OutOfGrid;
    // Only the setup gets the new place. `from` and `to` keep the old one, and below they serve to
    // tell a tap from a swap and, where a place was given, to name its cells.
    if (!isPlaceGiven) setup.TileCoords = MiddleOf(lit);
    // The board takes a tap only where a single cell is allowed.
    if (setup.ShowHand && setup.CompleteCondition == CompleteCondition::Move && from == to && !lit.IsEmpty()) {
        // Narrowed to the one cell under the hand, even if more were lit, so that light and
        // permission agree.
        setup.HighlightingRects = {{setup.TileCoords, setup.TileCoords}};
        setup.AllowedToMoveTiles = {setup.TileCoords};
    }
    // Cells named in the data stay as they are, and a lesson that does not dim leaves the whole
    // board open.
    if (!setup.AllowedToMoveTiles.empty() || !setup.IsDimmed) return setup;
    // A hand at a given place opens just the cells of its move. Otherwise all that is lit may be
    // moved.
    if (setup.ShowHand && isPlaceGiven) {
        setup.AllowedToMoveTiles = from == to ? std::vector{from} : std::vector{from, to};
    } else {
        for (const Coords cell : lit) setup.AllowedToMoveTiles.push_back(cell);
    }
    return setup;
}

void Show(TutorialStep& step, const Classroom& room, const SubStepSetup& setup) {
    TutorialOverlay& overlay = step.Overlay();
    const Coords from = setup.TileCoords, to = from + WayOf(setup.HandMovement);
    const std::string& words = setup.SpeechBubbleTextId;
    overlay.Dim(setup.IsDimmed);
    // The holes are computed from the cells when asked for, so they follow the board if it moves.
    // Room and rectangles are captured by value because they are used after this function has
    // returned.
    overlay.SetHoles([room, lit = setup.HighlightingRects] {
        std::vector<Rect> holes;
        for (const SwapRect& cells : lit) holes.push_back(room.PlaceOf(cells));
        return holes;
    });
    const auto cell = [room](Coords at) { return [room, at] { return room.PlaceOf({at, at}); }; };
    // A tap has no second place, so the hand gets only one.
    if (setup.ShowHand) overlay.ShowHand(cell(from), from == to ? nullptr : TutorialOverlay::Place(cell(to)));
    if (setup.Arrow != Match3Element::None) overlay.ShowArrow(PlaceOf(setup.Arrow));
    if (words.empty()) return;
    if (setup.Arrow != Match3Element::None) return overlay.Say(words, {PlaceOf(setup.Arrow)});
    overlay.Say(words, {[room] { return room.PlaceOfBoard(); }, PlaceOf(Match3Element::Goals)});
}

// Plays one sub-step. It returns without showing anything if the attempt ended during the delay,
// if the condition already holds, or if the board no longer allows the move.
base::Async<> Teach(TutorialStep& step, Classroom room, SubStepSetup setup, int index) {
    co_await base::Seconds(setup.DelayBefore);
    if (!room.IsOn()) co_return;

    // Filled in only after the delay, so that it fits the board as it is shown now.
    setup = FillIn(std::move(setup), room.game->Player().ShownGrid());
    const Coords from = setup.TileCoords, to = from + WayOf(setup.HandMovement);
    // Must come before the test below: a super boost that is not yet charged would look as if it
    // had just been used, and the sub-step would be skipped.
    if (setup.SuperBoostValue > 0) room.superBoost->UpdateProgress(setup.SuperBoostValue);
    const auto isDone = IsDone(room, setup);
    if (isDone() || !CanBeDone(room, setup)) co_return;

    // The holds last until this coroutine ends, closing delay included, and are released as well
    // if it is stopped halfway.
    std::vector<base::Hold> holds;
    holds.push_back(room.NoHints());
    if (setup.DisableMenu) holds.push_back(room.NoMenu());
    holds.push_back(room.LeaveOnly(setup.AllowedToMoveTiles));
    for (const Match3Element element : setup.Highlight) {
        holds.push_back(TutorialElementsHighlighter::Highlight(base::ToText(element)));
    }
    Show(step, room, setup);
    base::Async<> demonstration;
    if (setup.ShowHint) demonstration = Demonstrate(step, room, from, to);
    // Reported with false when the sub-step is shown, and with true further down only if it was
    // finished and not abandoned.
    VantorFunnelEvent::Match3Tutorial(step.Setup.LevelUid, index, false);

    const bool isTap = setup.CompleteCondition == CompleteCondition::Tap;
    step.Overlay().AwaitTap(isTap);
    while (room.IsOn() && !isDone() && !(isTap && step.Overlay().TakeTap())) co_await base::NextFrame();
    // Stopped before the hints are reset, or it could show its move once more afterwards.
    demonstration.Stop();
    if (room.hints) room.hints->ResetAllHints();
    step.Overlay().Clear();
    if (!room.IsOn()) co_return;
    VantorFunnelEvent::Match3Tutorial(step.Setup.LevelUid, index, true);
    if (setup.DelayTimeAfterCompletion <= 0) co_return;
    // No touch counts while the effect of the move is still to be seen.
    step.Overlay().Lock(true);
    co_await base::Seconds(setup.DelayTimeAfterCompletion);
    step.Overlay().Lock(false);
}

}  // namespace
}  // namespace Zelk

// Reads the form "3,4". Both numbers are required: "3" alone fails, though X has been written by
// then.
bool base::ValueText<Zelk::Coords>::Read(std::string_view text, Zelk::Coords& cell) {
    return std::sscanf(std::string(text).c_str(), "%d,%d", &cell.X, &cell.Y) == 2;
}
// Writes the same form that Read takes.
std::string base::ValueText<Zelk::Coords>::Write(const Zelk::Coords& cell) {
    return fmt::format("{},{}", cell.X, cell.Y);
}

namespace Zelk {

CellSet CellsOfKind(const Grid& grid, const std::string& kind) {
    CellSet cells;
    const auto state = base::Parse<CellState>(kind);  // a wall, which may lie under something else
    for (const Cell& cell : grid.Cells()) {
        const bool isKind = (state && cell.Is(*state)) || TilePreview::NameOf(cell, grid) == kind;
        // An empty kind finds nothing, whatever the cells are called.
        if (!kind.empty() && isKind) cells.Add(cell.Coords());
    }
    return cells;
}

bool Match3Tutorial::ShowsMoves() const {
    return std::ranges::any_of(SubSteps, [](const SubStepSetup& setup) { return setup.ShowHand; });
}

std::optional<Match3Tutorial> Match3Tutorial::Find(const std::string& name) {
    const engine::Asset<TutorialLessons> lessons("TutorialLessons");
    // A lesson written for this name comes first, and it is returned as a copy.
    if (const auto* lesson = lessons->Lessons.Find(name)) return *lesson;
    const engine::Asset<TileMechanicHelpListSettings> help("TileMechanicHelp");
    if (!help->Entries.contains(name)) return std::nullopt;
    // For a tile that has only a help entry, a lesson of one sentence is made up, ended by a tap.
    // Its text is left empty here, and FillIn takes it from the same entry when the lesson plays.
    SubStepSetup sentence;
    sentence.CompleteCondition = Zelk::CompleteCondition::Tap;
    sentence.TileKind = name;
    return Match3Tutorial{.SubSteps = {sentence}};
}

// Also returns when the attempt ends, so the caller has to check that for himself. It looks up the
// level anew and throws if none is shown.
base::Async<> BoardAtRest(TutorialStep& step) {
    const Classroom room(step.Context);
    while (room.IsOn() && !room.IsAtRest()) co_await base::NextFrame();
}

base::Async<> PlayMatch3Tutorial(TutorialStep& step, Match3Tutorial lesson) {
    // Taken before the first wait, so that a restart during the wait already ends this lesson.
    const Classroom room(step.Context);
    co_await BoardAtRest(step);
    const base::Hold alone = step.HoldBack(TutorialHold::Map);
    // While the exit menu is open the overlay steps aside, so that the player can use it.
    step.Overlay().GiveWayWhile([room] { return room.IsMenuOpen(); });
    for (int i = 0; i < std::ssize(lesson.SubSteps) && room.IsOn(); i++) {
        // The first sub-step has had its wait above.
        if (i > 0) {
            step.Overlay().Lock(true);  // the next thing is shown on a board at rest
            co_await BoardAtRest(step);
            step.Overlay().Lock(false);
        }
        co_await Teach(step, room, lesson.SubSteps[i], i);
    }
}

}  // namespace Zelk
