/*
 * Works out whether a won physical prize still needs something from the player, and puts an icon
 * on the HUD while it does. The inventory and the profile are read afresh for each question, so
 * the answer changes as soon as they do. The icon and the asset view both ask ShouldHudBeShown,
 * which keeps them in step, and a press takes NextPrize to ShowPhysicalReward.
 */
#include "events/competition/prizes/RewardsContactDataManager.h"

#include "config/IConfig.h"
#include "config/tables/Hud.h"
#include "config/tables/Store.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "events/competition/prizes/PhysicalRewardModal.h"
#include "hud/elements/HudIcon.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Inventory.h"

namespace Zelk {

SERVICE(RewardsContactDataManager);

bool RewardsContactDataManager::Has(const char* item) const {
    return _context->Resolve<IPlayerManager>()->PlayerInventory().HasItem(item);
}

bool RewardsContactDataManager::HasMissingContactData() const {
    // Either an email or a phone number is enough; a portrait counts as missing contact data only
    // while both are empty.
    const ProfileDataModel& profile = _context->Resolve<IAccountManager>()->Profile().Data();
    return Has(Portrait) && profile.ProvidedEmail.empty() && profile.PhoneNumber.empty();
}

bool RewardsContactDataManager::ShouldHudBeShown() const {
    return _context->Resolve<IConfig>()->GetDefault<VIPProductsMetaConfg>()->EnableHud &&
           IsOnFullHudScreen(*_context) && Connectivity::Reachable &&
           (HasNotClaimedSpecialReward() || HasMissingContactData());
}

std::string RewardsContactDataManager::NextPrize() const {
    // The shirt is the fallback and is not looked up, so call this only while a prize waits. A
    // portrait whose owner has given a contact is passed over for the hat.
    return HasMissingContactData() ? Portrait : Has(Hat) ? Hat : TShirt;
}

// The parcel beside the scene, for as long as such a prize waits.
class RewardsContactDataHud : public HudIcon {
public:
    DESCRIBED;
    bool HasPrizeToClaim() override { return true; }

protected:
    bool ShouldBeShown() override { return Prizes().ShouldHudBeShown(); }
    void OnShow() override {
        SetCaption("PHYSICAL_REWARD_HUD");
        // The exchange yields false only the first time, so the bubble appears on one showing of
        // this object and is hidden on later ones.
        _speechBubbleHolder->SetActive(_showSpeechBubble && !std::exchange(_shownSpeechbubble, true));
    }
    void ButtonAction() override { ShowPhysicalReward(*_context, Prizes().NextPrize()); }

private:
    RewardsContactDataManager& Prizes() const { return *_context->Resolve<RewardsContactDataManager>(); }

    base::Ref<engine::SceneObject> _speechBubbleHolder;
    bool _showSpeechBubble = false, _shownSpeechbubble = false;
};
DESCRIBE(RewardsContactDataHud, BASE(HudIcon), FIELD(_speechBubbleHolder), FIELD(_showSpeechBubble));

static std::string ContactDataView(IContext& context, const HudAssetReferenceConfig& row) {
    const auto prizes = context.Find<RewardsContactDataManager>();
    return prizes && prizes->ShouldHudBeShown() ? row.Uid : "";
}
HUD_ELEMENT("RewardsContactDataAssetReference", ContactDataView);

}  // namespace Zelk
