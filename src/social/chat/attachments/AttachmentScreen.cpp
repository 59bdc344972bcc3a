/*
 * Presents one attachment with its sender and reactions, and adds playback controls for a video.
 * Show fills the parts and starts PlayVideo, while OnUpdate copies the player's state into
 * buttons, times and slider every frame. Hide switches the object off, and OnDisable then gives
 * the music back.
 */
#include "social/chat/attachments/AttachmentScreen.h"

#include "core/time/TimeText.h"
#include "engine/film/FilmPlayer.h"
#include "engine/motion/Tween.h"
#include "ui/audio/AudioProxy.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

DESCRIBE(AttachmentScreen, BASE(ChatPart), FIELD(_picture), FIELD(_interactions), FIELD(_closeButton),
         FIELD(_playVideoButton), FIELD(_pauseVideoButton), FIELD(_videoHolder), FIELD(_failure), FIELD(_sender),
         FIELD(_progressTimeText), FIELD(_durationText), FIELD(_timeProgressSlider));

void AttachmentScreen::OnCreate() {
    ChatPart::OnCreate();
    _closeButton->Clicked.Add(this, &AttachmentScreen::Hide);
    _interactions->Finished.Add(this, &AttachmentScreen::Hide);
    _playVideoButton->Clicked.Add(&_picture->Player(), &engine::FilmPlayer::Play);
    _pauseVideoButton->Clicked.Add(&_picture->Player(), &engine::FilmPlayer::Pause);
    _timeProgressSlider->Changed.Add(this, &AttachmentScreen::ValueChangedListener);
}

void AttachmentScreen::Show(const ChatMessage& message) {
    if (message.GetAttachmentType() == ChatMessageAttachmentType::None) {
        base::LogInfo("Attempt to show attachment of message without attachments");
        return Hide();
    }
    Owner().SetActive(true);
    GetComponent<engine::CanvasGroup>()->alpha = 0;
    engine::Tween::Fade(Owner(), 1, 0.2f);
    _sender->SetLiteral(message.Sender.Name);
    _failure->SetActive(false);
    _picture->Setup(message);
    _interactions->Setup(message);
    _videoHolder->SetActive(message.GetAttachmentType() == ChatMessageAttachmentType::Video);
    if (_videoHolder->Active()) Start(PlayVideo());
}

void AttachmentScreen::UpdateMessage(const ChatMessage& message) {
    if (IsAbout(message)) _interactions->Setup(message);
}

void AttachmentScreen::Hide() {
    if (!Owner().Active()) return;
    Owner().SetActive(false);
    // Closes the film and drops whatever is still loading for it.
    if (_picture) _picture->Clear();
}

void AttachmentScreen::OnDisable() {
    // Unmutes only if this screen has muted, and just once, however the object came to be
    // disabled.
    if (std::exchange(_mutesMusic, false)) AudioProxy::MuteMusic(false);
}

base::Async<> AttachmentScreen::PlayVideo() {
    // Set before the wait, so that closing the screen while the film loads still brings the music
    // back.
    _mutesMusic = true;
    AudioProxy::MuteMusic(true);
    const bool isLoaded = co_await _picture->LoadFilm();
    _failure->SetActive(!isLoaded);
    // After a failure the holder is off, which also ends the work of OnUpdate.
    _videoHolder->SetActive(isLoaded);
    // Has to follow LoadFilm, which mutes each film it opens.
    _picture->Player().SetMuted(!Game().Resolve<UserSettings>()->SFXOn());
    _picture->Player().Play();
}

void AttachmentScreen::OnUpdate() {
    if (!_videoHolder->Active()) return;
    const engine::FilmPlayer& player = _picture->Player();
    const double length = player.Length(), time = std::min(player.Time(), length);
    _playVideoButton->Owner().SetActive(player.IsOpen() && !player.IsPlaying());
    _pauseVideoButton->Owner().SetActive(player.IsPlaying());
    _progressTimeText->text = SecondsToMS(int64_t(time));
    _durationText->text = SecondsToMS(int64_t(length));
    _timeProgressSlider->interactable = player.IsOpen();
    // Moving the slider from here would otherwise count as the player's drag, and the listener
    // would pause and seek in every frame.
    _isShowingTime = true;
    // The length may be 0, which must not be divided by. 30 s of 120 s puts the slider at 0.25.
    _timeProgressSlider->SetValue(length > 0 ? float(time / length) : 0);
    _isShowingTime = false;
}

void AttachmentScreen::ValueChangedListener(float value) {
    if (_isShowingTime) return;
    // The film stays paused after a drag until the play button is pressed. A value of 0.25 in a
    // film of 120 s seeks to 30 s.
    _picture->Player().Pause();
    _picture->Player().Seek(_picture->Player().Length() * value);
}

}  // namespace Zelk
