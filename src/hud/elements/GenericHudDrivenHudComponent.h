#pragma once

#include "base/Hold.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class GenericHudManager;
class HudSlotsManager;
struct HudAssetReferenceConfig;

// Something in one of the two columns. It comes and goes with the HUD, in the slot that the table HudConfig has for its
// SlotUid. Most are a HudIcon.
class GenericHudDrivenHudComponent : public engine::Component {
public:
    DESCRIBED;
    std::string SlotUid;  // empty: it stays where it was put

    virtual void Init(IContext& context);
    bool IsShown() const { return _isShown; }
    bool IsWanted() { return ShouldBeShown(); }
    virtual bool HasPrizeToClaim() { return false; }  // then it yields its slot to nobody, and takes that of others
    virtual bool IsUrgent() { return false; }         // its time runs out, or only it tells why something is gone
    bool MustBeSeen() { return _forceShow.Any() || HasPrizeToClaim() || IsUrgent(); }

    void TryToShow();
    void TryToHide();
    void ForceHide(bool destroying);  // at once, and without OnHide
    void RefreshVisibility();         // for when its own data have changed
    void ConnectionStatusChangedHandler(bool reachable);
    void SetSide(float outwards) { _outwards = outwards; }  // -1 on the left, 1 on the right

protected:
    virtual bool ShouldBeShown() = 0;
    virtual void OnWanted() {}  // it asks for a place, or keeps it: the time to know whether a prize waits
    virtual void OnShow() {}
    virtual void OnHide() {}
    virtual void ButtonAction() = 0;

    base::Hold ForceShow() { return _forceShow.Take("element"); }  // it stays, although the HUD goes
    void OnDestroy() override;

    base::Ref<engine::SceneObject> _body;  // slides in and out; without one it comes and goes at once
    base::Ref<engine::Button> _button;
    base::Ref<IContext> _context;
    base::Ref<GenericHudManager> _hud;

private:
    void ButtonHandler();
    void HudShownHandler(bool hudShown) { hudShown ? TryToShow() : TryToHide(); }
    void OutroAnimationCallback();
    void SetTouchable(bool touchable);

    bool _shouldHideWhenNoInternet = false;

    base::Ref<HudSlotsManager> _slots;
    base::Holds _forceShow;
    engine::Tween _slide;
    float _outwards = 1;
    bool _isShown = false;
};

// One that is there on some screens.
class ScreenHudDrivenHudComponent : public GenericHudDrivenHudComponent {
public:
    DESCRIBED;

protected:
    bool ShouldBeShown() override;
    void ButtonAction() override {}

private:
    ScreenType _screenType = ScreenType::None;
};

// The rule behind a `Handler` of the table HudAssetReferenceConfig. It is asked whenever the HUD shows, and names the
// view that is needed now, or nothing. Each view is made once, and hides by its own ShouldBeShown from then on.
//
//     static std::string TriviaView(IContext& context, const HudAssetReferenceConfig& row) { … }
//     HUD_ELEMENT("DailyTriviaHudAssetReference", TriviaView);
struct HudAssetReference {
    std::string (*neededView)(IContext& context, const HudAssetReferenceConfig& row);
};
#define HUD_ELEMENT(handler, Function) REGISTER(::Zelk::HudAssetReference, handler, {Function})

// For those rules.
bool IsOnFullHudScreen(IContext& context);

}  // namespace Zelk
