#pragma once

#include "base/Event.h"
#include "core/context/IContext.h"
#include "services/IInbox.h"
#include "social/inbox/PlayerComEvent.h"

#include <map>

namespace Zelk {

class RPCService;

// Sends players' small messages and fetches those for this player, which it hands to the InboxManager. The server keeps
// them until they are old, so each fetch brings all of them again.
class PlayerComEventsManager : public base::Service, public IInbox, public IContextInitializable {
public:
    using Handler = base::Delegate<const PlayerComEvent&>;

    void InitializeByContext(IContext& context) override;
    void AddEventHandler(PlayerComEventType type, Handler handler);  // throws BadCall for a second one

    // Each event is one request for all recipients. The result is that of the first.
    base::Async<bool> SendEvents(std::vector<PlayerComEvent> events, bool executeRequestImmediately,
                                 std::vector<std::string> sendToUids);
    // "INBOX" for all, "INBOX.GiftRequestEvent" for one class.
    base::Async<bool> GetEvents(std::string eventTypeStr);
    void Process(const base::Json& inbox);

    base::Async<> GetAllMessages() override;
    bool IsAllowedUpdateInboxFromServer() const override;

private:
    void Handle(const base::Json& element);

    base::Ref<IContext> _context;
    base::Ref<RPCService> _rpcService;
    std::map<PlayerComEventType, Handler> _handlers;
};

}  // namespace Zelk
