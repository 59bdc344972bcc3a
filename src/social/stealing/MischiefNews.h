#pragma once
#include "base/Async.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "social/stealing/PreparedStealData.h"

namespace Zelk {

struct BCEntity;
namespace PBGame {
struct PBStealState;
}

// A visit of another player's mascot.
struct Theft {
    std::string entityId;
    int hash = 0;  // as the save remembers it
    StealPerson thief;
    int amount = 0;
    int64_t createdAt = 0;  // Unix milliseconds
};

// The victim's side of stealing: each theft that the backend tells of is charged once, and is news until it is read,
// after a restart too.
class MischiefNews : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    base::Event<> PendingStealsIncreased;
    const std::vector<Theft>& GetRecentSteals() const { return _recent; }  // the newest first
    int GetRecentStealsPendingCount() const { return _pendingCount; }
    base::Async<> Show();  // until the list has closed

    // They wait until the player is on a map and is not reading the news.
    void FetchRecentSteals(const std::vector<BCEntity>& entities);
    base::Async<> AskBackend();

private:
    PBGame::PBStealState& State() const;
    bool MayHandleSteals() const;
    base::Async<> HandleWaitingSteals();
    void Charge(const std::vector<Theft>& thefts);
    void Announce(const std::vector<Theft>& thefts);
    base::Async<> ForgetRead(std::vector<Theft> thefts);

    base::Ref<IContext> _context;
    std::vector<Theft> _waiting, _recent;
    int _pendingCount = 0;
    bool _isInboxLocked = false;
};

}  // namespace Zelk
