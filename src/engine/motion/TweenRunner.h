#pragma once

#include "engine/motion/TweenState.h"

namespace engine {

// All tweens: steps them in each frame's turn.
class TweenRunner {
public:
    static TweenRunner& Get();

    TweenState& Add(const base::Object* owner, std::unique_ptr<TweenMotion> motion, float seconds);
    void Insert(TweenState& sequence, TweenState& part, double at);
    void Kill(TweenState& state, bool complete);
    template <class F>
    void Each(F visit) {
        for (size_t i = 0; i < _all.size(); i++) {
            if (_all[i]->isAlive) visit(*_all[i]);
        }
    }
    void Step();
    // What this frame has brought stands in its first pose when it is drawn.
    void PoseNew();
    void Reset();

private:
    bool Play(TweenState& state, double time);
    void PlayParts(TweenState& sequence, double to);
    void ShowParts(TweenState& sequence, double to);
    void Show(TweenState& state, double time);
    void Reach(TweenState& state, float share);
    void End(TweenState& state, bool completed);
    void Sweep();

    std::vector<TweenState*> _all;  // parts of sequences too
    std::vector<TweenState*> _free;
    std::vector<std::unique_ptr<TweenState>> _memory;
    bool _anyEnded = false;
};

}  // namespace engine
