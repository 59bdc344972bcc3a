#pragma once

#include "core/context/IContext.h"
#include "player/wallet/CurrencyDictionary.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

namespace Zelk {

// The parts of a reward, which leap out of a gift one after the other and stand in rows.
class GoalRewardsWidget : public engine::Component {
public:
    DESCRIBED;
    static constexpr std::string_view PostcardRewardPrefix = "Postcard_",
                                      NextLevelRangeReward = "NEXT_LEVEL_RANGE_REWARD";

    struct Slot {
        std::string uid;
        engine::Vec2 position;
        float scale = 1;
    };
    // In the order in which they come. The first may stand alone above the others, and larger.
    static std::vector<Slot> Arrange(const CurrencyDictionary& reward);

    void Setup(IContext& context) { _context = &context; }
    void SetReward(CurrencyDictionary reward, bool waitsForGift);
    // The next visualisation starts from the items that are out, and takes them along.
    void HandOverToWallet(const CurrencyDictionary& granted);
    void Hide() { _showing.Stop(); }
    void Clear();

private:
    base::Async<> ShowRewards(CurrencyDictionary reward, float delay);
    UICurrencyBaseComponent* AddReward(const std::string& uid, int64_t amount);
    engine::Asset<engine::Sprite> IconOf(const std::string& uid, int64_t amount) const;
    void Leap(engine::SceneObject& item, const Slot& slot);

    base::Ref<engine::SceneObject> _rewardsHolder, _origin;
    base::Ref<UICurrencyBaseComponent> _itemTemplate, _postcardTemplate;
    float _delayOfFirstRewardAppearing = 2, _delayBetweenRewards = 0.5f, _delayMultiplier = 0.5f,
          _flightDuration = 0.6f;
    std::string _settleSound = "EnablingPowerup";

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, base::Ref<engine::SceneObject>> _rewardObjects;
    base::Async<> _showing;
};

}  // namespace Zelk
