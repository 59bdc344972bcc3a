/*
 * Shows one sight as a card and decides what a tap does: reveal it, open its feed, or shake the
 * lock. The state lives in the entity; RefreshView derives the visible parts from it and has to
 * run after a change. Reveal marks the sight as visited, plays its effects and then leads into
 * Open by itself.
 */
#include "meta/sights/screen/POICard.h"

#include "core/analytics/events/EngagementEvents.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(POICard, BASE(engine::Component), FIELD(_timeToAutoOpen), FIELD(_shakeDuration), FIELD(_shakeStrength),
         FIELD(_image), FIELD(_lockedImage), FIELD(_name), FIELD(_button), FIELD(_container), FIELD(_unlockButton),
         FIELD(_lock), FIELD(_revealEffect));

void POICard::Initialize(POIScreensSystem& system, std::shared_ptr<POIEntity> entity) {
    _screenSystem = &system;
    _entity = std::move(entity);
    Owner().SetName(_entity->Uid());
    _image->sprite = _lockedImage->sprite = engine::Asset<engine::Sprite>(_entity->IconName());
    _button->Clicked.Add(this, &POICard::OnClicked);
    _revealEffect->SetActive(false);
    RefreshView();
}

void POICard::RefreshView() {
    // The lock wins: a sight that was visited but is locked again is drawn as locked.
    const bool isLocked = _entity->IsLockedByLockManager(), isVisited = _entity->IsVisited() && !isLocked;
    if (isLocked) {
        _name->SetTextId("LEVEL_NUMBER", {_entity->GetLockReasonText()});
    } else {
        _name->SetRawText(!isVisited ? "" : _entity->IsPerson() ? _entity->SubName() : _entity->Name());
    }
    _lock->SetActive(isLocked);
    _unlockButton->SetActive(CanBeRevealed());
    _image->Owner().SetActive(isVisited);
    _lockedImage->Owner().SetActive(!isVisited);
}

void POICard::OnClicked() {
    if (CanBeRevealed()) return AutoUnlock();
    if (!_entity->IsLockedByLockManager()) return Open();
    engine::Tween::KillAll(*_lock);
    engine::Tween::PunchAngles(*_lock, {0, 0, 20}, 0.4f);
}

base::Async<> POICard::Reveal() {
    // The state changes before the first wait, so CanBeRevealed is false at once and the reveal
    // holds even if the tab closes during the effects.
    _entity->Unlock();
    _entity->Visit();
    _screenSystem->SetInputBlock(true);
    _unlockButton->SetActive(false);
    AudioProxy::PlaySound("GenericBurst");
    engine::Tween::ShakeScale(*_container, _shakeDuration, {{_shakeStrength, _shakeStrength, 0}});
    co_await base::Seconds(_shakeDuration);
    RefreshView();
    _revealEffect->SetActive(true);
    // `_timeToAutoOpen` counts from the start of the shaking: 1.4 less 0.5 leaves 0.9 seconds.
    co_await base::Seconds(_timeToAutoOpen - _shakeDuration);
    _screenSystem->SetInputBlock(false);
    // Not from within this coroutine, which ends with the tab.
    engine::Tween::Wait(0).OnComplete(this, &POICard::Open);
}

void POICard::Open() {
    // After Reveal this runs from a tween, by which time the card may have been hidden.
    if (!IsActive()) return;
    Analytics::LogEvent(ZereruvorevEngagementEvent(_entity->Uid()));
    _screenSystem->OpenFeed(_entity->Uid());
}

}  // namespace Zelk
