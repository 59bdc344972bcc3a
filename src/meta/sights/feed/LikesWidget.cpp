/*
 * Draws one post's like state from what the likes manager keeps, and passes taps on the heart back
 * to it. Setup ties the widget to a post and to the manager's Updated event, which redraws it
 * through Refresh, while a tap on the heart shows at once what Like returns. A double tap
 * elsewhere ends in a click of the heart's own button, so both ways run the same code.
 */
#include "meta/sights/feed/LikesWidget.h"

#include "base/Clock.h"
#include "core/analytics/events/InteractionEvents.h"
#include "engine/motion/Tween.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(LikesWidget, BASE(ContextedUiBehaviour), FIELD(_likeImage), FIELD(_emptyLikeImage), FIELD(_sparks),
         FIELD(_likesCount), FIELD(_likesButton));

void LikesWidget::InitWithContextInternal(IContext& context) { _likesManager = context.Find<POILikesManager>(); }

void LikesWidget::Setup(const POIContent& content, engine::Button* doubleTapLikeButton) {
    LazyInit();
    _contentUid = content.Uid;
    _entityUid = content.PoiEntityUid;
    _likesManager->Updated.Add(this, &LikesWidget::Refresh);
    _likesButton->Clicked.Add(this, &LikesWidget::OnLikeButton);
    if (doubleTapLikeButton) doubleTapLikeButton->Clicked.Add(this, &LikesWidget::OnDoubleTapLikeButton);
    Refresh();
}

void LikesWidget::Refresh() {
    const LikeInfo info = _likesManager->ReadLikeInfoFromLocalStorage(_contentUid);
    Show(info);
    // Show has just written the number, so the dashes must come after it.
    if (info.Count < 1) _likesCount->text = "--";
}

void LikesWidget::Show(LikeInfo info) {
    _likeImage->SetActive(info.Liked);
    _emptyLikeImage->SetActive(!info.Liked);
    _likesCount->text = base::Format("{0:n0}", info.Count);
}

void LikesWidget::OnLikeButton() {
    const LikeInfo info = _likesManager->Like(_contentUid);
    Show(info);
    LogInteraction("poi", "poi_like", _entityUid);
    AudioProxy::PlaySound("LikeButtonPOI");
    // Off and on again, so that the sparks restart with each new like; after an unlike they stay
    // off.
    _sparks->SetActive(false);
    _sparks->SetActive(info.Liked);
    if (info.Liked) engine::Tween::Play(*_likeImage, "pop");
}

void LikesWidget::OnDoubleTapLikeButton() {
    constexpr double window = 1;
    const double now = base::Clock::RealTime();
    // A tap at 10.0 is only remembered. One at 10.6 clicks the heart, while one at 11.0 or later
    // counts as a new first tap.
    if (!_firstTapTime || now - *_firstTapTime >= window) return void(_firstTapTime = now);
    // Forgotten before the click, so that a third quick tap begins a new pair.
    _firstTapTime.reset();
    _likesButton->Click();
}

}  // namespace Zelk
