/*
 * Carries out what the player does in the chat by handing it to the chat manager or the social
 * manager and waiting for the answer. The offline check comes before anything is sent. Outcomes
 * run through TellIfFailed or TellIfLost, or are checked in place, so that a failure becomes an
 * error notice. An attachment takes the longest way: a check of the file, the upload, then a
 * message that carries the addresses.
 */
#include "social/chat/ChatActions.h"

#include "core/context/Services.h"
#include "engine/draw/Bitmap.h"
#include "engine/ui/Label.h"
#include "social/chat/ActivityRewardsManager.h"
#include "social/teams/SocialErrors.h"
#include "social/teams/SocialManager.h"
#include "social/teams/SocialNotices.h"

#include <cmath>

namespace Zelk {

// InitializeByContext resolves the chat manager, hence the order.
SERVICE(ChatActions).After("BrainCloudChatManager");

namespace {

bool IsPickedGif(const PickedMedia& media) {
    return media.kind == PickedMedia::Kind::Image && media.file.extension() == ".gif";
}

// Decodes the whole picture just to learn whether it can be read. A decoder's exception becomes
// false here, so a broken file is an ordinary answer for IsFitToSend.
bool IsReadablePicture(const std::filesystem::path& file) {
    try {
        return engine::Bitmap::Load(file).width > 0;
    } catch (const std::exception&) {
        return false;
    }
}

}  // namespace

void ChatActions::InitializeByContext(IContext& context) {
    _context = &context;
    _social = context.Resolve<SocialManager>();
    _chat = context.Resolve<BrainCloudChatManager>();
}

// True means that the caller must stop. The player has then been told, and the chat manager knows
// of the lost connection.
bool ChatActions::DropIfOffline() {
    if (!SocialNotices::RefuseIfOffline(*_context)) return false;
    _chat->HandleNoInternetConnection();
    return true;
}

base::Async<bool> ChatActions::TellIfFailed(base::Async<SocialResult> operation) {
    const SocialResult result = co_await operation;
    if (!result) SocialNotices::ShowError(*_context, result.errorKey);
    co_return result.succeeded;
}

base::Async<bool> ChatActions::TellIfLost(base::Async<bool> sending) {
    const bool hasArrived = co_await sending;
    if (!hasArrived) SocialNotices::ShowError(*_context, SocialErrors::LOST_ON_THE_WAY);
    co_return hasArrived;
}

// --- Writing

base::Async<bool> ChatActions::SendWords(MessageType type, std::string words) {
    // This refusal comes before any waiting. ChatBar::Send takes a result that is done at once for
    // a refusal, and then leaves the text in the field.
    if (SocialNotices::RefuseIfOffline(*_context)) co_return false;
    auto sending = _chat->SendMessage({type, std::move(words)});
    const bool isSent = co_await sending;
    if (!isSent) SocialNotices::ShowError(*_context, SocialErrors::SEND_MESSAGE_ERROR);
    co_return isSent;
}

base::Async<bool> ChatActions::SendText(std::string text) {
    auto sending = SendWords(MessageType::Regular, std::move(text));
    const bool isSent = co_await sending;
    // The dice roll only for a text that was sent, so a failed one can't use up a reward of the
    // day.
    if (isSent) ActivityRewardsManager(*_context, base::Random::Shared()).TryRewardRegularMessage();
    co_return isSent;
}

base::Async<bool> ChatActions::SendIceBreakerAnswer(std::string answer) {
    return SendWords(MessageType::IceBreakerAnswer, std::move(answer));
}

// --- Attachments

base::Async<bool> ChatActions::SendAttachment(PickedMedia media) {
    // The test for an empty path comes first, so a player who closed the picker without choosing
    // gets no offline notice.
    if (media.file.empty() || SocialNotices::RefuseIfOffline(*_context)) co_return false;
    const bool isFit = co_await IsFitToSend(media);
    if (!isFit) co_return false;

    const BrainCloudChatManager::Addresses addresses = co_await Upload(media);
    bool isSent = false;
    // An upload without addresses counts as failed. It skips the message and ends at the same
    // error as a message that could not be sent. AttachmentOf also relies on this test, for it
    // reads the first and last address.
    if (!addresses.empty()) {
        ActivityRewardsManager(*_context, base::Random::Shared()).TryRewardAttachmentMessage();
        const ChatMessageRequest request{.Type = MessageType::Attachment,
                                         .Attachments = {{AttachmentOf(media, addresses)}}};
        isSent = co_await _chat->SendMessage(request);
    }
    if (!isSent) SocialNotices::ShowError(*_context, SocialErrors::TEAMS_IMAGE_UPLOAD_ERROR);
    co_return isSent;
}

base::Async<bool> ChatActions::IsFitToSend(PickedMedia media) {
    std::error_code error;
    // On failure file_size returns the largest possible number, which would pass for a file over
    // the limit, so the error code has to be looked at as well. It is set by the call on the left
    // and must be read after it. A file of exactly 52428800 bytes still fits.
    if (std::filesystem::file_size(media.file, error) > UPLOAD_FILE_SIZE_LIMIT && !error) {
        SocialNotices::ShowError(*_context, SocialErrors::ATTACHMENT_FILE_SIZE_LIMIT);
        co_return false;
    }
    // Only still pictures go on to the decoding below. GIFs and videos are accepted as they are,
    // and the kind Other gives false.
    if (media.kind != PickedMedia::Kind::Image || IsPickedGif(media)) co_return media.kind != PickedMedia::Kind::Other;

    // The work gets its own copy of the path, so it doesn't depend on this coroutine's media.
    auto decoding = base::Work([file = media.file] { return IsReadablePicture(file); });
    const bool isReadable = co_await decoding;
    const std::string name = engine::Label::Literal(media.file.filename().string());
    if (!isReadable) SocialNotices::ShowError(*_context, SocialErrors::ATTACHMENT_FILE_ERROR, {name});
    co_return isReadable;
}

base::Async<BrainCloudChatManager::Addresses> ChatActions::Upload(const PickedMedia& media) {
    // A plain function, not a coroutine: it picks the upload and hands on its result. A GIF is of
    // kind Image too, so it has to be told apart before the general upload.
    if (media.kind == PickedMedia::Kind::Video) return _chat->UploadVideoToChat(media.file, media.coverJpeg);
    return IsPickedGif(media) ? _chat->UploadGifToChat(media.file) : _chat->UploadFileToChat(media.file);
}

ChatMessageAttachement ChatActions::AttachmentOf(const PickedMedia& media,
                                                 const BrainCloudChatManager::Addresses& addresses) {
    ChatMessageAttachement attachment{addresses.back(), addresses.front(), IsPickedGif(media) ? "gif" : "image",
                                      ChatProperties()};
    // Rounded, not cut off: 89.9999 has to become 90, as the divisions by 90 below would otherwise
    // make it 0 quarter turns.
    const int rotation = int(std::lrint(media.rotation));
    ChatProperties& properties = *attachment.AdditionalProperties;
    if (media.kind != PickedMedia::Kind::Video) {
        // Pictures state quarter turns, so 270 degrees is written as "3". An upright picture gets
        // no such property.
        if (rotation != 0)
            properties[ChatMessageAdditionalProperties::ImageOrientation] = {std::to_string(rotation / 90)};
        return attachment;
    }

    attachment.Type = "video";
    // With one address, front and back are the same, so ThumbUrl would repeat the address of the
    // video itself.
    if (addresses.size() == 1) attachment.ThumbUrl.reset();
    // At 90 or 270 degrees the sides change places: a video of 1920 by 1080 turned by 90 is
    // announced as 1080 by 1920. At 180 they stay.
    const bool liesOnItsSide = rotation / 90 % 2 == 1;
    const int width = liesOnItsSide ? media.height : media.width, height = liesOnItsSide ? media.width : media.height;
    if (width > 0) attachment.OriginalWidth = width;
    if (height > 0) attachment.OriginalHeight = height;
    // Unlike pictures, videos state whole degrees, "90" and not "1", and do so even for 0.
    properties[ChatMessageAdditionalProperties::VideoOrientation] = {std::to_string(rotation)};
    return attachment;
}

// --- Helping each other

base::Async<bool> ChatActions::AskForLives() {
    if (DropIfOffline()) co_return false;
    co_return co_await TellIfFailed(_social->AskForLives());
}

base::Async<bool> ChatActions::NudgeTeamEvent() {
    if (DropIfOffline()) co_return false;
    co_return co_await TellIfFailed(_social->NudgeTeamCoop());
}

base::Async<bool> ChatActions::Help(ChatMessage request) {
    if (DropIfOffline()) co_return false;
    co_return co_await TellIfFailed(_social->SendHelp(request));
}

base::Async<bool> ChatActions::ClaimIap(ChatMessage gift) {
    if (DropIfOffline()) co_return false;
    co_return co_await TellIfFailed(_social->ClaimIap(gift));
}

// --- About a message

base::Async<bool> ChatActions::React(ChatMessage message, std::string reactionUid) {
    if (SocialNotices::RefuseIfOffline(*_context)) co_return false;
    co_return co_await TellIfLost(_chat->SendReaction(message, reactionUid));
}

void ChatActions::Delete(const ChatMessage& message) {
    // The caller gets no result, so the notice in TellIfLost is the only word of a failure.
    if (!SocialNotices::RefuseIfOffline(*_context)) TellIfLost(_chat->DeleteMessage(message));
}

// Takes the message by value, because the reference given to Report may be gone while this waits
// for the answer.
base::Async<> ChatActions::SendReport(ChatMessage message) {
    if (SocialNotices::RefuseIfOffline(*_context)) co_return;
    const bool hasArrived = co_await TellIfLost(_chat->FlagMessage(message));
    if (hasArrived) SocialNotices::ShowInfo(*_context, "TEAM_INFO_SCREEN_TITLE", "TEAM_INFO_SCREEN_REPORT_TEXT");
}

}  // namespace Zelk
