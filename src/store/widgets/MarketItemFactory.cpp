/*
 * Fills a container with one item for each currency or booster, showing its icon and amount. Show
 * replaces the whole content, while Create adds a single item and returns it so that the caller
 * can change it, for instance its colour. Items come from a pool and are used again, so Create
 * sets each of them up afresh.
 */
#include "store/widgets/MarketItemFactory.h"

#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"
#include "core/text/TextUtility.h"
#include "player/RewardsAmountStringFormatDefinitions.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(MarketItemView, BASE(engine::Component), FIELD(_icon), FIELD(_colorisedBG), FIELD(_countText),
         FIELD(_countTextStringFormat));
DESCRIBE(MarketItemFactory, BASE(ContextedUiBehaviour), FIELD(_template), FIELD(_shortVersionCurrencies));

std::string AmountText(const std::string& uid, int64_t count, ILocalizationManager& localization, bool isShort) {
    return RewardsAmountStringFormatDefinitions::LocalizeCurrencyCount(uid, std::to_string(count), localization,
                                                                       isShort, true);
}

void MarketItemView::SetupIcon(const engine::Asset<engine::Sprite>& icon) {
    _icon->sprite = icon;
    // Without a sprite the image is switched off, so an unknown uid shows its amount alone.
    _icon->SetEnabled(bool(icon));
}

void MarketItemView::SetupCount(const std::string& count) {
    std::string text = _countTextStringFormat.empty() ? count : base::Format(_countTextStringFormat, count);
    // The format may hold a backslash and an n as two characters; each such pair becomes a real
    // line break.
    for (size_t at; (at = text.find("\\n")) != std::string::npos;) text.replace(at, 2, "\n");
    _countText->text = text;
}

void MarketItemView::SetupColor(engine::Color color) {
    if (!_colorisedBG)
        return BDebug::LogError(LogCat::Store, "Missing _colorisedBG on MarketItemView prefab {}", Owner().Name());
    // Remembered only the first time: a second call would otherwise take the tint of the first for
    // the original.
    if (!_originalColor) _originalColor = _colorisedBG->color;
    _colorisedBG->color = color;
}

void MarketItemView::ResetColor() {
    // The original colour is set only where a background exists, so this check covers the missing
    // background too.
    if (_originalColor) _colorisedBG->color = *_originalColor;
}

void MarketItemFactory::InitWithContextInternal(IContext& context) {
    _config = context.Resolve<IConfig>();
    _localization = context.Resolve<ILocalizationManager>();
}

void MarketItemFactory::Show(const CurrencyDictionary& things) {
    ForceReleaseAll();
    for (const auto& [uid, count] : things) Create(uid, count);
}

MarketItemView& MarketItemFactory::Create(const std::string& uid, int64_t count) {
    // Create may be called before the view is initialised, and the icon and the amount need the
    // config and the localization.
    LazyInit();
    if (!_marketItems) _marketItems.emplace(*_template, &Owner());
    auto& item = _marketItems->Spawn<MarketItemView>();
    // A reused item would keep its old place among its siblings; moving each one in turn makes
    // them follow the order of the calls.
    item.Owner().MoveToFront();
    // The previous use may have left a tint on the item.
    item.ResetColor();
    item.SetupIcon(IconOf(uid));
    item.SetupCount(AmountText(uid, count, *_localization, std::ranges::count(_shortVersionCurrencies, uid) > 0));
    return item;
}

void MarketItemFactory::ForceReleaseAll() {
    if (_marketItems) _marketItems->ForceReleaseAll();
}

engine::Asset<engine::Sprite> MarketItemFactory::IconOf(const std::string& uid) const {
    // Currencies come first, then boosters. If neither knows the uid the result is an empty
    // sprite, which SetupIcon accepts.
    if (auto icon = CurrencyIcon(uid)) return icon;
    const auto booster = _config->Get<BoosterConfig>(uid);
    return booster ? engine::Asset<engine::Sprite>(booster->Thumbnail) : engine::Asset<engine::Sprite>();
}

}  // namespace Zelk
