#pragma once

#include "engine/ui/Button.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/widgets/amounts/UIRewardComponent.h"

namespace Zelk {

class CompetitionGameEvent;
class ILocalizationManager;

// On top of an event's "infolayout_main", which fills the info window. Each of its parts may be missing. An Animator
// beside it hears "Intro" at each opening.
class CompetitionInfoLayout : public engine::Component {
public:
    DESCRIBED;
    static constexpr size_t AvatarCount = 5;  // the player first

    void Setup(const CompetitionGameEvent& event, const std::vector<std::string>& avatarUrls,
               ILocalizationManager& localization);

    base::Ref<engine::Button> _goButton;
    float _minTimeBeforeInteractable = 0.3f;  // the tap that has opened it must not close it

private:
    void InitPlacesRewards(const CompetitionGameEvent& event);

    std::vector<base::Ref<AsyncAvatar>> _socialAvatars;
    std::vector<base::Ref<engine::Label>> _placesTexts;
    std::vector<base::Ref<UIRewardComponent>> _fireLeagueTopRewards;
    base::Ref<engine::Image> _topRewardImage;
};

}  // namespace Zelk
