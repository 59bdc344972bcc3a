#pragma once

#include "level/GameController.h"

namespace Zelk {

// A hand that plays the level on the screen as a player does, by touch: for tests, pictures and measurements.
class LevelHand {
public:
    enum class Aim { Win, Waste };
    explicit LevelHand(std::function<void()> step) : _step(std::move(step)) {}  // lets a frame go by

    static GameController* Game();  // null if no level is on display
    static IContext& Services();    // of the game that is running
    static void SkipDialog();       // if one is open

    // Waits until the board takes it. False if the level is over or has no move.
    bool Move(Aim aim);
    void Swipe(Coords from, Coords to);

private:
    static std::optional<PlayerInput> FindMove(const GameController& game, Aim aim);
    std::function<void()> _step;
};

}  // namespace Zelk
