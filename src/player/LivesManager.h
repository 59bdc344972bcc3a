#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/wallet/IWalletManager.h"

namespace Zelk {

class LivesManager : public base::Service,
                     public ILivesManager,
                     public IContextInitializable,
                     public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;
    // Once the wallet is there: grants what fell due while the game was closed, and goes on from there each frame.
    void Init();

    int NumberOfLives() const override;
    int MaxLives() const override;
    bool IsInfiniteLivesActive() const override;
    int64_t TimeTillLifeRefill() const override;
    int64_t TimeTillAllLivesRefill() const override;
    int64_t TimeTillInfiniteLivesEnd() const override;
    void AddLife(const LivesData& livesData) override;
    void SpendLife(bool hidden) override;
    int LossStreak() const override;
    void AddLossToStreak() override;
    void ResetLossStreak() override;
    bool LifeLifterApplied() const override;
    void ApplyLifeLifter() override;

private:
    void SetupConfig(const ConfigUpdate& update);
    void ReadConfig();
    void Update();
    void FollowPlayer();
    void CheckForNegativeLives();
    void UpdateRefilling();
    void RefillDueLives(int64_t now);
    void UpdateInfiniteLives();
    void ApplyInfiniteLivesFromInventory(const std::string&, int64_t);

    base::Ref<IWalletManager> _walletManager;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IConfig> _config;
    std::weak_ptr<Player> _followed;  // whose inventory is listened to

    int64_t _refillDurationInSec = 0;  // nothing is refilled before the table says how fast
    int _lifeLifterExtraLives = 2;
    bool _isRefilling = false;
    bool _isInfinite = false;
};

}  // namespace Zelk
