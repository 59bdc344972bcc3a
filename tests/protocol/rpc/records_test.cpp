/*
 * Holds the binary form of the remote commands to what peers already speak. Field numbers are
 * compared with a stored listing, and small records are encoded and compared byte by byte. The
 * batch test then sends an envelope there and back and tries several broken ones.
 */
#include "base/File.h"
#include "base/Record.h"
#include "protocol/rpc/Commands.h"
#include "protocol/rpc/Core.h"
#include "protocol/rpc/Leaderboards.h"
#include "protocol/rpc/Social.h"
#include "support/FormatLister.h"

#include <gmock/gmock.h>

namespace Zelk::RPC {

namespace {

std::string Hex(const std::string& bytes) {
    return fmt::format("{:02X}", fmt::join(std::vector<uint8_t>(bytes.begin(), bytes.end()), " "));
}

// The save's own records are listed beside its tests.
TEST(RpcRecords, KeepTheNumbersThatPeersSpeak) {
    support::FormatLister lister({"PBPlayer"});
    std::string listed;
    // The lister gathers as it goes, so the text returned last covers all the numbers.
    for (int number = 100; number <= 148; number++) listed = lister.List(*base::ClassOf<CommandBase>().Sub(number));
    const auto format = base::ReadFile("tests/protocol/rpc/wire_format.txt");
    ASSERT_TRUE(format);
    // Skips the heading before the first blank line but keeps the second newline, with which the
    // listing starts.
    EXPECT_EQ(listed, format->substr(format->find("\n\n") + 1));
}

TEST(RpcRecords, LeaderboardsDescribeThemselves) {
    GetLeaderboards reply;
    reply.LeaderboardWeeklyCountryData = LeaderboardData{{4, 7}, 1, 30};
    EXPECT_THAT(reply.ToSpecialString(), testing::HasSubstr("WorldData : \nLeaderboardWeeklyCountryData : "
                                                            "UserTrophies=30 UserPosition=1 IndexCount=2\n"));
}

TEST(RpcRecords, WriteWhatIsEmptyButNotWhatIsAbsent) {
    LeavingApp leaving;
    // 9A 09 is the key of field 147 with a length, and 00 says that nothing follows.
    EXPECT_EQ(Hex(base::Encode(leaving)), "9A 09 00");
    // The empty message is present and written as 12 00.
    leaving.ResponseStatus = Response{.Status = ResultType::RpcException, .Message = ""};
    EXPECT_EQ(Hex(base::Encode(leaving)), "9A 09 00 1A 04 08 01 12 00");
    SaveGame save;
    save.Data.emplace();
    EXPECT_EQ(Hex(base::Encode(save)), "BA 06 02 0A 00");
    Configs configs;
    configs.ClientConfigs["T"] = "";
    // An empty value in a map is left out: the entry holds only its key, 0A 01 54.
    EXPECT_EQ(Hex(base::Encode(configs)), "B2 06 05 0A 03 0A 01 54");
    // Both records begin with field 100, so the bytes alone do not tell them apart.
    EXPECT_EQ(Hex(base::Encode(SocialUserInfo())), "A2 06 00");
    EXPECT_EQ(Hex(base::Encode(CommandBatch())), "A2 06 00");
}

TEST(RpcRecords, OnlyAnEnvelopeWithDistinctNamesIsABatch) {
    CommandBatch batch;
    batch.Commands["ResumeCommand"] = std::make_shared<Resume>();
    batch.ResponseStatus = Response{.Status = ResultType(7)};
    const std::string bytes = base::Encode(batch);
    EXPECT_EQ(FindCommand(*ReadBatch(bytes).Commands.at("ResumeCommand"))->name, "ResumeCommand");
    EXPECT_TRUE(ReadBatch(bytes).IsStatus(ResultType(7)));
    // Nothing at all, the same command name twice, a cut envelope, and a command without an
    // envelope.
    for (const std::string& wrong : {std::string(), bytes + bytes, bytes.substr(0, 9), base::Encode(Resume())}) {
        EXPECT_THROW(ReadBatch(wrong), base::BadData) << Hex(wrong);
    }
}

TEST(RpcRecords, EveryArgumentOfACommandNamesAField) {
    for (const CommandInfo& command : AllCommands()) {
        for (const std::string_view field : command.arguments) {
            // An empty name stands for an argument without a field; any other must exist in the
            // record, or a typing error would go unnoticed.
            EXPECT_TRUE(field.empty() || command.record->Find(field)) << command.name << " " << field;
        }
    }
}

}  // namespace

}  // namespace Zelk::RPC
