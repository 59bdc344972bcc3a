#pragma once

#include "store/widgets/MarketItemFactory.h"

namespace Zelk {

// Several boosters under one amount: side by side, or in a heap where room is short.
class AggregatedCurrencySlot : public engine::Component {
public:
    DESCRIBED;
    // Hidden without any. All come in the same amount.
    void Setup(const CurrencyDictionary& things, bool isCompact, ILocalizationManager& localization);

private:
    base::Ref<engine::Image> _iconTemplate;
    base::Ref<engine::SceneObject> _iconsRoot;
    base::Ref<engine::Label> _amountText;
    std::vector<base::Ref<engine::Image>> _icons;
};

// "store/PackContents": all that is in a pack, sorted so that it fits one row. It shrinks where it does not.
class PackContents : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Show(const CurrencyDictionary& goods);

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnLateUpdate() override;

private:
    base::Ref<engine::Label> _regularCurrencyText;  // without one, coins stand in the row
    base::Ref<AggregatedCurrencySlot> _boostersSlot, _powerUpsSlot;
    base::Ref<MarketItemFactory> _others;
    base::Ref<ILocalizationManager> _localization;
};

}  // namespace Zelk
