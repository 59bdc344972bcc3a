#pragma once

#include "core/context/IContext.h"
#include "hud/social/UserPublicProfile.h"

#include <climits>

namespace Zelk {

class IConfig;
struct FakeUsersConfig;

// The players of the table FakeUsersConfig, who fill a list where there are too few real ones. The table is read with
// each question, so a newer one counts at once. Rows without a name or an avatar are left out.
class FakeUsersManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // In the order of the table; only as many are made as are wanted.
    std::vector<UserPublicProfile> GetFakeUsersPublicProfiles(int most = INT_MAX) const;
    bool IsFakeUser(std::string_view userUid) const;
    // The text with that id, or what follows "NL_" as it stands.
    std::string GetName(std::string nameLoc) const;

private:
    base::Ref<IConfig> _config;
    base::Ref<ILocalizationManager> _localization;
};

}  // namespace Zelk
