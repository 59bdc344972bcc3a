/*
 * Keeps volumes as a chain of groups, which voices ask for one factor while they are mixed. Load
 * builds the mixers in the order of the settings and links each master group to the output it
 * names. Added groups play into their mixer's master, so a change there reaches them all. SetFloat
 * changes a volume under Audio's lock, since the mixing thread reads it through Gain.
 */
#include "engine/audio/AudioMixer.h"

#include "base/Error.h"
#include "base/Json.h"
#include "engine/audio/Audio.h"

#include <nlohmann/json.hpp>

#include <cmath>

namespace engine {

float AudioMixerGroup::Gain() const {
    // -20 decibels give a factor of 0.1, and two such groups in a row 0.01. From -80 down it is
    // exactly 0, not merely very quiet.
    const float own = _decibels <= -80 ? 0 : std::pow(10.0f, _decibels / 20);
    return _output ? own * _output->Gain() : own;
}

AudioMixer::AudioMixer(std::string name, std::shared_ptr<AudioMixerGroup> output) : _name(std::move(name)) {
    auto master = std::make_shared<AudioMixerGroup>();
    master->_name = "Master";
    master->_parameter = "Volume";
    master->_output = std::move(output);
    _groups.push_back(std::move(master));
}

std::vector<std::shared_ptr<AudioMixer>> AudioMixer::Load(const std::filesystem::path& file) {
    std::vector<std::shared_ptr<AudioMixer>> mixers;
    const auto find = [&](const std::string& path) -> std::shared_ptr<AudioMixerGroup> {
        // "MasterMixer/Music" is split into the mixer "MasterMixer" and the text "Music", which
        // FindGroup finds in "Master/Music". Only mixers already built are searched, so no chain
        // can form a ring.
        const size_t slash = path.find('/');
        for (const auto& mixer : mixers) {
            if (slash == std::string::npos || mixer->Name() != path.substr(0, slash)) continue;
            if (auto group = mixer->FindGroup(path.substr(slash + 1))) return group;
        }
        throw base::BadData(file.string() + ": there is no group '" + path + "' above the mixer that plays into it");
    };
    const base::Json settings = base::ReadJson(file);
    for (const auto& [name, mixer] : settings.items()) {
        const auto output = mixer.value("output", "");
        mixers.push_back(std::make_shared<AudioMixer>(name, output.empty() ? nullptr : find(output)));
        const auto groups = mixer.value("groups", base::Json::object());
        for (const auto& [group, parameter] : groups.items()) mixers.back()->AddGroup(group, parameter);
    }
    return mixers;
}

std::shared_ptr<AudioMixerGroup> AudioMixer::AddGroup(const std::string& name, std::string parameter) {
    auto group = std::make_shared<AudioMixerGroup>();
    group->_name = "Master/" + name;
    group->_parameter = std::move(parameter);
    group->_output = _groups.front();
    return _groups.emplace_back(std::move(group));
}

std::shared_ptr<AudioMixerGroup> AudioMixer::FindGroup(std::string_view path) const {
    for (const auto& group : _groups) {
        // Any part of the path will do: "Master" is in all of them and so gives the master group,
        // which is first.
        if (group->_name.find(path) != std::string::npos) return group;
    }
    return nullptr;
}

bool AudioMixer::SetFloat(std::string_view parameter, float decibels) {
    const auto lock = Audio::Lock();
    for (const auto& group : _groups) {
        // The first group with this parameter takes the value; later ones of the same name stay as
        // they are.
        if (group->_parameter != parameter) continue;
        group->_decibels = decibels;
        return true;
    }
    return false;
}

std::optional<float> AudioMixer::GetFloat(std::string_view parameter) const {
    for (const auto& group : _groups) {
        if (group->_parameter == parameter) return group->_decibels;
    }
    return std::nullopt;
}

}  // namespace engine
