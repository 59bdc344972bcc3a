#pragma once

#include "content/sound/Instrument.h"
#include "content/sound/Score.h"
#include "content/sound/Signal.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace content {

// A sound or a piece of music as it is written in content/. See docs/sound.md for its fields.
class Recipe {
public:
    // A file that says no more than { "same": "Other" } is the one beside it.
    explicit Recipe(const std::filesystem::path& file);
    Recipe(const Recipe&) = delete;

    // All files that it was read from.
    std::vector<std::filesystem::path> Files() const;
    Stereo Render() const;
    // How loud each part is before they are mixed, in LUFS; one line each, for whoever balances them.
    std::string Balance() const;

private:
    // A stretch of the song with its own chords.
    struct Section {
        std::string name;
        double start = 0;
        double length = 0;  // 0: as long as its notes
        std::vector<Chord> chords;
    };
    struct Part {
        const Node* recipe;
        std::filesystem::path file;
        double volume, pan, spread, wet, stretch, bright, slide, at, strum, chorus, drive, low, high;
        std::vector<double> echo;
        std::vector<Note> notes;
    };

    Node Load(const std::filesystem::path& file);
    void ReadSong();
    Section ReadSection(const std::string& name, double start) const;
    Part ReadPart(const Node& recipe) const;
    void ReadPartNotes(Part& part) const;
    void Scatter(Part& part, double count) const;
    double ToSeconds(double beat) const;
    double LoopSeconds() const;

    Stereo Play(const Part& part, uint32_t seed) const;
    void Place(const Part& part, const std::vector<float>& note, double seconds, double pan, Stereo& sound) const;
    void RunEffects(const Part& part, Stereo& sound) const;

    std::vector<std::filesystem::path> _files;  // the recipe's own; the last one has the notes
    Node _root;
    double _tempo, _bar, _swing, _length, _room, _volume, _human;
    bool _loop, _music;
    std::vector<Section> _sections;
    std::vector<Part> _parts;
};

}  // namespace content
