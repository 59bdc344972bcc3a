#pragma once

#include "backend/chat/ChatMessage.h"
#include "base/Async.h"
#include "base/Event.h"
#include "core/context/IContext.h"

#include <filesystem>

namespace Zelk {

class BrainCloudManager;
class IAccountManager;
class IPlayerManager;
struct IapPurchasedEvent;

// The chat of the player's team: its messages, who is online and who types. It connects by itself after a sign-in, when
// the team changes and when the network is back. What the player does goes to the server and comes back as an event, as
// the others' doings do.
class BrainCloudChatManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    using Presences = base::OrderedMap<std::string, ChatPresence>;  // by profile id
    using Addresses = std::vector<std::string>;

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    // --- The connection

    bool IsChatConnected() const { return _chatConnected; }
    void UpdateChatConnection();
    void HandleNoInternetConnection();
    base::Event<> ConnectedToChatSuccess;      // Messages is the history now, for which nothing else is raised
    base::Event<bool> ConnectedToChatFailure;  // true if it was not connected before either
    base::Event<> KickedFromChat;              // anybody was, not only the player

    // --- What there is

    const base::OrderedMap<std::string, ChatMessage>& Messages() const { return _messages; }  // in the channel's order
    base::Event<const ChatMessage&> ChatMessageAdded, ChatMessageUpdated, ChatMessageDeleted;
    const Presences& OnlineUsers() const { return _onlineUsers; }  // the player first
    const Presences& TypingUsers() const { return _typingUsers; }
    base::Event<const Presences&> OnlinePresenceUpdated, UserTypingEvent;
    base::Event<int> UnreadMessagesUpdated;
    void MarkAllAsRead();

    bool IsLocalUser(std::string_view profileId) const;
    bool AlreadySentHelp(const ChatMessage& message) const { return HasLocalUser(message.Helps); }
    bool AlreadyClaimedIap(const ChatMessage& message) const { return HasLocalUser(message.IapClaims); }
    bool HasOwnReactionOnMessage(const ChatMessage& message, const std::string& reactionUid) const;
    std::string GetLanguage() const;  // "de"

    // --- What the player does. Each tells whether it has arrived, and none throws

    base::Async<bool> SendMessage(ChatMessageRequest request);
    base::Async<bool> SendReaction(const ChatMessage& message, const std::string& reactionUid);  // again: taken back
    base::Async<bool> DeleteMessage(const ChatMessage& message);
    base::Async<bool> FlagMessage(const ChatMessage& message);
    base::Async<bool> ClaimIap(const ChatMessage& message);
    void SetIsTyping(bool isTyping);

    // The file's address, after that of its cover if it has one. None if it has failed.
    base::Async<Addresses> UploadFileToChat(std::filesystem::path file);
    base::Async<Addresses> UploadGifToChat(std::filesystem::path file);  // its first frame is the cover
    base::Async<Addresses> UploadVideoToChat(std::filesystem::path file, std::string coverJpeg = {});

    // --- Only on this device, until the server's word comes

    void SetLocalHelpSent(const std::string& messageId) { AddLocalUser(messageId, &ChatMessage::Helps); }
    void SetLocalIapClaimed(const std::string& messageId) { AddLocalUser(messageId, &ChatMessage::IapClaims); }
    void AddLocalMessage(MessageType type);  // it is announced, but not kept

private:
    base::Async<> Connect();
    void TakeHistory(const BCChannelResponse& history);
    base::Async<> ListenForPresence(std::string teamUid);
    void ChatFailureCallback();
    void OnReachabilityChanged(bool isReachable);
    void DisconnectFromChat(const std::string& teamUid);
    void OnChatPush(const BCRTTChatResponse& push);
    void OnPresencePush(const BCRTTPresenceResponse& push);
    void SharePurchase(const IapPurchasedEvent& purchase);
    base::Async<Addresses> UploadWithCover(std::filesystem::path file, std::string coverJpeg);

    base::Async<bool> HasArrived(const char* what, base::Async<> call, std::function<bool()> isShown = {});

    std::string TeamUid() const;  // empty without a team
    ChatUser GetChatUserData() const;
    ptrdiff_t CountOwn(MessageType type, const std::string& text) const;
    bool IsMessageUnread(const ChatMessage& message) const;
    bool HasLocalUser(const std::vector<std::string>& profileIds) const;
    void AddLocalUser(const std::string& messageId, std::vector<std::string> ChatMessage::* profileIds);

    base::Ref<IContext> _context;
    base::Ref<BrainCloudManager> _backend;
    base::Ref<IAccountManager> _account;
    base::Ref<IPlayerManager> _playerManager;
    base::OrderedMap<std::string, ChatMessage> _messages;
    Presences _onlineUsers, _typingUsers;
    // The last that nobody has answered. It may have arrived all the same, so whoever sends it again says who it is.
    struct LostMessage {
        std::string content, requestId;
    } _lostMessage;
    int _unreadCount = 0;
    bool _chatConnected = false;
    base::Async<> _connecting, _listening;
};

}  // namespace Zelk
