#pragma once

#include "config/IConfig.h"
#include "level/Level.h"
#include "level/modals/LevelSuccessViewPresenter.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// A won level: what it has brought, and on to the next one.
class LevelSuccessController : public BaseModalsController<LevelSuccessViewPresenter> {
public:
    void SetupLevel(const Level& level, int score);

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnPostHide() override;
    void PlayOpenningSound() override;

private:
    void GoOn();

    base::Ref<IContext> _services;
    base::Ref<IConfig> _config;
    base::Ref<ILocalizationManager> _localization;
    std::string _levelUid;
    LevelSuccessViewPresenter::Result _result;
};

}  // namespace Zelk
