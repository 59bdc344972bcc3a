#pragma once

#include "engine/motion/Animator.h"
#include "ui/core/ViewPresenter.h"

namespace Zelk {

// The view of a modal. The Animator beside it plays "Show" and "Hide"; the view stays until it has left.
class ModalsViewPresenter : public ViewPresenter {
public:
    DESCRIBED;

    void Show() override;
    void Hide() override;
    void ImmediateHide();

protected:
    void OnCreate() override;

private:
    void OnHidden();  // its way out has ended, unless it was shown again meanwhile
    bool _isHiding = false;
};

}  // namespace Zelk
