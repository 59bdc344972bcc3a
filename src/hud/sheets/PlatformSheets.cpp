/*
 * Opens each sheet on a canvas above those already open and hands its answer to the caller. A link
 * inside a sheet comes back through FollowLink, which may open a further page by the same Show.
 * The list _open serves both to find the next order and to tell, through IsShowing, whether
 * delayed modals have to wait.
 */
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "hud/sheets/SheetView.h"
#include "services/device/AndroidPermissionsController.h"
#include "ui/input/IInputManager.h"
#include "ui/modals/IModalsManager.h"

#include <algorithm>

namespace Zelk {

// Shows the views of content/views/sheets, each over all that is there. They take taps also while the game blocks its
// own input. What would open by itself waits for the answer.
class PlatformSheets : public base::Service, public IPlatformSheets, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _permissions = context.Resolve<AndroidPermissionsController>();
        _texts = context.Resolve<ILocalizationManager>();
        _input = context.Resolve<IInputManager>();
    }

    base::Async<Answer> Show(Sheet sheet) override {
        constexpr int lowestOrder = 900;
        auto& object = engine::Asset<engine::Template>("sheets/" + base::ToText(sheet.kind))->Instantiate();
        // Sheets that are gone leave null entries. They are dropped before back() is read, so the
        // new order builds on a sheet that still stands: 900 for the first, 901 for one above it.
        std::erase(_open, nullptr);
        object.GetComponent<engine::Canvas>()->order = _open.empty() ? lowestOrder : _open.back()->order + 1;
        _open.emplace_back(object.GetComponent<engine::Canvas>());

        auto* view = object.GetComponent<SheetView>();
        view->PageRequested.Add(this, &PlatformSheets::FollowLink);
        // Lives in the frame of the coroutine, so blocks stay suspended until the answer is there.
        const base::Hold tapsAllowed = _input->SuspendBlocks();
        co_return co_await view->Show(sheet, *_texts);
    }
    bool IsShowing() const override {
        // Looks at each entry, since null ones stay in the list until the next Show.
        return std::ranges::any_of(_open, [](const auto& sheet) { return bool(sheet); });
    }

private:
    void FollowLink(const std::string& page) {
        if (page == "SETTINGS") {
            _permissions->ShowSystemSettings();
        } else {
            Show(Sheet::PageOf(page));
        }
    }

    base::Ref<AndroidPermissionsController> _permissions;
    base::Ref<ILocalizationManager> _texts;
    base::Ref<IInputManager> _input;
    std::vector<base::Ref<engine::Canvas>> _open;
};
SERVICE(PlatformSheets, IPlatformSheets).After("GenericModalFactory");

static void LetModalsWaitForAnswer(IContext& context) {
    context.Resolve<IModalsManager>()->HoldBackDelayedWhile(
        [sheets = context.Resolve<PlatformSheets>()] { return sheets && sheets->IsShowing(); });
}
GAME_HOOK(PlayerReady, Hud, LetModalsWaitForAnswer);

}  // namespace Zelk
