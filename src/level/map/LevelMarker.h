#pragma once

#include "engine/motion/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "player/Location.h"

namespace Zelk {

// A level on the road: passed with its star, the one to play next, or still to come.
class LevelMarker : public engine::Component {
public:
    DESCRIBED;
    enum class State { Locked, Next, Passed };

    void Show(const std::string& levelUid, const std::string& name, State state, Stage paletteStage);
    const std::string& LevelUid() const { return _levelUid; }
    void PlayStar();  // it has just been won

    base::Event<LevelMarker&> Clicked;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Button> _button;
    base::Ref<engine::Image> _plate;
    base::Ref<engine::Label> _number;
    base::Ref<engine::SceneObject> _glow, _star, _flag;
    base::Ref<engine::Particles> _joy;
    std::vector<engine::Color> _outlines;  // of the number, for each state
    std::string _levelUid;
};

}  // namespace Zelk
