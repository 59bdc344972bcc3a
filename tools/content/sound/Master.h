#pragma once

#include "content/sound/Signal.h"

namespace content {

// How loud a sound is to the ear, in LUFS (ITU-R BS.1770): its whole length, or its loudest fifth of a second.
double Loudness(const Stereo& sound, bool loudestMoment);

// Brings the sound to a loudness. Peaks that would clip are held down softly; one that is nothing but a peak stays
// quieter instead. A loop is worked on as the ring that it is.
void Master(Stereo& sound, double loudness, bool loudestMoment, bool loop);

// Cuts the silence at the end and takes the edges to zero.
void TrimEnds(Stereo& sound);

}  // namespace content
