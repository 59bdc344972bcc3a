#pragma once

#include "core/context/IContext.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace Zelk {

class LocalizedText;

// The button that leads to the next level, in the colours of that level's difficulty.
class LevelFlowButton : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);

    void ShowNextLevel();  // of the player's location
    void ShowText(const std::string& textId, const std::string& argument = {});

private:
    void OnTap();
    void Decorate(int difficulty);

    base::Ref<engine::Button> _button;
    base::Ref<LocalizedText> _levelText, _difficultyText;
    base::Ref<engine::SceneObject> _difficultyPlate;
    base::Ref<IContext> _context;
};

}  // namespace Zelk
