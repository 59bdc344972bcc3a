/*
 * Turns loosely typed JSON into player profiles and match invitations, and back into JSON or debug
 * text. Both Deserialize methods read their fields through the ProfileUtils converters, which
 * share one lookup that treats null like a missing key. Profile values then pass through the
 * setters, so a profile read from an object ends up dirty, while one read from null stays clean
 * with empty fields. The last active time is later compared with the server clock to choose a
 * status text.
 */
#include "hud/social/UserPublicProfile.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "core/device/DefaultAvatars.h"
#include "core/text/ILocalizationManager.h"

#include <nlohmann/json.hpp>

#include <charconv>
#include <cmath>

namespace Zelk {

namespace {

// The pointer leads into `data`, so it may be used only while that object lives unchanged.
const base::Json* ValueAt(const base::Json& data, const std::string& key) {
    const auto value = data.find(key);
    return value == data.end() || value->is_null() ? nullptr : &*value;
}

// Clamps before the cast, because casting a double beyond the range of int is undefined: 3e9
// becomes 2147483647. The cast itself drops the fraction, so a caller that wants rounding must
// round first.
int NearestInt(double number) { return int(std::clamp<double>(number, INT32_MIN, INT32_MAX)); }

}  // namespace

std::string ProfileUtils::GetConvertToString(const base::Json& data, const std::string& key) {
    const base::Json* value = ValueAt(data, key);
    if (!value) return {};
    if (value->is_boolean()) return value->get<bool>() ? "True" : "False";
    // A string is returned as it is, since dump() would put quotes around it. Numbers become their
    // JSON text, such as 12 to "12".
    return value->is_string() ? value->get<std::string>() : value->dump();
}

// A missing key arrives here as empty text and so counts as null, but a boolean false is "False"
// and does not.
bool ProfileUtils::IsStringValueNull(const base::Json& data, const std::string& key) {
    const std::string text = GetConvertToString(data, key);
    return text.empty() || text == "null" || text == "Null" || text == "None";
}

double ProfileUtils::GetConvertToDouble(const base::Json& data, const std::string& key) {
    const base::Json* value = ValueAt(data, key);
    if (!value) return 0;
    if (value->is_boolean()) return value->get<bool>();
    // Numbers and numeric strings take the same way through text, so 12.5 and "12.5" give the same
    // result.
    const std::string text = GetConvertToString(data, key);
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be consumed, so "12abc" and "" are refused. from_chars also accepts
    // "inf" and "nan", which the last test turns away.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) {
        throw base::BadData("the value of " + key + " is no number");
    }
    return number;
}

int ProfileUtils::GetConvertToInt(const base::Json& data, const std::string& key) {
    // With the default rounding mode 2.5 gives 2 and 3.5 gives 4.
    return NearestInt(std::nearbyint(GetConvertToDouble(data, key)));
}

bool ProfileUtils::GetConvertToBool(const base::Json& data, const std::string& key) {
    const base::Json* value = ValueAt(data, key);
    // Whatever is not a string is judged as a number: 0.5 is true, a missing key is false, and an
    // object or array throws BadData.
    if (!value || !value->is_string()) return GetConvertToDouble(data, key) != 0;
    const auto text = value->get<std::string>();
    if (text == "1" || text == "True" || text == "true") return true;
    if (text != "0" && text != "False" && text != "false")
        base::LogError("Invalid string value {} of key {}", text, key);
    // An unknown text, even an empty one, is logged but does not throw.
    return false;
}

UserPublicProfile::UserPublicProfile(const RPC::TeamMemberData& member) {
    SetUid(member.Uid.Or(""));
    SetAvatar(member.Avatar.Or(""));
    SetName(member.Name.Or(""));
    SetCountry(member.Country.Or(""));
}

UserPublicProfile UserPublicProfile::Deserialize(const base::Json& data, const std::string& deviceCountry) {
    UserPublicProfile profile;
    if (data.is_null()) return profile;
    // Unlike the name or uid, these fields replace the texts "null", "Null" and "None" with a
    // default, not just a missing value.
    const auto textOr = [&](const char* key, const std::string& otherwise) {
        return ProfileUtils::IsStringValueNull(data, key) ? otherwise : ProfileUtils::GetConvertToString(data, key);
    };
    profile.SetName(ProfileUtils::GetConvertToString(data, "name"));
    profile.SetUid(ProfileUtils::GetConvertToString(data, "uid"));
    profile.SetAvatar(ProfileUtils::GetConvertToString(data, "avatar"));
    profile.SetDisplayName(ProfileUtils::GetConvertToString(data, "display_name"));
    profile.SetLastUnlockedLocationId(textOr("last_unlocked_location_id", "airport"));
    profile.SetHighestPassedLevelId(textOr("highest_passed_level_id", "level1"));
    profile.SetCountry(textOr("country", deviceCountry));
    // The fraction of a second is cut off, not rounded: 100.9 is stored as 100.
    profile.SetLastActiveTimeStamp(NearestInt(ProfileUtils::GetConvertToDouble(data, "last_action_time")));
    return profile;
}

base::Json UserPublicProfile::Serialize() const {
    return {{"uid", _uid},
            {"avatar", _avatar},
            {"name", _name},
            {"display_name", _displayName},
            {"last_unlocked_location_id", _lastUnlockedLocationId},
            {"highest_passed_level_id", _highestPassedLevelId}};
}

std::string UserPublicProfile::ToString() const {
    return fmt::format("dirty: {}\nuid: {}\navatar: {}\nname: {}\ndisplay_name: {}\nlastUnlockedLocationId: {}\n"
                       "highestPassedLevelId: {}\ncountry: {}\nlastActiveTimestamp: {}\n",
                       IsDirty ? "True" : "False", _uid, _avatar, _name, _displayName, _lastUnlockedLocationId,
                       _highestPassedLevelId, _country, _lastActiveTimeStamp);
}

void UserPublicProfile::SetFacebookAvatar(std::string avatar) {
    _facebookAvatar = std::move(avatar);
    // An avatar the player chose is kept; only an empty or default one gives way. Clearing the
    // Facebook avatar leaves the current avatar alone.
    if (!_facebookAvatar.empty() && (_avatar.empty() || IsDefaultAvatar(_avatar))) SetAvatar(_facebookAvatar);
}

std::string UserPublicProfile::GetLastSeenStatusText(ILocalizationManager& localization) const {
    const int64_t now = base::Clock::ServerNow().time_since_epoch() / std::chrono::seconds(1);
    return localization.getLocalizedText(GetLocalizationKeyForLastActiveStatus(now - _lastActiveTimeStamp));
}

// The limits are inclusive and measure elapsed time, not calendar days: 90000 seconds is more than
// 86400 but at most 172800, so it gives the "yesterday" key. A negative span, from a time stamp
// ahead of the server clock, counts as online.
const char* UserPublicProfile::GetLocalizationKeyForLastActiveStatus(int64_t secondsSinceLastActive) {
    constexpr int day = 86400;
    if (secondsSinceLastActive <= 60) return "SOCIAL_ACTIVE_STATUS_ONLINE";
    if (secondsSinceLastActive <= day) return "SOCIAL_ACTIVE_STATUS_SEEN_TODAY";
    if (secondsSinceLastActive <= 2 * day) return "SOCIAL_ACTIVE_STATUS_SEEN_YESTERDAY";
    if (secondsSinceLastActive <= 7 * day) return "SOCIAL_ACTIVE_STATUS_SEEN_THIS_WEEK";
    if (secondsSinceLastActive <= 28 * day) return "SOCIAL_ACTIVE_STATUS_SEEN_WEEKS_AGO";
    return "SOCIAL_ACTIVE_STATUS_SEEN_A_WHILE_AGO";
}

MatchInviteData MatchInviteData::Deserialize(const base::Json& data) {
    for (const char* key : {"region", "game_arena", "room_name", "sent_time"}) {
        if (!data.contains(key)) throw base::BadData(fmt::format("an invitation to a match lacks {}", key));
    }
    // The values follow the order in which the struct declares its fields, with the room name
    // before the arena.
    return {ProfileUtils::GetConvertToInt(data, "region"), ProfileUtils::GetConvertToString(data, "room_name"),
            ProfileUtils::GetConvertToInt(data, "game_arena"), ProfileUtils::GetConvertToDouble(data, "sent_time")};
}

base::Json MatchInviteData::Serialize() const {
    return {{"region", Region}, {"game_arena", GameArena}, {"room_name", RoomName}, {"sent_time", SentTime}};
}

std::string MatchInviteData::ToString() const {
    return fmt::format("region={} arena={} roomName={}", Region, GameArena, RoomName);
}

}  // namespace Zelk
