#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "core/device/IUrlOpener.h"
#include "player/IPlayerKeeper.h"
#include "services/IExternalLinksOpener.h"

namespace Zelk {

struct SocialConfig;

class ExternalLinksOpener : public base::Service, public IExternalLinksOpener, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    void OpenFacebook() override;
    void OpenFacebookGroup() override;
    void OpenCommunityPage() override;
    void OpenDiscordGroup() override;
    void OpenInstagram() override;
    void OpenTermsOfService() override;
    void OpenSupport() override;

private:
    std::shared_ptr<const SocialConfig> Links() const;
    void Open(const std::string& url);
    // In the app if the device has it.
    void Open(const char* package, const std::string& appUri, const std::string& url);

    base::Ref<IConfig> _config;
    base::Ref<IUrlOpener> _urlOpener;
    base::Ref<IPlayerKeeper> _accountManager;
};

}  // namespace Zelk
