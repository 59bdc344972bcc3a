// The two ways to the mischief news: Vizo beside the scene, and his line in the menu.
#include "config/tables/Hud.h"
#include "core/analytics/events/InteractionEvents.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/HudIcon.h"
#include "hud/frame/WindowDoor.h"
#include "hud/menu/HudMenuEntry.h"
#include "social/stealing/MischiefNews.h"
#include "social/stealing/StealingManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// Shared by the icon, its urgency and the HUD asset, so that they agree. The pending count is
// asked for only once stealing is unlocked and online.
static bool HasMischiefToTell(IContext& context) {
    return context.Resolve<StealingManager>()->IsEnvironmentReady() &&
           context.Resolve<MischiefNews>()->GetRecentStealsPendingCount() > 0;
}

class VizoHud : public HudIcon {
public:
    DESCRIBED;

    void Init(IContext& context) override {
        HudIcon::Init(context);
        SetBadge(context.Resolve<GameNotificationManager>()->Leaf(NotifierType::VizoNotifier));
        // Thefts can become known while the icon is hidden, so a rise in the pending count has to
        // trigger a fresh check.
        context.Resolve<MischiefNews>()->PendingStealsIncreased.Add(this, &VizoHud::RefreshVisibility);
    }
    bool IsUrgent() override { return HasMischiefToTell(*_context); }

protected:
    bool ShouldBeShown() override {
        const ScreenType screen = _context->Resolve<IScreensManager>()->TargetScreen();
        return HasAny(ScreenType::FullHudScreen, screen) && HasMischiefToTell(*_context);
    }

    void ButtonAction() override {
        LogInteraction("tap_on_hud", "vizo");
        ShowNews();
    }

private:
    // Waits until the news is over before checking again: reading it may have left nothing
    // pending, and the subscription in Init tells only of increases.
    base::Async<> ShowNews() {
        co_await _context->Resolve<MischiefNews>()->Show();
        RefreshVisibility();
    }
};
DESCRIBE(VizoHud, BASE(HudIcon));

// An empty string stands for no asset; otherwise the row's own Uid is given back.
static std::string VizoView(IContext& context, const HudAssetReferenceConfig& row) {
    return IsOnFullHudScreen(context) && HasMischiefToTell(context) ? row.Uid : "";
}
HUD_ELEMENT("VizoHudAssetReference", VizoView);

// Looser than the icon's condition: the menu line stays while Vizo is locked or the player is
// offline, and VizoLockReason then says why it can't be opened.
static bool IsVizoEnabled(IContext& context) { return context.Resolve<StealingManager>()->IsEnabled(); }

// An empty reason means the door is open. If Vizo is unlocked but not ready, only the connection
// can be missing; otherwise he is still locked.
static std::string VizoLockReason(IContext& context) {
    const auto stealing = context.Resolve<StealingManager>();
    if (stealing->IsEnvironmentReady()) return "";
    return stealing->IsLogicallyReady() ? "OFFLINE_NO_INTERNET_SUBTITLE" : WindowDoor::OpensLater;
}

static base::Async<> OpenMischiefNews(IContext& context) { return context.Resolve<MischiefNews>()->Show(); }

WINDOW_DOOR(VizoSocial, {.lockReason = VizoLockReason, .open = OpenMischiefNews});
MENU_ENTRY("Vizo", 50,
           {.icon = "vizo_portrait",
            .titleId = "MENU_VIZO_TITLE",
            .badge = "VizoNotifier",
            .window = ModalsType::VizoSocial,
            .isShown = IsVizoEnabled});

}  // namespace Zelk
