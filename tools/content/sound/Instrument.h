#pragma once

#include "content/sound/Layer.h"

#include <filesystem>
#include <vector>

namespace content {

// A preset: layers that sound together, and the pitch it has when the score names none ("x").
class Instrument {
public:
    explicit Instrument(const std::filesystem::path& file);

    double OwnPitch() const { return _pitch; }
    // How much of it goes into the room unless the part says otherwise.
    double Wet() const { return _wet; }
    std::vector<float> Play(const Tone& tone) const;

private:
    std::vector<Layer> _layers;
    double _pitch = 60;
    double _wet = 0;
    double _level = 0;
};

}  // namespace content
