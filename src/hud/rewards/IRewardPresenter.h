#pragma once

#include "base/Async.h"
#include "base/OrderedMap.h"
#include "player/wallet/Rewards.h"
#include "ui/modals/IModalsManager.h"

#include <optional>

namespace Zelk {

// What stands in place of the gift box: a sprite, else a view, else nothing.
struct RewardViewOverride {
    std::string Icon = {};
    std::string IconPrefab = {};
    bool IgnoreAnimation = false;
};

struct CurrenciesRewardViewModel {
    std::string TitleText = {};  // the id of a text; empty: "Congratulations"
    std::vector<std::string> TitleTextLocParams = {};
    std::string SubtitleText = {};  // empty: none
    std::vector<std::string> SubtitleTextLocParams = {};
    std::string AdPlacement = {};  // offers to pay the same again for a video
    std::optional<RewardViewOverride> ViewOverride = {};
    // Shown besides what was granted, such as a postcard.
    base::OrderedMap<std::string, int> Extras = {};
    ShowMode Mode = ShowMode::Delayed;
    // For one that belongs to the very effects for whose sake other windows have to wait.
    bool BypassTransition = false;
};

// Shows what Rewards::Grant has paid: a gift opens, and its contents fly to their counters.
//
//     auto shown = _presenter->Show(_rewards->Grant(jar.Reward, TransactionTag::TipJar, Once(jar.Collected)));
//     co_await shown;
class IRewardPresenter {
public:
    virtual ~IRewardPresenter() = default;
    // Done when the window has closed and all has landed, however that came about; at once if nothing was paid.
    // True if a video has doubled it.
    virtual base::Async<bool> Show(Granted granted, CurrenciesRewardViewModel look = {}) = 0;

    // For the Extras.
    static std::string GetPostcardResourceUid(const std::string& wonderIcon) { return "Postcard_" + wonderIcon; }
};

}  // namespace Zelk
