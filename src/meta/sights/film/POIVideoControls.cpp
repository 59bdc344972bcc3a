/*
 * Keeps a panel of controls in step with one film. ConnectTo moves the panel beside the film,
 * OnUpdate copies the film's state into the icons, slider and times, and Clear puts the panel back
 * under its former parent. Play, mute and the slider act on the film or the music setting and then
 * call ShowHide, which restarts the countdown to fading out. ConnectTo has to come before the
 * buttons are used, because their handlers work on `_film` directly.
 */
#include "meta/sights/film/POIVideoControls.h"

#include "base/Clock.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

DESCRIBE(POIVideoControls, BASE(ContextedUiBehaviour), FIELD(_group), FIELD(_pausePlayToggle), FIELD(_muteToggle),
         FIELD(_fullScreenButton), FIELD(_pausePlayToggleImage), FIELD(_audioToggleImage), FIELD(_playIcon),
         FIELD(_pauseIcon), FIELD(_audioOnIcon), FIELD(_audioOffIcon), FIELD(_progressSliderWrapper), FIELD(_timeText),
         FIELD(_timeLeftText));

static std::string MinutesAndSeconds(double time) {
    // Cuts fractions and holds negative times at zero: 125.9 becomes "02:05". Minutes start over
    // after 59.
    const auto seconds = int64_t(std::max(0.0, time));
    return fmt::format("{:02}:{:02}", seconds / 60 % 60, seconds % 60);
}

void POIVideoControls::InitWithContextInternal(IContext& context) {
    _userSettings = context.Find<UserSettings>();
    _pausePlayToggle->Clicked.Add(this, &POIVideoControls::OnPlayPause);
    _muteToggle->Clicked.Add(this, &POIVideoControls::OnMute);
    _fullScreenButton->Clicked.Add(this, [this] { FullScreenClicked(); });
    _progressSliderWrapper->OnStartDragEvent.Add(this, &POIVideoControls::OnSliderDragStart);
    _progressSliderWrapper->OnEndDragEvent.Add(this, &POIVideoControls::OnSliderDragEnd);
}

void POIVideoControls::ConnectTo(engine::FilmPlayer& film) {
    // Comes before ApplySound, which needs the `_userSettings` that InitWithContextInternal looks
    // up.
    LazyInit();
    _film = &film;
    _initialParent = Owner().Parent();
    Owner().SetParent(film.Owner().Parent(), engine::SceneObject::Keep::Local);
    Owner().SetActive(true);
    // Starts from transparent, so that ShowHide fades the panel in over the full half second.
    _group->alpha = 0;
    ApplySound();
    ShowHide();
}

void POIVideoControls::Clear() {
    // `_initialParent` doubles as the mark of being connected. Adopt calls Clear even if it never
    // connected the controls, and the exchange below makes a second call do nothing.
    if (!_initialParent) return;
    _fade.Kill();
    _film = nullptr;
    _draggingSlider = false;
    Owner().SetActive(false);
    Owner().SetParent(std::exchange(_initialParent, {}).Get(), engine::SceneObject::Keep::Local);
}

void POIVideoControls::ShowHide() {
    _hideTimer = 3;
    FadeTo(1);
}

void POIVideoControls::FadeTo(float alpha) {
    _fade.Kill();
    _group->catchesTouches = alpha > 0;
    // The time shrinks with the distance left: from 0.4 to 1 takes 0.3 seconds, so a fade reversed
    // halfway keeps its pace.
    _fade = engine::Tween::Fade(_group->Owner(), alpha, 0.5f * std::abs(alpha - _group->alpha));
}

void POIVideoControls::OnUpdate() {
    // During a drag the slider belongs to the finger: updating it would pull it back to the film's
    // time. The countdown rests as well.
    if (!_film || _draggingSlider) return;
    // A film that stands still keeps its way on in sight.
    if (_film->IsOpen() && !_film->IsPlaying() && _hideTimer <= 0) ShowHide();
    // The subtraction stands last, so time counts only while the film plays and no fade is
    // running. Once the timer reaches zero, the second test keeps FadeTo from being called again.
    if (_film->IsPlaying() && _hideTimer > 0 && !_fade.IsActive() && (_hideTimer -= base::Clock::RealDelta()) <= 0)
        FadeTo(0);

    _pausePlayToggle->Owner().SetActive(_film->IsOpen());
    _pausePlayToggleImage->sprite = _film->IsPlaying() ? _pauseIcon : _playIcon;
    // A length of zero would mean a division by zero.
    _progressSliderWrapper->SetSliderValue(_film->Length() > 0 ? float(_film->Time() / _film->Length()) : 0);
    _timeText->text = MinutesAndSeconds(_film->Time());
    _timeLeftText->text = "-" + MinutesAndSeconds(_film->Length() - _film->Time());
}

void POIVideoControls::OnPlayPause() {
    _film->IsPlaying() ? _film->Pause() : _film->Play();
    ShowHide();
}

// The film's sound and the game's music share one switch.
void POIVideoControls::OnMute() {
    _userSettings->SetMusicOn(!_userSettings->MusicOn());
    ApplySound();
    ShowHide();
}

void POIVideoControls::ApplySound() {
    _film->SetMuted(!_userSettings->MusicOn());
    _audioToggleImage->sprite = _userSettings->MusicOn() ? _audioOnIcon : _audioOffIcon;
}

void POIVideoControls::OnSliderDragStart(float) {
    ShowHide();
    _draggingSlider = true;
}

void POIVideoControls::OnSliderDragEnd(float position) {
    // The film may have been cleared during the drag. The position is a share of the length: 0.25
    // of 80 seconds seeks to 20.
    if (_film) _film->Seek(position * _film->Length());
    ShowHide();
    _draggingSlider = false;
}

}  // namespace Zelk
