#pragma once

#include "core/context/IContext.h"
#include "core/formats/RewardsUtility.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "level/LevelMessages.h"

namespace Zelk {

class GameController;
class GridController;

// "butler/Gift": one gift of a streak, with its amount if it is moves.
class ButlerGiftView : public engine::Component {
public:
    DESCRIBED;
    void Setup(const std::string& gift, int amount);

private:
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _amount;
};

// "butler/Globe": the gifts are served under a glass globe. The level places the boosters, with or without this; each
// that has a slot here comes flying from there.
class ButlerGiftGlobeController : public engine::Component {
public:
    DESCRIBED;

    void Init(IContext& level);
    // Done when the globe is lifted and the boosters may fly. It leaves by itself once they have.
    base::Async<> Play(RewardDict gifts, int streak);

private:
    void SetupBoosterData(const RewardDict& gifts);
    void OnBoosterPlaced(const EquippedAutoBoostAppliedEvent& placed);
    base::Async<> FlyFromSlot(base::Ref<ButlerGiftView> slot, Coords cell);
    void ComeBack(float& seconds);
    void LeaveAfter(float seconds);

    base::Ref<engine::SceneObject> _tray;
    base::Ref<engine::Image> _topPart, _bottomPart;
    std::vector<base::Ref<ButlerGiftView>> _slots;

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::OrderedMap<std::string, base::Ref<ButlerGiftView>> _slotOfGift;  // those that are still on the tray
    engine::Tween _leaving;
};

}  // namespace Zelk
