/*
 * Pops a text up, holds it and fades it out; the end of the fade calls Hide, so a caller of Say
 * need not.
 */
#include "level/hud/LevelBanner.h"

#include "engine/motion/Tween.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(LevelBanner, BASE(ContextedUiBehaviour), FIELD(_body), FIELD(_text));

void LevelBanner::InitWithContextInternal(IContext& context) {
    _localization = context.Resolve<ILocalizationManager>();
    _body->SetActive(false);
}

// A new word takes the place of the one before.
void LevelBanner::Say(const std::string& textId, float seconds) {
    LazyInit();
    // A fade left from the last word would otherwise hide the new one.
    Tween::KillAll(*_body);
    _text->text = _localization->getLocalizedText(textId);
    _body->SetActive(true);
    _body->SetLocalScale({0.3f, 0.3f, 1});
    _body->GetOrAddComponent<engine::CanvasGroup>().alpha = 1;
    Tween::Scale(*_body, 1, 0.35f).SetEase(engine::Ease::OutBack, 2.2f);
    // With the default 0.8 s the fade begins at 1.15 s, after growing and holding, and Hide
    // follows at 1.4 s.
    Tween::Fade(*_body, 0, 0.25f).SetDelay(0.35f + seconds).OnComplete(this, &LevelBanner::Hide);
}

void LevelBanner::Hide() {
    Tween::KillAll(*_body);
    _body->SetActive(false);
}

}  // namespace Zelk
