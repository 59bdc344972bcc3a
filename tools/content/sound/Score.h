#pragma once

#include "content/sound/Node.h"

#include <string>
#include <vector>

namespace content {

// One note as written. Times are in beats.
struct Note {
    static constexpr double OwnPitch = -1;

    double start = 0;
    double length = 0;
    // MIDI number, or OwnPitch: that of the instrument.
    double pitch = OwnPitch;
    // Decibels from the middle loudness `mf`.
    double level = 0;
};

// What sounds together at one time of the song: the root, and how far above it each degree lies.
struct Chord {
    double start = 0;
    int root = 0;  // 0 to 11, from C
    int bass = 0;  // what lies lowest: the root if no other is written ("C/E")
    std::vector<int> tones{0, 4, 7};
    std::vector<int> scale{0, 2, 4, 5, 7, 9, 11};

    // "C", "F#m", "G7", "Dm7", "Cmaj7", "Asus4", "Cadd9", "C6", "C/E".
    static Chord Parse(const std::string& name, const Node& where);
};

// How a line of notes is to be read.
struct Reading {
    double start = 0;    // the beat of the first sign
    double step = 1;     // beats from one sign to the next
    double bar = 4;      // beats between two "|"; checked where they are written
    double around = 60;  // chords are laid out around this pitch
    const std::vector<Chord>* chords = nullptr;
};

// Reads notes as docs/sound.md describes them: "C5 E G! - | (A B) . C6+E6 x". Returns the beat at which they end.
double ReadNotes(const Node& text, const Reading& reading, std::vector<Note>& notes);

// One chord a bar: "C Am | (F G) -". Returns how many beats they last.
double ReadChords(const Node& text, double bar, std::vector<Chord>& chords);

// "C4" is 60. Throws at the place that `where` names.
double ReadPitch(const std::string& name, const Node& where);

}  // namespace content
