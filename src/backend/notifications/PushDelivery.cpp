/*
 * Polls the server for due push messages while the game is paused and passes each one to
 * NotificationService as if it had been received. The pause event starts the Listen loop, and the
 * end of the pause or the release of the context stops it. _listening holds the running loop, so
 * whoever starts or stops one must go through it.
 */
#include "backend/transport/ITransport.h"
#include "core/context/Services.h"
#include "core/text/ILocalizationManager.h"
#include "engine/app/Application.h"
#include "protocol/json/JsonConvertExtensions.h"
#include "protocol/notifications/DuePushMessages.h"
#include "services/notifications/NotificationManager.h"
#include "services/notifications/NotificationService.h"

namespace Zelk {

// Stands in for the line on which a phone gets its push messages: while the game is in the background, and only then,
// it asks the server for the reminders that are due.
class PushDelivery : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        engine::Application::Paused.Add(this, &PushDelivery::OnPaused);
    }
    void ReleaseByContext(IContext&) override { _listening.Stop(); }

private:
    static constexpr double secondsBetweenAsking = 10;

    void OnPaused(bool paused) {
        // Stopping first means that two paused events in a row leave one loop, not two.
        _listening.Stop();
        if (paused) _listening = Listen();
    }

    base::Async<> Listen() {
        // The token is read once per pause and is the whole body. Without a token the loop below
        // does not run at all.
        const HttpRequest request{.path = DuePushMessagesPath,
                                  .body = _context->Resolve<NotificationManager>()->GetNotificationToken()};
        while (!request.body.empty()) {
            // Waiting comes before asking, so a pause shorter than ten seconds asks nothing, and a
            // failed or unreadable reply is followed by a full wait, not by an immediate retry.
            co_await base::RealSeconds(secondsBetweenAsking);
            const HttpReply reply = co_await _context->Resolve<ITransport>()->Send(request);
            if (!reply.Succeeded()) continue;
            const auto due = JsonConvertExtensions::TryDeserializeObject<DuePushMessages>(reply.body, "push messages");
            if (!due) continue;
            for (const DuePushMessage& message : due->messages) Deliver(message);
        }
    }

    void Deliver(const DuePushMessage& due) const {
        const auto texts = _context->Resolve<ILocalizationManager>();
        // With hasTextIds, title and body are keys to look up in the player's language; otherwise
        // they are shown as they came.
        _context->Resolve<NotificationService>()->Receive(
            {.Title = due.hasTextIds ? texts->getLocalizedText(due.title) : due.title,
             .Body = due.hasTextIds ? texts->getLocalizedText(due.body) : due.body,
             .Data = {{"data", NotificationReceived::Payload(due.id, "reminder")},
                      {"action", due.action},
                      {"action_params", due.actionParams}}});
    }

    base::Ref<IContext> _context;
    base::Async<> _listening;
};
SERVICE(PushDelivery).After("NotificationService");

}  // namespace Zelk
