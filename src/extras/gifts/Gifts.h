#pragma once

#include "core/formats/RewardsUtility.h"
#include "player/wallet/Rewards.h"
#include "ui/modals/IModalsManager.h"

// The gifts of links and of the operators.
namespace Zelk {

// Whoever has written the link has written these texts; empty ones give way to the game's own.
struct GiftModalOptions {
    std::string Title = {}, Subtitle = {}, Message = {};
    Zelk::ShowMode ShowMode = Zelk::ShowMode::Delayed;
};

struct GiftSource {
    std::string Tag;
    std::string Category, Family = {}, Item = {};  // for analytics
};

// Takes out what gives nothing, and points that no running event can take.
void FilterGifts(IContext& context, RewardDict& gifts);

// Pays and marks at once, then shows the gift box and what was in it.
void AwardGifts(IContext& context, RewardDict gifts, const GiftSource& source, const RewardMark& mark,
                GiftModalOptions look = {});

// The backend tells all that the operators have ever given this player; this pays what is new. False if nothing is.
bool TryAwardAdminGifts(IContext& context);

}  // namespace Zelk
