#pragma once

#include "core/text/ILocalizationManager.h"
#include "level/boosters/BoosterLook.h"
#include "level/boosters/ExtraBoostersHelper.h"
#include "level/hud/SuperBoostPanelController.h"
#include "logic/locks/ILockManager.h"
#include "match3/rules/SuperBoostMeter.h"

namespace Zelk {

// Combining special tiles fills a meter, and a full one brings a colour bomb: when the player asks for it, or at the
// end of a won level.
class SuperBoostSystem : public base::Service, public IContextInitializable {
public:
    static constexpr const char* SuperBoostLockId = "superboost";

    void InitializeByContext(IContext& context) override;
    void ResetOnRetry();

    float CurrentProgress() const { return _meter.Progress(); }
    bool AllowedToUse() const { return _enabled && _meter.AllowedToUse(); }
    // The stars come from that cell.
    void AddProgress(float amount, Coords from);
    // To that value, for a lesson; a full meter stays full.
    void UpdateProgress(float value);
    // Plays a recorded use again, full or not. It is not recorded a second time.
    base::Async<> TriggerSupperBoostOnReplay(Coords cell);

private:
    void OnCharged(const ActionTryIncrementSuperBoost& used);
    void OnGrown(engine::Vec2 from);
    void OnUsedInBonusTime(Coords cell);
    void OnButton();
    base::Async<> UseSuperBoost(Coords cell);
    base::Async<> SendBomb(Coords cell);
    void ResetProgress();

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<ExtraBoostersHelper> _extraBoosters;
    base::Ref<SuperBoostPanelController> _panel;
    base::Ref<IConfig> _config;
    base::Ref<ILockManager> _locks;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<ILocalizationManager> _localization;
    BoosterLook _look;

    SuperBoostMeter _meter;
    bool _enabled = false, _isUsing = false;
};

}  // namespace Zelk
