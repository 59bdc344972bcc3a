/*
 * Switches a view on and off and tells others when it is to close. Show makes the object active,
 * opaque and reacting before it calls OnShow. The close button only raises OnCloseButtonEvent and
 * leaves the hiding to whoever listens, while OnCloseButtonClick hides the view itself and tells
 * afterwards.
 */
#include "ui/views/ViewPresenter.h"

#include "core/device/IVibrationsWrapper.h"
#include "ui/audio/AudioProxy.h"
#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

namespace Zelk {

DESCRIBE(ViewPresenter, BASE(ContextedUiBehaviour), FIELD(CloseButton));

void ViewPresenter::OnCreate() {
    ContextedUiBehaviour::OnCreate();
    if (!CloseButton) return;
    CloseButton->Clicked.Add(this, &ViewPresenter::OnCloseButton);
    // Lets the back key press this button too; a component that is there already keeps its
    // settings.
    CloseButton->Owner().GetOrAddComponent<InvokeButtonClickOnBackButtonPress>();
}

void ViewPresenter::InitWithContextInternal(IContext& context) { _vibrations = context.Find<IVibrationsWrapper>(); }

void ViewPresenter::Init(IContext& context) {
    Localization = context.Find<ILocalizationManager>();
    OnContextInitialized(context);
}

void ViewPresenter::Show() {
    try {
        Owner().SetActive(true);
        SetTransparency(1);
        SetReacting(true);
        OnShow();
    } catch (const std::exception& error) {
        base::LogError("Exception with message '{}' while show asset {}", error.what(), Name());
        // Thrown on after the log, so that the caller does not go on as if the view were shown.
        throw;
    }
}

void ViewPresenter::Hide() {
    Owner().SetActive(false);
    OnHide();
}

// Null for a view without a rectangle; its transparency and reacting are then left alone.
engine::CanvasGroup* ViewPresenter::Group() {
    return Owner().Rect() ? &Owner().GetOrAddComponent<engine::CanvasGroup>() : nullptr;
}

void ViewPresenter::SetTransparency(float opacity) {
    if (auto* group = Group()) group->alpha = opacity;
}

void ViewPresenter::SetReacting(bool reacting) {
    if (auto* group = Group()) group->interactable = reacting;
}

void ViewPresenter::OnCloseButton() {
    OnCloseButtonEvent();
    if (_vibrations) _vibrations->PlayHaptic(ImpactPreset::LightImpact);
}

void ViewPresenter::OnCloseButtonClick() {
    Hide();
    OnCloseClicked();
    PlayCloseFX();
}

void ViewPresenter::PlayCloseFX() { AudioProxy::PlaySound("GenericButtonTap"); }

}  // namespace Zelk
