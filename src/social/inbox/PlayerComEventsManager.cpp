/*
 * Carries player events both ways. SendEvents makes one request for each event, while GetEvents
 * fetches inbox elements and runs them through Process and Handle to the handler of their type.
 * InitializeByContext must come first, as it sets the services and registers the handlers that
 * turn events into inbox messages. Requests and handlers go by EventType, not by Kind, so the gift
 * inside decides whether an event counts as a life or a gift.
 */
#include "social/inbox/PlayerComEventsManager.h"

#include "backend/forms/RPCFactory.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "services/inbox/InboxManager.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(PlayerComEventsManager, IInbox);

static InboxMessage InboxMessageOf(const PlayerComEvent& event, InboxMessage::Kind kind) {
    // Free spins have no event type of their own. They arrive as GiftReceived, and only the gift
    // tells them apart. A request for a spin keeps its kind.
    const bool isSpin = kind == InboxMessage::Kind::GiftReceived && event.GiftType == GiftType::FreeSpin;
    return {isSpin ? InboxMessage::Kind::FreeSpinReceived : kind,
            event.CreationTimestamp,
            event.FromPlayerId.Or(""),
            event.FromName.Or(""),
            event.FromAvatar.Or(""),
            event.FromCountry.Or(""),
            event.Title.Or(""),
            event.Message.Or("")};
}

void PlayerComEventsManager::InitializeByContext(IContext& context) {
    _context = &context;
    _rpcService = context.Resolve<RPCService>();
    // AddEventHandler throws for a type that is taken, so a second initialisation must start from
    // an empty map. Handlers added from elsewhere before this are dropped too.
    _handlers.clear();
    const auto passOn = [this, inbox = context.Resolve<InboxManager>()](PlayerComEventType type,
                                                                        InboxMessage::Kind kind) {
        AddEventHandler(type, {inbox.Get(), [inbox, kind](const PlayerComEvent& event) {
                                   inbox->AddInboxItem(InboxMessageOf(event, kind));
                               }});
    };
    passOn(PlayerComEventType::Invite, InboxMessage::Kind::FriendshipRequested);
    passOn(PlayerComEventType::FriendshipAccepted, InboxMessage::Kind::FriendshipAccepted);
    passOn(PlayerComEventType::LifeReceived, InboxMessage::Kind::LifeReceived);
    passOn(PlayerComEventType::GiftReceived, InboxMessage::Kind::GiftReceived);
    passOn(PlayerComEventType::GiftRequest, InboxMessage::Kind::GiftRequested);
    passOn(PlayerComEventType::BuddyGiftReceived, InboxMessage::Kind::BuddyGiftReceived);
}

// emplace leaves an existing handler in place, so the first one stays when this throws.
void PlayerComEventsManager::AddEventHandler(PlayerComEventType type, Handler handler) {
    if (!_handlers.emplace(type, std::move(handler)).second)
        throw base::BadCall(base::ToText(type) + " has a handler already");
}

base::Async<bool> PlayerComEventsManager::SendEvents(std::vector<PlayerComEvent> events, bool executeRequestImmediately,
                                                     std::vector<std::string> sendToUids) {
    std::vector<base::Async<RPCResponse>> responses;
    for (const PlayerComEvent& event : events) {
        base::Json byRecipient = base::Json::object();
        // The same content under each recipient's id; an id given twice counts once.
        for (const std::string& uid : sendToUids) byRecipient[uid] = event.Serialize();
        responses.push_back(_rpcService->AddRequest(RPCFactory::SendEvents(base::ToText(event.EventType()), byRecipient,
                                                                           2 * RPCFactory::SecondsInDay, "INBOX")));
    }
    // Without events there is no first response to wait for, and front() on an empty vector is
    // undefined.
    if (responses.empty()) co_return true;
    if (executeRequestImmediately) _rpcService->ExecuteRequests();
    const RPCResponse first = co_await responses.front();
    co_return first.Success;
}

base::Async<bool> PlayerComEventsManager::GetEvents(std::string eventTypeStr) {
    auto asking = _rpcService->Send(RPCFactory::GetInbox(eventTypeStr, false));
    const RPCResponse response = co_await asking;
    if (!response.Success) {
        BDebug::LogError(LogCat::Social, "Request for inbox events of type {} failed", eventTypeStr);
    } else if (response.Status != RPC::ResultType::NoInternet && response.Result) {
        Process(*response.Result);
    }
    co_return response.Success;
}

void PlayerComEventsManager::Process(const base::Json& inbox) {
    if (!inbox.is_array()) return;
    for (const base::Json& element : inbox) {
        // Caught for each element, so one that cannot be read does not keep the rest from their
        // handlers.
        try {
            Handle(element);
        } catch (const base::BadData& error) {
            base::LogWarning("An event in the inbox is passed over: {}", error.what());
        }
    }
}

void PlayerComEventsManager::Handle(const base::Json& element) {
    const auto event = PlayerComEvent::DeserializeEvent(element);
    if (!event) return;
    // A LifeReceived with a FreeSpin is looked up as GiftReceived here, and becomes
    // FreeSpinReceived in InboxMessageOf.
    const auto handler = _handlers.find(event->EventType());
    if (handler != _handlers.end()) return handler->second(*event);
    BDebug::LogError(LogCat::Social, "Handler not found for event of type {}", base::NameOf(event->EventType()));
}

base::Async<> PlayerComEventsManager::GetAllMessages() {
    const bool hasCome = co_await GetEvents("INBOX");
    // This method hands back no value, so the failure reaches the caller as an exception.
    if (!hasCome) throw base::Unavailable("the inbox cannot be fetched");
}

// Not while the player is busy with a board.
bool PlayerComEventsManager::IsAllowedUpdateInboxFromServer() const {
    const bool isInLevel = HasAny(ScreenType::Levels, _context->Resolve<IScreensManager>()->TargetScreen());
    // Outside a level the answer is yes; inside one, only while a modal is showing.
    return !isInLevel || _context->Resolve<IModalsManager>()->IsShowingAModal(true);
}

}  // namespace Zelk
