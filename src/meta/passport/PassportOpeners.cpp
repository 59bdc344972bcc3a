#include "hud/frame/WindowDoor.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/popups/PopupLog.h"
#include "logic/actions/SimpleAction.h"
#include "logic/locks/ILockManager.h"
#include "meta/passport/PassportManager.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"

// What opens the passport without a tap on the HUD: an action of a table or link, and two pop-ups.
namespace Zelk {

static std::string PassportLockReason(IContext& context) {
    const bool isLocked =
        context.Resolve<ILockManager>()->IsLocked(PassportManager::LockPassportUid, LockItemType::Other);
    return isLocked ? WindowDoor::OpensLater : "";
}
static base::Async<> OpenPassport(IContext& context) {
    const auto visit = context.Resolve<PassportManager>()->ShowPassportModal(PassportTab::Info);
    co_await visit;
}
WINDOW_DOOR(Passport, {.lockReason = PassportLockReason, .open = OpenPassport});

static base::Async<> OpenPassportModal(IContext& context, ActionParams params) {
    if (!params.Or("announcement").empty()) LogAutoPopup("passport");
    EnterWindow(context, ModalsType::Passport);
    co_return;
}
NAMED_ACTION("passport", OpenPassportModal);

// Once in a run of the game, for a city whose levels are all at their best stage.
class PassportLocationClaimPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override {
        _passport = context.Resolve<PassportManager>();
        _players = context.Resolve<IPlayerManager>();
    }
    bool ShouldShow(ScreenType) override {
        const auto location = _players->CurrentLocation();
        return location && _passport->ShouldAutoOpenLocationToClaim(*location);
    }
    base::Async<bool> Show() override {
        LogAutoPopup("passport");
        _passport->LocationsAlreadyShown.insert(_players->CurrentLocationUid());
        _passport->ShowCityTab(_players->CurrentLocationUid());
        co_return true;
    }

private:
    base::Ref<PassportManager> _passport;
    base::Ref<IPlayerManager> _players;
};
POPUP_HANDLER(PassportLocationClaimPriorityHandler);

// Tables that are out there name it, but it never asks for its turn.
class PassportModalCityReopen : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _passport = context.Resolve<PassportManager>(); }
    bool ShouldShow(ScreenType) override { return false; }
    base::Async<bool> Show() override {
        if (!_passport->ShouldShowBackAfterPOI(ScreenType::EpisodeScreen)) co_return false;
        LogAutoPopup("passport");
        _passport->ShowBackAfterPOI();
        co_return true;
    }

private:
    base::Ref<PassportManager> _passport;
};
POPUP_HANDLER(PassportModalCityReopen);

}  // namespace Zelk
