/*
 * Reads and changes the profile that CachedProfile holds and stores. Setters go through Change,
 * which raises the revision if something became different. A request carries Revision(), MarkSent
 * gets that number back, and the profile is dirty while the two differ. SetCurrentTeam goes
 * through TakeOver instead, which stores without raising the revision. Serialize builds the JSON
 * from the same data, and ToJson makes it text.
 */
#include "player/profile/Profile.h"

#include "base/Record.h"
#include "core/context/Services.h"
#include "core/device/DefaultAvatars.h"
#include "core/log/BDebug.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(Profile).After("DbManager");

namespace {

using TextField = std::string ProfileDataModel::*;

// AppleFamilyName is not among them, so setting it leaves the shown name alone.
bool IsSocialName(TextField field) {
    return field == &ProfileDataModel::FacebookName || field == &ProfileDataModel::AppleGivenName ||
           field == &ProfileDataModel::GoogleDisplayName || field == &ProfileDataModel::RaveDisplayName;
}

bool IsSocialAvatar(TextField field) {
    return field == &ProfileDataModel::FacebookAvatar || field == &ProfileDataModel::GoogleAvatar ||
           field == &ProfileDataModel::RaveAvatar;
}

}  // namespace

std::string Profile::Email() const {
    // The first that is not empty wins: with an Apple and a Google address it is Apple's.
    // ProvidedEmail is used only if all three are empty.
    for (const std::string* email : {&Data().FacebookEmail, &Data().AppleEmail, &Data().GoogleEmail}) {
        if (!email->empty()) return *email;
    }
    return Data().ProvidedEmail;
}

const RPC::TeamData* Profile::CurrentTeam() const {
    const auto& team = Data().TeamDataModel;
    // A team with an empty id counts as none.
    return team && !team->TeamUid.IsEmpty() ? &*team : nullptr;
}

void Profile::SetCurrentTeam(std::optional<RPC::TeamData> team) {
    // Moving out of team is fine because Update runs the change just once.
    TakeOver([&](Model& profile) { profile.TeamDataModel = std::move(team); });
}

void Profile::Change(const std::function<void(Model&)>& change) {
    // Update returns false if all is as before, so setting the same value again makes nothing
    // dirty.
    if (_stored->Update(change)) _revision++;
}

void Profile::Set(TextField field, const std::string& value) {
    Change([&](Model& profile) {
        profile.*field = value;
        // An empty value clears the field itself but not the shown name or picture that once came
        // from it.
        if (value.empty()) return;
        if (IsSocialName(field) && !profile.IsDisplayNameOverriden) profile.DisplayName = value;
        // A default picture gives way to the network's unless the player chose it. An empty one
        // gives way even after a choice.
        const bool isOfChance = IsDefaultAvatar(profile.Avatar) && !profile.IsAvatarChosen;
        if (IsSocialAvatar(field) && (profile.Avatar.empty() || isOfChance)) profile.Avatar = value;
    });
}

void Profile::Set(int Model::* field, int value) {
    Change([&](Model& profile) { profile.*field = value; });
}

void Profile::Set(bool Model::* field, bool value) {
    Change([&](Model& profile) { profile.*field = value; });
}

void Profile::ChangeNameAndAvatar(std::string avatar, std::string displayName) {
    // Without this, the raised LookNumber would make an unchanged look count as a change, and the
    // name would be marked as the player's own.
    if (avatar == Avatar() && displayName == DisplayName()) return;
    Change([&](Model& profile) {
        // Must stand before the assignment, which would make the two equal. An earlier choice is
        // kept when only the name changes.
        profile.IsAvatarChosen |= avatar != profile.Avatar;
        profile.Avatar = avatar;
        profile.DisplayName = displayName;
        profile.IsDisplayNameOverriden = true;
        profile.LookNumber++;
    });
}

void Profile::UpdateLevelAndLocation(const std::string& lastUnlockedLocationId,
                                     const std::string& highestPassedLevelId) {
    Change([&](Model& profile) {
        profile.LastUnlockedLocationId = lastUnlockedLocationId;
        profile.HighestPassedLevelId = highestPassedLevelId;
    });
}

void Profile::UpdateEmailAndPhoneNumber(const std::string& email, const std::string& phoneNumber) {
    Change([&](Model& profile) {
        if (!email.empty()) profile.ProvidedEmail = email;
        if (!phoneNumber.empty()) profile.PhoneNumber = phoneNumber;
    });
}

void Profile::UpdateAppleInfo(const std::string& id, const std::string& familyName, const std::string& givenName,
                              const std::string& email) {
    // Writes the fields directly and not through Set, so a new given name does not become the
    // shown one.
    Change([&](Model& profile) {
        profile.AppleId = id;
        profile.AppleFamilyName = familyName;
        profile.AppleGivenName = givenName;
        profile.AppleEmail = email;
    });
}

void Profile::UpdateRaveInfo(const std::string& name, const std::string& avatar) {
    // Here too the shown name and picture stay, unlike with Set.
    Change([&](Model& profile) {
        profile.RaveDisplayName = name;
        profile.RaveAvatar = avatar;
    });
}

void Profile::AddTrophyAndSetLevelPassed(const std::string& levelPassed) {
    // Both in one change: one write to the database and one new revision.
    Change([&](Model& profile) {
        profile.HighestPassedLevelId = levelPassed;
        profile.Trophies++;
    });
}

void Profile::SetTrophies(int trophies, int maxProgressionLevel) {
    // Only logged; the lower number is stored all the same. From 120 down to 100 is an error
    // unless maxProgressionLevel is 100.
    if (trophies < Trophies() && trophies != maxProgressionLevel) {
        BDebug::LogError(LogCat::General, "Trophies down to {} from:{}", trophies, Trophies());
    }
    Set(&Model::Trophies, trophies);
}

base::Json Profile::Serialize(const std::string& userId) const {
    const Model& profile = Data();
    const RPC::TeamData* team = CurrentTeam();
    const base::Json teamJson = team ? base::ToJson(base::TypeOf<RPC::TeamData>(), team) : base::Json();
    // "email" is the Facebook address, not the result of Email(), while "name" falls back to the
    // profile's Name if no display name is set. "current_team" is JSON text inside a string, and
    // the text "null" without a team.
    return {{"uid", userId.empty() ? profile.Uid : userId},
            {"avatar", profile.Avatar},
            {"name", Name()},
            {"look_number", profile.LookNumber},
            {"display_name", profile.DisplayName},
            {"last_unlocked_location_id", profile.LastUnlockedLocationId},
            {"highest_passed_level_id", profile.HighestPassedLevelId},
            {"new_trophies", profile.Trophies},
            {"fb_name", profile.FacebookName},
            {"fb_id", profile.FacebookId},
            {"email", profile.FacebookEmail},
            {"fb_avatar", profile.FacebookAvatar},
            {"provided_email", profile.ProvidedEmail},
            {"phone_number", profile.PhoneNumber},
            {"current_level_stage", profile.CurrentLevelStage},
            {"notifications_enabled", profile.NotificationsEnabled},
            {"apple_id", profile.AppleId},
            {"apple_email", profile.AppleEmail},
            {"apple_given_name", profile.AppleGivenName},
            {"apple_family_name", profile.AppleFamilyName},
            {"google_id", profile.GoogleId},
            {"google_email", profile.GoogleEmail},
            {"google_display_name", profile.GoogleDisplayName},
            {"google_avatar", profile.GoogleAvatar},
            {"is_display_name_overridden", profile.IsDisplayNameOverriden},
            {"current_team", teamJson.dump(-1, ' ', false, base::Json::error_handler_t::replace)},
            {"help_count", profile.HelpCount},
            {"rave_display_name", profile.RaveDisplayName},
            {"rave_avatar", profile.RaveAvatar}};
}

// Bytes that are not valid UTF-8 are replaced; by default dump would throw on them.
std::string Profile::ToJson() const { return Serialize().dump(-1, ' ', false, base::Json::error_handler_t::replace); }

}  // namespace Zelk
