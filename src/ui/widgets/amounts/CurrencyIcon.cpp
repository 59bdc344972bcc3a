/*
 * Finds sprites for a currency id, first by naming rules and then by a table of exceptions.
 * CurrencyIcon gives one still picture, and CurrencyIcons gives numbered frames or falls back on
 * that still. Neither keeps any state, so each call asks the assets anew. Having no picture is a
 * normal result, which callers tell by an empty asset or an empty list.
 */
#include "ui/widgets/amounts/CurrencyIcon.h"

#include "engine/assets/Assets.h"

namespace Zelk {

namespace {

// Those that are drawn as what players call them.
constexpr std::pair<std::string_view, std::string_view> drawnAs[] = {{"regular", "icon_coin"},
                                                                     {"premium", "icon_gem"},
                                                                     {"life", "icon_heart"},
                                                                     {"classic", "star"},
                                                                     {"medium", "star"},
                                                                     {"hard", "star"},
                                                                     {"popup_city_classic", "star"},
                                                                     {"shovel", "booster_shovel"},
                                                                     {"horizontal", "booster_breeze"},
                                                                     {"vertical", "booster_waterfall"},
                                                                     {"linecrush", "booster_line_horizontal"},
                                                                     {"bomb", "booster_bomb"},
                                                                     {"lightningstrike", "booster_colorbomb"},
                                                                     {"propeller", "booster_propeller"},
                                                                     {"extra_move", "booster_extra_move"},
                                                                     {"extra_moves_5", "booster_extra_move"},
                                                                     {"plusone", "booster_extra_move"},
                                                                     {"weekly_tournament", "icon_trophy"},
                                                                     {"vip", "icon_lounge"},
                                                                     {"tshirt", "vip_tshirt"},
                                                                     {"hat", "vip_hat"},
                                                                     {"heap_regular", "coins_heap"},
                                                                     {"heap_premium", "icon_gem"},
                                                                     {"heap_life_inf", "icon_life_inf"},
                                                                     {"lineBreaker_butler", "booster_line_vertical"},
                                                                     {"bomb_butler", "booster_bomb"},
                                                                     {"colorBomb_butler", "booster_colorbomb"},
                                                                     {"propeller_butler", "booster_propeller"},
                                                                     {"giftbox", "icon_gift"},
                                                                     {"special_reward", "icon_gift"}};

}  // namespace

// The order decides which picture wins: "bomb" is looked for as "icon_bomb", then as "bomb", and
// last through the table as "booster_bomb". A sprite added under one of the first two names
// therefore takes the place of the table's choice.
engine::Asset<engine::Sprite> CurrencyIcon(std::string_view uid) {
    for (const std::string& name : {"icon_" + std::string(uid), std::string(uid)}) {
        // Has is asked first, so that a missing name leads on to the next one instead of being
        // returned.
        if (engine::Assets::Has<engine::Sprite>(name)) return engine::Asset<engine::Sprite>(name);
    }
    // Ids are compared whole and with their case, and the first match ends the search. Several ids
    // may share a sprite, as "classic" and "hard" share "star".
    for (const auto& [currency, sprite] : drawnAs) {
        // This name is returned without asking Has, so entries of the table must name sprites that
        // exist.
        if (currency == uid) return engine::Asset<engine::Sprite>(sprite);
    }
    // Reached by an id that has neither a sprite of its own nor an entry in the table.
    return {};
}

std::vector<engine::Asset<engine::Sprite>> CurrencyIcons(std::string_view uid) {
    std::vector<engine::Asset<engine::Sprite>> frames;
    // The number of frames found so far is the number of the next one. The loop calls this twice
    // for each frame, and both calls give the same name because the list grows only after the
    // second. Numbering must start at 0 without gaps: with frames 0, 1 and 3, just the first two
    // are taken.
    const auto next = [&] { return fmt::format("icon_{}_animated_{}", uid, frames.size()); };
    while (engine::Assets::Has<engine::Sprite>(next())) frames.emplace_back(next());
    // An empty still is not added, so an empty list means no picture at all;
    // UICurrencyFXedComponent::Setup relies on that to report the currency.
    if (auto still = CurrencyIcon(uid); still && frames.empty()) frames.push_back(still);
    return frames;
}

}  // namespace Zelk
