// The actions that lead to a page outside of the game. Conditions can ask whether the player has been there.
#include "core/device/IUrlOpener.h"
#include "logic/actions/SimpleAction.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/IExternalLinksOpener.h"

namespace Zelk {

static void MarkPageVisited(IContext& context, const std::string& marker) {
    // Without a marker there is nothing to record, and the player is not saved.
    if (marker.empty()) return;
    const auto playerManager = context.Resolve<IPlayerManager>();
    playerManager->Player()->MarkAsVisited(marker);
    playerManager->Save();
}

static base::Async<> OpenExternal(IContext& context, ActionParams params) {
    // The visit counts only if the opener reports success. The marker comes from the action's own
    // parameters, so a page without one leaves no trace.
    if (context.Resolve<IUrlOpener>()->OpenUrl(params.Or("url")))
        MarkPageVisited(context, params.Or("visiting_marker"));
    co_return;
}

// One function is made for each page, since the page is a template argument. The visit is recorded
// under the page's own text, without asking whether it opened.
template <OwnPage Page>
static base::Async<> OpenOwnPage(IContext& context, ActionParams) {
    context.Resolve<IExternalLinksOpener>()->Open(Page);
    MarkPageVisited(context, base::ToText(Page));
    co_return;
}

NAMED_ACTION("OpenExternal", OpenExternal);
NAMED_ACTION("OpenFacebook", OpenOwnPage<OwnPage::Facebook>);
NAMED_ACTION("OpenFacebookGroup", OpenOwnPage<OwnPage::FacebookGroup>);
NAMED_ACTION("OpenInstagram", OpenOwnPage<OwnPage::Instagram>);

}  // namespace Zelk
