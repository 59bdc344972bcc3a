#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "player/Location.h"

namespace Zelk {

// Harder levels have other colours. Each of these dresses the picture or the text beside it; its lists go by Stage.
class StagePaletteApplier : public engine::Component {
public:
    DESCRIBED;
    std::vector<std::string> sprites;
    std::vector<engine::Color> colors;  // a picture's own, or a text's outline

    // All of them in a view.
    static void Apply(engine::SceneObject& view, Stage stage);
    static void ApplyDifficulty(engine::SceneObject& view, int difficulty);  // as the row of a level has it

private:
    void Apply(Stage stage) const;
};

}  // namespace Zelk
