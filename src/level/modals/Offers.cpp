/*
 * Helpers without state of their own that turn config, levels and losses into pictures and texts,
 * find the event of the current map, and build the transaction for a purchase.
 */
#include "level/modals/Offers.h"

#include "config/tables/Boosters.h"
#include "core/text/TextUtility.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

// Looks among the resources first, then the boosters, then the currency icons. A uid that none of
// them knows gets the gift, so the caller needs no check of its own.
std::string SpriteOf(const IConfig& config, const std::string& uid) {
    if (const auto resource = config.Get<ResourcesConfig>(uid)) return resource->Icon;
    if (const auto booster = config.Get<BoosterConfig>(uid)) return booster->Thumbnail;
    const auto icon = CurrencyIcon(uid);
    return icon ? icon.Name() : "icon_gift";
}

std::vector<ItemListPanelViewData> RewardsOf(const IConfig& config, const Level& level) {
    std::vector<ItemListPanelViewData> rewards;
    for (const auto& [uid, count] : level.RewardsDictionary)
        rewards.push_back({SpriteOf(config, uid), ToCurrency(count)});
    return rewards;
}

std::vector<ItemListPanelViewData> PicturesOf(const std::vector<LevelLoss>& losses) {
    std::vector<ItemListPanelViewData> pictures;
    for (const LevelLoss& loss : losses) pictures.push_back({loss.Sprite, loss.Amount});
    return pictures;
}

std::string TitleOf(ILocalizationManager& localization, const Level& level) {
    constexpr const char* stars[] = {"star", "star_very_hard", "star_hard"};  // by Stage
    // A stage beyond the table takes its last star: 4 is cut down to index 2.
    const char* star = stars[std::min(size_t(level.PaletteStage()), std::size(stars) - 1)];
    const std::string name = localization.getLocalizedTextWithArgs("START_LEVEL_TITLE", {level.LevelName()});
    return fmt::format("<size=130%><sprite name={}></size> {}", star, name);
}

std::string DifficultyOf(ILocalizationManager& localization, const Level& level) {
    return level.PaletteStage() == Stage::Good ? ""
                                               : localization.getLocalizedText(level.GetDifficultyLocalizationID());
}

std::optional<HudMapEvent> CurrentMapEvent(const IContext& context, ScreenType screen) {
    // The context may have no IHudEvents; that counts as no event, as does a screen outside the
    // alternate maps.
    const auto events = context.Find<IHudEvents>();
    return events && HasAny(ScreenType::AlternateMapScreen, screen) ? events->GetCurrentSideMapEvent() : std::nullopt;
}

Transaction Purchase(const PriceDict& price, const std::string& item, const std::string& levelUid, const char* tag) {
    Transaction purchase;
    // Each currency is spent on its own, and an empty price spends nothing. Nothing is paid here:
    // the caller hands the result to the wallet and may first add what is earned.
    for (const auto& [currency, amount] : price) purchase.Spend(currency, amount);
    purchase.SetAnalyticsData("in_game_purchase", item, levelUid).AddTag(tag);
    return purchase;
}

}  // namespace Zelk
