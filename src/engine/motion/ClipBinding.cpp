/*
 * Ties the tracks of a clip to the objects they change. The constructor looks up each track once,
 * first among what every object has, then among the fields of its components. After that a frame
 * takes three steps: Clear for all clips concerned, Apply for each that plays, one over the other,
 * and Write, which hands the result to the objects. RunEvent calls the method that an event of a
 * clip names.
 */
#include "engine/motion/ClipBinding.h"

#include "engine/scene/NamedCall.h"

#include <algorithm>

namespace engine {

namespace {

// What every object has, by the names that clips use.
struct PostureTrack {
    std::string_view name;
    Posture::Part part;
    float* (*number)(Posture&);
    // The value that changes nothing: 0 for what is added, 1 for what is multiplied.
    float neutral;
};
constexpr PostureTrack postureTracks[] = {
    {"x", Posture::Places, [](Posture& p) { return &p.offset.x; }, 0},
    {"y", Posture::Places, [](Posture& p) { return &p.offset.y; }, 0},
    {"z", Posture::Places, [](Posture& p) { return &p.offset.z; }, 0},
    {"angle", Posture::Angles, [](Posture& p) { return &p.turn.z; }, 0},
    {"angleX", Posture::Angles, [](Posture& p) { return &p.turn.x; }, 0},
    {"angleY", Posture::Angles, [](Posture& p) { return &p.turn.y; }, 0},
    {"scale", Posture::Scales, [](Posture& p) { return &p.scale; }, 1},
    {"scaleX", Posture::Scales, [](Posture& p) { return &p.stretch.x; }, 1},
    {"scaleY", Posture::Scales, [](Posture& p) { return &p.stretch.y; }, 1},
    {"alpha", Posture::Fades, [](Posture& p) { return &p.alpha; }, 1},
};

}  // namespace

// A track that finds no object or does not fit is logged and left out; the others still play.
ClipBinding::ClipBinding(const Clip& clip, SceneObject& root, ClipFields& fields) {
    _bound.reserve(clip.Tracks().size());
    for (const auto& track : clip.Tracks()) {
        SceneObject* object = track.path.empty() ? &root : root.Find(track.path);
        if (!object) {
            base::LogError("{} has no '{}' for a clip to move", root.Path(), track.path);
        } else if (!Bind(track, *object, fields)) {
            base::LogError("{}: a clip cannot set its '{}' like that", object->Path(), track.target);
        }
    }
}

bool ClipBinding::Bind(const ClipTrack& track, SceneObject& object, ClipFields& fields) {
    Bound bound;
    // Points into the clip, which has to outlive the binding with its tracks unchanged.
    bound.track = &track;
    // A name such as "scale" without a curve is no posture track and gets its chance as a field.
    if (!BindPosture(bound, object) && !BindField(bound, object, fields)) return false;
    _bound.push_back(std::move(bound));
    return true;
}

bool ClipBinding::BindPosture(Bound& bound, SceneObject& object) {
    const auto known = std::ranges::find(postureTracks, bound.track->target, &PostureTrack::name);
    if (known == std::end(postureTracks) || !bound.track->isCurve) return false;
    auto& posture = object.GetOrAddComponent<Posture>();
    bound.posture = &posture;
    bound.number = known->number(posture);
    bound.neutral = known->neutral;
    // One entry for each posture, with its parts joined: tracks for x and angle lead to a single
    // Write of places and angles.
    auto moved = std::ranges::find(_moved, &posture, [](auto& moved) { return moved.posture.Get(); });
    if (moved == _moved.end()) moved = _moved.insert(moved, {bound.posture, 0});
    moved->parts |= known->part;
    return true;
}

bool ClipBinding::BindField(Bound& bound, SceneObject& object, ClipFields& fields) {
    const ClipTrack& track = *bound.track;
    // The fields are shared by all bindings of an animator, so two clips that change the same
    // thing work on one value and can blend.
    auto known = std::ranges::find_if(fields, [&](auto& field) { return field->Is(object, track.target); });
    if (known == fields.end()) {
        auto found = ClipField::Find(object, track.target);
        if (!found) return false;
        known = fields.insert(known, std::move(found));
    }
    ClipField& field = **known;
    bound.field = &field;
    // The kind of the field decides which reading of the text is needed: a curve, a gradient or
    // steps.
    switch (field.GetKind()) {
    case ClipField::Kind::Switch:
    case ClipField::Kind::Number:
        if (!track.isCurve) return false;
        bound.number = &field.value.r;
        break;
    case ClipField::Kind::Color:
        if (!track.isGradient) return false;
        break;
    case ClipField::Kind::Step:
        for (const auto& [time, text] : track.steps) {
            // Read here once, so that Apply only has to pick one. A single step that cannot be
            // read rejects the whole track.
            if (!bound.steps.emplace_back(field.ReadStep(text))) return false;
        }
        if (bound.steps.empty()) return false;
    }
    _changed.push_back(&field);
    return true;
}

void ClipBinding::Clear() {
    for (auto& bound : _bound) {
        if (bound.field) {
            bound.field->Clear();
        } else if (bound.posture) {
            *bound.number = bound.neutral;
        }
    }
}

// Blends over what is there already, so the order of calls counts. A scale cleared to 1, with the
// curve at 1.2 and a weight of 0.5, becomes 1.1.
void ClipBinding::Apply(float time, float weight) {
    for (auto& bound : _bound) {
        const ClipTrack& track = *bound.track;
        if (!bound.field) {
            if (bound.posture) *bound.number = Lerp(*bound.number, track.curve.At(time), weight);
            continue;
        }
        switch (bound.field->GetKind()) {
        // There is nothing between on and off, so the weight plays no part and the last clip
        // applied wins. The same goes for steps.
        case ClipField::Kind::Switch:
            *bound.number = track.curve.StepAt(time);
            break;
        case ClipField::Kind::Number:
            *bound.number = Lerp(*bound.number, track.curve.At(time), weight);
            break;
        case ClipField::Kind::Color:
            bound.field->value = Lerp(bound.field->value, track.colors.At(time), weight);
            break;
        case ClipField::Kind::Step:
            // The last step that has begun stays: of steps at 0 and 0.2, time 0.3 gives the
            // second. Before the first one the field is left as it is.
            for (size_t i = 0; i < track.steps.size() && track.steps[i].first <= time; i++) {
                bound.field->step = bound.steps[i].get();
            }
        }
    }
}

void ClipBinding::Write() {
    for (auto* field : _changed) field->Write();
    for (auto& moved : _moved) {
        // The object may have gone since the binding was made.
        if (moved.posture) moved.posture->Write(moved.parts);
    }
}

void RunEvent(const ClipEvent& event, SceneObject& root) {
    // Looked up with each call, so the path may lead to an object that came after the clip was
    // bound.
    SceneObject* target = event.path.empty() ? &root : root.Find(event.path);
    if (!target) return base::LogError("{} has no '{}' for a clip to call", root.Path(), event.path);
    base::Guard([&] { NamedCall::Run(*target, event.method, event.argument); });
}

}  // namespace engine
