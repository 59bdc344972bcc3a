#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "level/debug/AssistValuesPanelController.h"
#include "level/debug/IForceWinLosable.h"

namespace Zelk {

class LevelController;

// Buttons that bend the level on the screen. A button opens it in a debug build, the play step "cheats" in any.
class LevelControllerDebugMenu : public engine::Component {
public:
    DESCRIBED;

    // Made when it is first asked for. It stays with the level's screen.
    static void Toggle(LevelController& level);

private:
    void Init(LevelController& level);
    void AddButton(const std::string& name, std::function<void(IForceWinLosable&)> action);

    base::Ref<engine::SceneObject> _panel, _buttons, _buttonTemplate;
    base::Ref<engine::Label> _randomSeed;
    base::Ref<engine::TextInput> _customMoves;
    base::Ref<AssistValuesPanelController> _assist;
    base::Ref<IForceWinLosable> _levelController;
};

}  // namespace Zelk
