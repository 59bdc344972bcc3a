#pragma once

#include "engine/ui/ScrollView.h"
#include "social/ranks/strips/ProfileCardWidget.h"

namespace Zelk {

// The player's card between those of others, "ranks/SocialCardsPanel". The others slide in behind it and part around
// it, and the strip can be scrolled.
class SocialCardsPanel : public engine::Component {
public:
    DESCRIBED;

    void PrewarmPool(int number);
    // Those before the own entry stand on the left. Without any, the player stands alone.
    void Setup(const std::vector<LeaderboardItem>& items, const std::string& ownUid, int ownScore);
    // `onCompleted` is not called for a player who stands alone, nor after Skip.
    void StartAnimate(base::Delegate<> onCompleted);
    void Skip();
    void Clear();

protected:
    void OnDisable() override { Skip(); }  // or it would tick on behind the next screen

private:
    ProfileCardWidget& TakeCard(engine::SceneObject& row);
    base::Async<> Animate(base::Delegate<> onCompleted);
    base::Async<> Tick();
    base::Async<> MoveRows(float apart, float seconds);
    void LetScroll();

    float _timeBeforeStartFriendsCardsMovement = 2, _cardsListMoveTimeIntro = 5, _pauseBetweenIntroAndOutro = 1;
    float _cardsListMoveTimeOutro = 2, _cardsListMoveOffsetOutro = 20;
    base::Ref<engine::ScrollView> _scrollRect;
    base::Ref<engine::RectTransform> _strip, _leftCardHolder, _rightCardHolder;
    base::Ref<ProfileCardWidget> _ownProfileCard, _friendCardTemplate;

    std::vector<base::Ref<ProfileCardWidget>> _profileCardsPool, _activeProfileCards;
    int _playSoundsFor = 0;
    bool _noItems = true;
    base::Async<> _animation, _ticking;
};

}  // namespace Zelk
