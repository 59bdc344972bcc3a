#pragma once

#include "core/text/ILocalizationManager.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Shows above the board what a voice says: a word for a fine move.
class LevelBanner : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void Say(const std::string& textId, float seconds = 0.8f);
    void Hide();

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    base::Ref<engine::SceneObject> _body;
    base::Ref<engine::Label> _text;
    base::Ref<ILocalizationManager> _localization;
};

}  // namespace Zelk
