#pragma once

#include "engine/motion/Effect.h"
#include "engine/motion/SkeletonData.h"

#include <deque>

namespace engine {

// Shows and moves a figure: {"Skeleton": {"motion": "Mascot", "animation": "Idle"}}
//
//     mascot->Set("Celebration", false);
//     mascot->Add("Idle");                  // afterwards
class Skeleton : public Effect {
public:
    DESCRIBED;

    Asset<SkeletonData> motion;
    std::string animation;  // what it does, again and again
    std::string first;      // once before that
    std::string skin;
    bool mirrored = false;
    float speed = 1;

    // Tracks play over each other: what a higher one moves, it decides. Nothing of that name: it is logged, and what
    // played goes on.
    void Set(const std::string& name, bool loop = true, int track = 0);
    // Once, and then what it always does.
    void Once(const std::string& name);
    // After the last one of the track, or after its present round if that has no end. With a delay: so many seconds
    // after the start of the last one.
    void Add(const std::string& name, bool loop = true, float delay = 0, int track = 0);
    void Clear(int track);
    // Everything as it was drawn, at once; nothing plays any more.
    void SetupPose();
    void SetSkin(const std::string& name);
    // From the start, with its first animation: what was changed at run time counts.
    void Restart();

    bool Has(std::string_view name) const;
    float Duration(std::string_view name) const;      // 0 if there is none
    const std::string& Playing(int track = 0) const;  // empty if nothing does
    float Time(int track = 0) const;

    // The place, turn and size of a joint; the object's own if there is no such bone.
    Matrix BoneToWorld(std::string_view bone) const;

    base::Event<const std::string&> Started;
    base::Event<const std::string&> Completed;  // at the end of each round
    base::Event<const ClipEvent&> Happened;     // what its clips tell: a method's name and an argument

protected:
    void Step(float seconds) override;
    void Draw(Renderer& renderer, DrawStyle style) override;
    void Join() override;

private:
    using Data = SkeletonData;
    struct Entry {
        const Data::Animation* animation = nullptr;
        const std::string* name = nullptr;
        bool loop = false;
        float delay = 0;
        float time = 0, total = 0;  // within the round, and since its start
        bool isDone = false;

        void Go(float seconds);
    };
    struct Track {
        Entry now, former;  // the former one fades out
        float mixed = 1;    // how far, 0 … 1
        std::vector<Entry> next;
        unsigned entry = 0;  // a new number with every animation
    };
    struct Posed {
        Vec2 by, stretch{1, 1};
        float angle = 0, scale = 1, alpha = 1;
        int picture = -1;
        Matrix world;  // within the figure
    };
    // A loose bone, whose tip follows late.
    struct Swing {
        float angle = 0, speed = 0;
        float around = 0;  // its parent's angle, and its own joint, one step ago
        Vec2 joint;
        bool isKnown = false;
    };

    bool Load();
    Entry Find(const std::string& name, bool loop) const;
    Track& TrackAt(int track);
    void Start(int track, Entry entry);
    void Play(int track, float seconds);
    void StartNext(int track, float late);
    void CallEvents(int track, float from, float to);
    void Pose();
    void SwingBone(size_t bone, const Matrix& parent);
    void Apply(const Entry& entry, float weight);

    std::shared_ptr<Data> _data;
    std::vector<Asset<Sprite>> _pictures;  // with the skin
    std::string _worn;
    std::deque<Track> _tracks;  // those that are there stay in place when more come
    unsigned _entries = 0;
    std::vector<Posed> _bones;
    std::vector<Swing> _swings;
    float _passed = 0;  // since the last pose
};

// Keeps its object at a bone of a figure: a hat, a glow, an effect's place.
class FollowBone : public Component {
public:
    DESCRIBED;
    base::Ref<Skeleton> skeleton;  // none: the first one above
    std::string bone;
    bool turns = true;  // with it, too

protected:
    void OnLateUpdate() override;
};

}  // namespace engine
