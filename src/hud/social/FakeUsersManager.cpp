/*
 * Makes public profiles out of the rows of a config table and tells whether a uid belongs to one
 * of them. Both questions use CanBeShown, so a row that is left out of the list is not taken for a
 * fake user either. Names pass through GetName, which translates them or strips a marker.
 */
#include "hud/social/FakeUsersManager.h"

#include "config/IConfig.h"
#include "config/tables/Events.h"
#include "core/context/Services.h"
#include "core/text/ILocalizationManager.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(FakeUsersManager);

// Where they are at home, one after the other.
constexpr const char* countries[] = {"FR", "JP", "BR", "DE", "IT", "CA", "ES", "PL", "KR", "GB"};

static bool CanBeShown(const FakeUsersConfig& user) { return !user.AvatarUrl.empty() && !user.NameLoc.empty(); }

void FakeUsersManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _localization = context.Resolve<ILocalizationManager>();
}

std::vector<UserPublicProfile> FakeUsersManager::GetFakeUsersPublicProfiles(int most) const {
    std::vector<UserPublicProfile> profiles;
    for (const auto& [uid, user] : _config->Get<FakeUsersConfig>()) {
        // Counts the profiles made, not the rows read, so skipped rows do not shorten the list.
        // Zero or less gives none.
        if (int(profiles.size()) >= most) break;
        if (!CanBeShown(*user)) continue;
        // The country follows the place in the result, not the row: the eleventh profile is from
        // "FR" again, and a row may change country when one before it drops out.
        const base::Json data{{"avatar", user->AvatarUrl},
                              {"uid", user->Uid},
                              {"name", GetName(user->NameLoc)},
                              {"country", countries[profiles.size() % std::size(countries)]},
                              {"last_unlocked_location_id", user->LastUnlockedLocationId},
                              {"highest_passed_level_id", user->HighestPassedLevelId}};
        profiles.push_back(UserPublicProfile::Deserialize(data, ""));
    }
    return profiles;
}

bool FakeUsersManager::IsFakeUser(std::string_view userUid) const {
    const auto user = _config->Get<FakeUsersConfig>(userUid);
    return user && CanBeShown(*user);
}

std::string FakeUsersManager::GetName(std::string nameLoc) const {
    constexpr std::string_view nonLocalizedPrefix = "NL_";
    if (nameLoc.empty()) return nameLoc;
    if (!nameLoc.starts_with(nonLocalizedPrefix)) return _localization->getLocalizedText(nameLoc);
    // The search goes on at the place of the cut, and so removes repeated marks as well as later
    // ones: "NL_NL_Ann" becomes "Ann".
    for (size_t at = 0; (at = nameLoc.find(nonLocalizedPrefix, at)) != std::string::npos;) {
        nameLoc.erase(at, nonLocalizedPrefix.size());
    }
    return nameLoc;
}

}  // namespace Zelk
