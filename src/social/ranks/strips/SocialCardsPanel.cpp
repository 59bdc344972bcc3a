/*
 * Fills and animates a strip of ranking cards around the player's own one. Setup sorts the entries
 * into a left and a right row, using cards from a pool. StartAnimate runs Animate, which slides
 * both rows in, parts them and hands the strip to the scroll view, while Tick plays the sounds
 * beside the slide. Both coroutines are held in fields so that Skip can stop them, and Clear
 * brings back the hidden, unscrolled state that Setup starts from.
 */
#include "social/ranks/strips/SocialCardsPanel.h"

#include "core/device/DefaultAvatars.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutGroup.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(SocialCardsPanel, BASE(engine::Component), FIELD(_timeBeforeStartFriendsCardsMovement),
         FIELD(_cardsListMoveTimeIntro), FIELD(_pauseBetweenIntroAndOutro), FIELD(_cardsListMoveTimeOutro),
         FIELD(_cardsListMoveOffsetOutro), FIELD(_scrollRect), FIELD(_strip), FIELD(_leftCardHolder),
         FIELD(_rightCardHolder), FIELD(_ownProfileCard), FIELD(_friendCardTemplate));

void SocialCardsPanel::PrewarmPool(int number) {
    for (; number > 0; number--) {
        _profileCardsPool.push_back(&engine::Clone(*_friendCardTemplate, &_leftCardHolder->Owner()));
        _profileCardsPool.back()->Owner().SetActive(false);
    }
}

ProfileCardWidget& SocialCardsPanel::TakeCard(engine::SceneObject& row) {
    // A list longer than the prewarmed pool makes it grow by one card at a time.
    if (_profileCardsPool.empty()) PrewarmPool(1);
    ProfileCardWidget& card = *_activeProfileCards.emplace_back(_profileCardsPool.back());
    _profileCardsPool.pop_back();
    card.Owner().SetParent(&row, engine::SceneObject::Keep::Local);
    card.Owner().MoveToFront();
    card.Owner().SetActive(true);
    return card;
}

void SocialCardsPanel::Setup(const std::vector<LeaderboardItem>& items, const std::string& ownUid, int ownScore) {
    Clear();
    if (ownUid.empty()) base::LogError("[SocialCardsPanel] No uid for local player found");
    // Default data goes in first, so the own card has content even when no entry carries the
    // player's uid. A matching entry overwrites it below.
    _ownProfileCard->Setup({std::string(DefaultAvatars[0]), ownScore, "Player", "", 1}, true, ownScore);
    _noItems = items.empty();
    _playSoundsFor = 0;
    bool isPastOwn = false;
    for (const LeaderboardItem& item : items) {
        // For the entries A, B, own, C the left row gets A and B, the right row gets C, and
        // _playSoundsFor ends at 1. Without a match all go left and no sound is played.
        if (!ownUid.empty() && item.Uid == ownUid) {
            _ownProfileCard->Setup(item, true, ownScore);
            isPastOwn = true;
        } else {
            TakeCard((isPastOwn ? _rightCardHolder : _leftCardHolder)->Owner()).Setup(item, false);
            _playSoundsFor += isPastOwn;
        }
    }
}

void SocialCardsPanel::StartAnimate(base::Delegate<> onCompleted) {
    Skip();
    _ownProfileCard->Owner().SetActive(true);
    if (_noItems) return _ownProfileCard->SetAnimatorTrigger("Outro");
    _animation = Animate(std::move(onCompleted));
}

base::Async<> SocialCardsPanel::Animate(base::Delegate<> onCompleted) {
    co_await base::Seconds(_timeBeforeStartFriendsCardsMovement);
    for (const auto& row : {_leftCardHolder, _rightCardHolder}) row->Owner().SetActive(true);
    // The rows were inactive until now, so the layout is rebuilt before their widths are read.
    engine::LayoutGroup::Rebuild(Owner());
    const float cardWidth = _ownProfileCard->Owner().Rect()->Size().x;
    for (const auto& row : {_leftCardHolder, _rightCardHolder}) {
        // Both rows start at the same x. With cards 100 wide and a right row of 300 that is -300 -
        // 4 * 100 = -700, from where they slide to 0 together.
        row->SetAnchoredPosition({-_rightCardHolder->Size().x - 4 * cardWidth, 0});
    }
    _ticking = Tick();
    co_await MoveRows(0, _cardsListMoveTimeIntro);

    _ownProfileCard->SetAnimatorTrigger("Outro");
    for (const auto& card : _activeProfileCards) card->SetAnimatorTrigger("Outro");
    co_await base::Seconds(_pauseBetweenIntroAndOutro);
    LetScroll();
    co_await MoveRows(cardWidth / 2 + _cardsListMoveOffsetOutro, _cardsListMoveTimeOutro);
    onCompleted();
}

// Once for each card that the player has left behind.
base::Async<> SocialCardsPanel::Tick() {
    for (int tick = 0; tick < _playSoundsFor; tick++) {
        // Four cards and 5 seconds give a sound every 1.25 seconds. With no cards the loop is not
        // entered, so nothing is divided by zero.
        co_await base::Seconds(_cardsListMoveTimeIntro / float(_playSoundsFor));
        AudioProxy::PlaySound("SocialCardsMovementLoop");
    }
}

base::Async<> SocialCardsPanel::MoveRows(float apart, float seconds) {
    engine::Tween::MoveAnchored(_leftCardHolder->Owner(), {-apart, 0}, seconds).SetEase(engine::Ease::OutCubic);
    // Only the right row's tween is awaited. The left one has the same duration and ease, so both
    // end together.
    return engine::Tween::MoveAnchored(_rightCardHolder->Owner(), {apart, 0}, seconds)
        .SetEase(engine::Ease::OutCubic)
        .Done();
}

// The content becomes as wide as all cards, with the own one where it is. From beyond an end the view brings it back,
// so whoever is first or last comes to stand at the edge.
void SocialCardsPanel::LetScroll() {
    const auto widthOf = [this](const engine::RectTransform& row) {
        // A row with cards gets a gap at both ends, an empty one a single gap. At an offset of 20
        // a width of 200 becomes 240, and 0 becomes 20.
        return row.Size().x + _cardsListMoveOffsetOutro * (row.Size().x > 0 ? 2 : 1);
    };
    const float left = widthOf(*_leftCardHolder), right = widthOf(*_rightCardHolder);
    const float all = left + _ownProfileCard->Owner().Rect()->Size().x + right;
    _scrollRect->content->SetSizeDelta({std::max(0.0f, all - _scrollRect->Owner().Rect()->Size().x), 0});
    // With 240 on the left and 20 on the right the content goes to -110 and the strip to 110. The
    // shifts are opposite, so that the cards do not jump when scrolling begins.
    _scrollRect->content->SetAnchoredPosition({(right - left) / 2, 0});
    _strip->SetAnchoredPosition({(left - right) / 2, 0});
    _scrollRect->scrollable = true;
}

void SocialCardsPanel::Skip() {
    _animation.Stop();
    _ticking.Stop();
    // MoveRows keeps no handle to its tweens, so they are killed through the row objects.
    for (const auto& row : {_leftCardHolder, _rightCardHolder}) engine::Tween::KillAll(row->Owner());
}

void SocialCardsPanel::Clear() {
    Skip();
    for (const auto& card : std::exchange(_activeProfileCards, {})) {
        card->Clear();
        card->Owner().SetActive(false);
        _profileCardsPool.push_back(card);
    }
    _ownProfileCard->Clear();
    for (auto* part : {&_ownProfileCard->Owner(), &_leftCardHolder->Owner(), &_rightCardHolder->Owner()}) {
        part->SetActive(false);
    }
    _scrollRect->scrollable = false;
    _scrollRect->StopMoving();
    _scrollRect->content->SetSizeDelta({});
    _scrollRect->content->SetAnchoredPosition({});
    _strip->SetAnchoredPosition({});
}

}  // namespace Zelk
