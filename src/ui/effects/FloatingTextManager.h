/*
 * Declares the component behind IFloatingTextManager, which holds the prefab, the one clone made
 * of it and what that clone was last asked to float over.
 */
#pragma once

#include "core/context/IContext.h"
#include "core/text/ILocalizationManager.h"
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
    base::Ref<FloatingTextEffect> _floatingTextPrefab;
    base::Ref<engine::SceneObject> _floatingTextDefaultAnchor;
    base::Ref<IContext> _context;
    // Empty until the first request.
    base::Ref<FloatingTextEffect> _text;
    // Compared only while the text is active; otherwise an old value has no effect.
    base::Ref<engine::SceneObject> _target;
};

}  // namespace Zelk
