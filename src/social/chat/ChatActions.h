#pragma once

#include "backend/chat/BrainCloudChatManager.h"
#include "hud/social/ISocialManager.h"

namespace Zelk {

class SocialManager;

// A file that the player has chosen, with what the picker knows of it.
struct PickedMedia {
    enum class Kind { Other, Image, Video };

    std::filesystem::path file;  // empty: nothing was chosen
    Kind kind = Kind::Other;
    int width = 0, height = 0;   // of a video
    float rotation = 0;          // degrees clockwise, until it stands upright
    std::string coverJpeg = {};  // of a video
};

// What the buttons of the chat do. Each refuses offline, pays what is due and tells the player of a failure by itself.
// It always ends, with whether it has succeeded, so a button can be busy for just that long.
class ChatActions : public base::Service, public IContextInitializable {
public:
    static constexpr uintmax_t UPLOAD_FILE_SIZE_LIMIT = 50 << 20;

    void InitializeByContext(IContext& context) override;

    // If these two are false, the input should have its text again.
    base::Async<bool> SendText(std::string text);
    base::Async<bool> SendIceBreakerAnswer(std::string answer);
    base::Async<bool> SendAttachment(PickedMedia media);

    base::Async<bool> AskForLives();
    base::Async<bool> NudgeTeamEvent();
    base::Async<bool> Help(ChatMessage request);
    base::Async<bool> ClaimIap(ChatMessage gift);

    base::Async<bool> React(ChatMessage message, std::string reactionUid);
    void Delete(const ChatMessage& message);
    void Report(const ChatMessage& message) { SendReport(message); }

    // For those addresses of an upload.
    static ChatMessageAttachement AttachmentOf(const PickedMedia& media,
                                               const BrainCloudChatManager::Addresses& addresses);

private:
    // For what the chat waits on: it also counts the chat as disconnected.
    bool DropIfOffline();
    base::Async<bool> TellIfFailed(base::Async<SocialResult> operation);
    base::Async<bool> TellIfLost(base::Async<bool> sending);
    base::Async<> SendReport(ChatMessage message);
    base::Async<bool> SendWords(MessageType type, std::string words);
    base::Async<bool> IsFitToSend(PickedMedia media);
    base::Async<BrainCloudChatManager::Addresses> Upload(const PickedMedia& media);

    base::Ref<IContext> _context;
    base::Ref<SocialManager> _social;
    base::Ref<BrainCloudChatManager> _chat;
};

}  // namespace Zelk
