#pragma once

#include "engine/motion/Skeleton.h"
#include "engine/motion/Tween.h"

namespace Zelk {

// Fades several things in the world together. A new fade takes over from the one that still runs.
template <class Drawn, engine::Ease ease>
class GroupAlphaTweener {
public:
    void Add(Drawn& member) { _members.push_back(&member); }

    void SetAlphaTo(float alpha) {
        _fade.Kill();
        for (const auto& member : _members) {
            if (member) member->color.a = alpha;
        }
    }

    // With nothing to fade it is complete at once.
    void TweenAlphaTo(float alpha, float seconds, base::Delegate<> onComplete = nullptr) {
        _fade.Kill();
        std::erase_if(_members, [](const auto& member) { return !member; });
        if (_members.empty()) return onComplete();
        engine::Sequence together;
        for (const auto& member : _members)
            together.Insert(0, engine::Tween::Fade(*member, alpha, seconds).SetEase(ease));
        _fade = together.OnComplete(std::move(onComplete));
    }

private:
    std::vector<base::Ref<Drawn>> _members;
    engine::Tween _fade;
};

using SpriteGroupAlphaTweener = GroupAlphaTweener<engine::SpriteRenderer, engine::Ease::OutCubic>;
using SkeletonGroupAlphaTweener = GroupAlphaTweener<engine::Skeleton, engine::Ease::Default>;

}  // namespace Zelk
