#pragma once

#include "config/IConfig.h"
#include "config/tables/Shop.h"
#include "core/context/IContext.h"
#include "core/text/ILocalizationManager.h"
#include "hud/frame/IHudEvents.h"
#include "hud/widgets/RewardItem.h"
#include "level/Level.h"
#include "level/modals/OutOfMovesContentData.h"
#include "player/wallet/Transaction.h"
#include "ui/views/ScreenType.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

// What the windows around a level have in common: how they show what there is to gain, and what it costs.
namespace Zelk {

// The picture of a currency or a booster.
std::string SpriteOf(const IConfig& config, const std::string& uid);
std::vector<ItemListPanelViewData> RewardsOf(const IConfig& config, const Level& level);
std::vector<ItemListPanelViewData> PicturesOf(const std::vector<LevelLoss>& losses);
// Levels of events pay none, nor does one that was passed before.
inline bool EarnsStar(const Level& level, ScreenType screen) {
    return !level.GetStageCurrency().empty() && !HasAny(ScreenType::AlternateMapScreen, screen);
}
// "Level 7", behind a star that tells how hard it is.
std::string TitleOf(ILocalizationManager& localization, const Level& level);
// Empty for an ordinary level.
std::string DifficultyOf(ILocalizationManager& localization, const Level& level);
// On whose map the player is, or in whose level.
std::optional<HudMapEvent> CurrentMapEvent(const IContext& context, ScreenType screen);
// Pays the price for that item.
Transaction Purchase(const PriceDict& price, const std::string& item, const std::string& levelUid, const char* tag);

}  // namespace Zelk
