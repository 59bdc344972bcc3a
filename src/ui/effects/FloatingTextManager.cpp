/*
 * Keeps one floating text and plays it again for later requests. The first request clones it from
 * the prefab; each request then either returns the text already floating over the same target, or
 * rewrites it and lets the effect place and play it. A change of screen switches the text off,
 * which also lets the same target be served anew.
 */
#include "ui/effects/FloatingTextManager.h"

#include "engine/scene/Template.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(FloatingTextManager, BASE(engine::Component), FIELD(_floatingTextPrefab), FIELD(_floatingTextDefaultAnchor));

void FloatingTextManager::InitializeByContext(IContext& context) {
    _context = &context;
    // What was said about one screen has no place on the next.
    if (auto screens = context.Find<IScreensManager>()) {
        screens->OnScreenChangingStarted.Add(this, [this](ScreenType, ScreensController*) {
            if (_text) _text->Owner().SetActive(false);
        });
    }
}

FloatingTextEffect& FloatingTextManager::ShowFloatingTextWithCurrency(const std::string& currency,
                                                                      engine::SceneObject* target,
                                                                      const std::string& textId,
                                                                      const TextArguments& args) {
    if (!_text) _text = &engine::Clone(*_floatingTextPrefab, &Owner());
    // A null target does not stop here, so requests without a target replace each other at once.
    if (target && _target == target && _text->Owner().Active()) return *_text;
    _target = target;
    // Asked for only now: this manager is there before the texts are.
    const auto localization = _context ? _context->Find<ILocalizationManager>() : nullptr;
    // Without a localization manager the id itself is shown.
    _text->FloatingText().text = !localization  ? textId
                                 : args.empty() ? localization->getLocalizedText(textId)
                                                : localization->getLocalizedTextWithArgs(textId, args);
    // An inactive target gives way to the default anchor, yet it stays in _target, so asking for
    // it again while the text floats changes nothing.
    _text->PlayFloatingAnimation(target && target->IsActive() ? target : _floatingTextDefaultAnchor.Get(), currency);
    return *_text;
}

}  // namespace Zelk
