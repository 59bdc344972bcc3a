/*
 * Turns messages and the help desk's state into counts on the leaves of the badge tree. Each
 * handler applies its own rule, then changes a leaf in GameNotificationManager, from which the
 * sums above it follow. InitializeByContext has to run before StartOver, which uses the context
 * and the manager stored there.
 */
#include "hud/badges/BadgeFeeds.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "logic/locks/ILockManager.h"
#include "services/helpdesk/HelpDeskManager.h"

namespace Zelk {

// Keeps the leaves that count by themselves.
class BadgeFeeds : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        _badges = context.Resolve<GameNotificationManager>();
        const auto messages = context.Resolve<MessageDispatcher>();
        messages->AddListener(this, &BadgeFeeds::OnRanksIncreased);
        messages->AddListener(this, &BadgeFeeds::OnObjectivesDone);
        context.Resolve<HelpDeskManager>()->TicketRespondedStateChanged.Add(this, &BadgeFeeds::OnTicketResponded);
    }

    // The counts of one player are not those of the next.
    void StartOver() {
        // Reset clears the help desk's leaf as well, so the present state is asked for here
        // instead of waiting for the next change.
        _badges->Reset();
        OnTicketResponded(_context->Resolve<HelpDeskManager>()->HasNewTicketResponse());
    }

private:
    void OnRanksIncreased(const LeaderboardRankChangedEvent& change) {
        // While the social feature is locked a change of rank is dropped, not kept for later.
        if (_context->Resolve<ILockManager>()->IsLocked("social", LockItemType::Social)) return;
        BaseNotifier& badge = _badges->Leaf(base::ToText(change.Type));
        // A board counts once however often its rank changes: three changes of TeamsWorld leave
        // its leaf at 1.
        if (badge.GetStatus() < 1) badge.IncrementNotifier();
    }

    void OnObjectivesDone(const QuestObjectivesDoneEvent& done) {
        const bool isBadgeQuest = done.QuestUid == "travel_badge";
        // Objectives that a quest starts with count only for "travel_badge"; those reached later
        // count for any quest of category "WC".
        if (done.Category != "WC" || (done.IsAtQuestStart && !isBadgeQuest)) return;
        for (int i = 0; i < done.Count; i++)
            _badges->Leaf(isBadgeQuest ? "BadgeQuest" : "OthersQuest").IncrementNotifier();
    }

    void OnTicketResponded(bool hasResponse) {
        BaseNotifier& badge = _badges->Leaf(NotifierType::HelpDeskNotifier);
        hasResponse ? badge.IncrementNotifier() : badge.ResetNotifier();
    }

    base::Ref<IContext> _context;
    base::Ref<GameNotificationManager> _badges;
};
SERVICE(BadgeFeeds).After("HudSlotsManager");

static void ResetBadges(IContext& context) { context.Resolve<BadgeFeeds>()->StartOver(); }
GAME_HOOK(PlayerServicesMade, First, ResetBadges);

}  // namespace Zelk
