/*
 * Ties the two kinds of milestone events to the match-3 level, with one manager for each,
 * registered by GAME_EVENT_HOOK. SetupBoard stores the planned score and prepares the board,
 * ScoreOf then turns destroyed tiles into points, and HandleDebugWin adds what is still short of
 * the plan. The Collection manager counts what the current milestone asks for, the Completion
 * manager counts labels or a reskinned colour.
 */
#include "events/collect/CollectionGameEvent.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/level/GameEventMatch3Manager.h"
#include "level/Level.h"
#include "match3/rules/turn/SimulationInputParams.h"
#include "match3/rules/turn/Turn.h"
#include "match3/view/looks/TileResourceSelector.h"

namespace Zelk {

// Counts the tiles of the milestone's colour, or its kind of power-up.
class DailyCollectGameEventMatch3Manager : public GameEventMatch3Manager {
public:
    int SortOrder() const override { return -100; }
    // With 12 planned and 5 collected it adds 7.
    void HandleDebugWin() override { AddGameEventScore(_plannedScore - CollectedCount()); }

private:
    bool CanGatherOn(const Level& level) const override {
        // A power-up can be gathered on any level, but a colour only where the level uses its
        // tiles.
        const MilestoneTarget target = Event().GetCurrentMilestoneTarget();
        return !IsGoalColorTile(target) || level.DoesUseTileKind(ToTileKind(target));
    }

    std::optional<TileKindSpritePair> ChooseSkin(const Level&, const TileResourceSelector&) const override {
        const MilestoneTarget target = Event().GetCurrentMilestoneTarget();
        // A power-up has no tile kind to reskin: ToTileKind would give None.
        if (!IsGoalColorTile(target)) return std::nullopt;
        return TileKindSpritePair{ToTileKind(target), Event().GetScoreIconSpriteNameForCurrentMilestone()};
    }

    void SetupBoard(BoardSetup& board, int plannedScore) override {
        _plannedScore = plannedScore;
        // ScoreOf goes by this copy, so the kind it counts stays as it was at set-up even if the
        // event's current milestone moves on.
        _target = Event().GetCurrentMilestoneTarget();
        switch (_target) {
        case MilestoneTarget::Bomb:
            return CollectPowerUps(board, {TileSpeciality::Bomb});
        case MilestoneTarget::ColorBomb:
            return CollectPowerUps(board, {TileSpeciality::ColorBomb});
        case MilestoneTarget::LineBreaker:
            // Both directions are one target, and ScoreOf reads them from the single count
            // LineBreakers.
            return CollectPowerUps(board, {TileSpeciality::RowBreaker, TileSpeciality::ColumnBreaker});
        case MilestoneTarget::Propeller:
            return CollectPowerUps(board, {TileSpeciality::Propeller});
        // A colour needs no power-ups on the board; it gets its skin from ChooseSkin and is
        // counted through ReskinnedKind.
        default:
            return;
        }
    }

    int ScoreOf(const DestroyedTiles& destroyed) const override {
        switch (_target) {
        case MilestoneTarget::Bomb:
            return destroyed.Bombs;
        case MilestoneTarget::ColorBomb:
            return destroyed.ColorBombs;
        case MilestoneTarget::LineBreaker:
            return destroyed.LineBreakers;
        case MilestoneTarget::Propeller:
            return destroyed.Propellers;
        default:
            return destroyed.PlainOf(ReskinnedKind());
        }
    }

    const CollectionGameEvent& Event() const { return *ActiveGameEvent<CollectionGameEvent>(); }

    MilestoneTarget _target = MilestoneTarget::None;
    int _plannedScore = 0;
};
GAME_EVENT_HOOK(Collection, DailyCollectGameEventMatch3Manager);

// Scatters labels over the tiles that come, and counts those that are collected; or else a colour in the event's skin.
class CompletionGameEventMatch3Manager : public GameEventMatch3Manager {
public:
    int SortOrder() const override { return 100; }
    void HandleDebugWin() override { AddGameEventScore(_initialLabelsCount - CollectedCount()); }

    void ProcessOnLevelWin() override {
        // Only reports a shortfall of more than a tenth: of 20 labels, 17 collected give a warning
        // and 19 do not. The win is processed the same either way.
        if (ActiveGameEvent() && float(_initialLabelsCount) * 0.9f > float(CollectedCount())) {
            BDebug::LogWarning(LogCat::General, "For some reason player collected only {}/{} labels", CollectedCount(),
                               _initialLabelsCount);
        }
        GameEventMatch3Manager::ProcessOnLevelWin();
    }

private:
    void SetupBoard(BoardSetup& board, int plannedScore) override {
        // Stored before the early returns, since HandleDebugWin and ProcessOnLevelWin also need it
        // in a level without labels.
        _initialLabelsCount = plannedScore;
        // In a level with a skin the coloured tiles themselves are the score, so no labels are
        // planned.
        if (ReskinnedKind() != TileKinds::None) return;
        const float baseChance = Manager().GetMetaConfig().BaseSpawnChance;
        if (baseChance <= 0) return BDebug::LogError(LogCat::Match3, "Base spawn chance is {}", baseChance);
        constexpr float leastChance = 0.1f;
        // The max avoids a division by zero when the level has no limit of turns.
        const float labelsPerMove = float(plannedScore) / float(std::max(1, board.level.TurnsLimit));
        // With a base chance of 0.2, 30 labels in 20 turns give 1.5 * 0.2 = 0.3. Just 5 labels in
        // 50 turns would give 0.02 and are raised to 0.1, so that labels do not become too rare.
        board.state.spawn.PlanEventLabels(plannedScore, std::max(leastChance, baseChance * labelsPerMove));
        // The tiles already on the board are offered labels too, once the plan is laid.
        for (Cell& cell : board.state.grid.Cells()) board.state.spawn.OfferEventLabel(cell.Tile, board.state.random);
        board.resources.EventIcon = Manager().Resources().GetSprite(ActiveGameEventUid(), "label").Name();
    }

    int ScoreOf(const DestroyedTiles& destroyed) const override {
        // One term for each mode: SetupBoard plans labels only where ReskinnedKind is None.
        return destroyed.EventLabels + destroyed.PlainOf(ReskinnedKind());
    }

    int _initialLabelsCount = 0;
};
GAME_EVENT_HOOK(Completion, CompletionGameEventMatch3Manager);

}  // namespace Zelk
