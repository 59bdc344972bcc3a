#pragma once

#include "base/OrderedMap.h"
#include "ui/views/ContextedUiBehaviour.h"
#include "ui/views/IPlayerFacts.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

namespace Zelk {

// What something gives: one prize after the other pops up.
class UIRewardComponent : public ContextedUiBehaviour {
public:
    DESCRIBED;
    float delay = 0;  // before the first one
    float stepDelay = 0.05f;
    bool appears = true;  // false: they stand there at once

    // In the order of the map; what is 0 is left out.
    void SetupReward(const base::OrderedMap<std::string, int>& reward);
    // Only those that the ordering names, in its order.
    void SetupReward(const base::OrderedMap<std::string, int>& reward, const std::vector<std::string>& ordering);
    void AddReward(const std::string& currencyUid, int64_t number);
    void Clear();

    // Null if it is not among them. For what flies off from there.
    UICurrencyBaseComponent* Find(const std::string& currencyUid) const;

protected:
    void InitWithContextInternal(IContext& context) override { _player = context.Find<IPlayerFacts>(); }

private:
    void Appear(engine::SceneObject& object);

    base::Ref<UICurrencyBaseComponent> _uiCurrencyComponent;  // the template of a prize
    base::Ref<engine::SceneObject> _plusSign;                 // stands between them, if there is one
    base::Ref<IPlayerFacts> _player;
    std::vector<base::Ref<engine::SceneObject>> _contentList;
    std::vector<std::pair<std::string, base::Ref<UICurrencyBaseComponent>>> _prizes;
};

}  // namespace Zelk
