#pragma once

#include "match3/playback/Match3SimulationPlayer.h"
#include "match3/view/GridController.h"

namespace Zelk {

// Turns what fingers do on the board into turns of the level. The two tiles of a swap set off at once, while the turn
// is computed; when it does nothing they come back.
//
// The player need not wait for the board: he may swap what has come to rest for good, and when that is a move, the rest
// of the last one is done at once. What he asks of a tile that is still on its way happens as soon as it can: a
// power-up fires once it stands, and two tiles change places if they are still neighbours then.
class SwapMachine : public engine::Component {
public:
    DESCRIBED;
    bool listensToBoard = true;  // false where somebody else says what fingers mean

    void ProcessSwap(Coords first, Coords second);
    void ProcessTap(Coords coords, int count);
    // Nothing is taken while somebody holds this: a reveal, a tutorial, the end of the level.
    void LockInput(bool locked);
    bool IsInputLocked() const { return _locks > 0; }
    bool RunningSwapNow() const { return _isBusy; }
    Coords LastSwapDirection() const { return _lastSwapDirection; }

    // A move that changed something, or did not.
    base::Event<Coords, Coords, bool> OnSwapAnimationEnded;
    base::Event<Coords, bool> OnTapInput;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { _isBusy = false; }

private:
    // A tap is a swap of a tile with itself.
    struct Wish {
        int tileId = Tile::NoId, otherId = Tile::NoId;
        Coords way;
        float patience = 0;  // seconds
        bool IsTap() const { return way == Coords::Zero; }
    };

    bool TryWish();
    void GiveUpWish();
    void TrySwap(Coords first, Coords second);
    base::Async<> Swap(Coords first, Coords second);
    base::Async<> Tap(Coords coords, bool fires);
    void Slide(TileView* view, Coords to) const;
    void Nudge(int tileId, Coords way) const;
    void Press(Coords cell, bool isPressed) const;
    bool MayBegin(Coords cell) const;

    base::Ref<GridController> _board;
    base::Ref<Match3SimulationPlayer> _player;
    int _locks = 0;
    bool _isBusy = false;  // a turn is being computed, or two tiles are between their cells
    Wish _wish;
    Coords _firedFrom = Coords::OutOfGrid;  // the last power-up that was tapped
    double _firedAt = 0;
    Coords _lastSwapDirection;
};

}  // namespace Zelk
