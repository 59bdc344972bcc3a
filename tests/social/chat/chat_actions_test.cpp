/*
 * Checks what the chat accepts as an attachment, how size and orientation are described to the
 * receiver, and how often writing earns coins. Some tests send through the running game and look
 * at the message or the modal that follows; others call the conversion functions directly, which
 * need no game.
 */
#include "base/File.h"
#include "social/chat/ActivityRewardsManager.h"
#include "social/chat/attachments/PhotoTurn.h"
#include "social/teams/TeamFixture.h"

namespace Zelk {
namespace {

using ChatButtons = TeamFixture;
using std::string_literals::operator""s;

TEST_F(ChatButtons, FilesThatAreTooLargeOrNoPicturesAreRefusedAloud) {
    StartInOwnTeam();
    for (const char* name : {"huge.mp4", "words.png", "words.gif"}) base::WriteFile(folder / name, "words");
    // One byte past the limit, the smallest size that must be refused. The other files hold words
    // instead of a picture, or do not exist.
    std::filesystem::resize_file(folder / "huge.mp4", ChatActions::UPLOAD_FILE_SIZE_LIMIT + 1);
    for (const std::string name : {"huge.mp4", "words.png", "words.gif", "missing.mp4"}) {
        const auto kind = name.ends_with("mp4") ? PickedMedia::Kind::Video : PickedMedia::Kind::Image;
        EXPECT_FALSE(Finish(Actions().SendAttachment({folder / name, kind}))) << name;
        EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::GenericModal); }, 1)) << name;
        // Closes the modal, so that the next round cannot mistake it for its own.
        Play("push Ok; gone Ok");
    }
}

TEST_F(ChatButtons, AVideoOnItsSideTravelsWithItsCoverAndItsUprightSize) {
    StartInOwnTeam();
    base::WriteFile(folder / "film.mp4", "frames");
    // 270.4 degrees is taken as 270, a turn onto the side, so the sides change places and the
    // width becomes 360.
    ASSERT_TRUE(
        Finish(Actions().SendAttachment({folder / "film.mp4", PickedMedia::Kind::Video, 640, 360, 270.4f, "cover"})));
    const ChatMessageAttachement film = AwaitMessage(MessageType::Attachment).Attachments.at(0);
    EXPECT_FALSE(film.ThumbUrl.IsEmpty() || film.ThumbUrl == film.AssetUrl);
    EXPECT_EQ(film.OriginalWidth, 360);
    EXPECT_EQ(TextOfProperty(*film.AdditionalProperties, "orientation"), "270");

    // A width of 0 is left out instead of being sent, the height stays 360 despite the turn, and
    // without a cover there is no thumbnail.
    const auto plain = ChatActions::AttachmentOf({"film.mp4", PickedMedia::Kind::Video, 0, 360, -90}, {"address"});
    EXPECT_FALSE(plain.ThumbUrl || plain.OriginalWidth);
    EXPECT_EQ(plain.OriginalHeight, 360);
}

TEST(Photos, OneThatWasTakenUprightSaysHowItMustBeTurned) {
    const auto photo = [](char side) {
        // The s suffix keeps the zero bytes; as a plain literal the text would end at the first
        // one.
        const std::string notes = "MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0"s + side + "\0\0\0\0\0\0"s;
        return "\xFF\xD8\xFF\xE0\0\x04__\xFF\xE1\0"s + char(8 + notes.size()) + "Exif\0\0"s + notes;
    };
    EXPECT_EQ(QuarterTurnsOfPhoto(photo(1)), 0);
    EXPECT_EQ(QuarterTurnsOfPhoto(photo(6)), 1);
    EXPECT_EQ(QuarterTurnsOfPhoto(photo(8)), 3);
    // The side is the byte at index 37, so each length below 38 cuts it off, and the answer must
    // be no turn.
    for (size_t length = 0; length < 38; length++) EXPECT_EQ(QuarterTurnsOfPhoto(photo(6).substr(0, length)), 0);

    const auto sent = ChatActions::AttachmentOf({"me.jpg", PickedMedia::Kind::Image, 0, 0, 90}, {"address"});
    // A photo's orientation is sent in quarter turns, 90 degrees as 1, while the video above sends
    // degrees.
    EXPECT_EQ(TextOfProperty(*sent.AdditionalProperties, "orientation"), "1");
}

TEST_F(ChatButtons, WritingIsRewardedFiveTimesADayAtMost) {
    StartFrom(19);
    base::Random dice(1);
    ActivityRewardsManager rewards(launcher->Game().WidestContext(), dice);
    const int64_t before = Coins();
    for (int message = 0; message < 1000; message++) rewards.TryRewardRegularMessage();
    // Five rewards adding up to 50 to 150 coins make 10 to 30 each on average, however many
    // messages follow.
    EXPECT_THAT(Coins() - before, testing::AllOf(testing::Ge(50), testing::Le(150)));
    // The fifth kept time, moved back by exactly a day, still blocks a reward; one second more
    // frees it.
    Record().LastRewardedMessageTimestamps.at(4) -= 86400;
    EXPECT_FALSE(rewards.TryToGiveReward(10, "regular"));
    Record().LastRewardedMessageTimestamps.at(4) -= 1;
    EXPECT_TRUE(rewards.TryToGiveReward(10, "regular"));
}

}  // namespace
}  // namespace Zelk
