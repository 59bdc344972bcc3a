#pragma once

#include "engine/ui/Touches.h"

namespace support {

// Lets time pass, as somebody does who looks before he taps: until a tap there would count, or for a second at most.
template <class Frame>
void LookFirst(engine::Vec2 place, Frame frame) {
    constexpr int mostFrames = 60;
    for (int frames = 0; frames < mostFrames && !engine::Touches::WouldReach(place); frames++) frame();
}

}  // namespace support
