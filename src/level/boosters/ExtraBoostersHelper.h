#pragma once

#include "config/IConfig.h"
#include "hud/tutorial/ITutorialPlaybackController.h"
#include "level/GameController.h"

namespace Zelk {

// Boosters that come onto the board by themselves: those that the player has brought along, and gifts. Each one is told
// (EquippedAutoBoostAppliedEvent) when it stands there, so nobody pays for one that never found room.
class ExtraBoostersHelper : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    void ResetOnRetry() { _pending.clear(); }

    // One after the other, while the board is locked. If there is no room for all of them, they wait for the move that
    // makes some.
    base::Async<> SettleExtraBoosters(std::vector<std::string> boosters, bool spend);
    bool CanPlaceAllBoosters(size_t count) const;
    // With its cell and direction; nothing if it found no place.
    base::Async<std::optional<AutoBoostInstance>> PlaceBooster(AutoBoostInstance booster);
    // Where it would do well, away from the moves that there are. Changes nothing.
    std::optional<Coords> GetCellPosForBooster(const std::string& booster) const;

private:
    struct Pending {
        std::string name;
        bool spend;
    };

    std::optional<BoosterItem> ItemOf(const std::string& booster) const;
    std::optional<PlayerInput> FindInput(const AutoBoostInstance& booster, bool useSpecialCheck) const;
    void Postpone(const std::vector<std::string>& boosters, bool spend);
    void OnTurn(const ComputedTurn& turn);

    base::Ref<GameController> _game;
    base::Ref<IConfig> _config;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<LevelHolder> _holder;
    base::Ref<ITutorialPlaybackController> _tutorial;
    std::vector<Pending> _pending;  // as in the list that the turns read
};

}  // namespace Zelk
