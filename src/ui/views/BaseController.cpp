/*
 * Ties a controller to a presenter that it may share with others. Init must come before SetView,
 * which hands the services on to the view. Show then takes the view from whoever holds it, and
 * Hide gives it back. The presenter's _shownBy tells whose it is just now, and both sides decide
 * by it who is still to be told.
 */
#include "ui/views/BaseController.h"

#include "core/log/BDebug.h"
#include "core/log/ClassName.h"
#include "engine/ui/TextInput.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// What is being typed belongs to the window, however that closes.
static void FinishTyping(const ViewPresenter* view) {
    if (!view || !engine::Keyboard::Focused()) return;
    for (auto* field : view->GetComponentsInChildren<engine::TextInput>()) field->Unfocus();
}

void BaseController::Init(IContext& context) {
    _services = &context;
    ModalsBuilder = context.Resolve<IModalsBuilder>();
    ScreensBuilder = context.Resolve<IScreensBuilder>();
    ScreensManager = context.Resolve<IScreensManager>();
    _tickSystem = context.Find<ITickSystem>();
}

bool BaseController::SetView(engine::SceneObject* view) {
    auto* presenter = view ? Pick(*view) : nullptr;
    if (!presenter) return false;
    presenter->Init(*_services);
    presenter->_initialisedBy = this;
    _view = presenter;
    OnSetView();
    return true;
}

void BaseController::Show() {
    if (IsReady()) {
        // The view stays on while it changes hands, so the former holder gets its OnHide and is
        // unhooked here. Its OnClose waits for its own Hide.
        if (auto* former = _view->_shownBy.Get(); former && former != this) {
            FinishTyping(_view.Get());
            former->OnHide();
            former->LetGoOfView();
        }
        _view->_shownBy = this;
        _view->OnCloseClicked.Add(this, &BaseController::Hide);
        _view->OnCloseButtonEvent.Add(this, &BaseController::OnCloseButtonClicked);
        _view->Show();
        OnShow();
        Shown();
    } else {
        BDebug::LogError(LogCat::CoreViews, "Can't show not ready view {}", ClassName(typeid(*this)));
    }
    if (!_tickSystem) return;
    for (auto& tickable : _tickables) {
        // Taken out first, so that a second Show without a Hide between does not leave them in
        // there twice.
        _tickSystem->Remove(tickable.Get());
        _tickSystem->Add(tickable.Get());
    }
}

void BaseController::Hide() {
    const bool isReplaced = _view && _view->_shownBy && _view->_shownBy != this;  // and so it was told already
    if (!isReplaced) {
        FinishTyping(_view.Get());
        OnHide();
    }
    if (_tickSystem) {
        for (auto& tickable : _tickables) _tickSystem->Remove(tickable.Get());
    }
    OnClose();
    // Somebody else may show the same view by now.
    if (!_view || _view->_shownBy != this) return;
    LetGoOfView();
    _view->Hide();
}

// Undoes what Show has hooked up; without it a press on the close button would still reach a
// controller that no longer holds the view.
void BaseController::LetGoOfView() {
    _view->OnCloseClicked.Remove(this, &BaseController::Hide);
    _view->OnCloseButtonEvent.Remove(this, &BaseController::OnCloseButtonClicked);
    _view->_shownBy = nullptr;
}

void BaseController::OnCloseButtonClicked() {
    // Set before the view goes, so that whoever hears of that can already ask ClosedIntentionally.
    _closedIntentionally = true;
    _view->HideFromCloseButton();
}

}  // namespace Zelk
