#pragma once

#include "engine/film/FilmPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/buttons/TouchAreas.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class UserSettings;

// Pause, sound, turning, and a bar with the time. They lie over the film, come with a tap and go by themselves.
class POIVideoControls : public ContextedUiBehaviour {
public:
    DESCRIBED;
    base::Event<> FullScreenClicked;

    void ConnectTo(engine::FilmPlayer& film);
    void Clear();
    void ShowHide();  // shows them for another three seconds

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;

private:
    void FadeTo(float alpha);
    void OnPlayPause();
    void OnMute();
    void OnSliderDragStart(float);
    void OnSliderDragEnd(float position);
    void ApplySound();

    base::Ref<engine::CanvasGroup> _group;
    base::Ref<engine::Button> _pausePlayToggle, _muteToggle, _fullScreenButton;
    base::Ref<engine::Image> _pausePlayToggleImage, _audioToggleImage;
    engine::Asset<engine::Sprite> _playIcon, _pauseIcon, _audioOnIcon, _audioOffIcon;
    base::Ref<SliderWrapper> _progressSliderWrapper;
    base::Ref<engine::Label> _timeText, _timeLeftText;

    base::Ref<UserSettings> _userSettings;
    base::Ref<engine::FilmPlayer> _film;
    base::Ref<engine::SceneObject> _initialParent;
    engine::Tween _fade;
    double _hideTimer = 0;
    bool _draggingSlider = false;
};

}  // namespace Zelk
