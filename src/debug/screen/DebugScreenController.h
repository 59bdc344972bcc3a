#pragma once

#include "debug/panels/DebugPanelController.h"

namespace Zelk {

struct QuestConfig;
namespace FBConfig {
struct QuestObjectiveConfig;
}

// The panels of the debug screen, one over the other; the lowest is the menu.
class DebugScreenController : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context, std::function<void()> exitCallback);

    void ShowPanel(const std::string& panelId);
    void OnBackClicked();  // closes the uppermost panel, and leaves the screen with the menu
    IContext& Context() const { return *_context; }

    // What was chosen last, for the panel that shows its details.
    std::shared_ptr<const QuestConfig> LastQuestConfig;
    std::shared_ptr<const FBConfig::QuestObjectiveConfig> LastQuestObjective;

private:
    void Open(const std::string& title, const DebugPanel& panel);
    void ShowTop();

    base::Ref<IContext> _context;
    std::function<void()> _closeCallback;
    base::Ref<engine::SceneObject> _panelsRoot;
    base::Ref<engine::Label> _title;
    std::vector<base::Ref<engine::SceneObject>> _panels;
};

}  // namespace Zelk
