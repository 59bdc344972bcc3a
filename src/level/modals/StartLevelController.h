#pragma once

#include "hud/frame/IHudEvents.h"
#include "level/LevelStarter.h"
#include "level/boosters/BoosterLook.h"
#include "level/modals/StartLevelViewPresenter.h"
#include "player/ILivesManager.h"
#include "player/Inventory.h"
#include "player/PlayerProfileLocal.h"
#include "ui/modals/InvitingModalsController.h"

namespace Zelk {

// Opens before a level, from the map, and again after a loss. On an event's own map it closes when the event ends.
class StartLevelController : public InvitingModalsController<StartLevelViewPresenter> {
public:
    static constexpr int UseBoostModalShowAfterLosses = 2;

    void SetupAsStartLevel(std::string levelUid);
    // It shows what was still missing, and ends with exactly one of the two calls.
    void SetupAsRetryLevel(std::shared_ptr<Level> level, const GoalState& goalsLeft, base::Delegate<> retry,
                           base::Delegate<> exit);
    using ModalsController::Setup;

    int DisplayPriority() const override { return 1700; }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }
    // It does not open before it knows what the level asks for.
    bool IsReady() const override { return BaseController::IsReady() && !_isLoading; }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;
    void OnPostHide() override;
    bool IsInvitationOpen() const override;
    virtual void SetupView();
    virtual LevelRemoteData StartData(const std::string& levelUid) const { return _loader->StartDataOf(levelUid); }
    virtual std::string Title() const;
    virtual void StartLevel(const std::string& levelUid) { _starter->StartLevel(levelUid); }

private:
    base::Async<> Load();
    base::Async<> WaitForLives();
    base::Async<> WatchVideo();
    std::string VideoPlacement() const;
    void ShowAdditions();
    HudMapEvent MapEvent() const;  // without a uid on the road
    void Leave();
    void Play();
    base::Async<> TryAgain();
    base::Async<> Detour(std::function<base::Async<>()> way);
    base::Async<> ShowAdReward();
    void RefreshBoosters();
    std::string SuggestBooster();
    void OnBooster(const BoosterViewData& booster);
    base::Async<> PurchaseBooster(std::string uid);
    void OnBoostersChanged(const std::string&);
    Inventory& Things() const;

    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILivesManager> _livesManager;
    base::Ref<IBoosterManager> _boosterManager;
    base::Ref<ILevelLoader> _loader;
    base::Ref<LevelStarter> _starter;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<PlayerProfileLocal> _profile;
    BoosterLook _look;

    std::string _levelUid, _mapEventUid;
    std::shared_ptr<Level> _level;
    GoalState _goalsLeft;
    std::vector<std::string> _boosterUids;
    base::Delegate<> _retryCallback, _exitCallback;
    bool _isRetry = false, _isLoading = false;
    bool _playsOnReturn = false;  // the player has tapped Play in the window that had its place
    bool _isWatching = false;
    bool _isFirstUseBoostShowOnThisSession = true;
    int _lastUseBoostLoseStreakShow = 0;
};

}  // namespace Zelk
