#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "hud/widgets/RankBadgePosition.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

struct StartLevelEventPlayer {
    std::string uid, name, avatarUrl;
    int score = 0, place = 0;
    bool isOwn = false, isFriend = false;  // a team mate is also known by the uid
    int prizePlaces = 3;
    // --- For races ---
    std::optional<int> goal = {};  // "7/20"
    engine::Asset<engine::Sprite> eventIcon = {};
};

// One player in the panel below the start window, "competition/StartPanelPlayer", of a competition or a race.
class StartLevelEventPanelPlayerView : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Setup(const StartLevelEventPlayer& player);

protected:
    void InitWithContextInternal(IContext& context) override { _services = &context; }

private:
    base::Ref<engine::Label> _scoreText, _nameText;
    base::Ref<RankBadgePosition> _place;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Image> _eventIcon;
    base::Ref<engine::SceneObject> _ownPlayerAvatarBg, _friendHolder;
    engine::Color _normalNicknameColor, _friendNickNameColor;
    base::Ref<IContext> _services;
};

}  // namespace Zelk
