#pragma once

#include "base/Format.h"
#include "ui/effects/FloatingTextEffect.h"

namespace Zelk {

using TextArguments = std::vector<base::FormatArgument>;

// Tells in passing why a button does nothing now, or what one has just got:
//
//     _texts->ShowFloatingText(&_button->Owner(), "OFFLINE_CONNECTION_PROBLEM");
class IFloatingTextManager {
public:
    virtual ~IFloatingTextManager() = default;

    // Over the target, or in the middle of the screen without one. The next text takes the place of the last; while one
    // floats over a target, that one is returned and no other comes there.
    FloatingTextEffect& ShowFloatingText(const std::string& textId, const TextArguments& args = {}) {
        return ShowFloatingTextWithCurrency("", nullptr, textId, args);
    }
    FloatingTextEffect& ShowFloatingText(engine::SceneObject* target, const std::string& textId,
                                         const TextArguments& args = {}) {
        return ShowFloatingTextWithCurrency("", target, textId, args);
    }
    virtual FloatingTextEffect& ShowFloatingTextWithCurrency(const std::string& currency, engine::SceneObject* target,
                                                             const std::string& textId,
                                                             const TextArguments& args = {}) = 0;
};

}  // namespace Zelk
