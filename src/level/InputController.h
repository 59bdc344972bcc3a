#pragma once

#include "level/boosters/BoostButtonsController.h"

namespace Zelk {

// Says what fingers on the board beside it mean: a swap, a tap, a long hold, or the aim of a booster in hand.
class InputController : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;
    static constexpr double TapMaxDuration = 0.5, LongHoldTapDuration = 1;  // seconds

    void InitializeByContext(IContext& context) override;
    void UnselectTileAndClearState();
    // As if the player had done it.
    void AutoSwap(Coords first, Coords second);
    void AutoDoubleTap(Coords cell) { Tap(cell, 2); }

    base::Event<Coords> OnTileSelected, OnTileLongHoldEvent, OnTileDoubleTapEvent;
    base::Event<> OnTileUnselected;

protected:
    void OnCreate() override;

private:
    struct InputState {
        Coords FirstCoords = Coords::OutOfGrid;
        double StartTime = 0, LastUpTime = 0;
        int TapCount = 1;       // of quick ones on the same cell
        bool IsAiming = false;  // it began with a booster in hand: also when that is used up, it is nothing else
    };

    void OnPressed(Coords cell);
    void OnSwiped(Coords from, Coords towards);
    void OnLifted(Coords cell);
    void Tap(Coords cell, int count);
    std::shared_ptr<BoostHandlerBase> BoostFor(Coords cell) const;
    void Aim(const BoostHandlerBase& boost, const BoostHandlerBase::Aim& aim);

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<SwapMachine> _swapMachine;
    base::Ref<BoostButtonsController> _boostButtons;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<engine::Button> _beside;  // all around the board, while a booster is in hand
    InputState _state;
};

}  // namespace Zelk
