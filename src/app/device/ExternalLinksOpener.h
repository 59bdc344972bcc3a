/*
 * Turns one of the game's own pages into an address and opens it. The config, the URL opener and
 * the player keeper are fetched in InitializeByContext, which must run before AddressOf or Open is
 * called.
 */
#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "core/device/IUrlOpener.h"
#include "player/IPlayerKeeper.h"
#include "services/IExternalLinksOpener.h"

namespace Zelk {

class ExternalLinksOpener : public base::Service, public IExternalLinksOpener, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    std::string AddressOf(OwnPage page) const override;
    void Open(OwnPage page) override { _urlOpener->OpenUrl(AddressOf(page)); }

private:
    std::string SupportAddress(const std::string& format) const;

    base::Ref<IConfig> _config;
    base::Ref<IUrlOpener> _urlOpener;
    base::Ref<IPlayerKeeper> _accountManager;
};

}  // namespace Zelk
