/*
 * Brings the game to its home screen for a HUD test and offers short ways to steer and read it. A
 * start of the game has to come first, through ComeHome or one of the base's own starts, since
 * Game and Hud reach into the running launcher. Opens and Reads poll until something is true and
 * give false when their time is up, so the test decides what that means.
 */
#pragma once

#include "core/text/TextUtility.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/IPlayerManager.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "support/game/Playing.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

// A player at home, with nothing going on.
class HudFixture : public Playing {
protected:
    void ComeHome(int level = 12) {
        StartFrom(level);
        // Both are asked in one check, so a HUD that shows while a flow still runs does not count
        // as home.
        ASSERT_TRUE(WaitUntil([&] {
            return Hud().IsHudVisible() && !IFlowActionsScreenController::Current(Game())->IsFlowInProgress();
        }));
        Wait(0.5);
    }
    IContext& Game() { return launcher->Game().WidestContext(); }
    // Stands in for a feature above the HUD, for all who ask from now on.
    template <class Interface, class Fake>
    std::shared_ptr<Fake> FillWith(std::shared_ptr<Fake> fake = std::make_shared<Fake>()) {
        // Never created. Being derived from ContextBase, it may name members that outsiders
        // cannot, and the pointer it hands out works on the game's own context.
        struct Registrar : ContextBase {
            static auto Method() { return &Registrar::template RegisterInstance<Interface, std::shared_ptr<Fake>>; }
        };
        (dynamic_cast<ContextBase&>(Game()).*Registrar::Method())(fake, {});
        return fake;
    }
    GenericHudManager& Hud() { return *Service<GenericHudManager>(); }
    void CloseTopModal() { Service<IModalsManager>()->CurrentActiveModal()->Hide(); }
    bool Opens(ModalsType type) {
        return WaitUntil([&] { return IsModalOpen(type); }, 5);
    }
    bool Reads(const std::string& path, const std::string& text, double seconds = 5) {
        return WaitUntil([&] { return TextOf(path) == text; }, seconds);
    }
    // The tag is what VisualizeAllTransactionsWithTag later finds the grant by.
    Granted Grant(const base::OrderedMap<std::string, int>& amounts, const char* tag = TransactionTag::Gift) {
        return Service<Rewards>()->Grant(amounts, tag);
    }
};

}  // namespace Zelk
