/*
 * Animates a label by editing the glyphs of its text block. PlayAnimation stops the former run,
 * clears the state that lasts from step to step and starts Run, which repeats one cycle: refresh
 * the text, let the chosen mode change the glyphs, wait as long as that mode returned. Thanks to
 * the refresh, offsets do not add up. Stop ends the coroutine and then refreshes once more, so the
 * plain text remains.
 */
#include "ui/widgets/texts/VexaVertexAttributeModifier.h"

#include <numbers>
#include <span>

namespace Zelk {

using engine::TextGlyph;
using engine::Vec3;

DESCRIBE(VexaVertexAttributeModifier, BASE(engine::Component), FIELD(PlayOnEnable), FIELD(MeshAnimationMode),
         FIELD(VertexCurve), FIELD(CurveScale), FIELD(AngleMultiplier), FIELD(SpeedMultiplier), FIELD(WaveSpeed),
         FIELD(DangleRefresh), FIELD(DanglingRange), FIELD(DanglingSpeed), FIELD(ScaleMultiplier),
         FIELD(RotationMultiplier), METHOD(Play), METHOD(Stop), METHOD(ResetText));

namespace {

// Corners 0 and 2 are taken as opposite ones, so the mean of their x is the middle.
float MiddleOf(const TextGlyph& letter) { return (letter.corners[0].x + letter.corners[2].x) / 2; }
Vec3 FootOf(const TextGlyph& letter) { return {MiddleOf(letter), letter.baseline, 0}; }
Vec3 HeadOf(const TextGlyph& letter) { return {MiddleOf(letter), letter.corners[2].y, 0}; }

// A canvas has no depth, so what is turned about the upright axis only gets narrower.
void TransformLetter(TextGlyph& letter, Vec3 pivot, Vec3 degrees, float scale = 1, Vec3 shift = {}) {
    // The corners are taken relative to the pivot, scaled and turned there, then put back at the
    // pivot plus the shift. Turned by 60 degrees about the upright axis, a letter 10 wide becomes
    // 5 wide.
    const auto change =
        engine::Matrix::Transform(pivot + shift, engine::Quaternion::Euler(degrees), {scale, scale, scale});
    for (Vec3& corner : letter.corners) corner = change.Point(corner - pivot).Xy();
}

}  // namespace

void VexaVertexAttributeModifier::OnEnable() {
    if (PlayOnEnable) Play();
}

void VexaVertexAttributeModifier::PlayAnimation(TextAnimationMode mode) {
    Stop();
    // Only the seed comes from the shared generator; all steps of this run draw from _luck.
    _luck = base::Random(uint64_t(base::Random::Shared().Range(0, 1 << 30)));
    _pendulums.clear();
    _revealTurns = 0;
    _revealsBack = false;
    Start(Run(mode));
}

void VexaVertexAttributeModifier::Stop() {
    StopAll();
    ResetText();
}

std::vector<TextGlyph*> VexaVertexAttributeModifier::Letters() const {
    std::vector<TextGlyph*> letters;
    engine::TextBlock& text = Text();
    for (TextGlyph& glyph : text.Glyphs()) {
        // A glyph with a negative character index has no character to look up, so this test must
        // come first. The pointers lead into the block's own glyphs, which is why each step
        // collects them anew after the refresh.
        if (glyph.character >= 0 && text.Characters()[size_t(glyph.character)] != U' ') letters.push_back(&glyph);
    }
    return letters;
}

base::Async<> VexaVertexAttributeModifier::Run(TextAnimationMode mode) {
    using Mode = TextAnimationMode;
    // At the default pauses this is about 1000 seconds of jitter or 500 of dangling. The last pose
    // then stays, as nothing refreshes the text after the loop. The other modes run until they are
    // stopped.
    constexpr int stepsOfJitterAndDangling = 10000;
    const bool ends = mode == Mode::Jitter || mode == Mode::Dangling;
    for (int step = 0; !ends || step < stepsOfJitterAndDangling; step++) {
        // Colours build up letter by letter, and a refresh would take the earlier ones away.
        if (mode != Mode::Color) ResetText();
        float pause = 0;
        switch (mode) {
        case Mode::Color:
            pause = Color(step);
            break;
        case Mode::Wave:
            pause = Wave(step);
            break;
        case Mode::Jitter:
            pause = Jitter();
            break;
        case Mode::Dangling:
            pause = Dangle(step);
            break;
        case Mode::Reveal:
            pause = Reveal();
            break;
        case Mode::ShakeA:
            pause = Shake(false);
            break;
        case Mode::ShakeB:
            pause = Shake(true);
            break;
        case Mode::Warp:
            pause = Warp();
            break;
        }
        co_await base::Seconds(pause);
    }
}

float VexaVertexAttributeModifier::Color(int step) {
    const auto letters = Letters();
    if (letters.empty()) return 0.25f;
    // Step 0 colours the second letter; three letters follow the order 1, 2, 0.
    TextGlyph& letter = *letters[size_t(step + 1) % letters.size()];
    const engine::Color color{Between(0, 1), Between(0, 1), Between(0, 1), 0.5f};
    std::ranges::fill(letter.colors, color);
    letter.ownColor = true;
    return 0.05f;
}

// The curve slides through the text once.
float VexaVertexAttributeModifier::Wave(int step) {
    const float count = float(Text().Characters().size());
    for (TextGlyph* letter : Letters()) {
        // The place in the text, from 0 to below 1, is moved on by a fiftieth per step. Character
        // 5 of 10 reads the curve at 0.5 in step 0 and at 0.7 in step 10.
        const float lift = VertexCurve.At(float(letter->character) / count + float(step) / 50) * CurveScale;
        for (Vec3& corner : letter->corners) corner.y += lift;
    }
    return WaveSpeed;
}

float VexaVertexAttributeModifier::Jitter() {
    for (TextGlyph* letter : Letters()) {
        const Vec3 shift{Between(-0.25f, 0.25f) * CurveScale, Between(-0.25f, 0.25f) * CurveScale, 0};
        TransformLetter(*letter, FootOf(*letter), {0, 0, Between(-5, 5) * AngleMultiplier}, 1, shift);
    }
    return SpeedMultiplier * 0.1f;
}

float VexaVertexAttributeModifier::Dangle(int step) {
    const auto letters = Letters();
    // Letters that are added later get a pendulum of their own while the others keep theirs. A
    // shorter text leaves the surplus unused.
    while (_pendulums.size() < letters.size()) {
        _pendulums.push_back({Between(DanglingRange.x, DanglingRange.y), Between(DanglingSpeed.x, DanglingSpeed.y)});
    }
    for (size_t index = 0; step > 0 && index < letters.size(); index++) {
        const auto [range, speed] = _pendulums[index];
        // A triangle wave between 0 and 1: at speed 1 it is 0 in step 1, 1 in step 26 and 0 again
        // in step 51. The next line eases both ends, so a range of 10 swings smoothly from -10 to
        // 10 degrees. Step 0 shows the plain text.
        const float swing = 1 - std::abs(std::fmod(speed * float(step - 1) / 25, 2.0f) - 1);
        const float angle = engine::Lerp(-range, range, swing * swing * (3 - 2 * swing));
        TransformLetter(*letters[index], HeadOf(*letters[index]), {0, 0, angle});
    }
    return DangleRefresh;
}

// One letter after the other turns edge-on; in the next pass they turn back.
float VexaVertexAttributeModifier::Reveal() {
    constexpr int turnsPerLetter = 6;
    const auto letters = Letters();
    _revealTurns++;
    for (int index = 0; index < int(letters.size()); index++) {
        // Six turns of 15 degrees make a letter edge-on. After 8 turns the first letter is at 90,
        // the second at 30 and the third still at 0.
        const float turned = 15 * float(std::clamp(_revealTurns - index * turnsPerLetter, 0, turnsPerLetter));
        TransformLetter(*letters[index], HeadOf(*letters[index]), {0, _revealsBack ? 90 - turned : turned, 0});
    }
    // A text without letters also ends its pass here, so it waits 0.1 seconds rather than 0.
    if (_revealTurns < turnsPerLetter * int(letters.size())) return 0;
    _revealTurns = 0;
    _revealsBack = !_revealsBack;
    return 0.1f;
}

float VexaVertexAttributeModifier::Shake(bool eachLetterByItself) {
    engine::TextBlock& text = Text();
    if (text.Glyphs().empty()) return 0.25f;
    const float tilt = RotationMultiplier * (eachLetterByItself ? 1 : 0.25f);
    // At the default multiplier letters by themselves scale between 0 and 2, but together only
    // between 0.994 and 1.006.
    const float swell = eachLetterByItself ? ScaleMultiplier : 0.005f + 0.001f * ScaleMultiplier;
    for (const engine::TextLine& line : text.Lines()) {
        const Vec3 centre{line.left + line.width / 2, line.baseline + (line.ascent - line.descent) / 2, 0};
        const float angle = Between(-tilt, tilt);
        for (TextGlyph& letter : std::span(text.Glyphs()).subspan(size_t(line.firstGlyph), size_t(line.glyphCount))) {
            const Vec3 pivot = eachLetterByItself ? (letter.corners[0] + letter.corners[2]) / 2 : centre;
            TransformLetter(letter, pivot, {}, Between(1 - swell, 1 + swell));
            // All letters of a line share the angle and the centre, so the line tilts as a whole
            // after each letter has been scaled.
            TransformLetter(letter, centre, {0, 0, angle});
        }
    }
    return 0.1f;
}

// The text follows the curve into the depth, like a banner on a wavy wall.
float VexaVertexAttributeModifier::Warp() {
    constexpr float hair = 0.0001f;
    const engine::Rect bounds = Text().Bounds();
    // At least 1, so that the divisions below have a width even for an empty text.
    const float width = std::max(bounds.Size().x, 1.0f);
    for (TextGlyph* letter : Letters()) {
        const float share = (MiddleOf(*letter) - bounds.x) / width;
        // The curve's slope, measured over a tiny step. If the rise equals the width of that step,
        // the letter turns by 45 degrees and keeps about 71 percent of its width.
        const float rise = (VertexCurve.At(share + hair) - VertexCurve.At(share)) * CurveScale;
        TransformLetter(*letter, FootOf(*letter),
                        {0, -std::atan2(rise, width * hair) * 180 / std::numbers::pi_v<float>, 0});
    }
    return 0.025f;
}

}  // namespace Zelk
