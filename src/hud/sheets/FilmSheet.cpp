#include "base/Clock.h"
#include "engine/app/Application.h"
#include "hud/sheets/SheetView.h"

#include <cmath>

namespace Zelk {

// The stand-in for a rewarded video. It answers Accept by itself once it has been watched to the end.
class FilmSheet : public SheetView {
public:
    DESCRIBED;

protected:
    void OnCreate() override {
        engine::Application::Paused.Add(this, [this](bool paused) { _isPaused = paused; });
    }

    void OnUpdate() override {
        if (!_isPaused) _watched = std::min(_seconds, _watched + base::Clock::RealDelta());
        _progress->fillAmount = _watched / _seconds;
        _countdown->text = std::to_string(int(std::ceil(_seconds - _watched)));
        if (_watched >= _seconds) End({Outcome::Accept});
    }

private:
    base::Ref<engine::Image> _progress;
    base::Ref<engine::Label> _countdown;
    float _seconds = 5;
    float _watched = 0;
    bool _isPaused = false;
};
DESCRIBE(FilmSheet, BASE(SheetView), FIELD(_progress), FIELD(_countdown), FIELD(_seconds));

}  // namespace Zelk
