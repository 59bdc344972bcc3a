#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "meta/passport/PassportManager.h"

namespace Zelk {

class SlidingPanel;

// The passport's button at home. For a reveal the booklet flies up from it, takes a stamp, and then opens.
class PassportHud : public engine::Component {
public:
    DESCRIBED;

    void Init(IContext& context);
    base::Async<> RevealGameEvent(std::string gameEventUid);  // done at once if the passport has no stamp for it

private:
    void HudShownHandler(bool shown);
    void ButtonHandler();
    bool CanReveal() const;
    base::Async<> Reveal(PassportTab tab, std::string stampSprite);
    void PlayRevealSound();

    base::Ref<SlidingPanel> _panel;
    base::Ref<engine::Button> _button;
    base::Ref<engine::SceneObject> _notifierWidget;
    base::Ref<engine::Animator> _animator;  // of the flying booklet
    base::Ref<engine::Image> _gameEventIcon;
    base::Ref<engine::SceneObject> _reserveIcon;  // in its place, for a reveal that has no event

    base::Ref<IContext> _context;
    bool _isRevealing = false;
};

}  // namespace Zelk
