#pragma once

#include "content/sound/Signal.h"

namespace content {

// What a part or the whole sound runs through. They work in place on a whole sound.

// A room that rings so many seconds. `sound` becomes the room alone, without what went in.
void Reverb(Stereo& sound, double seconds);

// Repeats that lose brightness and change sides. `level` is that of the first one, `feedback` that of each next one.
void Echo(Stereo& sound, double seconds, double feedback, double level);

// A second and a third player, slightly out of tune, left and right. `first` is the sample at which the sound itself
// starts and `cycle` how many samples it has: the movement then ends where it began, and loops have no seam.
void Chorus(Stereo& sound, double depth, size_t first, size_t cycle);

// Warms and holds down loud moments by so many decibels.
void Drive(Stereo& sound, double decibels);

void PassFilter(Stereo& sound, Filter::Pass pass, double hertz);

}  // namespace content
