/*
 * Fills one player's entry from a StartLevelEventPlayer; Setup sets each part anew, so nothing of
 * an earlier player stays behind.
 */
#include "events/competition/level/StartLevelEventPanelPlayerView.h"

#include "core/text/TextUtility.h"

namespace Zelk {

DESCRIBE(StartLevelEventPanelPlayerView, BASE(engine::Component), FIELD(_scoreText), FIELD(_nameText), FIELD(_place),
         FIELD(_asyncAvatar), FIELD(_eventIcon), FIELD(_ownPlayerAvatarBg), FIELD(_friendHolder),
         FIELD(_normalNicknameColor), FIELD(_friendNickNameColor));

void StartLevelEventPanelPlayerView::Setup(const StartLevelEventPlayer& player) {
    _nameText->SetLiteral(player.name);
    _nameText->color = player.isFriend ? _friendNickNameColor : _normalNicknameColor;
    _friendHolder->SetActive(player.isFriend);
    _ownPlayerAvatarBg->SetActive(player.isOwn);
    _asyncAvatar->Setup({player.avatarUrl, ""});
    _scoreText->text =
        player.goal ? ToCurrency(player.score) + "/" + ToCurrency(*player.goal) : ToCurrency(player.score);
    _place->Init(player.prizePlaces);
    // A place below 1, such as the default 0, is shown as 1.
    _place->SetPosition(std::max(1, player.place));
    _eventIcon->sprite = player.eventIcon;
    // Without an icon, as when the competition panel leaves the field out, the object is switched
    // off instead of standing there with no sprite.
    _eventIcon->Owner().SetActive(bool(player.eventIcon));
}

}  // namespace Zelk
