#pragma once

#include "core/context/IContext.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Zelk {

// An entry of a menu. One that is locked is grey, says why, and has no badge.
class HudMenuItemBase : public engine::Component {
public:
    DESCRIBED;

    virtual void Init(IContext&) {}
    virtual bool ShouldBeShown() const { return true; }
    virtual void Refresh();
    void SetupCloseCallback(base::Delegate<> callback) { _callback = std::move(callback); }

protected:
    virtual bool IsLocked() const { return false; }
    virtual std::string GetLocalizedLockReason() const { return "Not implemented"; }
    virtual void OnClickAction() { _callback(); }

private:
    base::Ref<engine::Button> _button;
    base::Ref<engine::Label> _lockReasonText;  // its parent is there only while it is locked
    base::Ref<engine::SceneObject> _notifierHolder;
    base::Delegate<> _callback;
};

}  // namespace Zelk
