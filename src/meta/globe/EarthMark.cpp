/*
 * Turns what the globe says about one city into what its mark shows. The state picks the group of
 * objects and the invitation, and the speech bubble needs both an invitation and the selection.
 * Coming into view and leaving it run through the animator, which reports the end of the pop-out
 * by name. Taps and changes of view go out as events with the city's uid, so Setup has to come
 * first.
 */
#include "meta/globe/EarthMark.h"

#include "meta/locations/LocationManager.h"

namespace Zelk {

DESCRIBE(EarthMark, BASE(engine::Component), FIELD(_lockedObjects), FIELD(_loadingObjects), FIELD(_unlockedObjects),
         FIELD(_selectedHolder), FIELD(_speechbubble), FIELD(_iconImages), FIELD(_speechbubbleText), FIELD(_animator),
         FIELD(_normalScale), FIELD(_bigScale), FIELD(_smoothUpScaleDuration), METHOD(OnClick),
         METHOD(OnPopOutFinished));

void EarthMark::Setup(std::string locationUid, LocationManager& locations) {
    _locationUid = std::move(locationUid);
    _locationManager = &locations;
}

void EarthMark::SetIconSprite(const std::string& locationIcon) {
    for (const auto& image : _iconImages) image->sprite = engine::Asset<engine::Sprite>(locationIcon);
}

void EarthMark::SetInView(bool isInView) {
    if (std::exchange(_isInView, isInView) == isInView) return;
    // The object is made active before its animator plays. On the way out it stays active until
    // OnPopOutFinished, or the clip would not be seen.
    if (isInView) Owner().SetActive(true);
    _animator->Play(isInView ? "PopIn" : "PopOut");
    if (!isInView) _animator->Expect("OnPopOutFinished");
    (isInView ? MarkerAppeared : MarkerDisappeared)(_locationUid);
}

void EarthMark::OnPopOutFinished() {
    // The mark may have come back into view while it was popping out; then it must stay active.
    if (_isInView) return;
    _animator->Rebind();
    Owner().SetActive(false);
}

// Null if it has nothing to say.
const char* EarthMark::InvitationFor(EarthMarkState state) const {
    if (!_locationManager) return nullptr;
    // Loading counts as not unlocked here, so such a city can at most be previewed.
    if (state != EarthMarkState::Unlocked) {
        return _locationManager->IsLocationAvailableForPreview(_locationUid) ? "GLOBE_TAP_TO_PREVIEW" : nullptr;
    }
    // Cities have no levels: one is completed when the journey has gone on from it.
    const int last = _locationManager->GetLocationOrder(_locationManager->GetLastUnlockedLocation());
    // If the last unlocked city has order 3, the city of order 2 invites to a visit and the one of
    // order 3 to play.
    return _locationManager->GetLocationOrder(_locationUid) < last ? "GLOBE_TAP_TO_VISIT" : "GLOBE_TAP_TO_PLAY";
}

void EarthMark::SetState(EarthMarkState state) {
    _lockedObjects->SetActive(state == EarthMarkState::Locked);
    _loadingObjects->SetActive(state == EarthMarkState::Loading);
    _unlockedObjects->SetActive(state == EarthMarkState::Unlocked);
    const char* invitation = InvitationFor(state);
    _hasInvitation = invitation != nullptr;
    // Applies the present selection again, because the bubble also depends on the invitation that
    // has just changed.
    SetSelected(_selectedHolder->Active());
    if (invitation) _speechbubbleText->SetTextId(invitation);
}

// Only the selected one speaks: the marks stand too close for more.
void EarthMark::SetSelected(bool selected) {
    _selectedHolder->SetActive(selected);
    _speechbubble->SetActive(selected && _hasInvitation);
}

void EarthMark::SetBig(bool big, bool smooth) {
    // Remembered for OnDisable, which calls this again without smoothing, so a mark disabled in
    // mid-tween ends at its full target size.
    _big = big;
    _scaling.Kill();
    const float scale = big ? _bigScale : _normalScale;
    // An inactive mark takes its size at once, even if a smooth change was asked for.
    if (!smooth || !Owner().IsActive()) return Owner().SetLocalScale({scale, scale, scale});
    _scaling = engine::Tween::Scale(Owner(), scale, _smoothUpScaleDuration).SetEase(engine::Ease::InOutSine);
}

void EarthMark::OnClick() {
    if (!_locationUid.empty()) MarkerSelected(_locationUid);
}

}  // namespace Zelk
