/*
 * Builds the pictures of prizes, the list of odds and the colouring of a wheel. ShowPrizeIn finds
 * a template by the prize's type, puts an instance into the holder and lets its GachaItemView fill
 * in the details. OddsPanel merges the prizes with OddsOf and gives each resulting row to a
 * GachaOddsItem, which draws its picture through the same ShowPrizeIn.
 */
#include "store/wheels/PrizeViews.h"

#include "base/Format.h"
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"
#include "core/text/TextUtility.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "ui/components/Instances.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The picture of a prize. It fills whichever of these parts its view has.
class GachaItemView : public engine::Component {
public:
    DESCRIBED;

    void Setup(const Prize& prize, const IConfig& config, bool withAmount) {
        // Without an amount the text is emptied rather than left alone, so that nothing from the
        // template shows through.
        if (_valueText) _valueText->text = withAmount ? base::Format(_valueMask, ToCurrency(prize.Value)) : "";
        // The config is asked only if the view has an image for a booster. If it has no row for
        // the uid, the image keeps the template's sprite.
        const auto booster = _boosterImage ? config.Get<BoosterConfig>(prize.TypeData) : nullptr;
        if (booster) _boosterImage->sprite = engine::Asset<engine::Sprite>(booster->Thumbnail);
        // The product's uid decides: one that contains "regular" shows the regular card, and every
        // other one, even an empty uid, counts as premium.
        const bool isRegular = prize.ExtraUid.find("regular") != std::string::npos;
        if (_buddyGiftRegularState) _buddyGiftRegularState->SetActive(isRegular);
        if (_buddyGiftPremiumState) _buddyGiftPremiumState->SetActive(!isRegular);
    }

private:
    base::Ref<engine::Label> _valueText;
    std::string _valueMask = "{0}";
    base::Ref<engine::Image> _boosterImage;
    base::Ref<engine::SceneObject> _buddyGiftRegularState, _buddyGiftPremiumState;
};
DESCRIBE(GachaItemView, BASE(engine::Component), FIELD(_valueText), FIELD(_valueMask), FIELD(_boosterImage),
         FIELD(_buddyGiftRegularState), FIELD(_buddyGiftPremiumState));

// The holder is emptied before the template is looked up, so a prize without a view leaves it
// empty instead of showing the previous one. The loop relies on DestroyNow taking the child out of
// the list at once.
void ShowPrizeIn(engine::SceneObject& holder, const Prize& prize, const IConfig& config, bool withAmount) {
    while (!holder.Children().empty()) holder.Children().back()->DestroyNow();
    const std::string type(base::NameOf(prize.Type)), view = "wheels/prizes/" + type;
    GachaItemView* item = nullptr;
    // Asking first lets a missing template end in the log line below, as does a template that has
    // no GachaItemView.
    if (engine::Assets::Has<engine::Template>(view))
        item = engine::Asset<engine::Template>(view)->Instantiate(&holder).GetComponent<GachaItemView>();
    if (!item) return BDebug::LogError(LogCat::Gacha, "Missing GachaItemView for {}", type);
    item->Setup(prize, config, withAmount);
}

// --- The odds ---

class GachaOddsItem : public engine::Component {
public:
    DESCRIBED;

    // May run again on a row that is already filled, because ShowPrizeIn replaces the old picture.
    void Init(const PrizeOdds& odds, const IConfig& config) {
        ShowPrizeIn(*_itemContainer, odds.prize, config);
        _probability->FormatSetArgs({odds.percent});
    }

private:
    base::Ref<engine::SceneObject> _itemContainer;
    base::Ref<LocalizedText> _probability;
};
DESCRIBE(GachaOddsItem, BASE(engine::Component), FIELD(_itemContainer), FIELD(_probability));

DESCRIBE(OddsPanel, BASE(engine::Component), FIELD(_gachaOddsItem), FIELD(_oddsContainer));

void OddsPanel::Setup(const PrizeList& prizes, const IConfig& config) {
    const std::vector<PrizeOdds> odds = OddsOf(prizes);
    // The rows are kept between calls and brought to exactly one for each entry of the odds, which
    // makes the index below valid for both lists.
    SetListItemInstancesExactCount(_rows, int(odds.size()), *_gachaOddsItem, *_oddsContainer);
    for (size_t i = 0; i < odds.size(); i++) _rows[i]->Init(odds[i], config);
}

// --- The colours ---

DESCRIBE(GachaThemePreset, FIELD(LightColor), FIELD(DarkColor), FIELD(GlowColor), FIELD(ButtonColor),
         FIELD(ButtonGlow));
DESCRIBE(GachaThemeableView, BASE(engine::Component), FIELD(LightSectors), FIELD(DarkSectors), FIELD(GlowSectors),
         FIELD(Buttons), FIELD(ButtonGlows), FIELD(_freeGachaThemePreset), FIELD(_paidGachaThemePreset));

void GachaThemeableView::Apply(const GachaThemePreset& preset) {
    const auto tint = [](const std::vector<base::Ref<engine::Image>>& images, const engine::Color& color) {
        for (const auto& image : images) {
            // An entry of the list may be unset; it is skipped and the others still get their
            // colour.
            if (image) image->color = color;
        }
    };
    tint(LightSectors, preset.LightColor);
    tint(DarkSectors, preset.DarkColor);
    tint(GlowSectors, preset.GlowColor);
    tint(Buttons, preset.ButtonColor);
    tint(ButtonGlows, preset.ButtonGlow);
}

}  // namespace Zelk
