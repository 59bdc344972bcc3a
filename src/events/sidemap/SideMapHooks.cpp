// What a level brings each kind of event with a map of its own. The streak and the video are those of every event.
#include "events/core/level/GameEventMatch3Manager.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "level/GameController.h"

namespace Zelk {

// The score is the tiles of the colour that wears the event's skin.
class SideMapEventMatch3Manager : public GameEventMatch3Manager {
public:
    void HandleDebugWin() override { AddGameEventScore(10); }

    void AddLosses(OutOfMovesContentData& losses) const override {
        const GameEventBase* event = ActiveGameEvent();
        if (!event) return;
        const std::string sprite = event->EventResourceId() + "_score_icon";
        losses.SideMapScoreLost = CollectedScores();
        losses.EventSprites[OutOfMovesContentTypes::SideMapEvent] = sprite;
        const auto showAs = [&](OutOfMovesContentTypes type) {
            losses.EventSprites[type] = sprite;
            losses.EventUids[type] = event->Uid();
        };
        // Whoever gives up is told of one event's score and of one streak. Those of the road's events come first.
        if (losses.GameEventScoreLost < 1 && CollectedScores() > 0) {
            losses.GameEventScoreLost = CollectedScores();
            showAs(OutOfMovesContentTypes::CollectionEvent);
        }
        if (losses.CompetitionScoreLost < 1 && losses.CompetitionStreakLost <= 1 && RunningScoreMultiplier() > 1) {
            losses.CompetitionStreakLost = RunningScoreMultiplier();
            showAs(OutOfMovesContentTypes::CompetitionEvent);
        }
    }

    void ProcessOnLevelWin() override {
        GameEventMatch3Manager::ProcessOnLevelWin();
        if (auto* event = ActiveGameEvent<SideMapGameEvent>()) event->CompleteRound();
    }
};
GAME_EVENT_HOOK(SideMap, SideMapEventMatch3Manager);
GAME_EVENT_HOOK(PopupCity, SideMapEventMatch3Manager);

// One point for the win, whatever has happened on the board. The win itself counts for the streak.
class PointForWinMatch3Manager : public SideMapEventMatch3Manager {
    void HandleDebugWin() override {}
    int ScoreOf(const DestroyedTiles&) const override { return 0; }
    int StreakMultiplier(const GameEventBase& event) const override { return event.Streak().MultiplierAfterWin(); }
    void FinalizeScore() override { AddGameEventScore(1); }
};
GAME_EVENT_HOOK(Mayor, PointForWinMatch3Manager);
GAME_EVENT_HOOK(EndOfContent, PointForWinMatch3Manager);

class NewPopupCityEventMatch3Manager : public SideMapEventMatch3Manager {
    void Init(IContext& level) override {
        SideMapEventMatch3Manager::Init(level);
        _gameController = level.Resolve<GameController>();
    }
    void HandleDebugWin() override {}
    void FinalizeScore() override { AddGameEventScore(_gameController->RemainingMoves()); }

    base::Ref<GameController> _gameController;
};
GAME_EVENT_HOOK(NewPopupCity, NewPopupCityEventMatch3Manager);

}  // namespace Zelk
