/*
 * Fills an event's info layout with avatars, place captions, prize rows and an opening animation.
 * Setup does all of it in one pass and leaves the prizes to InitPlacesRewards. The lengths of the
 * serialized lists decide how much is filled, so a layout with fewer slots simply shows less.
 */
#include "events/competition/modals/CompetitionInfoLayout.h"

#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "engine/motion/Animator.h"
#include "events/competition/CompetitionGameEvent.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(CompetitionInfoLayout, BASE(engine::Component), FIELD(_goButton), FIELD(_minTimeBeforeInteractable),
         FIELD(_socialAvatars), FIELD(_placesTexts), FIELD(_fireLeagueTopRewards), FIELD(_topRewardImage));

void CompetitionInfoLayout::Setup(const CompetitionGameEvent& event, const std::vector<std::string>& avatarUrls,
                                  ILocalizationManager& localization) {
    // Avatars and addresses are paired by index, so they are set only if the counts agree. A
    // layout without avatars is passed over silently.
    if (_socialAvatars.size() == avatarUrls.size()) {
        for (size_t i = 0; i < avatarUrls.size(); i++) _socialAvatars[i]->Setup({avatarUrls[i], ""});
    } else if (!_socialAvatars.empty()) {
        BDebug::LogError(LogCat::Events,
                         "Count mismatch while trying to initialize avatars for {}; images count = {} urls count = {}",
                         event.Uid(), _socialAvatars.size(), avatarUrls.size());
    }
    for (size_t i = 0; i < _placesTexts.size(); i++)
        _placesTexts[i]->text = localization.getLocalizedTextWithArgs("PLACE_LOC", {uint64_t(i + 1)});
    InitPlacesRewards(event);
    if (auto* animator = GetComponent<engine::Animator>()) {
        // The reset comes before the trigger, or it would wipe the one just set.
        animator->ResetParameters();
        animator->SetTrigger("Intro");
    }
}

void CompetitionInfoLayout::InitPlacesRewards(const CompetitionGameEvent& event) {
    const League best = IsSideMap(event.GameplayType()) ? League::Silver : League::Fire;  // side maps have only one
    // The smaller count ends the loop: 3 prize places against 10 in the table gives places 0 to 2.
    const int places = std::min(event.GetPrizePlaceCount(), event.Prizes().GetPlaceCountForLeague(best));
    for (int place = 0; place < places; place++) {
        const RewardDict reward = event.Prizes().GetRewardForPlace(best, place);
        // This stands before the row check, so a layout with no reward rows still gets its top
        // picture.
        if (place == 0 && _topRewardImage && !reward.empty())
            _topRewardImage->sprite = CurrencyIcon(reward.begin()->first);
        if (place >= std::ssize(_fireLeagueTopRewards)) break;
        _fireLeagueTopRewards[size_t(place)]->SetupReward(
            IsSideMap(event.GameplayType()) ? reward : WithoutPhysicalPrizes(reward));
    }
}

}  // namespace Zelk
