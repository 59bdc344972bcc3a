#pragma once

#include "base/Enum.h"
#include "base/Random.h"
#include "engine/motion/Curve.h"
#include "engine/ui/Label.h"

namespace Zelk {

ENUM(TextAnimationMode, Color, Wave, Jitter, Dangling, Reveal, ShakeA, ShakeB, Warp);

// Moves or colours the letters of the label beside it. Each step starts from the plain text, so the text may change.
class VexaVertexAttributeModifier : public engine::Component {
public:
    DESCRIBED;
    bool PlayOnEnable = true;
    TextAnimationMode MeshAnimationMode = TextAnimationMode::Wave;
    engine::Curve VertexCurve{{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};  // Wave and Warp
    float CurveScale = 1;                                                            // those, and Jitter
    float AngleMultiplier = 1, SpeedMultiplier = 1;                                  // Jitter
    float WaveSpeed = 0.015f, DangleRefresh = 0.05f;                                 // seconds between steps
    engine::Vec2 DanglingRange{10, 25}, DanglingSpeed{1, 3};
    float ScaleMultiplier = 1, RotationMultiplier = 1;  // the shakes

    void Play() { PlayAnimation(MeshAnimationMode); }
    void PlayAnimation(TextAnimationMode mode);
    void Stop();
    void ResetText() { Text().Refresh(); }

protected:
    void OnEnable() override;

private:
    engine::TextBlock& Text() const { return GetComponent<engine::Label>()->Block(); }
    std::vector<engine::TextGlyph*> Letters() const;  // without the spaces
    float Between(float from, float to) { return _luck.Range(from, to); }
    base::Async<> Run(TextAnimationMode mode);

    // Each draws one step, and says after how many seconds the next is due.
    float Color(int step);
    float Wave(int step);
    float Jitter();
    float Dangle(int step);
    float Reveal();
    float Shake(bool eachLetterByItself);
    float Warp();

    struct Pendulum {
        float angleRange, speed;
    };
    base::Random _luck{1};
    std::vector<Pendulum> _pendulums;  // by letter
    int _revealTurns = 0;              // in this pass
    bool _revealsBack = false;
};

}  // namespace Zelk
