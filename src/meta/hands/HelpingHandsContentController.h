#pragma once

#include "core/context/IContext.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class Level;

// One piece of what covers the picture.
class HelpingHandsPuzzleItem : public engine::Component {
public:
    DESCRIBED;

    void ActivateRevealAnimation(float delay);

private:
    base::Ref<engine::SceneObject> _piece, _particles;
};

// The picture above the board of a helping-hands level. Its pieces fall as the goals fill; after the win it takes the
// middle of the screen and gets its colours. Each attempt has a new one.
class HelpingHandsContentController : public engine::Component {
public:
    DESCRIBED;

    static constexpr float RoomAboveBoard = 420;
    // How many of the pieces that still cover fall at a step. The last step also takes the remainder.
    static int BatchSize(int total, int covering, int steps);

    void Setup(IContext& levelContext, const Level& level);
    // Done when the player has tapped one of the buttons that it ends with.
    base::Async<> Finish(bool offersKnowMore);
    int CoveringCount() const { return int(_covering.size()); }

private:
    base::Async<> Reveal();
    void OnGoalFilled();
    void RevealPieces(int count);
    void TakeStage();

    base::Ref<engine::SceneObject> _frame, _pieces, _puzzleItemTemplate, _finale, _biplane, _infoPanel;
    base::Ref<engine::Image> _poiImage;
    base::Ref<engine::Label> _previewText;
    base::Ref<LocalizedText> _description, _details;
    base::Ref<engine::Button> _skipButton, _knowMoreButton, _keepPlayingButton;
    int _pieceCount = 27;
    engine::Vec2 _finalPosition, _finalSize;
    float _revealAnimationTime = 0.5f, _colorFadeInDuration = 1, _planeFlightDuration = 3;

    base::Ref<IContext> _context;
    std::vector<base::Ref<HelpingHandsPuzzleItem>> _covering;
    int _totalStepsCount = 0;
    bool _isFirstCard = false;  // leaving it is a step of a new player's way
    bool _isSkipped = false, _isLeft = false;
};

}  // namespace Zelk
