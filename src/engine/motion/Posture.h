#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {

// How clips hold an object, counted from the place, size and opacity that it has without them. Whoever sets those
// meanwhile, be it a layout or the game, moves what the clips count from. Comes by itself to objects that clips move.
class Posture : public Component {
public:
    DESCRIBED;
    enum Part : uint8_t { Places = 1, Angles = 2, Scales = 4, Fades = 8 };

    Vec3 offset, turn, stretch{1, 1, 1};  // added, added, multiplied
    float scale = 1, alpha = 1;           // multiplied

    void Write(uint8_t parts);

private:
    void WritePlace();
    void WriteAlpha();

    struct Memory {
        Vec3 rest, put;  // without clips, and as we left it
        bool isKnown = false;

        // What it is without clips, if it is `now` so.
        Vec3 Rest(Vec3 now) {
            if (!isKnown || !(now == put)) rest = now;
            isKnown = true;
            return rest;
        }
    };
    Memory _place, _angles, _scale, _alpha;
    base::Ref<Component> _faded;
    float* _alphaField = nullptr;
};

}  // namespace engine
