#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "hud/widgets/RankBadgePosition.h"
#include "ui/images/AsyncAvatar.h"

namespace Zelk {

struct StartLevelEventPlayer {
    std::string name, avatarUrl;
    int score = 0, place = 0;
    bool isOwn = false, isFriend = false;
    int prizePlaces = 3;
    // --- For races ---
    std::optional<int> goal = {};  // "7/20"
    engine::Asset<engine::Sprite> eventIcon = {};
};

// One player in the panel below the start window, "competition/StartPanelPlayer", of a competition or a race.
class StartLevelEventPanelPlayerView : public engine::Component {
public:
    DESCRIBED;
    void Setup(const StartLevelEventPlayer& player);

private:
    base::Ref<engine::Label> _scoreText, _nameText;
    base::Ref<RankBadgePosition> _place;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Image> _eventIcon;
    base::Ref<engine::SceneObject> _ownPlayerAvatarBg, _friendHolder;
    engine::Color _normalNicknameColor, _friendNickNameColor;
};

}  // namespace Zelk
