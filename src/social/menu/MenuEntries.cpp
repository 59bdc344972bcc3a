// The lines of the side menu that lead to what lies below the features, or behind one of the HUD's interfaces.
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/HudDoors.h"
#include "hud/frame/WindowDoor.h"
#include "hud/menu/HudMenuEntry.h"
#include "services/IExternalLinksOpener.h"
#include "services/helpdesk/HelpDeskManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {
namespace {

// Ignores the context, so an entry that takes this as its isShown stays registered but gets the
// same "no" each time it is asked.
bool Never(IContext&) { return false; }

// --- The store ---

std::optional<HudMenuEntry::Face> WhatWaitsInStore(IContext& context) {
    struct Tile {
        const char *badge, *icon, *titleId;
    };
    constexpr Tile tiles[] = {{"Basket", "basket_small", "MENU_IAP_BUTTON_TITLE_CLAIM_BASKET"},
                              {"DailyTrivia", "icon_trivia", "MENU_IAP_BUTTON_TITLE_DAILY_TRIVIA"},
                              {"TipJar", "tipjar_small", "MENU_IAP_BUTTON_TITLE_TIP_JAR"}};
    // The order of the tiles is their priority: the first whose badge node has a status of 1 or
    // more gives the face. With both Basket and TipJar waiting, the basket is shown.
    for (const auto& [badge, icon, titleId] : tiles) {
        if (context.Resolve<GameNotificationManager>()->Node(badge).GetStatus() >= 1)
            return HudMenuEntry::Face{icon, titleId};
    }
    return {};
}

// The menu comes back afterwards, unless the player has gone elsewhere.
base::Async<> GetCoins(IContext& context) {
    // Made before the store opens, so that the check after the visit can tell whether the player
    // has moved elsewhere in between.
    const ScreenStay stay(context);
    AudioProxy::PlaySound("MenuButton_GetCoins");
    auto visit = VisitStore(context, {.purchasePath = "menu", .followBadges = true});
    // Without this wait the menu would be entered at once, while the visit is still going on.
    co_await visit;
    if (stay.IsUndisturbed()) EnterWindow(context, ModalsType::Menu);
}

// --- Other players ---

std::string TeamLockReason(IContext& context) { return LockReasonOf(context, ModalsType::Social); }

base::Async<> OpenWebChat(IContext& context) {
    context.Resolve<IModalsBuilder>()->Open(ModalsType::QrCodeReaderModal);
    // Nothing is waited for here. The co_return makes the function a coroutine, which its Async
    // return type calls for.
    co_return;
}

// An empty address means that there is no group. The LikeUs entry takes this as its isShown, so
// OpenGroup is tied to an address being there.
bool HasGroup(IContext& context) {
    return !context.Resolve<IExternalLinksOpener>()->AddressOf(OwnPage::FacebookGroup).empty();
}

base::Async<> OpenGroup(IContext& context) {
    context.Resolve<IExternalLinksOpener>()->Open(OwnPage::FacebookGroup);
    co_return;
}

// --- Settings and help ---

base::Async<> ContactUs(IContext& context) {
    const auto desk = context.Resolve<HelpDeskManager>();
    // A new answer to a ticket leads straight to the player's tickets; otherwise the general help
    // centre opens.
    desk->HasNewTicketResponse() ? desk->ShowAllMyTickets() : desk->ShowHelpCenter();
    co_return;
}

// Gives its reason whatever the state of the game, and as a text id like the titles below, not as
// finished text.
std::string NotYet(IContext&) { return "MENU_COMING_SOON_REASON"; }

}  // namespace

// clang-format off
MENU_ENTRY("GetCoins", 10, {.icon = "icon_shop", .titleId = "GET_COINS_BUTTON_TITLE", .badge = "Store",
                            .face = WhatWaitsInStore, .open = GetCoins});
MENU_ENTRY("Social", 20, {.icon = "icon_friends", .titleId = "MENU_SOCIAL_TITLE", .window = ModalsType::Social,
                          .needsConnection = true});
MENU_ENTRY("WebChat", 85, {.icon = "icon_mail", .titleId = "MENU_SOCIAL_TITLE", .isShown = Never,
                           .lockReason = TeamLockReason, .open = OpenWebChat});
MENU_ENTRY("Settings", 90, {.icon = "menu_settings", .titleId = "MENU_SETTINGS_TITLE", .badge = "SettingsNotifier",
                            .window = ModalsType::SettingsModal});
MENU_ENTRY("HelpDesk", 100, {.icon = "menu_faq", .titleId = "MENU_CONTACT_TITLE", .badge = "HelpDeskNotifier",
                             .needsConnection = true, .closesMenu = false, .open = ContactUs});
MENU_ENTRY("LikeUs", 120, {.icon = "menu_like", .titleId = "MENU_LIKE_TITLE", .isShown = HasGroup, .isLogged = false,
                           .open = OpenGroup});
// Has neither a window nor an open function, so the lock reason is all that it can offer the
// player.
MENU_ENTRY("ComingSoon", 1000, {.icon = "icon_map", .titleId = "COMING_SOON_BUTTON_TITLE", .lockReason = NotYet});
// clang-format on

}  // namespace Zelk
