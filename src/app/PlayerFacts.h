/*
 * Declares the service through which views read the player's balance, place and episodes without
 * knowing the managers behind it.
 */
#pragma once

#include "core/context/IContext.h"
#include "core/text/ILocalizationManager.h"
#include "player/IPlayerManager.h"
#include "player/wallet/IWalletManager.h"
#include "ui/views/IPlayerFacts.h"

namespace Zelk {

// Answers the interface from the player's record, and tells the themes what the player has unlocked.
class PlayerFacts : public base::Service, public IPlayerFacts, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    int64_t Balance(const std::string& currencyUid) const override;
    std::string RewardText(const std::string& currencyUid, int64_t amount) const override;
    std::string CurrentLocationUid() const override { return _players->CurrentLocationUid(); }
    std::string CurrentEpisodeScene() const override;
    std::vector<std::string> OpenedEpisodeScenes() const override;
    bool HasVisitedNewScene() const override;

private:
    // Goes on over several frames after InitializeByContext has returned, so the themes are not
    // set up yet at that point.
    base::Async<> SetupThemes(base::Ref<IContext> context);

    // These four are set by InitializeByContext; before that, no answer above can be given.
    base::Ref<IContext> _context;
    base::Ref<IPlayerManager> _players;
    base::Ref<IWalletManager> _wallet;
    base::Ref<ILocalizationManager> _localization;
};

}  // namespace Zelk
