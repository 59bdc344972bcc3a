#pragma once

#include "level/LevelController.h"

namespace Zelk {

// A level of the pop-up city. It leads back to the city's map while that can be entered, and otherwise home.
class PopupCityEventLevelController : public LevelController {
protected:
    bool CanRetryLevelAfterLose() const override;
    void OnConfirmedLevelExitWithoutRetry() override;
    ScreenType FallbackScreen() const override;
};

}  // namespace Zelk
