#include "ui/effects/FloatingTextManager.h"

#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(FloatingTextManager, BASE(engine::Component), FIELD(_floatingTextPrefab), FIELD(_floatingTextDefaultAnchor));

void FloatingTextManager::InitializeByContext(IContext& context) {
    _context = &context;
    if (auto screens = context.Find<IScreensManager>()) {
        screens->OnScreenChangingStarted.Add(this, [this](ScreenType, ScreensController*) { HideAll(); });
    }
}

// What was said about one screen has no place on the next.
void FloatingTextManager::HideAll() {
    for (const auto& shown : std::vector(_shown)) {
        if (shown.text) shown.text->Owner().SetActive(false);
    }
}

FloatingTextEffect& FloatingTextManager::ShowFloatingTextWithCurrency(const std::string& currency,
                                                                      engine::SceneObject* target,
                                                                      const std::string& textId,
                                                                      const TextArguments& args) {
    std::erase_if(_shown, [](auto& shown) { return !shown.text; });
    for (auto& shown : _shown) {
        if (target && shown.target == target) return *shown.text;
    }
    if (!_pool) _pool = std::make_unique<engine::GoPool>(_floatingTextPrefab->Owner(), &Owner());
    auto& text = _pool->Spawn<FloatingTextEffect>();
    _shown.push_back({&text, target});
    // Asked for only now: this manager is there before the texts are.
    const auto localization = _context ? _context->Find<ILocalizationManager>() : nullptr;
    text.FloatingText().text = !localization  ? textId
                               : args.empty() ? localization->getLocalizedText(textId)
                                              : localization->getLocalizedTextWithArgs(textId, args);
    text.PlayFloatingAnimation(target && target->IsActive() ? target : _floatingTextDefaultAnchor.Get(), currency,
                               {this, &FloatingTextManager::OnComplete});
    return text;
}

void FloatingTextManager::OnComplete(FloatingTextEffect& text) {
    std::erase_if(_shown, [&](auto& shown) { return shown.text == &text; });
    _pool->Release(text.Owner());
}

}  // namespace Zelk
