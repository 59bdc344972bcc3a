#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "config/tables/Shop.h"
#include "core/context/IContext.h"
#include "core/formats/RewardsUtility.h"
#include "engine/motion/Tween.h"

namespace base {
class Random;
}

namespace Zelk {

namespace PBGame {
struct PBTipJarData;
}

ENUM(TipJarState, Unselected, InProgress, ReadyToClaim);

using TipJar = std::shared_ptr<const TipJarConfig>;

// A free reward that takes hours: the player chooses a jar in the store, and empties it when it is full.
class TipJarManager : public base::Service, public IContextInitializable {
public:
    static constexpr int LevelsEndedToForciblyShowStoreModal = 10;

    void InitializeByContext(IContext& context) override;
    void RefreshBadge();  // it shows while a jar is full, and comes by itself then

    std::vector<TipJar> OrderedTipJars() const;  // the locked ones last
    bool IsLocked(const TipJarConfig& jar) const;
    bool IsAnyUnlocked() const;

    TipJar CurrentJar() const;  // null unless one is filling or full
    TipJarState GetCurrentJarState() const;
    double GetRemainingTime() const;  // 0 unless one is filling

    void Select(const TipJarConfig& jar);
    bool JustSelected = false;  // until the store's tile has shown it
    static RewardDict DrawReward(const TipJarConfig& jar, base::Random& random);

    // Empties a full jar and lets the player choose the next; nothing while one is filling. Done when he is back.
    base::Async<> DoTipJarAction(bool autoPopup = false);

    // --- What opens by itself ---
    bool ShouldAutoPickUpWhenJarIsReady() const;
    void SetAutoPickUpWhenJarIsReady(bool isOn);
    bool ShouldShowCollectAnnouncement() const;
    bool ShouldShowStoreAnnouncement() const;
    base::Async<> ShowRewardModal();
    base::Async<> OpenStoreModal();

private:
    PBGame::PBTipJarData& Record() const;
    double SecondsToEnd(const TipJarConfig& jar) const;  // below 0 once it is full
    base::Async<bool> Collect(const TipJarConfig& jar);  // pays at once; done when that has been shown

    base::Ref<IContext> _context;
    engine::Tween _nextRefresh;
    bool _usedJarsBeforeInThisSession = false;
    int _levelsClearedOnSession = 0;
};

}  // namespace Zelk
