/*
 * Declares the dialog that offers boosters and a start before a level. Either setup call fills
 * _levelUid and sets or clears the retry fields; showing the dialog then loads the level if none
 * was given, and the answer leads to a retry, a fresh start or the exit.
 */
#pragma once

#include "hud/StartLevelViewPresenter.h"
#include "level/ILevelLoader.h"
#include "player/IBoosterManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class LevelStarter;

// Opens before a level, from the map, and again after a loss.
class StartLevelController : public BaseModalsController<StartLevelViewPresenter> {
public:
    void SetupAsStartLevel(std::string levelUid);
    void SetupAsRetryLevel(std::shared_ptr<Level> level, base::Delegate<> retry, base::Delegate<> exit);
    using ModalsController::Setup;

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;

private:
    base::Async<> SetupView();
    void ShowBoosters();
    void OnBooster(const BoosterViewData& booster);
    void Play();

    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILivesManager> _livesManager;
    base::Ref<IBoosterManager> _boosterManager;
    base::Ref<ILevelLoader> _loader;
    base::Ref<LevelStarter> _starter;
    base::Ref<IFloatingTextManager> _texts;

    std::string _levelUid;
    std::shared_ptr<Level> _level;  // the one that is tried again
    // Empty after SetupAsStartLevel(); Play() then goes to _starter.
    base::Delegate<> _retry, _exit;
    // Set to false at each show; once true, hiding no longer counts as a cancel.
    bool _isAnswered = false;
};

}  // namespace Zelk
