/*
 * Describes the two records field by field and fills a profile from loosely typed JSON. SetData
 * reads each key through a helper that turns whatever it finds into a text, a whole number or a
 * flag, so an odd value costs one field and not the whole profile. Members that it doesn't name,
 * such as IsAvatarChosen and LookNumber, keep what they had.
 */
#include "player/database/DataModels.h"

#include "core/device/PlatformUtil.h"
#include "core/log/BDebug.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Zelk {

DESCRIBE(ProductDataModel, FIELD(1, LocalizedPriceString), FIELD(2, LocalizedTitle), FIELD(3, LocalizedDescription),
         FIELD(4, IsoCurrencyCode), FIELD(5, LocalizedPrice), FIELD(6, ID), FIELD(7, StoreSpecificId), FIELD(8, Type),
         FIELD(9, Enabled));

DESCRIBE(ProfileDataModel, FIELD(1, Uid), FIELD(2, Avatar), FIELD(3, FacebookAvatar), FIELD(4, Name),
         FIELD(5, DisplayName), FIELD(6, Country), FIELD(7, LastUnlockedLocationId), FIELD(8, HighestPassedLevelId),
         FIELD(9, LastActiveTimeStamp), FIELD(10, TeamDataModel), FIELD(11, IsDisplayNameOverriden),
         FIELD(12, FacebookName), FIELD(13, FacebookId), FIELD(14, FacebookEmail), FIELD(15, ProvidedEmail),
         FIELD(16, AppleId), FIELD(17, AppleGivenName), FIELD(18, AppleFamilyName), FIELD(19, AppleEmail),
         FIELD(20, GoogleId), FIELD(21, GoogleEmail), FIELD(22, GoogleDisplayName), FIELD(23, GoogleAvatar),
         FIELD(24, PhoneNumber), FIELD(25, CurrentLevelStage), FIELD(26, NotificationsEnabled), FIELD(27, HelpCount),
         FIELD(28, RaveDisplayName), FIELD(29, RaveAvatar), FIELD(30, OldTrophies), FIELD(31, Trophies),
         FIELD(32, LastLevelPassedId), FIELD(33, CurrentLevelId), FIELD(34, IsAvatarChosen), FIELD(35, LookNumber));

namespace {

// Missing and null both give an empty text. Any other value that is no string comes as its JSON,
// so 12 becomes "12" and true becomes "true", which Number and Flag rely on.
std::string Text(const base::Json& map, const char* key) {
    auto value = map.find(key);
    if (value == map.end() || value->is_null()) return "";
    return value->is_string() ? value->get<std::string>() : value->dump();
}

// Servers have several words for nothing.
std::string Text(const base::Json& map, const char* key, const std::string& fallback) {
    std::string text = Text(map, key);
    return text.empty() || text == "null" || text == "Null" || text == "None" ? fallback : text;
}

// Converting a double outside the range of int is undefined, hence the clamp: 3e9 gives
// 2147483647. NaN would pass through the clamp unchanged, so it is caught first. Fractions are cut
// off, 2.9 to 2.
int Whole(double number) { return std::isnan(number) ? 0 : int(std::clamp<double>(number, INT_MIN, INT_MAX)); }

int Number(const base::Json& map, const char* key) {
    auto value = map.find(key);
    if (value == map.end()) return 0;
    if (value->is_number()) return Whole(value->get<double>());
    std::string text = Text(map, key);
    double number = 0;
    // Reads as far as the text is a number, so "12abc" gives 12. Where it finds none, as in "abc"
    // or an empty text, number stays 0.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return Whole(number);
}

bool Flag(const base::Json& map, const char* key) {
    std::string text = Text(map, key);
    if (text == "1" || text == "True" || text == "true") return true;
    // An empty text, from a missing key or null, is false without a log entry. Anything
    // unexpected, such as "yes", is logged and false too.
    if (!text.empty() && text != "0" && text != "False" && text != "false") {
        BDebug::LogError(LogCat::Profile, "The profile's {} is neither true nor false: {}", key, text);
    }
    return false;
}

// A whole number, also as a text. Any other text is 0; a value of another kind says nothing.
void ReadTrophies(const base::Json& map, const char* key, int& trophies) {
    auto value = map.find(key);
    // A missing key gets past this test and sets 0, by way of the empty text. Null, true or 12.5
    // leave the former count alone.
    if (value != map.end() && !value->is_string() && !value->is_number_integer()) return;
    const std::string text = Text(map, key);
    int number = 0;
    // The number must reach the end of the text: "12" gives 12, but "12a" gives 0. One too large
    // for an int leaves number at 0.
    const bool isWhole =
        std::from_chars(text.data(), text.data() + text.size(), number).ptr == text.data() + text.size();
    trophies = isWhole ? number : 0;
}

}  // namespace

// Unlike a default-made profile, this one has a team record from the start, though an empty one.
ProfileDataModel::ProfileDataModel(std::string userId, std::string displayName)
    : Uid(std::move(userId)), DisplayName(std::move(displayName)), TeamDataModel(RPC::TeamData()) {}

void ProfileDataModel::SetData(const base::Json& map) {
    // Thrown before the first assignment, so a profile that is refused stays as it was.
    if (!map.is_object()) throw base::BadData("the profile is no object");
    Name = Text(map, "name");
    Uid = Text(map, "uid");
    Avatar = Text(map, "avatar");
    DisplayName = Text(map, "display_name");
    LastUnlockedLocationId = Text(map, "last_unlocked_location_id", "airport");
    HighestPassedLevelId = Text(map, "highest_passed_level_id", "level1");
    // Without a usable country from the server, the device's own is taken.
    Country = Text(map, "country", PlatformUtil::Facts().countryCode);
    FacebookName = Text(map, "fb_name");
    FacebookId = Text(map, "fb_id");
    FacebookEmail = Text(map, "email");
    ProvidedEmail = Text(map, "provided_email");
    PhoneNumber = Text(map, "phone_number");
    CurrentLevelStage = Number(map, "current_level_stage");
    AppleId = Text(map, "apple_id");
    AppleEmail = Text(map, "apple_email");
    AppleGivenName = Text(map, "apple_given_name");
    AppleFamilyName = Text(map, "apple_family_name");
    GoogleId = Text(map, "google_id");
    GoogleEmail = Text(map, "google_email");
    GoogleDisplayName = Text(map, "google_display_name");
    GoogleAvatar = Text(map, "google_avatar");
    IsDisplayNameOverriden = Flag(map, "is_display_name_overridden");
    NotificationsEnabled = Flag(map, "notifications_enabled");
    HelpCount = Number(map, "help_count");
    RaveDisplayName = Text(map, "rave_display_name");
    RaveAvatar = Text(map, "rave_avatar");
    LastActiveTimeStamp = Number(map, "last_action_time");
    SetTrophies(map);

    // Replaces the former team first, so a profile without a team, or with an unreadable one,
    // doesn't keep the members of the last.
    TeamDataModel.emplace();
    // The team may come as a text that holds JSON or as an object. Text turns the object into its
    // JSON, so both are parsed in the same way.
    std::string team = Text(map, "current_team");
    if (team.empty() || team == "null") return;
    try {
        base::FromJson(base::ParseJson(team), *TeamDataModel);
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::Profile, "The profile's team cannot be read: {}", error.what());
    }
}

// Can be called by itself to refresh the two counts and nothing else. Mind the keys: "trophies"
// fills OldTrophies, and "new_trophies" fills Trophies.
void ProfileDataModel::SetTrophies(const base::Json& map) {
    ReadTrophies(map, "trophies", OldTrophies);
    ReadTrophies(map, "new_trophies", Trophies);
}

}  // namespace Zelk
