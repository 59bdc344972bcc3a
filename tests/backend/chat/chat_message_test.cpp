/*
 * Feeds raw JSON through the conversions for chat messages and presences, and raw bytes through
 * the GIF cover maker, to check what comes out when the input is incomplete. Two helpers
 * deserialize a record and hand it to the chat type's own factory, so a case covers parsing and
 * conversion together. Requests are checked in the other direction, down to the exact JSON text.
 */
#include "backend/chat/ChatMessage.h"
#include "backend/chat/GifCover.h"
#include "protocol/json/JsonConvertExtensions.h"

#include <gmock/gmock.h>

namespace Zelk {
namespace {

ChatMessage MessageFromJson(std::string_view json) {
    return ChatMessage::LoadFromResponse(JsonConvertExtensions::DeserializeObject<BCMessageData>(json));
}

std::optional<ChatPresence> PresenceFromJson(std::string_view json) {
    return ChatPresence::FromBcPresenceData(JsonConvertExtensions::DeserializeObject<BCPresenceData>(json));
}

TEST(ChatRecords, AMessageIsReadWhateverItLacks) {
    // 1999 is divided by 1000 and the fraction dropped, which leaves 1.
    EXPECT_EQ(MessageFromJson(R"({"date":1999})").CreatedAt, 1);
    EXPECT_EQ(MessageFromJson(R"({"content":{"rich":{"MessageType":"askforlives"}}})").GetMessageType(),
              MessageType::Unknown);
    const ChatMessage message = MessageFromJson(R"({"from":{"id":"a"},"content":{"rich":{"MessageType":"Attachment",
        "Attachments":[{"Type":"GIF"},{"Type":"gif"}],"AdditionalProperties":{"is_admin":true,"new_name":"\"A\"","new_desc":null}}}})");
    EXPECT_EQ(message.Sender.Id, "a");
    EXPECT_EQ(message.GetAttachmentType(), ChatMessageAttachmentType::None);
    // Joined to check three values at once: a boolean reads as true, a string keeps its inner
    // quotes, and null adds nothing.
    EXPECT_EQ(message.Property("is_admin") + message.Property("new_name") + message.Property("new_desc"), "true\"A\"");
}

TEST(ChatRecords, ARequestTravelsWithNullForWhatItLacks) {
    EXPECT_EQ(JsonConvertExtensions::SerializeObject(ChatMessageRequest{.Text = "Hi"}.ToContent()),
              R"({"text":"Hi","rich":{"MessageType":"Regular","Attachments":null,"AdditionalProperties":null}})");
}

TEST(ChatRecords, APresenceNeedsAUserAndATrueTruthValue) {
    const auto presence = PresenceFromJson(R"({"user":{"id":"a"},"activity":{"typing":false}})").value();
    EXPECT_EQ(presence.IsTyping, false);
    EXPECT_EQ(presence.IsOnline, std::nullopt);
    // A name does not replace the missing id.
    EXPECT_FALSE(PresenceFromJson(R"({"user":{"name":"Anna"},"online":true})"));
    EXPECT_FALSE(PresenceFromJson(R"({"user":{"id":"a"},"activity":{"typing":"yes"}})"));
}

TEST(GifCover, IsAJpegUnlessTheGifIsCutOrHuge) {
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes, at which a plain C string would end.
    const std::string frame = "\x80\0\0\xff\xff\xff\0\0\0,\0\0\0\0\1\0\1\0\0\2\2D\1\0;"s;
    EXPECT_THAT(FirstFrameAsJpeg("GIF89a\1\0\1\0"s + frame), testing::StartsWith("\xff\xd8"));
    EXPECT_EQ(FirstFrameAsJpeg("GIF89a\xff\xff\xff\xff"s + frame), "");
    EXPECT_EQ(FirstFrameAsJpeg("GIF89a\1\0\1\0\x80"s), "");
}

}  // namespace
}  // namespace Zelk
