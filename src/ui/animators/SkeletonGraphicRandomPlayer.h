#pragma once

#include "base/Random.h"
#include "engine/motion/Skeleton.h"

namespace Zelk {

// Lets a figure play one animation after another, each chosen anew.
class SkeletonGraphicRandomPlayer : public engine::Component {
public:
    DESCRIBED;

    // Without weights all are equally likely; a name beyond the last weight never comes.
    void PlayRandomSequentialMix(std::vector<std::string> animNames, std::vector<float> weights = {}, int track = 0);
    void StopMetaTrack();  // what plays now runs to its end
    void ClearTracks() { _skeletonGraphic->SetupPose(); }

private:
    void PlayNext();
    void OnCompleted(const std::string& name);

    base::Ref<engine::Skeleton> _skeletonGraphic;

    std::vector<std::string> _animNames;
    std::vector<float> _weights;
    int _track = 0;
    std::string _playing;
    base::Random _random{1};  // its own, so that an idle figure changes nobody's luck
};

}  // namespace Zelk
