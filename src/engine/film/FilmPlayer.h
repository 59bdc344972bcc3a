#pragma once

#include "engine/film/Film.h"
#include "engine/scene/Component.h"

namespace engine {

class AudioSource;
class Texture;

// Shows a film or a GIF on the Image beside it. Pictures are decoded on other threads, one ahead of the one shown.
//
//     co_await _player->Open(bytes);  // throws as Film does
//     _player->Play();
class FilmPlayer : public Component {
public:
    DESCRIBED;
    bool loop = false;
    base::Event<> Ended;  // never while it loops; Play then begins anew

    // Done when the first picture is shown, and stands still. Another call takes the place of the last one.
    base::Async<> Open(std::string bytes);
    void Close();  // lets go of film and picture
    bool IsOpen() const { return bool(_texture); }
    Vec2 Size() const;  // of the pictures, in pixels

    void Play();
    void Pause();
    bool IsPlaying() const { return _isPlaying; }
    void SetMuted(bool muted);

    // In seconds.
    double Time() const { return _time; }
    double Length() const { return _length; }
    void Seek(double seconds);

protected:
    void OnUpdate() override;
    void OnDisable() override { Pause(); }

private:
    base::Async<> Load(std::string bytes);
    void Show(const Film::Frame& frame);
    void DecodeAhead();
    void Finish();
    AudioSource& Speaker();

    std::shared_ptr<Film> _film;  // a worker has it while _decoding runs
    std::shared_ptr<Texture> _texture;
    base::Async<> _loading;
    base::Async<std::optional<Film::Frame>> _decoding;
    std::optional<Film::Frame> _next;
    double _time = 0, _length = 0, _shownTime = 0;
    bool _isPlaying = false, _isAtLastPicture = false;
    bool _hasJumped = false, _showsNextAtOnce = false;
};

}  // namespace engine
