#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// A level on the road: passed with its stars, the one to play next, or still to come.
class LevelMarker : public engine::Component {
public:
    DESCRIBED;
    enum class State { Locked, Next, Passed };

    void Show(const std::string& levelUid, const std::string& name, State state, int stars);
    const std::string& LevelUid() const { return _levelUid; }
    // The stars of a win land one after the other.
    void PlayStars();

    base::Event<LevelMarker&> Clicked;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Button> _button;
    base::Ref<engine::Image> _plate;
    base::Ref<engine::Label> _number;
    base::Ref<engine::SceneObject> _glow;
    std::vector<base::Ref<engine::Image>> _stars;
    std::vector<engine::Color> _outlines;  // of the number, for each state
    std::string _levelUid;
    State _state = State::Locked;
};

}  // namespace Zelk
