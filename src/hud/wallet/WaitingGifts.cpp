#include "base/Frame.h"
#include "core/context/Services.h"
#include "core/time/TimeText.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/BoostersManager.h"
#include "player/IPlayerManager.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// A gift that lasts for a time runs from its payment on, so that nothing costs it. When the player has seen it arrive,
// he gets back the time for which it has waited, except what he has played meanwhile. Before that nothing changes in
// the save: a device that lies in a window has not gone on.
class WaitingGifts : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        _players = context.Resolve<IPlayerManager>();
        _uiWallet = context.Resolve<IUIWalletManager>();
        _modals = context.Resolve<IModalsManager>();
        _screens = context.Resolve<IScreensManager>();
        base::Frame::Update.Add(this, &WaitingGifts::Update);
    }
    void ReleaseByContext(IContext&) override { base::Frame::Update.Remove(this, &WaitingGifts::Update); }

private:
    struct Gift {
        int64_t seconds = 0, waited = 0;
    };

    void Update() {
        const int64_t now = ServerSeconds(), passed = now - std::exchange(_lastTime, now);
        const auto player = _players->Player();
        if (_player.lock() != player) _gifts = {};
        _player = player;
        if (!player) return;
        const bool isAway = passed > 1;
        const bool isPlaying =
            !isAway && HasAny(ScreenType::Levels, _screens->ShownScreen()) && !_modals->IsShowingAModal();
        for (size_t i = 0; i < _gifts.size(); i++) {
            const std::string_view item = InventoryItems::InfItems[i];
            Gift& gift = _gifts[i];
            const int64_t seconds = _uiWallet->NotYetShown(item) * 60;
            if (std::max(seconds, gift.seconds) > 0 && !isPlaying) gift.waited += std::max<int64_t>(passed, 0);
            if (seconds < gift.seconds) GiveBack(*player, item, std::exchange(gift, {}));
            gift.seconds = seconds;
        }
    }

    // Until as much is left as has waited: other time has run on, and a jump of the clock adds nothing. Nor does a mere
    // show of what was over before.
    void GiveBack(const Player& player, std::string_view item, const Gift& gift) {
        const std::string name(item.substr(0, item.find("_inf")));
        int64_t& end = item == InventoryItems::InfLife ? player.PlayerDO().InfiniteLifeEndTimestamp
                                                       : player.Inventory().InfiniteBoostersTimeStamps()[name];
        const int64_t now = ServerSeconds(), more = std::min(gift.waited, now + gift.seconds - end);
        if (more <= 0 || end + more <= now) return;
        end += more;
        player.PlayerDO().GameEventPersistentState->ValuesTable["waited:" + name] += int(more);
        _context->Resolve<BoostersManager>()->FollowClock();
        _players->Save();
    }

    base::Ref<IContext> _context;
    base::Ref<IPlayerManager> _players;
    base::Ref<IUIWalletManager> _uiWallet;
    base::Ref<IModalsManager> _modals;
    base::Ref<IScreensManager> _screens;
    std::weak_ptr<Player> _player;  // whose gifts these are
    std::array<Gift, InventoryItems::InfItems.size()> _gifts;
    int64_t _lastTime = ServerSeconds();
};
SERVICE(WaitingGifts).After("IUIWalletManager");

}  // namespace Zelk
