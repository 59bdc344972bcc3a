/*
 * Plays a film against a clock of its own, _time, with its sound in an AudioSource and its
 * pictures in an Image. Load opens the film in a background job and shows the first picture; from
 * then on OnUpdate moves the clock, collects the decoded picture, shows it when it is due and
 * orders the next. Another job starts only after the last one is done, since a Film serves one
 * thread at a time. So Seek merely sets _hasJumped, which OnUpdate acts on later.
 */
#include "engine/film/FilmPlayer.h"

#include "base/Clock.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Image.h"

#include <algorithm>

namespace engine {

DESCRIBE(FilmPlayer, BASE(Component), FIELD(loop));

namespace {

struct OpenedFilm {
    std::shared_ptr<Film> film;
    Film::Frame first;
    std::shared_ptr<AudioClip> sound;
};

OpenedFilm OpenFilm(std::string bytes) {
    auto film = std::make_shared<Film>(std::move(bytes));
    auto first = film->FrameFrom(0);
    if (!first) throw base::BadData("the film has no pictures");
    // Reads through a separate track, so the next FrameFrom still goes on from the first picture.
    const std::vector<float> samples = film->Sound();
    return {film, std::move(*first), samples.empty() ? nullptr : AudioClip::Make("film", samples)};
}

}  // namespace

base::Async<> FilmPlayer::Open(std::string bytes) {
    Close();
    return _loading = Load(std::move(bytes));
}

base::Async<> FilmPlayer::Load(std::string bytes) {
    auto opening = base::Work([bytes = std::move(bytes)]() mutable { return OpenFilm(std::move(bytes)); });
    OpenedFilm opened = co_await opening;
    _film = opened.film;
    _length = _film->Length();
    if (opened.sound) Speaker().SetClip(opened.sound);
    Show(opened.first);
    DecodeAhead();
}

void FilmPlayer::Close() {
    _loading.Stop();
    Pause();
    Speaker().SetClip({});
    // Without a texture no sprite was set, and asking for the Image would add one.
    if (_texture) Owner().GetOrAddComponent<Image>().sprite = {};
    _film.reset();
    _texture.reset();
    _decoding = {};
    _next.reset();
    _time = _length = _shownTime = 0;
    _isAtLastPicture = _hasJumped = _showsNextAtOnce = false;
}

Vec2 FilmPlayer::Size() const { return _texture ? _texture->Size() : Vec2{}; }
AudioSource& FilmPlayer::Speaker() { return Owner().GetOrAddComponent<AudioSource>(); }
void FilmPlayer::SetMuted(bool muted) { Speaker().SetMute(muted); }

void FilmPlayer::Play() {
    if (!IsOpen() || _isPlaying) return;
    if (_isAtLastPicture && _time >= _length) Seek(0);
    _isPlaying = true;
    Speaker().PlayFrom(float(_time));
}

void FilmPlayer::Pause() {
    if (std::exchange(_isPlaying, false)) Speaker().Stop();
}

void FilmPlayer::Seek(double seconds) {
    if (!IsOpen()) return;
    _time = std::clamp(seconds, 0.0, _length);
    _hasJumped = true;
    _isAtLastPicture = false;
    if (_isPlaying) Speaker().PlayFrom(float(_time));
}

void FilmPlayer::OnUpdate() {
    if (!IsOpen()) return;
    if (_isPlaying) _time += base::Clock::RealDelta();
    if (_decoding) {
        if (!_decoding.IsDone()) return;
        _next = _decoding.Error() ? std::nullopt : _decoding.Take();
        _decoding = {};
        // If a Seek came meanwhile, an empty result says nothing about the new place.
        _isAtLastPicture = !_next && !_hasJumped;
    }
    if (_hasJumped) return DecodeAhead();
    // After a jump the picture is shown even if it lies later than _time, so seeking works while
    // paused.
    if (_next && (_showsNextAtOnce || _next->time <= _time)) {
        Show(*_next);
        DecodeAhead();
    }
    if (_isPlaying && _isAtLastPicture) Finish();
}

// A slow machine leaves pictures out, and keeps up with the sound.
void FilmPlayer::DecodeAhead() {
    constexpr double moment = 0.001;
    _showsNextAtOnce = std::exchange(_hasJumped, false);
    // The extra moment keeps FrameFrom from giving the same picture again and from winding back
    // for it. With 2.0 shown, the clock at 2.5 asks from 2.5, and at 2.0 from 2.001.
    const double from = _showsNextAtOnce ? _time : std::max(_time, _shownTime + moment);
    _next.reset();
    // The job shares the film, which therefore outlives a Close() in between.
    _decoding = base::Work([film = _film, from] { return film->FrameFrom(from); });
}

void FilmPlayer::Show(const Film::Frame& frame) {
    _shownTime = frame.time;
    const Bitmap& picture = frame.picture;
    if (_texture && _texture->Width() == picture.width && _texture->Height() == picture.height) {
        return _texture->Upload(0, 0, picture);
    }
    _texture = std::make_shared<Texture>(picture);
    Owner().GetOrAddComponent<Image>().sprite = std::make_shared<Sprite>(Sprite::Of(_texture));
}

// The last picture has its time like the others. A file that is cut off ends where it is cut.
void FilmPlayer::Finish() {
    constexpr double longestLastPicture = 1;
    // With a length of 10, a last picture at 9.9 stays until 10; a file cut off at 4 ends at 5.
    if (_time < std::min(_length, _shownTime + longestLastPicture)) return;
    _time = _length = std::max(_length, _shownTime);
    if (loop) return Seek(0);
    Pause();
    Ended.Guarded();
}

}  // namespace engine
