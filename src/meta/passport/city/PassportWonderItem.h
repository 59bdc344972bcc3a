#pragma once

#include "core/context/IContext.h"
#include "engine/motion/Animator.h"
#include "meta/city/wonders/WonderRestoreButton.h"
#include "ui/images/AsyncLoadableImage.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// One wonder on a city's page: faded, and with a gift box, until it is restored.
class PassportWonderItem : public engine::Component {
public:
    DESCRIBED;
    base::Event<PassportWonderItem&> Clicked, GiftboxClicked;  // the first for a wonder that stands
    base::Event<> RestoreClicked, GoClicked;

    // A wonder that the last win has brought is revealed, this one time.
    void Setup(IContext& context, const Wonder& wonder);
    void SetAsNextWonder(bool previousJustRevealed);
    const Wonder& Shown() const { return _wonder; }
    bool IsRestored() const { return _wonder.Restored || _justRevealed; }

protected:
    void OnCreate() override;

private:
    void ButtonHandler();

    base::Ref<engine::Button> _button, _giftboxButton, _goButton;
    std::vector<base::Ref<AsyncLoadableImage>> _wonderIcons;
    base::Ref<engine::SceneObject> _hiddenWonderView, _lockedLocationWonderView, _revealedWonderView;
    base::Ref<LocalizedText> _wonderItemText;
    base::Ref<engine::Animator> _goButtonAnimator, _checkmarkAnimator;
    base::Ref<WonderRestoreButton> _wonderRestoreButton;

    Wonder _wonder;
    bool _justRevealed = false, _isLocationLocked = false;
};

}  // namespace Zelk
