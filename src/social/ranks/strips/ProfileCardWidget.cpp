/*
 * Fills one card of the strip with avatar, place, name and score, and crowns the first places.
 * Setup can run again on the same card, so it replaces the earlier contents and stops a crown
 * sound that is still waiting.
 */
#include "social/ranks/strips/ProfileCardWidget.h"

#include "core/text/TextUtility.h"
#include "ui/audio/AudioProxy.h"
#include "ui/images/AsyncAvatar.h"

namespace Zelk {

DESCRIBE(ProfileCardWidget, BASE(engine::Component), FIELD(_asyncAvatar), FIELD(_placeText), FIELD(_nameText),
         FIELD(_scoreText), FIELD(_animator), FIELD(_plate), FIELD(_crown), FIELD(_otherPlate), FIELD(_ownPlate),
         FIELD(_crowns));

void ProfileCardWidget::Setup(const LeaderboardItem& item, bool isOwn, int ownScore) {
    constexpr float secondsUntilCrownLands = 2;
    _asyncAvatar->Setup({item.Avatar, ""});
    _plate->sprite = isOwn ? _ownPlate : _otherPlate;
    _placeText->text = std::to_string(item.Rank);
    _nameText->SetLiteral(item.Name);
    // The player's card shows the score just made, unless that is below 1.
    _scoreText->text = ToCurrency(isOwn && ownScore >= 1 ? ownScore : item.Score);
    _crownSound.Kill();
    _crown->Owner().SetActive(IsCrownable(item.Rank));
    // Crowns are indexed by rank - 1, so this return must come before the lookup.
    if (!IsCrownable(item.Rank)) return;
    _crown->sprite = _crowns.at(size_t(item.Rank - 1));
    if (!isOwn) return;
    _crownSound = engine::Tween::Wait(secondsUntilCrownLands).SetOwner(this).OnComplete(this, [] {
        AudioProxy::PlaySound("CrownDropLevelSuccess");
    });
}

void ProfileCardWidget::Clear() {
    // Stopped here too, or a cleared card could still play its sound.
    _crownSound.Kill();
    _crown->Owner().SetActive(false);
    if (_animator->IsActive()) _animator->Play("Show");
}

}  // namespace Zelk
