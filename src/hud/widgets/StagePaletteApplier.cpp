/*
 * Dresses the pictures and texts of a view for a stage. The static methods find the appliers below
 * the view, inactive ones included, and each picks its entry from its own lists.
 */
#include "hud/widgets/StagePaletteApplier.h"

#include "engine/scene/SceneObject.h"

namespace Zelk {

DESCRIBE(StagePaletteApplier, BASE(engine::Component), FIELD(sprites), FIELD(colors));

void StagePaletteApplier::Apply(engine::SceneObject& view, Stage stage) {
    for (const auto* applier : view.GetComponentsInChildren<StagePaletteApplier>(true)) applier->Apply(stage);
}

void StagePaletteApplier::ApplyDifficulty(engine::SceneObject& view, int difficulty) {
    constexpr Stage stages[] = {Stage::Good, Stage::Best, Stage::Better, Stage::Complete};
    // A negative difficulty becomes a huge size_t, so -1 falls back to Good just as 4 does.
    Apply(view, size_t(difficulty) < std::size(stages) ? stages[difficulty] : Stage::Good);
}

// A stage that a list does not reach looks like the first.
void StagePaletteApplier::Apply(Stage stage) const {
    // The list must not be empty, which the callers below check first. With two entries, a stage
    // of value 2 takes entry 0.
    const auto of = [stage](const auto& list) { return list[size_t(stage) < list.size() ? size_t(stage) : 0]; };
    if (auto* image = GetComponent<engine::Image>()) {
        if (!sprites.empty()) image->sprite = engine::Asset<engine::Sprite>(of(sprites));
        if (!colors.empty()) image->color = of(colors);
    } else if (auto* label = GetComponent<engine::Label>(); label && !colors.empty()) {
        label->outlineColor = of(colors);
    }
}

}  // namespace Zelk
