#pragma once

#include "engine/motion/Animator.h"
#include "ui/views/ViewPresenter.h"

namespace Zelk {

class IPalette;

// The view of a modal. The Animator beside it plays "Show" and "Hide"; the view stays until it has left.
class ModalsViewPresenter : public ViewPresenter {
public:
    DESCRIBED;

    void Show() override;
    void Hide() override;
    void ImmediateHide();
    // In the colours of an event, as far as the PaletteApplier beside it knows its parts.
    virtual void ApplyPalette(const IPalette* palette);
    bool IsDestroyable() const { return _destroyable; }

protected:
    void OnCreate() override;

private:
    void OnHidden();            // its way out has ended, unless it was shown again meanwhile
    bool _destroyable = false;  // seen so seldom that its view is not worth keeping
    bool _isHiding = false;
};

// One whose contents make an entrance of their own: their animator hears "Intro" whenever it opens.
class ModalsWithIntroAnimViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

protected:
    void OnShow() override;

    base::Ref<engine::Animator> _animator;
};

}  // namespace Zelk
