#pragma once

#include "core/context/IContext.h"
#include "engine/motion/Animator.h"

namespace Zelk {

// A curtain. Its motions "Intro" and "Outro" may say when it covers the screen and when it is gone; without a word it
// is at their end.
class TransitionPrefab : public engine::Component {
public:
    DESCRIBED;

    virtual bool CanBeEnded() const { return true; }
    virtual void Init(const IContext&) {}  // before each Show
    virtual void Show();
    virtual void Hide(bool immediately = false);
    virtual bool IsShown() const { return _isShown; }  // fully
    virtual bool IsVisible() const { return Owner().Active(); }

    // For the motions.
    virtual void OnShown() { _isShown = true; }
    virtual void OnHidden();

private:
    bool _isShown = false;
};

}  // namespace Zelk
