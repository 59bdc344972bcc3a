#pragma once

#include "base/Enum.h"
#include "core/time/ITickSystem.h"
#include "ui/views/ViewPresenter.h"

namespace Zelk {

class IModalsBuilder;
class IScreensBuilder;
class IScreensManager;

ENUM(WalletWidgetState, AlwaysHidden, AlwaysVisible, HudDriven);

// The logic of a screen or modal. It exists before its view does: until that is loaded, IsReady is false.
class BaseController : public base::Service {
public:
    base::Event<> Shown;
    base::Event<> OnClose;  // at every hide
    // Whether the player closed it by its button or the back key, since it was last shown.
    bool ClosedIntentionally() const { return _closedIntentionally; }

    virtual void Init(IContext& context);
    // Takes the presenter that it needs from that view; false if there is none.
    bool SetView(engine::SceneObject* view);
    ViewPresenter* GetView() const { return _view.Get(); }
    // A shared view has the services of the controller that took it last.
    bool OwnsView() const { return _view && _view->_initialisedBy == this; }
    virtual bool IsReady() const { return bool(_view); }
    virtual void Show();
    virtual void OnPostShow() {}  // two frames later
    virtual void Hide();
    virtual void DisposeContext() {}
    virtual void OnDiscard() {}  // whoever had it in line has dropped it unseen

    virtual int DisplayPriority() const { return 0; }  // of those that wait to be shown, the lowest comes first
    virtual bool ShouldHideHud() const { return true; }
    virtual bool ShouldHideHudWhenPushed() const { return true; }
    void SetWalletWidgetState(WalletWidgetState state) { _walletState = state; }
    WalletWidgetState GetWalletWidgetState() const { return _walletState; }

protected:
    virtual ViewPresenter* Pick(engine::SceneObject& view) const = 0;
    virtual void OnContextInitialized() {}
    virtual void OnSetView() {}
    virtual void OnShow() { _closedIntentionally = false; }
    virtual void OnHide() {}

    base::Ref<IContext> _services;  // the game's, behind a screen's own
    base::Ref<IModalsBuilder> ModalsBuilder;
    base::Ref<IScreensBuilder> ScreensBuilder;
    base::Ref<IScreensManager> ScreensManager;
    std::vector<base::Ref<ITickable>> _tickables;  // those that tick while it is shown

private:
    void OnCloseButtonClicked();
    void LetGoOfView();

    base::Ref<ViewPresenter> _view;
    base::Ref<ITickSystem> _tickSystem;
    WalletWidgetState _walletState = WalletWidgetState::AlwaysHidden;
    bool _closedIntentionally = false;
};

// Gives a controller the presenter of its own type:  View().ShowScore(120);
template <class TViewPresenter, class TController>
class ControllerOf : public TController {
protected:
    TViewPresenter& View() const {
        if (auto* view = this->GetView()) return static_cast<TViewPresenter&>(*view);
        throw base::BadCall("the view is not there yet");
    }
    ViewPresenter* Pick(engine::SceneObject& view) const override { return view.GetComponent<TViewPresenter>(); }
};

}  // namespace Zelk
