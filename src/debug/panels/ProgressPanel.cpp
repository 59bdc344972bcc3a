/*
 * Draws two panels: one that changes the player's identity, progress and purchases, and one that
 * lists the profile without changing it. The user id is edited in a field and takes effect through
 * a restart, while the other actions go straight to their services. Purchases can be tried with a
 * made-up order, which is posted after a delay as if the store had reported it.
 */
#include "backend/account/AccountManager.h"
#include "core/device/Guid.h"
#include "core/device/IRestartable.h"
#include "core/device/MultiDevice.h"
#include "core/time/Rx.h"
#include "debug/panels/DebugPanelController.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/profile/Profile.h"
#include "services/platform/NotificationCenter.h"
#include "services/store/VantorPurchase.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// Time enough to leave the panel, or to restart the game. The server must refuse it.
void DeliverUnpaidOrder(base::Ref<NotificationCenter> center) {
    constexpr int delay = 40;
    // Static, so that it outlives the call and the next press can find it: pressing again after 10
    // seconds kills the first order and waits the full 40 seconds anew, which leaves one order at
    // most.
    static DelayedCall pending;
    pending.Kill();
    base::LogInfo("Scheduled IAP claim trigger after {} seconds", delay);
    pending =
        Rx::Invoke(delay, {center.Get(), [center = center.Get()] {
                               // The order id is drawn when the message is built, so that no two
                               // deliveries share one.
                               const base::Json message{{"mSku", "mossgate.lifelifter"},
                                                        {"mReceipt", ""},
                                                        {"mOrderId", "test " + NewGuid()},
                                                        {"token", ""}};
                               // Posted under the name of a successful purchase, with the JSON as
                               // text, so that it takes the same way as a real one to those who
                               // listen.
                               center->Post(vantorCommon::NOTIFICATION_PURCHASE_SUCCEEDED_WITH_RECEIPT, message.dump());
                           }});
}

void ShowProgressPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    const auto players = panel.Service<IPlayerManager>();
    const auto device = panel.Service<MultiDevice>();

    DebugRow user = panel.Row("User id");
    const TypedText uid = user.Field(device->GetUserId());
    user.Button("Use and restart", [&context, device, uid] {
        // An empty field is ignored, so the player is never left with an empty id by this button.
        if (uid.IsEmpty()) return;
        // The id must be set before the restart, so that the game comes up again with the new one.
        device->SetUserId(*uid);
        context.Resolve<IRestartable>()->Restart();
    });
    // Fills the field and nothing more: the id is not in use until "Use and restart" is pressed.
    panel.Row().Button("Draw a new id", [uid] {
        std::string drawn = NewGuid();
        // Takes out every hyphen, so that "ab-cd" becomes "abcd".
        std::erase(drawn, '-');  // as the social login writes them
        uid.Set(std::move(drawn));
    });
    panel.Row()
        .Button("Save now", [players] { players->ForceSave(); })
        // The server forgets the player's progress too, or it would send that back.
        .Button("Reset the player", [&context] { context.Resolve<IAccountManager>()->ResetProgression(); });
    panel.Row("Reward for the social login")
        .Switch(players->Player()->PlayerDO().IsFBConnectRewardReceived, [players](bool isReceived) {
            // The player's data is looked up again at the switch and not kept from the drawing.
            // The save comes after the change, so as to include it.
            players->Player()->PlayerDO().IsFBConnectRewardReceived = isReceived;
            players->Save();
        });
    panel.Row()
        .Button("Buy without a receipt", [&context] { DeliverUnpaidOrder(context.Resolve<NotificationCenter>()); })
        .Button("Use up all purchases", [&context] { context.Resolve<VantorPurchase>()->forceConsumeAllPurchases(); });
}

void ShowProfilePanel(DebugPanelController& panel) {
    const auto& profile = panel.Service<Profile>()->Data();
    // All values are turned into text here, numbers too, so that one loop can draw them. They show
    // the profile as it was at the drawing.
    const std::pair<const char*, std::string> lines[] = {{"Name", panel.Service<Profile>()->Name()},
                                                         {"Social e-mail", profile.FacebookEmail},
                                                         {"Provided e-mail", profile.ProvidedEmail},
                                                         {"Phone number", profile.PhoneNumber},
                                                         {"Country", profile.Country},
                                                         {"Highest passed level", profile.HighestPassedLevelId},
                                                         {"Last unlocked location", profile.LastUnlockedLocationId},
                                                         {"Trophies", fmt::to_string(profile.Trophies)}};
    for (const auto& [name, value] : lines) panel.Row(name).Text(value);
}

}  // namespace

DEBUG_PANEL("progress", ShowProgressPanel);
DEBUG_PANEL("profile", ShowProfilePanel);

}  // namespace Zelk
