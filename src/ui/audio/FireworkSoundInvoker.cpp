#include "engine/scene/Component.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

// For a clip that loops: its bangs are heard only so often each time it is shown.
class FireworkSoundInvoker : public engine::Component {
public:
    DESCRIBED;
    void PlayFireworkSound() {
        if (_mute || (!_unlimited && _currentNumberOfRepeats >= _maxNumberOfRepeats)) return;
        _currentNumberOfRepeats++;
        AudioProxy::PlaySound(_specialSound);
    }

protected:
    void OnDisable() override { _currentNumberOfRepeats = 0; }

private:
    std::string _specialSound = "Firework";
    bool _mute = false, _unlimited = true;
    int _maxNumberOfRepeats = 0, _currentNumberOfRepeats = 0;
};
DESCRIBE(FireworkSoundInvoker, BASE(engine::Component), FIELD(_specialSound), FIELD(_mute), FIELD(_unlimited),
         FIELD(_maxNumberOfRepeats), METHOD(PlayFireworkSound));

}  // namespace Zelk
