#pragma once

#include "config/IConfig.h"
#include "hud/LevelSuccessViewPresenter.h"
#include "level/Level.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// A won level: what it has brought, and on to the next one.
class LevelSuccessController : public BaseModalsController<LevelSuccessViewPresenter> {
public:
    void SetupLevel(std::shared_ptr<Level> level) { _level = std::move(level); }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;
    void PlayOpenningSound() override;

private:
    base::Ref<IConfig> _config;
    std::shared_ptr<Level> _level;
};

}  // namespace Zelk
