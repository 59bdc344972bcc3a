// Small parts for lists of cities, which no screen uses at present. The view "globe/Sheet" shows them.
#include "engine/scene/Camera.h"
#include "engine/scene/Screen.h"
#include "meta/globe/GlobeCitiesList.h"
#include "player/Location.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// Names a city, and offers to play it or the one before.
class EarthSpeechBubble : public engine::Component {
public:
    DESCRIBED;
    base::Event<> OnPlay, OnPlayPrev;

    void Show() {
        // The bubble starts out hidden, so the first call passes; a repeated one returns here and
        // does not restart the tween.
        if (!std::exchange(_isHidden, false)) return;
        // A vanish that is still running would switch the object off on completing, after this
        // call has made it active.
        _outro.Kill();
        Owner().SetActive(true);
        engine::Tween::Play(Owner(), "appear");
    }
    // The object stays active while it vanishes and is switched off by the tween's callback. With
    // force, a bubble that is already hidden goes through this again, and the tween is cut short
    // in the same call.
    void Hide(bool force) {
        if (std::exchange(_isHidden, true) && !force) return;
        _outro = engine::Tween::Play(Owner(), "vanish").OnComplete(this, [this] { Owner().SetActive(false); });
        if (force) _outro.Kill(true);
    }
    void SetCityName(std::string name) { _cityNameText->text = std::move(name); }
    void SetCityText(std::string text) { _cityDescriptionText->text = std::move(text); }
    void SetupProgression(Location& location, bool locked) {
        _lockedObjects->SetActive(locked);
        _unlockedObjects->SetActive(!locked);
        // The bar moves only in the stages Better and Best; in another stage it is left as it was.
        const int stage = location.GetLowestStage();
        if (stage == int(Stage::Better) || stage == int(Stage::Best))
            _progressBar->SetProgress(location.GetStageProgress(stage));
    }
    void BounceLockedIcon() { engine::Tween::Play(*_lockedObjects, "jump"); }

private:
    // DESCRIBE below lists this handler by name, so a new name must be changed there too.
    void OnPlayButtonClick() { OnPlay(); }
    void OnPlayPrevButtonClick() { OnPlayPrev(); }

    base::Ref<engine::Label> _cityNameText, _cityDescriptionText;
    base::Ref<engine::SceneObject> _lockedObjects, _unlockedObjects;
    base::Ref<ProgressBar> _progressBar;
    engine::Tween _outro;
    bool _isHidden = true;
};
DESCRIBE(EarthSpeechBubble, BASE(engine::Component), FIELD(_cityNameText), FIELD(_cityDescriptionText),
         FIELD(_lockedObjects), FIELD(_unlockedObjects), FIELD(_progressBar), METHOD(Show), METHOD(BounceLockedIcon),
         METHOD(OnPlayButtonClick), METHOD(OnPlayPrevButtonClick));

// Explains one thing of the board, with its picture.
class LocationsPanelSpeechbubble : public engine::Component {
public:
    DESCRIBED;
    // Picture and description are set before the bubble is shown, so that it does not open with
    // those of the mechanic before.
    void ShowSpeechBubble(const M3MechanicConfig& mechanic, const engine::SceneObject& about) {
        _image->sprite = mechanic.Sprite;
        _description->SetTextId(mechanic.DescriptionUid);
        _bubble->ShowSpeechBubble(mechanic.TitleUid, about);
    }

private:
    base::Ref<GenericSpeechBubble> _bubble;
    base::Ref<engine::Image> _image;
    base::Ref<LocalizedText> _description;
};
DESCRIBE(LocationsPanelSpeechbubble, BASE(engine::Component), FIELD(_bubble), FIELD(_image), FIELD(_description));

// The button of one such thing; grey while it is locked.
class M3MechanicsItem : public engine::Component {
public:
    DESCRIBED;
    // Keeps its own copy of the mechanic, because the click handler needs it long after this call.
    void Setup(M3MechanicConfig mechanic, bool locked) {
        _config = std::move(mechanic);
        GetComponent<engine::Image>()->sprite = _config.Sprite;
        // Grey changes only the look: the click handler does not ask for the lock, so a locked
        // mechanic can still be explained.
        GetComponent<engine::Image>()->grey = locked ? 1 : 0;
    }

private:
    void ButtonClickedHandler() {
        // Without a bubble a tap does nothing.
        if (_bubble) _bubble->ShowSpeechBubble(_config, Owner());
    }

    M3MechanicConfig _config;
    base::Ref<LocationsPanelSpeechbubble> _bubble;
};
DESCRIBE(M3MechanicsItem, BASE(engine::Component), FIELD(_config), FIELD(_bubble), METHOD(ButtonClickedHandler));

// A mark on a canvas that stays over something which a camera sees, and tells when it is tapped.
class GlobeMarkUI : public engine::Component {
public:
    DESCRIBED;
    base::Event<> OnSelectCallback;
    base::Ref<engine::SceneObject> _markPos;
    base::Ref<engine::Camera> _cam;

private:
    void OnUpdate() override {
        // With the target or the camera gone, the mark stays where it last was.
        if (!_markPos || !_cam) return;
        // Turns the position into a share of the screen, which holds for any canvas size: on a
        // screen of 1000 by 2000 the point (250, 1000) becomes (0.25, 0.5). It is worked out anew
        // in each update, since the camera or the target may have moved.
        const engine::Vec2 share = _cam->WorldToScreen(_markPos->Position().Xy()).Xy() / engine::Screen::Size();
        // Both anchors get the same share, so they meet in one point and the mark is not stretched
        // between them.
        Owner().Rect()->SetAnchors({share, share});
    }
    void OnSelectButtonClicked() { OnSelectCallback(); }
};
DESCRIBE(GlobeMarkUI, BASE(engine::Component), FIELD(_markPos), FIELD(_cam), METHOD(OnSelectButtonClicked));

}  // namespace Zelk
