/*
 * Reads profiles and match invites from loosely typed JSON and checks what the getters and
 * Serialize give back. It also covers which picture wins, how elapsed time becomes a last-seen
 * text, and what a missing key does.
 */
#include "hud/social/UserPublicProfile.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

TEST(PublicProfile, LooseValuesAreReadAndMissingOnesFilledIn) {
    const auto data =
        base::ParseJson(R"({"uid": 7, "country": "None", "highest_passed_level_id": "null", "last_action_time": "90.9",
                                          "a": "2.5", "b": 3.5, "c": "many", "d": "True"})");
    const auto profile = UserPublicProfile::Deserialize(data, "DE");
    // The number 7 becomes text, "None" gives way to the DE passed in, and the absent location and
    // the level "null" become airport and level1.
    EXPECT_EQ(profile.Uid() + profile.Country() + profile.LastUnlockedLocationId() + profile.HighestPassedLevelId(),
              "7DEairportlevel1");
    EXPECT_EQ(profile.LastActiveTimeStamp(), 90);
    EXPECT_FALSE(profile.Serialize().contains("country"));
    // Plain truncation would not explain both: the text 2.5 gives 2, yet the number 3.5 gives 4.
    EXPECT_EQ(ProfileUtils::GetConvertToInt(data, "a"), 2);
    EXPECT_EQ(ProfileUtils::GetConvertToInt(data, "b"), 4);
    EXPECT_THROW(ProfileUtils::GetConvertToInt(data, "c"), base::BadData);
    EXPECT_TRUE(ProfileUtils::GetConvertToBool(data, "d"));
}

TEST(PublicProfile, APictureFromASocialNetworkReplacesOnlyOneOfTheGames) {
    UserPublicProfile profile(RPC::TeamMemberData{.Avatar = "avatar_toad"});
    profile.SetFacebookAvatar("https://a.example");
    // Cleared here so that the calls below would show if they marked the profile again.
    profile.IsDirty = false;
    profile.SetFacebookAvatar("https://b.example");
    profile.SetLastActiveTimeStamp(0);
    EXPECT_EQ(profile.Avatar(), "https://a.example");
    EXPECT_FALSE(profile.IsDirty);
}

TEST(PublicProfile, LastSeenGoesByElapsedSeconds) {
    // The values sit on the edges: 60 seconds is still online and 61 is not, and 2419200, which is
    // 28 days, still counts as WEEKS_AGO.
    const std::pair<int, const char*> cases[] = {{-5, "ONLINE"},          {60, "ONLINE"},        {61, "TODAY"},
                                                 {86401, "YESTERDAY"},    {604800, "THIS_WEEK"}, {2419200, "WEEKS_AGO"},
                                                 {2419201, "A_WHILE_AGO"}};
    for (const auto& [seconds, ending] : cases) {
        EXPECT_THAT(UserPublicProfile::GetLocalizationKeyForLastActiveStatus(seconds), testing::EndsWith(ending));
    }
}

TEST(MatchInvite, NeedsAllOfItsKeys) {
    // Zeros are valid values, so it is the missing key that throws below.
    base::Json data = MatchInviteData{0, "a", 0, 1.5}.Serialize();
    EXPECT_TRUE(MatchInviteData::Deserialize(data).IsValid());
    data.erase("sent_time");
    EXPECT_THROW(MatchInviteData::Deserialize(data), base::BadData);
}

}  // namespace
}  // namespace Zelk
