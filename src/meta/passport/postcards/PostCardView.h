#pragma once

#include "config/tables/Levels.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "meta/passport/postcards/CityMascot.h"
#include "ui/images/AsyncImage.h"
#include "ui/images/AsyncLoadableImage.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

struct PostCard {
    HelpingHandsConfig config;
    std::string poiEntityIcon = {};               // a sprite for its stamp; without one the front picture serves
    base::Ref<engine::SceneObject> content = {};  // something on a canvas, of which a copy stands on the front
    std::string locationUid = {};                 // whose mascot stands beside it
};

// A post card over the whole screen, which a tap turns over.
class PostCardView : public engine::Component {
public:
    DESCRIBED;
    // After a win it lets the level show through, and asks for a tap only after a while.
    enum class Setting { Match3, Passport };

    base::Async<> Show(PostCard card, Setting setting);  // done when the player has tapped beside it

protected:
    void OnCreate() override;

private:
    void SetupContent(const PostCard& card);
    base::Async<> AskForTap();

    base::Ref<engine::SceneObject> _poiHolder, _tapToContinueHint;
    base::Ref<AsyncImage> _poiImage, _poiStamp, _ruveduImage;
    base::Ref<AsyncLoadableImage> _poiThumbnail;
    base::Ref<LocalizedText> _factoidMsg, _grandpaMsg, _hashTags;
    base::Ref<CityMascot> _mascot;
    base::Ref<engine::Animator> _animator;
    base::Ref<engine::Image> _scrim;
    base::Ref<engine::Button> _tapToContinue, _backFlipButton, _frontFlipButton;
    float _tapToContinueDelay = 1.5f, _scrimAlphaForPassport = 0.72f;

    base::Promise<> _tapped;
};

}  // namespace Zelk
