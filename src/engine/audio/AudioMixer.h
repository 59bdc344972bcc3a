#pragma once

#include "base/Object.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One strip of a mixer: what sources play into. It may have a volume that is set by name.
class AudioMixerGroup {
public:
    const std::string& Name() const { return _name; }
    float Gain() const;  // with all groups that it runs through

private:
    friend class AudioMixer;
    std::string _name;       // "Master/Music"
    std::string _parameter;  // that sets its volume; may be empty
    float _decibels = 0;
    std::shared_ptr<AudioMixerGroup> _output;
};

// Named volumes for groups of sources. Mixers can be chained: one of a screen's sounds plays into a group of the one
// that carries the player's switches.
class AudioMixer : public base::Object {
public:
    // Every mixer has the group "Master" with the volume "Volume".
    explicit AudioMixer(std::string name, std::shared_ptr<AudioMixerGroup> output = nullptr);
    // All mixers of a settings file, those that others play into first:
    //     {"MasterMixer": {"groups": {"Music": "MasterMusic"}}, "MusicMixer": {"output": "MasterMixer/Music"}}
    static std::vector<std::shared_ptr<AudioMixer>> Load(const std::filesystem::path& file);

    // Below "Master", with a volume of that name.
    std::shared_ptr<AudioMixerGroup> AddGroup(const std::string& name, std::string parameter);

    const std::string& Name() const { return _name; }
    // The first one whose path holds this text; null if there is none.
    std::shared_ptr<AudioMixerGroup> FindGroup(std::string_view path) const;

    // In decibels; 0 is full volume, -80 silence. False if no group has a volume of that name.
    bool SetFloat(std::string_view parameter, float decibels);
    std::optional<float> GetFloat(std::string_view parameter) const;

private:
    std::string _name;
    std::vector<std::shared_ptr<AudioMixerGroup>> _groups;
};

}  // namespace engine
