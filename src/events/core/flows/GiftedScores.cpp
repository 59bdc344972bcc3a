/*
 * Registers takers for gifted event score, one entry for each gift name. An entry tells whether a
 * running event can take the score, and adds it to the one with the highest priority, which is
 * looked up anew each time.
 */
#include "events/core/GameEventManager.h"
#include "hud/links/GiftDoors.h"

namespace Zelk {

// The foremost running event of that kind; None stands for any.
template <GameEventGameplayType type>
struct GiftedScore {
    static GameEventBase* TakerIn(IContext& context) {
        return context.Resolve<GameEventManager>()->GetHighestPriorityEvent([](const GameEventBase& event) {
            return event.IsActive() && (type == GameEventGameplayType::None || event.GameplayType() == type);
        });
    }
    static bool CanTake(IContext& context) { return TakerIn(context); }
    static void Add(IContext& context, int amount) {
        // Looked up again, because the event may have ended since CanTake; if none is running, the
        // amount is dropped.
        if (GameEventBase* event = TakerIn(context)) event->AddGiftedScore(amount);
    }
    static GiftScore Entry() { return {CanTake, Add}; }
};

REGISTER(GiftScore, "game_event_score", GiftedScore<GameEventGameplayType::None>::Entry());
REGISTER(GiftScore, "collection_game_event_score", GiftedScore<GameEventGameplayType::None>::Entry());
REGISTER(GiftScore, "side_map_event_score", GiftedScore<GameEventGameplayType::SideMap>::Entry());
REGISTER(GiftScore, "mayor_event_score", GiftedScore<GameEventGameplayType::Mayor>::Entry());
REGISTER(GiftScore, "end_of_content_event_score", GiftedScore<GameEventGameplayType::EndOfContent>::Entry());

}  // namespace Zelk
