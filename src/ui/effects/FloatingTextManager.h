#pragma once

#include "core/context/IContext.h"
#include "core/text/ILocalizationManager.h"
#include "engine/motion/GoPool.h"
#include "ui/effects/IFloatingTextManager.h"

namespace Zelk {

// On a canvas of its own in front of all others.
class FloatingTextManager : public engine::Component, public IFloatingTextManager, public IContextInitializable {
public:
    DESCRIBED;

    void InitializeByContext(IContext& context) override;
    FloatingTextEffect& ShowFloatingTextWithCurrency(const std::string& currency, engine::SceneObject* target,
                                                     const std::string& textId, const TextArguments& args) override;

private:
    void HideAll();
    void OnComplete(FloatingTextEffect& text);

    base::Ref<FloatingTextEffect> _floatingTextPrefab;
    base::Ref<engine::SceneObject> _floatingTextDefaultAnchor;
    base::Ref<IContext> _context;
    std::unique_ptr<engine::GoPool> _pool;
    struct Shown {
        base::Ref<FloatingTextEffect> text;
        base::Ref<engine::SceneObject> target;
    };
    std::vector<Shown> _shown;
};

}  // namespace Zelk
