#pragma once

#include "protocol/backend/Chat.h"
#include "server/Call.h"

namespace Zelk::server {

// The chat of one team. Each change reaches the members who listen. It asks for no rights.
//
//     Channel(call, teamId).Post(sender, MessageType::NudgeTeamVsTeamEvent, "", {{"receiver_uid",
//     TextProperty(mate)}});
class Channel {
public:
    // Of older messages, only what a person has written lately and gifts that somebody may still claim are kept, those
    // of made-up players as long as words.
    static constexpr int keptMessages = 50;
    static constexpr std::chrono::weeks lifeOfWords{2};

    Channel(Call& call, std::string teamId) : Channel(call, std::move(teamId), call.Milliseconds()) {}
    // For what a made-up player has done at an earlier time, in Unix milliseconds.
    Channel(Call& call, std::string teamId, int64_t time) : _call(call), _teamId(std::move(teamId)), _time(time) {}

    std::string Id() const;
    const std::string& TeamId() const { return _teamId; }
    std::vector<BCMessageData> History() const;  // the oldest first
    std::optional<BCMessageData> Find(const std::string& messageId) const;

    BCMessageData Post(const std::string& senderId, MessageType type, std::string text, ChatProperties properties = {},
                       std::vector<ChatMessageAttachement> attachments = {});
    // A word about that member, whose name is its text.
    void Announce(MessageType type, const std::string& memberId) { Post(memberId, type, NameOf(memberId)); }
    void Update(const BCMessageData& message);
    void Delete(const BCMessageData& message);

    // Gives the one who has asked a life. False if the helper is that one, has helped already, or comes too late.
    bool Help(BCMessageData request, const std::string& helperId);
    void React(BCMessageData message, const std::string& memberId, const std::string& reactionId, bool isWanted = true);
    void WithdrawRequestsOf(const std::string& memberId);
    // For a member who has got another profile id: what they have written, given and claimed stays theirs.
    void Rename(const std::string& oldId, const std::string& newId);

    BCPresenceData PresenceOf(const std::string& memberId, bool isOnline, bool isTyping = false) const;
    void TellPresence(const std::string& memberId, bool isOnline, bool isTyping = false);
    std::vector<std::string> Listeners() const;
    std::string NameOf(const std::string& memberId) const;

private:
    void MakeRoom();
    void Store(const BCMessageData& message);
    void Tell(std::string_view operation, const BCMessageData& message);

    Call& _call;
    std::string _teamId;
    int64_t _time;
};

std::string AuthorOf(const BCMessageData& message);
MessageType TypeOf(const BCMessageData& message);

}  // namespace Zelk::server
