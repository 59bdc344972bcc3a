#pragma once

#include "level/GameController.h"
#include "match3/view/GridController.h"
#include "ui/core/ContextedUiBehaviour.h"

namespace Zelk {

// Shows a good move on the board beside it when the player has not found one for a while: the two tiles lean towards
// each other, and those that they would match with swell.
class HintSystem : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnStart() override;
    void OnUpdate() override;

private:
    bool IsPlayerThinking() const;
    base::Async<> ShowHint();
    void Show(const PossibleMove& move) const;

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<SwapMachine> _input;
    float _firstWait = 0, _nextWait = 0;  // seconds
    float _thoughtFor = 0, _due = 0;
    int _turn = 0;  // a hint that comes late is for another board
};

}  // namespace Zelk
