/*
 * Finds the address of each of the game's own pages in the default SocialConfig row. The two
 * Facebook pages and the Instagram page become app addresses where the app's package is installed,
 * and the support page has facts about the player and the device written into its format. A page
 * without an address gives an empty string, which the pages:Has binding reads as absent.
 */
#include "app/device/ExternalLinksOpener.h"

#include "base/Format.h"
#include "config/tables/Social.h"
#include "core/context/Services.h"
#include "core/device/PlatformUtil.h"
#include "core/log/ShortId.h"
#include "logic/bindings/BoundMember.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(ExternalLinksOpener, IExternalLinksOpener);

BOUND_MEMBER("pages:Has", [](IExternalLinksOpener& pages, const std::string& page) {
    // A name that does not parse becomes None, whose address is empty, so the answer is false.
    return !pages.AddressOf(base::Parse<OwnPage>(page).value_or(OwnPage::None)).empty();
});

void ExternalLinksOpener::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _urlOpener = context.Resolve<IUrlOpener>();
    _accountManager = context.Resolve<IPlayerKeeper>();
}

// In the app if the device has it.
static std::string AppOr(const std::string& url, const char* package, const std::string& appUri) {
    return PlatformUtil::Facts().IsPackageInstalled(package) ? appUri : url;
}

std::string ExternalLinksOpener::AddressOf(OwnPage page) const {
    constexpr const char *facebook = "com.facebook.katana", *instagram = "com.instagram.android";
    const auto links = _config->GetDefault<SocialConfig>();
    switch (page) {
    case OwnPage::Facebook:
        return AppOr(links->GameFacebookUrl, facebook, links->GameFacebookAppUri);
    case OwnPage::FacebookGroup:
        return AppOr(links->GameFacebookGroupUrl, facebook, links->GameFacebookAppGroupUri);
    case OwnPage::Instagram:
        // On a device that is no phone this page has no address, even with the app installed;
        // InstagramWeb gives the web address on any device.
        return PlatformUtil::Facts().isPhone ? AppOr(links->GameInstagramUrl, instagram, links->GameInstagramAppUri)
                                             : "";
    case OwnPage::InstagramWeb:
        return links->GameInstagramUrl;
    case OwnPage::Community:
        return links->GameCommunityPageUrl;
    case OwnPage::Discord:
        return links->GameDiscordGroupUrl;
    case OwnPage::TermsOfService:
        return links->TermsOfServiceUrl;
    case OwnPage::Support:
        return SupportAddress(links->SupportUrl);
    case OwnPage::None:
        break;
    }
    return "";
}

std::string ExternalLinksOpener::SupportAddress(const std::string& format) const {
    const auto& facts = PlatformUtil::Facts();
    // A local player is needed here, even when pages:Has merely asks about the support page.
    const auto player = _accountManager->LocalPlayer();
    auto text = [](bool value) { return value ? "True" : "False"; };
    // The order of these arguments is a contract with the format in SupportUrl, so a change here
    // needs one in the config too.
    return base::Format(format, ShortId(_accountManager->UserId()), facts.FullAppVersion(), facts.platform,
                        text(player->IsPayer()), text(player->IsWhale()));
}

}  // namespace Zelk
