#pragma once

#include "core/text/ILocalizationManager.h"
#include "engine/ui/Button.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class BaseController;
class IVibrationsWrapper;

// What a screen or modal looks like: the component on top of its view template. Its controller holds the logic, and
// tells it when to show and hide.
class ViewPresenter : public ContextedUiBehaviour {
public:
    DESCRIBED;

    base::Event<> OnCloseButtonEvent;  // the close button was tapped
    base::Event<> OnCloseClicked;      // and then, the view has closed itself

    // --- For its controller and the managers ---
    virtual void Init(IContext& context);
    // Loads what must be there when it appears. A screen waits for it behind the curtain.
    virtual base::Async<> CacheResources() { co_return; }
    virtual void DisposeResources() {}
    virtual void Show();
    virtual void Hide();
    // A screen's curtain stays closed until then.
    virtual bool IsReady() const { return true; }
    virtual void ReportWhyNotReady() const {}  // into the log, when the wait for it is given up
    virtual void DisposeContext() {}
    virtual void SetTransparency(float opacity);  // 1: opaque
    bool IsVisible() const { return Owner().IsActive(); }
    void SetGoActive(bool active) { Owner().SetActive(active); }
    void SetReacting(bool reacting);  // whether its buttons do, and with them the back key; Show lets them
    // As if the close button had been tapped.
    void HideFromCloseButton() { OnCloseButtonClick(); }

protected:
    virtual void OnShow() {}
    virtual void OnHide() {}
    virtual void OnContextInitialized(IContext&) {}
    virtual void OnCloseButton();
    virtual void OnCloseButtonClick();
    void TriggerOnCloseClicked() { OnCloseClicked(); }
    void PlayCloseFX();

    void OnCreate() override;
    void InitWithContextInternal(IContext& context) override;

    base::Ref<engine::Button> CloseButton;
    base::Ref<ILocalizationManager> Localization;
    base::Ref<IVibrationsWrapper> _vibrations;

private:
    engine::CanvasGroup* Group();  // null for what is not on a canvas

    friend class BaseController;
    // Screens and modals of several types may share a view, one at a time.
    base::Ref<BaseController> _shownBy, _initialisedBy;
};

}  // namespace Zelk
