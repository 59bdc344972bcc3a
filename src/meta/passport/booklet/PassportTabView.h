#pragma once

#include "core/context/IContext.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Label.h"

namespace Zelk {

class PassportModalController;

// A spread of the booklet: its halves "Upper" and "Lower" turn about the spine. It is switched on while it is seen.
class PassportTabView : public engine::Component {
public:
    DESCRIBED;

    void Init(IContext& context, PassportModalController& passport);
    void Show(int pageNumber);
    void Hide();
    void PlayFlip(const std::string& trigger);

    virtual bool CanBeFlipped() const { return true; }  // not while something lies over it
    virtual void PrepareForHideFlipping() {}

protected:
    virtual void OnContextInitialized() {}
    virtual void OnShow() = 0;
    virtual void OnHide() {}

    base::Ref<IContext> _context;
    base::Ref<PassportModalController> _passport;

private:
    base::Ref<engine::Animator> _pageAnimator;
    base::Ref<engine::Label> _pageText;
};

}  // namespace Zelk
