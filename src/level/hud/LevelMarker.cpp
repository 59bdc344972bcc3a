/*
 * Fills a level's plate and shows at most one of its stage objects, the one for the stage reached.
 */
#include "level/hud/LevelMarker.h"

namespace Zelk {

DESCRIBE(LevelScreenPOIMarker, BASE(engine::Component), FIELD(_index), FIELD(_background), FIELD(_icon),
         FIELD(_animator), FIELD(_progress));

void LevelScreenPOIMarker::Setup(int index, bool shouldAnimate, int levelStage) {
    _index->text = std::to_string(index);
    _animator->SetEnabled(shouldAnimate);
    // Stage 0 gives -1 and shows none; with 3 objects, stage 2 shows the second and stage 5 the
    // third.
    const int shown = std::min(levelStage, int(_progress.size())) - 1;
    for (int stage = 0; stage < int(_progress.size()); stage++) _progress[size_t(stage)]->SetActive(stage == shown);
}

void LevelScreenPOIMarker::SetIcon(const std::string& sprite) {
    _icon->sprite = engine::Asset<engine::Sprite>(sprite);
    _icon->Owner().SetActive(true);
}

}  // namespace Zelk
