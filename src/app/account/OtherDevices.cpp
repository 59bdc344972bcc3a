#include "backend/account/AccountManager.h"
#include "base/Clock.h"
#include "core/context/Services.h"
#include "engine/app/Application.h"
#include "engine/ui/Touches.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/GenericHudManager.h"
#include "level/LevelController.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// A player with two devices picks up the one that was left open. What he does there would compete with what he has just
// done on the other. So the game asks for that at his first touch, in whichever window he has left it. At home, and on
// a board before the first move, it comes at once, elsewhere with the next change of screens or the next level.
//
// What he does is known by his finger, the back key or a link, and nobody has to tell of more.
class OtherDevices : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        _account = context.Resolve<AccountManager>();
        _screens = context.Resolve<IScreensManager>();
        _modals = context.Resolve<IModalsManager>();
        _account->NewerPlayerWaits.Add(this, &OtherDevices::OnNewerPlayer);
        engine::Touches::TouchStart.Add(this, &OtherDevices::OnTouch);
        engine::Application::BackPressed.Add(this, &OtherDevices::NoteDeed);
        engine::Application::LinkOpened.Add(this, [this](const std::string&) { NoteDeed(); });
        _lastTouch = base::Clock::Stopwatch();
    }
    void ReleaseByContext(IContext&) override {
        engine::Touches::TouchStart.RemoveAll(this);
        engine::Application::BackPressed.RemoveAll(this);
        engine::Application::LinkOpened.RemoveAll(this);
        _taking.Stop();
    }

private:
    void NoteDeed() { _account->NoteDeed(); }

    void OnTouch(const engine::Gesture&) {
        LookForNewerPlayer();
        NoteDeed();
    }

    void LookForNewerPlayer() {
        // Hardly anybody is back from another device sooner, and one who has only this one rarely rests so long. A
        // laptop may have slept meanwhile, so frames tell nothing of it.
        constexpr double longestPause = 15;
        const double now = base::Clock::Stopwatch(), last = std::exchange(_lastTouch, now);
        if (now - last < longestPause) return;
        _return = IsAtHome() || (Board() && !Board()->IsStarted()) ? now : never;
        _account->LookForNewerPlayer();
    }

    void OnNewerPlayer() {
        if (_taking.IsDone()) _taking = TakeNewerPlayer();
    }

    base::Async<> TakeNewerPlayer() {
        while (_account->RemoteProgressSelected() && !IsAtRest() && !IsJustBack()) co_await base::NextFrame();
        if (!_account->RemoteProgressSelected()) co_return;
        if (IsJustBack()) _account->PreferNewerPlayer();
        _context->Resolve<FlowController>()->WindowsInARow = 0;
        _context->Resolve<IScreensBuilder>()->ShowScreen(ScreenType::EpisodeScreen);
    }

    bool IsAtHome() const {
        return _screens->ShownScreen() == ScreenType::EpisodeScreen && !_screens->IsTransitionInProgress();
    }
    // Null while no level can be won or lost.
    const GameController* Board() const {
        if (_screens->IsTransitionInProgress()) return nullptr;
        const auto* level = dynamic_cast<LevelController*>(_screens->ShownController());
        if (!level || !level->LevelContext()) return nullptr;
        const auto board = level->LevelContext()->Resolve<GameController>();
        return board->GameEnded() ? nullptr : board.Get();
    }
    // An open window or board shows the older state, and what he does there would compete.
    bool IsJustBack() const {
        constexpr double longestAnswer = 3;
        return base::Clock::Stopwatch() - _return < longestAnswer && (IsAtHome() || Board());
    }
    // And in the middle of nothing.
    bool IsAtRest() const {
        const auto* screen = IsAtHome() ? IFlowActionsScreenController::Current(*_context) : nullptr;
        return screen && !screen->IsFlowInProgress() && !_modals->IsShowingAModal(true) &&
               _context->Resolve<GenericHudManager>()->IsHudVisible();
    }

    base::Ref<IContext> _context;
    base::Ref<AccountManager> _account;
    base::Ref<IScreensManager> _screens;
    base::Ref<IModalsManager> _modals;
    base::Async<> _taking;
    static constexpr double never = -1e9;
    double _lastTouch = 0;
    double _return = never;  // his first touch after a pause, at home or before a first move
};
SERVICE(OtherDevices).After("FlowController");

}  // namespace Zelk
