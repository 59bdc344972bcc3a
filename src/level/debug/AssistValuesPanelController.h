#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "level/GameController.h"

#include <deque>

namespace Zelk {

// Shows a developer what the assist aims at, and what it has chosen in the last turns.
class AssistValuesPanelController : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;
    static constexpr size_t LogsLimit = 30;

    void InitializeByContext(IContext& context) override;
    // Nothing, the aim, the log too, a background behind it, and nothing again.
    void LoggerToggleButtonHandler();

private:
    void OnTurn(const ComputedTurn& turn);
    void Refresh();

    base::Ref<engine::Label> _assistEfficiencyText, _assitLogText;
    base::Ref<engine::SceneObject> _loggerBackgroundImage;
    base::Ref<GameController> _game;
    std::deque<std::string> _assistLogQueue;
    int _displayMode = 0, _loggedAttempt = 0;
};

}  // namespace Zelk
