/*
 * Plays a chain of weighted random animations on one skeleton. PlayRandomSequentialMix stores the
 * names and weights and starts the first; each completion then leads through OnCompleted to the
 * next. The name in _playing holds the chain together, and clearing it ends the chain.
 */
#include "ui/animators/SkeletonGraphicRandomPlayer.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "core/collections/ListExtensions.h"

namespace Zelk {

DESCRIBE(SkeletonGraphicRandomPlayer, BASE(engine::Component), FIELD(_skeletonGraphic));

void SkeletonGraphicRandomPlayer::PlayRandomSequentialMix(std::vector<std::string> animNames,
                                                          std::vector<float> weights, int track) {
    _animNames = std::move(animNames);
    _weights = std::move(weights);
    // Keeps both lists equally long, as an index into one is used in the other: three names with
    // the weight 2 alone become 2, 0, 0.
    _weights.resize(_animNames.size(), _weights.empty() ? 1 : 0);
    _track = track;
    _playing.clear();
    if (!_skeletonGraphic->Enabled()) return;
    _random = base::Random(uint64_t(base::Clock::RealTime()));
    _skeletonGraphic->Completed.Add(this, &SkeletonGraphicRandomPlayer::OnCompleted);
    PlayNext();
}

void SkeletonGraphicRandomPlayer::StopMetaTrack() {
    _playing.clear();
    _animNames.clear();
    _weights.clear();
    _track = 0;
}

void SkeletonGraphicRandomPlayer::PlayNext() {
    const auto chosen = GetRandomItemByWeight(_weights, [](float weight) { return weight; }, _random);
    _playing = chosen == _weights.end() ? "" : _animNames[size_t(chosen - _weights.begin())];
    // A name the skeleton lacks is logged and taken out of _playing, so the chain stops here.
    if (!_skeletonGraphic->Has(_playing))
        return base::LogError("Can not find animation {} in {}", std::exchange(_playing, ""), Name());
    if (_track != 0) _skeletonGraphic->Clear(0);
    _skeletonGraphic->Set(_playing, false, _track);
}

void SkeletonGraphicRandomPlayer::OnCompleted(const std::string& name) {
    // Completions of other animations do not advance the chain.
    if (name == _playing) PlayNext();
}

}  // namespace Zelk
