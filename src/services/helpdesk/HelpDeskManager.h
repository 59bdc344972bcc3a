#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "services/helpdesk/IHelpDeskImpl.h"

namespace Zelk {

// Opens help and support with the player's details, and watches for an answer from then on.
class HelpDeskManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    // Without a desk it takes that of the context.
    explicit HelpDeskManager(IHelpDeskImpl* desk = nullptr) : _helpDeskImpl(desk) {}
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext&) override { _poll.Stop(); }

    void ShowHelpCenter();
    void CreateTicket();
    void CreateTicket(const std::string& subject);
    void ShowAllMyTickets();

    // Support has answered, and the player has not looked yet.
    bool HasNewTicketResponse() const { return _hasNewTicketResponse; }
    void ResetNewTicketsState() { SetHasNewTicketResponse(false); }
    base::Event<bool> TicketRespondedStateChanged;

    void Login(const std::string& name, const std::string& email) { _helpDeskImpl->Login(name, email); }
    void SetNotificationToken(const std::string& token) { _helpDeskImpl->SetNotificationToken(token); }

private:
    void ProvidePlayersDetails();
    base::Async<> CheckForResponse();
    void OnUpdates(const HelpDeskUpdatesResponse& response);
    void SetHasNewTicketResponse(bool has);
    std::string GetPlayerType() const;
    std::string Email() const;
    std::string HighestPassedLevel() const;
    std::vector<std::string> GetUserTags() const;
    HelpDeskFields GetUserCustomFields() const;

    base::Ref<IContext> _context;
    base::Ref<IHelpDeskImpl> _helpDeskImpl;
    base::Async<> _poll;
    bool _hasNewTicketResponse = false;
};

}  // namespace Zelk
