#include "ui/widgets/amounts/CurrencyIcon.h"

#include "engine/assets/Assets.h"

#include <array>

namespace Zelk {

namespace {

// Those that are drawn as what players call them.
constexpr std::array<std::pair<std::string_view, std::string_view>, 3> drawnAs{
    {{"regular", "icon_coin"}, {"premium", "icon_gem"}, {"life", "icon_heart"}}};

}  // namespace

engine::Asset<engine::Sprite> CurrencyIcon(std::string_view uid) {
    for (const std::string& name : {"icon_" + std::string(uid), std::string(uid)}) {
        if (engine::Assets::Has<engine::Sprite>(name)) return engine::Asset<engine::Sprite>(name);
    }
    for (const auto& [currency, sprite] : drawnAs) {
        if (currency == uid) return engine::Asset<engine::Sprite>(sprite);
    }
    return {};
}

std::vector<engine::Asset<engine::Sprite>> CurrencyIcons(std::string_view uid) {
    std::vector<engine::Asset<engine::Sprite>> frames;
    const auto next = [&] { return fmt::format("icon_{}_animated_{}", uid, frames.size()); };
    while (engine::Assets::Has<engine::Sprite>(next())) frames.emplace_back(next());
    if (auto still = CurrencyIcon(uid); still && frames.empty()) frames.push_back(still);
    return frames;
}

}  // namespace Zelk
