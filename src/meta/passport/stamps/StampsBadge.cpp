#include "core/context/GameHooks.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "meta/passport/PassportManager.h"

namespace Zelk {

BADGE("PassportStamps", "PassportNotifier");

// Whoever wins a stamp finds the way to it, and to the gift for three stars.
static void CountStamps(IContext& context) {
    const auto passport = context.Resolve<PassportManager>();
    const auto badges = context.Resolve<GameNotificationManager>();
    const auto count = [=] { badges->Leaf("PassportStamps").SetNotifier(passport->CountStampsWithNews()); };
    context.Resolve<MessageDispatcher>()->AddListener<PassportGameEventStateUpdatedEvent>(
        passport.Get(), [count](const PassportGameEventStateUpdatedEvent&) { count(); });
    count();
}
GAME_HOOK(PlayerReady, Features, CountStamps);

}  // namespace Zelk
