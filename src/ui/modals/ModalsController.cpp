/*
 * Carries a modal from the wish to see it to its end. ShowModal hands the wish to the manager,
 * which later calls Show; Hide reports back to the manager. Around that it keeps the touch mode in
 * step and stores actions until the view can take them.
 */
#include "ui/modals/ModalsController.h"

#include "core/device/IVibrationsWrapper.h"
#include "engine/ui/Touches.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

// One destroyed while open must give back its share, or the old touch mode would never return.
ModalsController::~ModalsController() { GuardTouches(false); }

void ModalsController::Init(IContext& context) {
    BaseController::Init(context);
    _modals = context.Resolve<IModalsManager>();
    _vibrations = context.Find<IVibrationsWrapper>();
    OnContextInitialized();
}

void ModalsController::ShowModal(ShowMode mode, base::Text tag, ModalSetupParams params,
                                 std::shared_ptr<ModalRequest> request) {
    if (_vibrations) _vibrations->PlayHaptic(ImpactPreset::MediumImpact);
    _modals->PushModal(*this, mode, std::move(tag), std::move(params), std::move(request));
}

void ModalsController::Show() {
    BaseController::Show();
    if (IsReady()) GuardTouches(true);
}

void ModalsController::Hide() {
    GuardTouches(false);
    BaseController::Hide();
    if (_modals) _modals->HideModal(*this);
    // Last, when the manager no longer counts this modal as open, so a callback may ask for the
    // next one.
    OnPostHide();
}

// It ends when nobody holds it any more.
static base::Async<> HoldDuring(std::shared_ptr<ModalRequest> /*request*/, base::Async<> way) { co_await way; }

// The coroutine holds the request as its parameter until the way is over. HideModal takes the
// request away, so this must be called while the modal is open.
void ModalsController::LeadOn(base::Async<> way) { HoldDuring(_request, std::move(way)); }

void ModalsController::OnShow() {
    BaseController::OnShow();
    PlayOpeningSound();
}

void ModalsController::PlayOpeningSound() { AudioProxy::PlaySound("GenericPopupAppearing"); }

// While any modal is open, gestures tell whether they began over it. Afterwards all is as it was before the first.
void ModalsController::GuardTouches(bool on) {
    static int open = 0;
    static bool before = false;
    // A modal counts once, however often it is shown or hidden. With two open the count is 2; the
    // first to leave makes it 1 and changes nothing, the second restores the mode.
    if (std::exchange(_guardsTouches, on) == on) return;
    if (on && open++ == 0) {
        before = engine::Touches::UiCompatibility();
        engine::Touches::SetUiCompatibility(true);
    } else if (!on && --open == 0) {
        engine::Touches::SetUiCompatibility(before);
    }
}

void ModalsController::DoWhenReady(std::function<void()> action) {
    if (IsReady()) return action();
    _whenReady.push_back(std::move(action));
}

void ModalsController::TriggerDoWhenReady() {
    // The list is emptied before the actions run, so one that stores another does not disturb the
    // loop.
    for (auto& action : std::exchange(_whenReady, {})) action();
}

}  // namespace Zelk
