/*
 * Keeps a local copy of the team's chat: messages, unread count, who is online and who is typing.
 * UpdateChatConnection starts it afresh after a sign-in, a change of team or a return of the
 * network: Connect switches the pushes on and then fetches the history, and OnChatPush and
 * OnPresencePush keep the copy up to date from there. What the player does goes out through
 * HasArrived, which can also accept a change seen in the copy as proof when the answer is lost.
 * Changes are told by events.
 */
#include "backend/chat/BrainCloudChatManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/Guid.h"
#include "core/device/Preferences.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/text/LanguageHelper.h"
#include "core/time/TimeText.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/IapPurchasedEvent.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(BrainCloudChatManager);

// The server keeps no pushes for a game that has been silent for a while.
static void ReadChatAgain(IContext& context) {
    if (const auto chat = context.Find<BrainCloudChatManager>()) chat->UpdateChatConnection();
}
GAME_HOOK(CameBack, Features, ReadChatAgain);
GAME_HOOK(ClockSetBack, Features, ReadChatAgain);  // the server has taken back what was said ahead of time

namespace {

// The backend's client has logged it as an error already, if it is one.
void NoteChatFailure(const char* what, const BackendError& error) {
    BDebug::Log(LogCat::General, "{} failed. error={} code={}", what, error.what(), error.ReasonCode);
}

RawJson CopyForScript(const ChatMessage& message) { return {JsonConvertExtensions::SerializeObject(message)}; }

void SetListed(BrainCloudChatManager::Presences& list, const ChatPresence& presence, bool isListed) {
    if (isListed) {
        // Keyed by user, so a second report replaces the first.
        list[presence.User.Id] = presence;
    } else {
        list.erase(presence.User.Id);
    }
}

}  // namespace

void BrainCloudChatManager::InitializeByContext(IContext& context) {
    _context = &context;
    _backend = context.Resolve<BrainCloudManager>();
    _account = context.Resolve<IAccountManager>();
    _playerManager = context.Resolve<IPlayerManager>();
    _backend->RTTChatCallbackReceived.Add(this, &BrainCloudChatManager::OnChatPush);
    _backend->RTTPresenceCallbackReceived.Add(this, &BrainCloudChatManager::OnPresencePush);
    _backend->OnLeavingGroup.Add(this, &BrainCloudChatManager::DisconnectFromChat);
    _account->Authenticated.Add(this, &BrainCloudChatManager::UpdateChatConnection);
    _account->TeamChanged.Add(this, &BrainCloudChatManager::UpdateChatConnection);
    Connectivity::Changed.Add(this, &BrainCloudChatManager::OnReachabilityChanged);
    context.Resolve<MessageDispatcher>()->AddListener(this, &BrainCloudChatManager::SharePurchase);
    // The sign-in may have come before the listener above was added.
    if (_backend->IsAuthenticated()) UpdateChatConnection();
}

void BrainCloudChatManager::ReleaseByContext(IContext&) {
    // Both may be awaiting an answer and would go on to use this object.
    _connecting.Stop();
    _listening.Stop();
    Connectivity::Changed.RemoveAll(this);
    if (_account) {
        _account->Authenticated.RemoveAll(this);
        _account->TeamChanged.RemoveAll(this);
    }
    if (_backend) {
        _backend->RTTChatCallbackReceived.RemoveAll(this);
        _backend->RTTPresenceCallbackReceived.RemoveAll(this);
        _backend->OnLeavingGroup.RemoveAll(this);
    }
}

// --- The connection

void BrainCloudChatManager::UpdateChatConnection() {
    // An older Connect must end first, or its late history could replace the newer one. Who was
    // typing is unknown after the gap, so that list starts empty.
    _connecting.Stop();
    _listening.Stop();
    _typingUsers.clear();
    UserTypingEvent.Guarded(_typingUsers);
    if (_account->IsInTeam()) {
        _connecting = Connect();
    } else {
        _chatConnected = false;
        _backend->DisableRTT();
    }
}

base::Async<> BrainCloudChatManager::Connect() {
    const char* step = "Enable RTT";
    try {
        // Pushes are switched on before the history is read, so that no gap opens between the two.
        // A message may then come both ways, and OnChatPush skips an id it already has.
        co_await _backend->EnableRTT();
        step = "Connect to chat";
        auto connecting = _backend->Send(Backend::ChannelConnect, _backend->GetChannelIdForTeam(TeamUid()));
        const BCChannelResponse history = co_await connecting;
        // Runs beside the rest; if it fails, the chat still counts as connected.
        _listening = ListenForPresence(TeamUid());
        TakeHistory(history);
    } catch (const BackendError& error) {
        NoteChatFailure(step, error);
        ChatFailureCallback();
    }
}

void BrainCloudChatManager::TakeHistory(const BCChannelResponse& history) {
    _chatConnected = true;
    // The history replaces the copy as a whole, so the unread count is made anew instead of being
    // added to.
    _messages.clear();
    for (const BCMessageData& data : history.messages) _messages[data.msgId] = ChatMessage::LoadFromResponse(data);
    _unreadCount = 0;
    for (const auto& [id, message] : _messages) _unreadCount += IsMessageUnread(message);
    ConnectedToChatSuccess.Guarded();
    UnreadMessagesUpdated.Guarded(_unreadCount);
}

base::Async<> BrainCloudChatManager::ListenForPresence(std::string teamUid) {
    BCPresenceResponse reply;
    try {
        reply = co_await _backend->Send(Backend::RegisterListenersForGroup, teamUid);
    } catch (const BackendError& error) {
        NoteChatFailure("Presence group", error);
        co_return;
    }
    _onlineUsers.clear();
    // The player himself is listed whatever the reply says.
    SetListed(_onlineUsers, {GetChatUserData(), true}, true);
    for (const BCPresenceData& data : reply.presence) {
        const auto presence = ChatPresence::FromBcPresenceData(data);
        if (!presence) break;
        // An absent value counts as false here. Typing users are only added, since pushes may have
        // listed some while the reply was awaited.
        if (presence->IsOnline == true) SetListed(_onlineUsers, *presence, true);
        if (presence->IsTyping == true) SetListed(_typingUsers, *presence, true);
    }
    OnlinePresenceUpdated.Guarded(_onlineUsers);
    UserTypingEvent.Guarded(_typingUsers);
}

void BrainCloudChatManager::ChatFailureCallback() {
    // Tells whether the chat was unconnected before: losing a working connection gives false, and
    // a further failure after that gives true.
    ConnectedToChatFailure.Guarded(!std::exchange(_chatConnected, false));
}

void BrainCloudChatManager::HandleNoInternetConnection() {
    if (Connectivity::Reachable) return;
    _connecting.Stop();
    _backend->DisableRTT();
    ChatFailureCallback();
}

void BrainCloudChatManager::OnReachabilityChanged(bool isReachable) {
    // Back online the history is read again, as pushes may have been missed.
    if (_account->IsInTeam()) isReachable ? UpdateChatConnection() : HandleNoInternetConnection();
}

// Should the leaving fail, whoever shows the chat finds it unconnected and connects again.
void BrainCloudChatManager::DisconnectFromChat(const std::string& teamUid) {
    // LeaveGroup switches the pushes off right after this, so it is not done here.
    _connecting.Stop();
    _chatConnected = false;
    _backend->Tell(Backend::ChannelDisconnect, _backend->GetChannelIdForTeam(teamUid));
}

// --- Pushes

void BrainCloudChatManager::OnChatPush(const BCRTTChatResponse& push) {
    if (push.service != "chat") return;
    const ChatMessage message = ChatMessage::LoadFromResponse(push.data);
    if (push.operation == "INCOMING") {
        if (_messages.contains(message.Id)) return;  // the history was quicker
        // Stored before the event, so that listeners already find it in the copy.
        _messages[message.Id] = message;
        ChatMessageAdded.Guarded(message);
        if (message.GetMessageType() == MessageType::KickFromTeam) KickedFromChat.Guarded();
        _unreadCount += IsMessageUnread(message);
        UnreadMessagesUpdated.Guarded(_unreadCount);
    } else if (push.operation == "UPDATE") {
        // Also stores a message that was not in the copy yet; the unread count stays.
        _messages[message.Id] = message;
        ChatMessageUpdated.Guarded(message);
    } else if (push.operation == "DELETE") {
        _messages.erase(message.Id);
        ChatMessageDeleted.Guarded(message);
    }
}

void BrainCloudChatManager::OnPresencePush(const BCRTTPresenceResponse& push) {
    if (push.service != "presence" || push.operation != "INCOMING") return;
    const auto presence = ChatPresence::FromBcPresenceData(push.data);
    if (!presence) return;
    // Both values may be absent. A push that tells only of typing leaves the online list alone,
    // and the other way round.
    if (presence->IsTyping) SetListed(_typingUsers, *presence, *presence->IsTyping);
    if (!push.data.activity.empty()) UserTypingEvent.Guarded(_typingUsers);
    if (!presence->IsOnline) return;
    SetListed(_onlineUsers, *presence, *presence->IsOnline);
    OnlinePresenceUpdated.Guarded(_onlineUsers);
}

// --- What the player does

// Also without any answer, if the chat shows by then that it is done.
base::Async<bool> BrainCloudChatManager::HasArrived(const char* what, base::Async<> call,
                                                    std::function<bool()> isShown) {
    try {
        co_await call;
        co_return true;
    } catch (const BackendError& error) {
        NoteChatFailure(what, error);
        // Looked at only after a failure. Without isShown, as for FlagMessage, only an answer
        // counts.
        const bool isDone = _backend && isShown && isShown();
        co_return isDone;
    }
}

base::Async<bool> BrainCloudChatManager::SendMessage(ChatMessageRequest request) {
    if (!_account->IsInTeam()) co_return false;
    // Part of the content, so it has to be set before ToContent.
    request.AdditionalProperties[ChatMessageAdditionalProperties::UserCountry] =
        TextProperty(_account->Profile().Country());
    const std::string channel = _backend->GetChannelIdForTeam(TeamUid());
    const BCPostedContent content = request.ToContent();
    LostMessage message{JsonConvertExtensions::SerializeObject(content), NewGuid()};
    // If the same content failed last time, it goes out under the same id, so the server can tell
    // a repeat from a second message. Once it has arrived, _lostMessage is emptied, and the same
    // words get a new id.
    if (message.content == _lostMessage.content) message.requestId = _lostMessage.requestId;
    // The count is taken before sending. With two own messages saying "hi" before, a third in the
    // copy shows that this one has arrived, even though the answer was lost.
    const auto isShown = [this, type = request.Type, text = request.Text,
                          before = CountOwn(request.Type, request.Text)] { return CountOwn(type, text) > before; };
    auto sending = HasArrived(
        "Send message", _backend->SendSurely(Backend::PostChatMessage, channel, content, message.requestId), isShown);
    const bool isSent = co_await sending;
    _lostMessage = isSent ? LostMessage() : std::move(message);
    co_return isSent;
}

base::Async<bool> BrainCloudChatManager::SendReaction(const ChatMessage& message, const std::string& reactionUid) {
    // The call may give a reaction or take it back; either way, a state unlike the one before
    // shows that it has worked.
    const auto isShown = [this, id = message.Id, reactionUid, before = HasOwnReactionOnMessage(message, reactionUid)] {
        const ChatMessage* latest = _messages.Find(id);
        return latest && HasOwnReactionOnMessage(*latest, reactionUid) != before;
    };
    return HasArrived("Reaction", _backend->SendSurely(Backend::SendReaction, CopyForScript(message), reactionUid),
                      isShown);
}

base::Async<bool> BrainCloudChatManager::DeleteMessage(const ChatMessage& message) {
    return HasArrived("Delete message", _backend->SendSurely(Backend::DeleteChatMessage, message.ChannelId, message.Id),
                      [this, id = message.Id] { return !_messages.contains(id); });
}

base::Async<bool> BrainCloudChatManager::FlagMessage(const ChatMessage& message) {
    return HasArrived("Report", _backend->SendSurely(Backend::FlagMessage, CopyForScript(message)));
}

base::Async<bool> BrainCloudChatManager::ClaimIap(const ChatMessage& message) {
    return HasArrived("Claim", _backend->SendSurely(Backend::ClaimIap, CopyForScript(message)),
                      [this, id = message.Id] {
                          const ChatMessage* latest = _messages.Find(id);
                          return latest && AlreadyClaimedIap(*latest);
                      });
}

void BrainCloudChatManager::SetIsTyping(bool isTyping) {
    // Neither repeated nor awaited; a failure is only logged.
    if (_account->IsInTeam()) HasArrived("Update activity", _backend->Send(Backend::UpdateActivity, isTyping));
}

void BrainCloudChatManager::SharePurchase(const IapPurchasedEvent& purchase) {
    // Outside a team SendMessage returns false at once, and nothing is shared.
    SendMessage(
        {.Type = MessageType::IAPShared,
         .Text = _account->Profile().Name(),
         .AdditionalProperties = {{ChatMessageAdditionalProperties::ProductID, TextProperty(purchase.ProductUid)}}});
}

void BrainCloudChatManager::AddLocalMessage(MessageType type) {
    // Only raised as an event: it is neither sent nor stored, so the next history does not bring
    // it back.
    ChatMessageAdded.Guarded(
        ChatMessage{.CreatedAt = ServerSeconds(), .Sender = GetChatUserData(), .Type = base::ToText(type)});
}

// A message that is dated ahead of this device's idea of the server's time has been read too.
void BrainCloudChatManager::MarkAllAsRead() {
    _unreadCount = 0;
    int64_t seen = ServerSeconds();
    // With a server time of 100 here and a last message from 103, 103 is stored; with 100 that
    // message would count as unread again at the next history.
    if (!_messages.empty()) seen = std::max(seen, std::prev(_messages.end())->second.CreatedAt);
    _playerManager->Player()->PlayerDO().LastSeenMessageTimestamp = seen;
}

// --- The player

std::string BrainCloudChatManager::TeamUid() const {
    const RPC::TeamData* team = _account->Profile().CurrentTeam();
    return team ? team->TeamUid.Or("") : std::string();
}

ChatUser BrainCloudChatManager::GetChatUserData() const {
    return {_backend->ProfileId(), _account->Profile().Name(), _account->Profile().Avatar()};
}

bool BrainCloudChatManager::IsLocalUser(std::string_view profileId) const {
    // Without a stored profile id, a message that has no sender would otherwise count as the
    // player's own.
    return !profileId.empty() && profileId == _backend->ProfileId();
}

bool BrainCloudChatManager::IsMessageUnread(const ChatMessage& message) const {
    // Strictly later, so a message of the very second last seen counts as read.
    return !IsLocalUser(message.Sender.Id) &&
           message.CreatedAt > _playerManager->Player()->PlayerDO().LastSeenMessageTimestamp;
}

bool BrainCloudChatManager::HasLocalUser(const std::vector<std::string>& profileIds) const {
    return std::ranges::count(profileIds, _backend->ProfileId()) > 0;
}

ptrdiff_t BrainCloudChatManager::CountOwn(MessageType type, const std::string& text) const {
    return std::ranges::count_if(_messages, [&](const auto& entry) {
        const ChatMessage& message = entry.second;
        return IsLocalUser(message.Sender.Id) && message.GetMessageType() == type && message.Text == text;
    });
}

bool BrainCloudChatManager::HasOwnReactionOnMessage(const ChatMessage& message, const std::string& reactionUid) const {
    // Each reaction holds the profile ids of those who gave it.
    const auto* givers = message.Reactions.Find(reactionUid);
    return givers && HasLocalUser(*givers);
}

void BrainCloudChatManager::AddLocalUser(const std::string& messageId,
                                         std::vector<std::string> ChatMessage::* profileIds) {
    // Changes the local copy only, and no event tells of it. An unknown message is passed over,
    // and the player's id is not entered twice.
    ChatMessage* message = _messages.Find(messageId);
    if (message && !HasLocalUser(message->*profileIds)) (message->*profileIds).push_back(_backend->ProfileId());
}

std::string BrainCloudChatManager::GetLanguage() const {
    std::string code = LanguageHelper::GetISOCodeFromSystemLanguageEx(*_context->Resolve<Preferences>());
    // The cast is needed because tolower is undefined for a negative char.
    for (char& letter : code) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return code;
}

}  // namespace Zelk
