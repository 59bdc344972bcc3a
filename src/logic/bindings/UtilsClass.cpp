/*
 * Answers the "utils:" names that expressions may call: the platform, the player's versions,
 * comparisons with the current version, and whether the store shows its extended list. The store
 * flag is the only state held here; it starts false and takes the value of each
 * ShowExtendedStoreIapEvent that arrives once InitializeByContext has added the listener. The
 * version answers are read from the player at each call, so nothing here has to follow a change of
 * version.
 */
#include "logic/bindings/UtilsClass.h"

#include "core/context/Services.h"
#include "core/device/AppVersion.h"
#include "core/device/PlatformUtil.h"
#include "core/messages/MessageDispatcher.h"
#include "logic/bindings/BoundMember.h"
#include "player/Player.h"

namespace Zelk {

// What expressions know as "utils".
class UtilsClass : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        context.Resolve<MessageDispatcher>()->AddListener(this, &UtilsClass::OnStoreSwitched);
    }
    std::string GetCurrentPlatform() const { return PlatformUtil::Facts().platform; }
    bool ShouldShowStoreExtendedVersion() const { return _isStoreExtended; }

private:
    void OnStoreSwitched(const ShowExtendedStoreIapEvent& message) { _isStoreExtended = message.isExtended; }

    bool _isStoreExtended = false;
};

SERVICE(UtilsClass).After("ILockManager");

// Any version is above one that cannot be read.
template <class Compare>
static bool CurrentVersionIs(Player& player, std::string_view other) {
    // An `other` that cannot be parsed makes IsCurrentVersionBiggerThan true and the two other
    // comparisons false, while an unreadable current version throws.
    const auto current = AppVersion::Parse(player.PlayerDO().CurrentVersion.View());
    if (!current) throw base::BadData("the player has no current version");
    return Compare()(current, AppVersion::Parse(other));
}

BOUND_MEMBER("utils:GetCurrentPlatform", &UtilsClass::GetCurrentPlatform);
BOUND_MEMBER("utils:ShouldShowStoreExtendedVersion", &UtilsClass::ShouldShowStoreExtendedVersion);
BOUND_MEMBER("utils:GetCurrentVersion", [](Player& player) { return player.PlayerDO().CurrentVersion; });
BOUND_MEMBER("utils:GetPreviousVersion", [](Player& player) { return player.PlayerDO().PreviousVersion; });
BOUND_MEMBER("utils:IsCurrentVersionBiggerThan", CurrentVersionIs<std::greater<>>);
BOUND_MEMBER("utils:IsCurrentVersionEqualTo", CurrentVersionIs<std::equal_to<>>);
BOUND_MEMBER("utils:IsCurrentVersionLowerThan", CurrentVersionIs<std::less<>>);

}  // namespace Zelk
