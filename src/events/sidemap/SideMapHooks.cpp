// What a level brings each kind of event with a map of its own. The streak and the video are those of every event.
#include "events/core/level/GameEventMatch3Manager.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "level/GameController.h"
#include "level/modals/PointsOfWin.h"

namespace Zelk {

// The score is the tiles of the colour that wears the event's skin.
class SideMapEventMatch3Manager : public GameEventMatch3Manager {
public:
    void HandleDebugWin() override { AddGameEventScore(10); }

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
static int PointsOfNextRound(const IContext& context) {
    const SideMapGameEvent* event = CurrentSideMap(context);
    return event ? event->Streak().MultiplierAfterWin() : 1;
}
REGISTER(PointsOfWin, "side maps", {PointsOfNextRound});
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
