/*
 * Puts the passport's button on the HUD frame once the player is ready, and plays the reveal that
 * ends in the open passport. A reveal starts from a message, which names a page, or from
 * RevealGameEvent, which names an event with a stamp. Both ask CanReveal first, as Reveal does not
 * ask it itself. While the booklet flies, _isRevealing turns away taps and further reveals.
 */
#include "meta/passport/PassportHud.h"

#include "config/tables/City.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/GameHooks.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/assets/Assets.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/SlidingPanel.h"
#include "logic/locks/ILockManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

DESCRIBE(PassportHud, BASE(engine::Component), FIELD(_panel), FIELD(_button), FIELD(_notifierWidget), FIELD(_animator),
         FIELD(_gameEventIcon), FIELD(_reserveIcon), METHOD(PlayRevealSound));

static void AddPassportButton(IContext& context) {
    context.Resolve<GenericHudManager>()->AddToFrame("passport/Hud").GetComponent<PassportHud>()->Init(context);
}
GAME_HOOK(PlayerReady, Hud, AddPassportButton);

void PassportHud::Init(IContext& context) {
    // Set before the handlers are added, since they all resolve their services through it.
    _context = &context;
    context.Resolve<GenericHudManager>()->HudShown.Add(this, &PassportHud::HudShownHandler);
    context.Resolve<MessageDispatcher>()->AddListener<PassportHudRevealGenericEvent>(
        this, [this](const PassportHudRevealGenericEvent& request) {
            if (CanReveal()) Reveal(request.Tab, "");
        });
    _button->Clicked.Add(this, &PassportHud::ButtonHandler);
}

void PassportHud::HudShownHandler(bool shown) {
    // Worked out anew at each HudShown signal. It asks for the target screen, so that during a
    // transition the place it leads to decides.
    _panel->SetShown(
        shown && _context->Resolve<IScreensManager>()->TargetScreen() == ScreenType::EpisodeScreen &&
        !_context->Resolve<ILockManager>()->IsLocked(PassportManager::LockPassportUid, LockItemType::Other));
}

void PassportHud::ButtonHandler() {
    LogInteraction("tap_on_hud", "passport");
    const auto open = [this] {
        // Tested inside the callback, so it counts what is going on when the flow gets to it, not
        // at the tap.
        if (_isRevealing || _context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
        _context->Resolve<PassportManager>()->ShowPassportModal(PassportTab::Info);
    };
    _context->Resolve<GenericHudManager>()->ThroughFlow({this, open});
}

// --- The reveal ---

bool PassportHud::CanReveal() const {
    const auto screens = _context->Resolve<IScreensManager>();
    // A transition rules a reveal out unless it leads home.
    return !_isRevealing &&
           (!screens->IsTransitionInProgress() || screens->TargetScreen() == ScreenType::EpisodeScreen);
}

base::Async<> PassportHud::RevealGameEvent(std::string gameEventUid) {
    const auto settings = _context->Resolve<PassportManager>()->GetGameEventSettings(gameEventUid);
    if (!CanReveal() || settings.GameEventUid.empty()) co_return;
    co_await Reveal(PassportTab::Events, PassportInfo::PictureOfStamp(gameEventUid));
}

base::Async<> PassportHud::Reveal(PassportTab tab, std::string stampSprite) {
    constexpr double longestBlock = 10;
    // Taken before the animation, so that the question at the end covers the whole of it.
    const ScreenStay stay(*_context);
    const bool hasStamp = engine::Assets::Has<engine::Sprite>(stampSprite);
    if (hasStamp) _gameEventIcon->sprite = engine::Asset<engine::Sprite>(stampSprite);
    _gameEventIcon->Owner().SetActive(hasStamp);
    _reserveIcon->SetActive(!hasStamp);
    {
        // Both holds last as long as this block. It must end before the passport opens, or the
        // reveal's own block on modals would still stand.
        const base::Hold noModals =
            _context->Resolve<IGenericModalsBlocker>()->Block(BlockingReason::PassportAchievement, longestBlock);
        const base::Hold bottomBar = _context->Resolve<GenericHudManager>()->ForceShowBottomBar();
        _isRevealing = true;
        _notifierWidget->SetActive(false);
        _animator->Owner().SetActive(true);
        _animator->Play("Reveal");
        co_await _animator->Done();
        _animator->Owner().SetActive(false);
        _notifierWidget->SetActive(true);
        // Cleared before the passport opens, so the flag covers the flight alone and not the time
        // the player spends reading.
        _isRevealing = false;
    }
    if (_context && stay.IsUndisturbed()) co_await _context->Resolve<PassportManager>()->ShowPassportModal(tab);
}

void PassportHud::PlayRevealSound() { AudioProxy::PlaySound("VIP_Spin"); }

}  // namespace Zelk
