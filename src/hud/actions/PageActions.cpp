// The actions that lead to a page outside of the game. Conditions can ask whether the player has been there.
#include "core/device/IUrlOpener.h"
#include "logic/actions/SimpleAction.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/IExternalLinksOpener.h"

namespace Zelk {

static void MarkPageVisited(IContext& context, const std::string& marker) {
    if (marker.empty()) return;
    const auto playerManager = context.Resolve<IPlayerManager>();
    playerManager->Player()->MarkAsVisited(marker);
    playerManager->Save();
}

static base::Async<> OpenExternal(IContext& context, ActionParams params) {
    if (context.Resolve<IUrlOpener>()->OpenUrl(params.Or("url")))
        MarkPageVisited(context, params.Or("visiting_marker"));
    co_return;
}

static base::Async<> OpenOwnPage(IContext& context, void (IExternalLinksOpener::*open)(), std::string marker) {
    (*context.Resolve<IExternalLinksOpener>().*open)();
    MarkPageVisited(context, marker);
    co_return;
}

static auto OwnPage(void (IExternalLinksOpener::*open)(), const char* marker) {
    return [open, marker](IContext& context, const ActionParams&) { return OpenOwnPage(context, open, marker); };
}

NAMED_ACTION("OpenExternal", OpenExternal);
NAMED_ACTION("OpenFacebook", OwnPage(&IExternalLinksOpener::OpenFacebook, "Facebook"));
NAMED_ACTION("OpenFacebookGroup", OwnPage(&IExternalLinksOpener::OpenFacebookGroup, "FacebookGroup"));
NAMED_ACTION("OpenInstagram", OwnPage(&IExternalLinksOpener::OpenInstagram, "Instagram"));

}  // namespace Zelk
