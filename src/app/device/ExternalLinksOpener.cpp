#include "app/device/ExternalLinksOpener.h"

#include "base/Format.h"
#include "config/tables/Social.h"
#include "core/context/Services.h"
#include "core/device/PlatformUtil.h"
#include "core/log/ShortId.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(ExternalLinksOpener, IExternalLinksOpener);

namespace {

constexpr const char *facebookPackage = "com.facebook.katana", *instagramPackage = "com.instagram.android";

}  // namespace

void ExternalLinksOpener::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _urlOpener = context.Resolve<IUrlOpener>();
    _accountManager = context.Resolve<IPlayerKeeper>();
}

std::shared_ptr<const SocialConfig> ExternalLinksOpener::Links() const { return _config->GetDefault<SocialConfig>(); }

void ExternalLinksOpener::Open(const std::string& url) { _urlOpener->OpenUrl(url); }

void ExternalLinksOpener::Open(const char* package, const std::string& appUri, const std::string& url) {
    Open(PlatformUtil::Facts().IsPackageInstalled(package) ? appUri : url);
}

void ExternalLinksOpener::OpenFacebook() {
    Open(facebookPackage, Links()->GameFacebookAppUri, Links()->GameFacebookUrl);
}

void ExternalLinksOpener::OpenFacebookGroup() {
    Open(facebookPackage, Links()->GameFacebookAppGroupUri, Links()->GameFacebookGroupUrl);
}

void ExternalLinksOpener::OpenCommunityPage() { Open(Links()->GameCommunityPageUrl); }

void ExternalLinksOpener::OpenDiscordGroup() { Open(Links()->GameDiscordGroupUrl); }

void ExternalLinksOpener::OpenInstagram() {
    if (PlatformUtil::Facts().isPhone) Open(instagramPackage, Links()->GameInstagramAppUri, Links()->GameInstagramUrl);
}

void ExternalLinksOpener::OpenTermsOfService() { Open(Links()->TermsOfServiceUrl); }

void ExternalLinksOpener::OpenSupport() {
    const auto& facts = PlatformUtil::Facts();
    const auto player = _accountManager->LocalPlayer();
    auto text = [](bool value) { return value ? "True" : "False"; };
    Open(base::Format(Links()->SupportUrl, ShortId(_accountManager->UserId()), facts.FullAppVersion(), facts.platform,
                      text(player->IsPayer()), text(player->IsWhale())));
}

}  // namespace Zelk
