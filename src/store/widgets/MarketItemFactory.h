#pragma once

#include "engine/motion/GoPool.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "player/wallet/CurrencyDictionary.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class IConfig;
class ILocalizationManager;

// One of the things in a pack: its picture and its amount, perhaps on a coloured ground.
class MarketItemView : public engine::Component {
public:
    DESCRIBED;

    void SetupIcon(const engine::Asset<engine::Sprite>& icon);
    void SetupCount(const std::string& count);
    void SetupColor(engine::Color color);
    void ResetColor();

private:
    base::Ref<engine::Image> _icon, _colorisedBG;  // there need be no ground
    base::Ref<engine::Label> _countText;
    std::string _countTextStringFormat;  // "+{0}"
    std::optional<engine::Color> _originalColor;
};

// "store/MarketItems": a row of such things, which the layout beside this places.
class MarketItemFactory : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void Show(const CurrencyDictionary& things);  // in place of those that were there
    MarketItemView& Create(const std::string& uid, int64_t count);
    void ForceReleaseAll();
    void UseShortVersionFor(std::vector<std::string> uids) { _shortVersionCurrencies = std::move(uids); }

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    engine::Asset<engine::Sprite> IconOf(const std::string& uid) const;

    base::Ref<engine::SceneObject> _template;
    std::vector<std::string> _shortVersionCurrencies;
    std::optional<engine::GoPool> _marketItems;
    base::Ref<IConfig> _config;
    base::Ref<ILocalizationManager> _localization;
};

// "2 500", "x3" or "1h", as the thing is counted.
std::string AmountText(const std::string& uid, int64_t count, ILocalizationManager& localization, bool isShort = true);

}  // namespace Zelk
