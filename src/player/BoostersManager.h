/*
 * Declares the service behind IBoosterManager, which keeps the periods of free boosters and
 * reports their ends. The end times live in the player's inventory, while the two lists here only
 * remember what is still to be told and what stays free until the level is over.
 * InitializeByContext must come before Init, and Init before the other calls can count on a period
 * being watched.
 */
#pragma once

#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"
#include "player/IBoosterManager.h"
#include "player/IPlayerManager.h"

namespace Zelk {

class BoostersManager : public base::Service,
                        public IBoosterManager,
                        public IContextInitializable,
                        public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;
    // Once the player is there, and again for another one.
    void Init();
    void FollowClock();  // a period that was over may run again

    bool IsInfiniteBoosterActive(const std::string& booster) override;
    int64_t GetTimeLeft(std::string_view booster) const override;
    int64_t GetMinutesLeft(std::string_view item) const override;
    void SetInfiniteBoosterTimePeriod(const std::string& booster, int minutes, bool allowNegative) override;
    void EquipInfiniteBooster(const std::string& booster) override;
    bool StartedLevelWithBoosters(const std::vector<std::string>& boosters) override;
    void SpendEquippedAutoBoosters(const std::string& booster) override;
    void RestoreEquippedAutoBooster(const std::string& booster) override;
    void OnLevelEndCleanup() override;

private:
    // Handler of the inventory's event for added items; its parameters only fit the event's
    // signature.
    void CheckInfinitePowerUpsInInventory(const std::string&, int64_t);
    void TellOfBooster(const std::string& booster);
    void TellOfSpentBooster(const std::string& booster);
    // Does nothing for a booster without time left or one that is already in _running.
    void WaitForEnd(const std::string& booster);
    void Update();
    // Expects that the booster has been taken out of _running.
    void OnPeriodEnd(const std::string& booster);

    base::Ref<IPlayerManager> _playerManager;
    base::Ref<MessageDispatcher> _messages;
    std::vector<std::string> _running;        // their end is still to be told
    std::vector<std::string> _untilLevelEnd;  // their time ended during the level
};

}  // namespace Zelk
