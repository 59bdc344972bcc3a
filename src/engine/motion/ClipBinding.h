#pragma once

#include "engine/motion/Clip.h"
#include "engine/motion/ClipField.h"
#include "engine/motion/Posture.h"

namespace engine {

// The fields that the clips of one player change: all of them count from the same values.
using ClipFields = std::vector<std::unique_ptr<ClipField>>;

// A clip on an object. In each frame those that play together clear what they move, apply one over the other, and then
// write the result.
class ClipBinding {
public:
    // What the object does not have is logged and left out.
    ClipBinding(const Clip& clip, SceneObject& root, ClipFields& fields);

    void Clear();
    // Weight below 1 leaves a part of what is below.
    void Apply(float time, float weight = 1);
    void Write();

private:
    struct Bound {
        const ClipTrack* track = nullptr;
        base::Ref<Posture> posture;  // or a field
        float* number = nullptr;
        float neutral = 0;
        ClipField* field = nullptr;
        std::vector<std::unique_ptr<base::Value>> steps;
    };
    struct Moved {
        base::Ref<Posture> posture;
        uint8_t parts = 0;
    };

    bool Bind(const ClipTrack& track, SceneObject& object, ClipFields& fields);
    bool BindPosture(Bound& bound, SceneObject& object);
    bool BindField(Bound& bound, SceneObject& object, ClipFields& fields);

    std::vector<Bound> _bound;
    std::vector<Moved> _moved;
    std::vector<ClipField*> _changed;
};

// Makes the call that a clip asks for.
void RunEvent(const ClipEvent& event, SceneObject& root);

}  // namespace engine
